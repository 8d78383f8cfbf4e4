"""Labelled texts with their parts, as lessons.ts has prepared them."""

import json
from dataclasses import dataclass
from pathlib import Path

# Parts by which somebody's birth may be found.
BEGINS = ("date", "day", "dayOfMonth", "year", "time")
# Parts that may hold the year, the month or the day of a birth that stands elsewhere.
YEARS = ("year", "date")
MONTHS = ("month", "date", "day")
DAYS = ("date", "day", "dayOfMonth")


@dataclass
class Part:
    kind: str
    start: int
    end: int
    # in how many ways it can be read
    readings: int


@dataclass
class Birth:
    """What belongs to somebody's birth; parts are named by their places."""

    name: str
    # whether there is no name to look for
    is_nameless: bool
    names: list[tuple[int, int]]
    gender: str
    calendar: str
    is_leap: bool
    # which reading of the day is right; 2 when none is
    way: int
    days: list[int]
    years: list[int]
    months: list[int]
    # empty when none is told; None when it is told but not found
    times: list[int] | None
    is_late: bool | None


@dataclass
class Text:
    text: str
    people: int
    # whether somebody is told of whose birth was not found
    is_missing: bool
    parts: list[Part]
    # by the part that nobody else has; None where it can't be said whose it is
    births: dict[int, Birth | None]

    def day_part(self, at: int) -> Part:
        """The part on whose readings the day of a birth depends."""
        birth = self.births[at]
        return self.parts[birth.years[0] if birth and birth.years else at]

    def places(self, *kinds: str) -> list[int]:
        """Where parts of such kinds are in the list of all parts."""
        return [at for at, part in enumerate(self.parts) if part.kind in kinds]


def read_texts(path: Path) -> list[Text]:
    with open(path, encoding="utf-8") as lines:
        return [_text_of(**json.loads(line)) for line in lines]


def _text_of(parts: list[dict], births: list[tuple[int, dict | None]], **rest) -> Text:
    return Text(
        parts=[Part(**part) for part in parts],
        births={at: birth and Birth(**birth) for at, birth in births},
        **rest,
    )
