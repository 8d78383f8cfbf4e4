"""Texts of like length, which the network reads together."""

import random
from dataclasses import dataclass

import torch
from torch import Tensor

from signs import Reader
from texts import BEGINS, Text
from variants import Variants, joined

# Longer texts are left out, and two are joined only when they are short.
LONGEST, LONGEST_JOINED = 500, 300


@dataclass
class Batch:
    texts: list[Text]
    # of the longest text
    length: int
    # for each kind of sign a row for each text
    signs: list[Tensor]
    # the parts that may begin a birth: which text has them, and where they stand there
    places: list[tuple[int, int]]
    rows: Tensor
    starts: Tensor
    ends: Tensor


def batch_of(texts: list[Text], reader: Reader) -> Batch:
    length = max(len(text.text) for text in texts)
    signs = zip(*(reader.signs(text) for text in texts))
    places = [
        (row, at) for row, text in enumerate(texts) for at in text.places(*BEGINS)
    ]
    parts = [texts[row].parts[at] for row, at in places]
    return Batch(
        texts=texts,
        length=length,
        signs=[
            torch.tensor([sign + [0] * (length - len(sign)) for sign in column])
            for column in signs
        ],
        places=places,
        rows=torch.tensor([row for row, _ in places]),
        starts=torch.tensor([part.start for part in parts]),
        ends=torch.tensor([part.end for part in parts]),
    )


def grouped(texts: list[Text], size: int) -> list[list[Text]]:
    """Texts in which somebody may be born, with those that are about as long."""
    able = [text for text in texts if text.places(*BEGINS) and len(text.text) < LONGEST]
    able.sort(key=lambda text: len(text.text) + random.random() * 3)
    return [able[i : i + size] for i in range(0, len(able), size)]


def varied(texts: list[Text], variants: Variants) -> list[Text]:
    """A variant of each text, and some of them together in one."""
    new = [variants.variant(text) for text in texts]
    new = [text for text in new if text.places(*BEGINS) and len(text.text) < LONGEST]
    pairs = [
        joined(random.choice(new), random.choice(new)) for _ in range(len(new) // 12)
    ]
    return new + [pair for pair in pairs if len(pair.text) < LONGEST_JOINED]
