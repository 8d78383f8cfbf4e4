"""How far the answers of the network are from what the labels tell."""

from collections.abc import Sequence

import torch
import torch.nn.functional as F
from torch import Tensor

from batches import Batch
from network import (
    BORN,
    CALENDAR,
    CALENDARS,
    GENDER,
    GENDERS,
    HALF,
    LEAP,
    NAMELESS,
    NEVER,
    TIMELESS,
    WAY,
    Network,
)
from texts import DAYS, MONTHS, YEARS, Birth, Text

# An answer that is not asked for.
UNASKED = -100


class Choice:
    """Which characters are right, any of them, and among which they are sought."""

    def __init__(self, count: int, length: int):
        self.right = torch.zeros(count, length, dtype=torch.bool)
        self.among = torch.ones(count, length, dtype=torch.bool)

    def expect(
        self, row: int, right: Sequence[int], among: Sequence[int] | None = None
    ):
        for at in right:
            self.right[row, at] = True
        if among is not None:
            self.among[row] = False
            for at in among:
                self.among[row, at] = True

    def error(self, points: Tensor) -> Tensor:
        asked = self.right.any(1)
        points = points[asked].masked_fill(~self.among[asked], NEVER)
        right = points.masked_fill(~self.right[asked], NEVER)
        return (points.logsumexp(-1) - right.logsumexp(-1)).sum()


class Expected:
    """What should be answered about each part that may begin a birth."""

    def __init__(self, batch: Batch):
        count, length = len(batch.places), batch.length
        self.born, self.weight = torch.zeros(count), torch.ones(count)
        self.gender, self.calendar, self.way, self.half = (
            torch.full((count,), UNASKED) for _ in range(4)
        )
        self.leap, self.half_weight = torch.zeros(count), torch.zeros(count)
        # behind the last character: that there is none
        self.none = length
        self.name_begins = Choice(count, length + 1)
        self.name_ends = Choice(count, length)
        self.time = Choice(count, length + 1)
        self.year, self.month, self.day = (Choice(count, length) for _ in range(3))
        for row, (of, at) in enumerate(batch.places):
            text = batch.texts[of]
            birth = text.births.get(at)
            if birth:
                self.expect(row, text, at, birth)
            elif at in text.births:
                self.weight[row] = 0
            elif text.is_missing:
                # it may well be theirs
                self.weight[row] = 0.3

    def expect(self, row: int, text: Text, at: int, birth: Birth):
        def starts(places: Sequence[int]) -> list[int]:
            return [text.parts[place].start for place in places]

        self.born[row] = 1
        self.gender[row] = GENDERS.index(birth.gender)
        self.calendar[row] = CALENDARS.index(birth.calendar)
        self.leap[row] = birth.is_leap
        if text.day_part(at).readings > 1 or birth.way > 1:
            self.way[row] = birth.way
        if birth.is_nameless:
            self.name_begins.expect(row, [self.none])
        else:
            self.name_begins.expect(row, [start for start, _ in birth.names])
            self.name_ends.expect(row, [end - 1 for _, end in birth.names])
        times = [self.none] if birth.times == [] else starts(birth.times or [])
        self.time.expect(row, times, [*starts(text.places("time")), self.none])
        if birth.times and birth.is_late is not None:
            self.half[row] = birth.is_late
            is_open = text.parts[birth.times[-1]].readings > 1
            self.half_weight[row] = 3 if is_open else 0.3
        self.year.expect(row, starts(birth.years), starts(text.places(*YEARS)))
        self.month.expect(row, starts(birth.months), starts(text.places(*MONTHS)))
        self.day.expect(row, starts(birth.days), starts(text.places(*DAYS)))


def error_of(network: Network, batch: Batch) -> tuple[Tensor, int]:
    """The sum of all errors, and of how many births."""
    about, name_begins, name_ends, time, link = network(batch)
    expected = Expected(batch)
    born = expected.born.bool()

    def yes_or_no(points: Tensor, right: Tensor) -> Tensor:
        return F.binary_cross_entropy_with_logits(points, right, reduction="none")

    def one_of(answer: slice, right: Tensor) -> Tensor:
        return F.cross_entropy(about[:, answer], right, reduction="none")

    def or_none(points: Tensor, none: int) -> Tensor:
        return torch.cat([points, about[:, none : none + 1]], 1)

    error = (
        (yes_or_no(about[:, BORN], expected.born) * expected.weight).sum()
        + one_of(GENDER, expected.gender).sum()
        + one_of(CALENDAR, expected.calendar).sum()
        + yes_or_no(about[born, LEAP], expected.leap[born]).sum() / 2
        + (one_of(HALF, expected.half) * expected.half_weight).sum() * 0.3
        + one_of(WAY, expected.way).sum()
        + expected.name_begins.error(or_none(name_begins, NAMELESS))
        + expected.name_ends.error(name_ends)
        + expected.time.error(or_none(time, TIMELESS))
        + expected.year.error(link)
        + expected.month.error(link)
        + expected.day.error(link)
    )
    return error, int(born.sum())
