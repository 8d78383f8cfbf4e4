"""How well the network reads texts from which it has not learned."""

import torch
from torch import Tensor

from batches import Batch, batch_of, grouped
from network import (
    BORN,
    CALENDAR,
    CALENDARS,
    GENDER,
    GENDERS,
    NAMELESS,
    TIMELESS,
    WAY,
    Answers,
    Network,
)
from signs import Reader
from texts import BEGINS, DAYS, MONTHS, YEARS, Text

# Longer names are none.
LONGEST_NAME = 24
# One text in so many may be read wrongly.
ALLOWED = 100


def best(points: Tensor) -> tuple[int, float]:
    """The likeliest answer, and how sure it is."""
    shares = points.softmax(-1)
    place = int(shares.argmax())
    return place, float(shares[place])


class Verdict:
    """Whether all answers about a text are right, and how sure the least one is."""

    def __init__(self, is_right: bool):
        self.is_right = is_right
        self.sure = 1.0

    def add(self, is_right: bool, sure: float = 1.0):
        self.is_right = self.is_right and is_right
        self.sure = min(self.sure, sure)


def judge(verdict: Verdict, text: Text, at: int, answers: Answers):
    """Looks at what is answered about one part."""
    about = answers.about
    born = float(about[BORN].sigmoid())
    verdict.sure = min(verdict.sure, max(born, 1 - born))
    birth = text.births.get(at)
    if not birth:
        verdict.add(at in text.births or born <= 0.5)
        return
    if born <= 0.5:
        verdict.add(False)
        return

    def is_one_of(places: list[int], points: Tensor, kinds: tuple[str, ...]):
        among = [place for place in text.places(*kinds) if place != at]
        if places and among:
            found, sure = best(points[[text.parts[place].start for place in among]])
            verdict.add(among[found] in places, sure)
        elif places:
            verdict.add(False)

    gender, sure = best(about[GENDER])
    verdict.add(GENDERS[gender] == birth.gender, sure)
    calendar, sure = best(about[CALENDAR])
    verdict.add(CALENDARS[calendar] == birth.calendar, sure)
    if text.day_part(at).readings > 1 and birth.calendar != "?":
        way, sure = best(about[WAY])
        verdict.add(way == birth.way, sure)

    start, sure = best(torch.cat([answers.name_begins, about[NAMELESS : NAMELESS + 1]]))
    name = ""
    if start < len(answers.name_begins):
        last, sure_last = best(answers.name_ends[start : start + LONGEST_NAME])
        name = text.text[start : start + last + 1]
        sure *= sure_last
    is_free = birth.name == "*" or (birth.is_nameless and not name)
    verdict.add(is_free or name == birth.name, sure)

    times = text.places("time")
    points = answers.time[[text.parts[time].start for time in times]]
    time, sure = best(torch.cat([points, about[TIMELESS : TIMELESS + 1]]))
    is_told = time < len(times)
    verdict.add(
        times[time] in (birth.times or []) if is_told else birth.times == [], sure
    )
    is_one_of(birth.years, answers.link, YEARS)
    is_one_of(birth.months, answers.link, MONTHS)
    is_one_of(birth.days, answers.link, DAYS)


def verdicts(network: Network, batch: Batch) -> list[Verdict]:
    found = [Verdict(not text.is_missing) for text in batch.texts]
    for (row, at), *answers in zip(batch.places, *network(batch)):
        judge(found[row], batch.texts[row], at, Answers(*answers))
    return found


def examine(network: Network, reader: Reader, texts: list[Text]) -> str:
    network.eval()
    with torch.no_grad():
        found = [
            verdict
            for group in grouped(texts, 64)
            for verdict in verdicts(network, batch_of(group, reader))
        ]
    network.train()
    found.sort(key=lambda verdict: -verdict.sure)
    right = sum(verdict.is_right for verdict in found)
    answered = wrong = 0
    for count, verdict in enumerate(found, 1):
        wrong += not verdict.is_right
        if wrong * ALLOWED <= len(texts):
            answered = count
    total = len(texts)
    return (
        f"{right / total:.1%} of {total} texts are read exactly; "
        f"if 1 in {ALLOWED} may be wrong, {answered / total:.1%} need no questions"
    )
