"""Variants of labelled texts: the same births with other names, numbers and words."""

import random
import re
from collections.abc import Iterable
from dataclasses import replace
from random import choice

from texts import Birth, Text

# A character, and which one of the text as it was begins and ends with it.
Char = tuple[str, int | None, int | None]

DIGITS = ("0123456789", "一二三四五六七八九")
HAN_NAME = re.compile(r"^[\u4e00-\u9fff·]+$")
SHORT_WORD = re.compile(r"(?<![\u4e00-\u9fff])[\u4e00-\u9fff]{2,3}(?![\u4e00-\u9fff])")
BETWEEN = ",， 、/"
UNSPOKEN = ",，。、 !?！？"
# What may say something of somebody, or of a birth.
TELLING = re.compile(
    r"[男女他她我你您俩两们爸妈爷奶哥姐弟妹儿女公婆叔姨舅姑嫂媳婿夫妻孩娃宝\d历闰姓名叫早晚午夜晨]"
    r"|\b(?:he|she|her|his|him|i|my|me|son|daughter|male|female|[mf]|wife|husband|girl"
    r"|boy|mr|mrs|ms|lunar|solar|am|pm|name|called|both|twin\w*|mum|mom|dad)\b"
)


def chance(part: float) -> bool:
    return random.random() < part


def named_births(text: Text) -> list[Birth]:
    return [birth for birth in text.births.values() if birth and birth.names]


def clauses(text: str) -> Iterable[tuple[int, int]]:
    start = 0
    for i, char in enumerate(text + "\n"):
        is_stop = char == "." and text[i + 1 : i + 2] in ("", " ")
        if is_stop or char in ",，。;；!！?？\n":
            if i > start:
                yield start + (text[start] == " "), i
            start = i + 1


def is_latin(text: str) -> bool:
    letters = sum(char.isascii() and char.isalpha() for char in text)
    return letters > len(text) / 3


def asides_of(text: Text) -> Iterable[str]:
    """What people also write, and says nothing of anybody."""
    if text.is_missing:
        return
    taken = [(part.start, part.end) for part in text.parts]
    taken += [place for birth in named_births(text) for place in birth.names]
    for start, end in clauses(text.text):
        clause = text.text[start:end]
        is_free = all(other_end <= start or end <= other for other, other_end in taken)
        if 3 <= len(clause) <= 24 and is_free and not TELLING.search(clause.lower()):
            yield clause


def other_numbers(text: Text) -> list[str]:
    chars = list(text.text)
    if chance(0.4):
        for part in text.parts:
            for i in range(part.start, part.end):
                for digits in DIGITS:
                    if chars[i] in digits and chance(0.25):
                        chars[i] = choice(digits)
    return chars


def added(text: str, start: int | None = None, last: int | None = None) -> list[Char]:
    """New characters, which may stand for what was from one place to another."""
    chars: list[Char] = [(char, None, None) for char in text]
    chars[0] = text[0], start, chars[0][2]
    chars[-1] = text[-1], chars[-1][1], last
    return chars


def reordered(chars: list[Char], fixed: set[int]) -> list[Char]:
    """The same in another order: 女, 1990年5月6日, 王芳."""
    pieces: list[list[Char]] = [[]]
    for char in chars:
        if char[0] in BETWEEN and char[1] not in fixed:
            pieces += [[char], []]
        else:
            pieces[-1].append(char)
    words = pieces[::2]
    if not 2 < len(words) < 9 or any(len(word) > 13 for word in words):
        return chars
    random.shuffle(words)
    pieces[::2] = words
    return [char for piece in pieces for char in piece]


def rebuilt(text: Text, chars: list[Char]) -> Text | None:
    """The text of these characters; None when a part or a name is lost."""
    starts = {start: i for i, (_, start, _) in enumerate(chars) if start is not None}
    ends = {last: i + 1 for i, (_, _, last) in enumerate(chars) if last is not None}
    try:
        parts = [
            replace(part, start=starts[part.start], end=ends[part.end - 1])
            for part in text.parts
        ]
        births = {
            at: birth
            and replace(birth, names=[(starts[a], ends[b - 1]) for a, b in birth.names])
            for at, birth in text.births.items()
        }
    except KeyError:
        return None
    if any(part.end <= part.start for part in parts):
        return None
    written = "".join(char for char, _, _ in chars)
    return replace(text, text=written, parts=parts, births=births)


def joined(first: Text, second: Text) -> Text:
    """Two messages in one."""
    by = len(first.text) + 1
    count = len(first.parts)

    def later(places: list[int]) -> list[int]:
        return [at + count for at in places]

    def moved(birth: Birth) -> Birth:
        return replace(
            birth,
            names=[(start + by, end + by) for start, end in birth.names],
            days=later(birth.days),
            years=later(birth.years),
            months=later(birth.months),
            times=birth.times and later(birth.times),
        )

    parts = [
        replace(part, start=part.start + by, end=part.end + by) for part in second.parts
    ]
    births = {at + count: birth and moved(birth) for at, birth in second.births.items()}
    return Text(
        text=first.text + "\n" + second.text,
        people=first.people + second.people,
        is_missing=first.is_missing or second.is_missing,
        parts=first.parts + parts,
        births=first.births | births,
    )


class Variants:
    """Makes variants out of names and words of all these texts."""

    def __init__(self, texts: list[Text]):
        births = [birth for text in texts for birth in named_births(text)]
        names = [birth.name for birth in births if not birth.is_nameless]
        self.latin_names = [name for name in names if name[0].isascii()]
        self.han_names = [name for name in names if not name[0].isascii()]
        self.surnames = [name[0] for name in self.han_names if 2 <= len(name) <= 3]
        self.given = [char for name in self.han_names for char in name[1:]]
        self.words = SHORT_WORD.findall(" ".join(text.text for text in texts))
        self.asides: dict[bool, list[str]] = {True: [], False: []}
        for text in texts:
            for aside in asides_of(text):
                self.asides[aside[0].isascii()].append(aside)

    def variant(self, text: Text) -> Text:
        old = text.text
        chars: list[Char] = [(char, i, i) for i, char in enumerate(other_numbers(text))]
        fixed = {i for part in text.parts for i in range(part.start, part.end)}
        if chance(0.65):
            chars = self.renamed(text, chars, fixed)
        for birth in named_births(text):
            fixed.update(i for start, end in birth.names for i in range(start, end))
        if text.people == 1 and chance(0.2):
            chars = reordered(chars, fixed)
        if chance(0.2):
            chars = self.with_aside(chars, is_latin(old))
        if chance(0.12) and "\n" not in old and not old.isascii():
            chars = [
                char for char in chars if char[0] not in UNSPOKEN or char[1] in fixed
            ]
        return rebuilt(text, chars) or text

    def renamed(self, text: Text, chars: list[Char], fixed: set[int]) -> list[Char]:
        """Everybody has another name. Its places are added to those that are fixed."""
        done: set[str] = set()
        new: dict[int, tuple[int, str]] = {}
        for birth in named_births(text):
            if birth.is_nameless or birth.name in done or not chance(0.8):
                continue
            done.add(birth.name)
            name = self.other_name(birth.name)
            for start, end in birth.names:
                place = range(start, end)
                if len(place) == len(birth.name) and fixed.isdisjoint(place):
                    fixed.update(place)
                    new[start] = end, name
        result: list[Char] = []
        i = 0
        while i < len(chars):
            if i in new:
                end, name = new[i]
                result += added(name, i, end - 1)
                i = end
            else:
                result.append(chars[i])
                i += 1
        return result

    def other_name(self, name: str) -> str:
        if not HAN_NAME.match(name):
            return (
                choice(self.latin_names) if name[0].isascii() and chance(0.9) else name
            )
        way = random.random()
        if way < 0.45:
            return choice(self.han_names)
        if way < 0.85:
            length = max(1, min(2, len(name) - 1))
            return choice(self.surnames) + "".join(
                choice(self.given) for _ in range(length)
            )
        return choice(self.words if way < 0.93 else self.latin_names)

    def with_aside(self, chars: list[Char], latin: bool) -> list[Char]:
        """Something else is said before or behind."""
        if not self.asides[latin]:
            return chars
        aside = choice(self.asides[latin])
        sign = choice([". ", ", ", "! "] if latin else [",", " ", "。", ","])
        if chance(0.5):
            return added(aside + sign) + chars
        return chars + added(sign + aside)
