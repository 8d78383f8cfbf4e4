"""Writes a network as `unpacking` in src/archive/import/trained.ts reads it."""

import json
import math

from torch import Tensor, nn

from network import Network

# The signs by which weights are written: each is a digit.
FIRST, DIGITS = 35, 90
ZERO = DIGITS // 2


def digit(value: int) -> str:
    return chr(FIRST + max(0, min(DIGITS - 1, value)))


def number(value: float) -> str:
    whole = max(0, min(DIGITS**3 - 1, round(value)))
    return (
        digit(whole // DIGITS**2)
        + digit(whole // DIGITS % DIGITS)
        + digit(whole % DIGITS)
    )


def row_of(weights: list[float], bias: float) -> str:
    """The size of its steps, its bias, and how many steps each weight has."""
    most = max(1e-7, *(abs(weight) for weight in weights))
    size = round((math.log(most / (ZERO - 1)) + 16) * 40_000)
    step = math.exp(size / 40_000 - 16)
    digits = (digit(round(weight / step) + ZERO) for weight in weights)
    return number(size) + number((bias + 18) * 20_000) + "".join(digits)


def layers_of(network: Network) -> list[tuple[Tensor, Tensor | None]]:
    """Each matrix with what is added to its results."""
    tables = (network.chars, network.words, network.kinds, network.cases)
    layers: list[tuple[Tensor, Tensor | None]] = [
        (table.weight, None) for table in tables
    ]
    for weights in network.memories.all_weights:
        of_input, own, input_bias, own_bias = weights
        layers += [(of_input, input_bias), (own, own_bias)]
    linear: tuple[nn.Linear, ...] = (
        network.asks,
        network.keys,
        network.hidden,
        network.answers,
    )
    return layers + [(layer.weight, layer.bias) for layer in linear]


def packed(network: Network, chars: str) -> str:
    """The text of src/archive/import/trained.data.ts."""
    sizes: list[str] = []
    rows: list[str] = []
    for weights, bias in layers_of(network):
        count, columns = weights.shape
        sizes.append(f"{count}x{columns}")
        biases = [0.0] * count if bias is None else bias.tolist()
        rows += map(row_of, weights.tolist(), biases)
    values = {"CHARS": chars, "SIZES": " ".join(sizes), "WEIGHTS": "".join(rows)}
    lines = ["/** What the reader of births has learned. Made by tools/births. */"]
    for name, value in values.items():
        lines.append(f"export const {name} = {json.dumps(value, ensure_ascii=False)}")
    return "\n".join(lines) + "\n"
