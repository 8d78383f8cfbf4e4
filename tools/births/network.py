"""The network that src/archive/import/trained.ts runs, with the same names there."""

from typing import NamedTuple

import torch
from torch import Tensor, nn

from batches import Batch
from signs import FIRST_KNOWN, KINDS, WORDS

# How many numbers stand for a character, a word, a part and a case.
CHAR, WORD, KIND, CASE = 48, 24, 8, 2
# How much is remembered in each direction, and asked in each question.
MEMORY, QUESTION, HIDDEN = 128, 32, 64
# What to attend to, where a name begins and ends, which time and which other parts.
QUESTIONS = 5
# So much is left out while it learns, so that it relies on nothing alone.
LEFT_OUT = 0.3
# So many words are not told, for most will be new.
UNTOLD = 0.15

# The places of the answers about a part; told.ts has the same. Of the last three, which
# tell the half of the day, one is not used.
BORN, LEAP, NAMELESS, TIMELESS = 0, 7, 11, 12
GENDER, CALENDAR, WAY, HALF = slice(1, 4), slice(4, 7), slice(8, 11), slice(13, 16)
ANSWERS = 16
# What they stand for.
GENDERS = ("m", "f", "?")
CALENDARS = ("solar", "lunar", "?")

NEVER = -1e9


class Answers(NamedTuple):
    """About each part that may begin a birth; then what speaks for each character."""

    about: Tensor
    name_begins: Tensor
    name_ends: Tensor
    time: Tensor
    link: Tensor


class Network(nn.Module):
    def __init__(self, known: int):
        super().__init__()
        self.chars = nn.Embedding(known + FIRST_KNOWN, CHAR, padding_idx=0)
        self.kinds = nn.Embedding(len(KINDS) * 2 + 1, KIND)
        self.cases = nn.Embedding(2, CASE)
        self.words = nn.Embedding(WORDS, WORD, padding_idx=0)
        self.memories = nn.GRU(
            CHAR + KIND + CASE + 2 * WORD,
            MEMORY,
            num_layers=2,
            batch_first=True,
            bidirectional=True,
            dropout=LEFT_OUT,
        )
        self.some = nn.Dropout(LEFT_OUT)
        self.asks = nn.Linear(2 * MEMORY, QUESTIONS * QUESTION)
        self.keys = nn.Linear(2 * MEMORY, QUESTIONS * QUESTION)
        self.hidden = nn.Linear(4 * MEMORY, HIDDEN)
        self.answers = nn.Linear(HIDDEN, ANSWERS)

    def forward(self, batch: Batch) -> Answers:
        chars, kinds, cases, *words = batch.signs
        if self.training:
            words = [some.masked_fill(torch.rand(some.shape) < UNTOLD, 0) for some in words]
        told = [self.chars(chars), self.kinds(kinds), self.cases(cases)]
        told += [self.words(some) for some in words]
        states, _ = self.memories(self.some(torch.cat(told, -1)))
        states = self.some(states)
        rows = batch.rows
        own = (states[rows, batch.starts] + states[rows, batch.ends - 1]) / 2
        asked = self.asks(own).view(len(rows), QUESTIONS, QUESTION)
        keys = self.keys(states).view(*chars.shape, QUESTIONS, QUESTION)[rows]
        points = torch.einsum("npd,nlpd->npl", asked, keys) / QUESTION**0.5
        points = points.masked_fill((chars[rows] == 0)[:, None], NEVER)
        attended = torch.einsum("nl,nlw->nw", points[:, 0].softmax(-1), states[rows])
        hidden = self.hidden(self.some(torch.cat([own, attended], -1))).relu()
        return Answers(self.answers(hidden), *points[:, 1:].unbind(1))
