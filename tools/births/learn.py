"""Teaches the reader of births, and writes src/archive/import/trained.data.ts.

    node tools/run.mjs tools/births/lessons.ts
    OMP_NUM_THREADS=1 python3 tools/births/learn.py

It needs Python 3.10 or later with PyTorch (Debian: python3-torch) and takes about 25
minutes on 8 cores. At the end it tells how well texts are read that it has not seen.
"""

import math
import random
import tempfile
import time
from pathlib import Path

import torch
from torch import distributed, multiprocessing, nn

from batches import batch_of, grouped, varied
from errors import error_of
from exam import examine
from network import Network
from packed import packed
from signs import Reader, known_chars
from texts import Text, read_texts
from variants import Variants

PROJECT = Path(__file__).parents[2]
PREPARED = PROJECT / "node_modules/.cache/births"
OUTPUT = PROJECT / "src/archive/import/trained.data.ts"

ROUNDS = 20
# So many processes learn side by side, each from so many texts in a step.
PROCESSES = 8
TEXTS = 16
RATE = 2e-3
# A text tells of so many births, more or less.
BIRTHS = 1.5


class Mean:
    """The mean of the latest weights, which is steadier than the last ones."""

    def __init__(self, network: Network):
        self.weights = [weight.detach().clone() for weight in network.parameters()]

    def add(self, network: Network, step: int):
        kept = min(0.995, step / (step + 50))
        for mean, weight in zip(self.weights, network.parameters()):
            mean.mul_(kept).add_(weight.detach(), alpha=1 - kept)

    def put_into(self, network: Network):
        for mean, weight in zip(self.weights, network.parameters()):
            weight.data.copy_(mean)


def share_gradients(network: Network, processes: int):
    """Gives all processes the mean of what each has found."""
    weights = list(network.parameters())
    together = torch.cat([weight.grad.reshape(-1) for weight in weights])
    distributed.all_reduce(together)
    together /= processes
    sizes = [weight.numel() for weight in weights]
    for weight, gradient in zip(weights, together.split(sizes)):
        weight.grad = gradient.view_as(weight)


def learn(
    process: int,
    meeting: str,
    texts: list[Text],
    exams: list[Text],
    output: Path,
    rounds: int = ROUNDS,
    processes: int = PROCESSES,
):
    """What each process does: all make the same variants, each learns from its part."""
    distributed.init_process_group(
        "gloo", init_method=meeting, rank=process, world_size=processes
    )
    torch.set_num_threads(1)
    torch.manual_seed(1)
    reader = Reader(known_chars(texts))
    variants = Variants(texts)
    network = Network(len(reader.chars))
    mean = Mean(network)
    optimizer = torch.optim.AdamW(network.parameters(), lr=RATE, weight_decay=1e-4)
    # a twelfth of the variants is made of two
    steps = rounds * (len(texts) * 13 // 12 // TEXTS // processes)
    step = 0
    torch.manual_seed(process + 9)
    for turn in range(rounds):
        random.seed(100 + turn)
        begun, errors, births = time.time(), 0.0, 0
        groups = grouped(varied(texts, variants), TEXTS)
        # whoever has a short text would wait for those with long ones
        ends = range(processes, len(groups) + 1, processes)
        steps_together = [groups[end - processes : end] for end in ends]
        random.shuffle(steps_together)
        for together in steps_together:
            step += 1
            slowing = 0.5 * (1 + math.cos(math.pi * min(1, step / steps))) + 0.01
            for group in optimizer.param_groups:
                group["lr"] = RATE * min(1, step / 200) * slowing
            error, count = error_of(network, batch_of(together[process], reader))
            optimizer.zero_grad()
            (error / TEXTS / BIRTHS).backward()
            share_gradients(network, processes)
            nn.utils.clip_grad_norm_(network.parameters(), 1.0)
            optimizer.step()
            errors += error.item()
            births += count
            if process == 0 and step % 5 == 0:
                mean.add(network, step)
        if process == 0:
            seconds = round(time.time() - begun)
            mean_error = round(errors / births, 3)
            print(f"round {turn + 1}: {seconds} s, error {mean_error}", flush=True)
    if process == 0:
        mean.put_into(network)
        output.write_text(packed(network, reader.chars), encoding="utf-8")
        print(examine(network, reader, exams))


def main():
    texts, exams = (
        read_texts(PREPARED / f"{name}.jsonl") for name in ("lessons", "exams")
    )
    with tempfile.TemporaryDirectory() as folder:
        meeting = f"file://{folder}/meeting"
        multiprocessing.start_processes(
            learn,
            (meeting, texts, exams, OUTPUT),
            nprocs=PROCESSES,
            start_method="fork",
        )


if __name__ == "__main__":
    main()
