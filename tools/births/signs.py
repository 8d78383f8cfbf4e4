"""What the network is told of a text, as by `signsOf` in src/archive/import/told.ts."""

import re
from collections import Counter

from texts import Text

KINDS = ("date", "day", "year", "time", "month", "dayOfMonth")
# Words and pairs of characters share so many numbers.
WORDS = 4096
WORD = re.compile(r"[a-zà-ɏ]+(?:['’-][a-zà-ɏ]+)*")
# Characters that are seen less often are not known.
SEEN = 5
# Numbers for characters that the network doesn't know; 0 is for none.
HAN, LETTER, SIGN = 1, 2, 3
FIRST_KNOWN = 4

Signs = tuple[list[int], list[int], list[int], list[int], list[int]]


def small(text: str) -> str:
    """In lower case, and as long as it was."""
    return "".join(char.lower() if len(char.lower()) == 1 else char for char in text)


def is_han(char: str) -> bool:
    return "\u3400" <= char <= "\u9fff"


def number_of(word: str) -> int:
    """One number for a word, which few others share."""
    number = 0x811C9DC5
    for char in word:
        number = ((number ^ ord(char)) * 0x01000193) & 0xFFFFFFFF
    return (number ^ (number >> 15)) % (WORDS - 1) + 1


def known_chars(texts: list[Text]) -> str:
    count = Counter(char for text in texts for char in small(text.text))
    return "".join(sorted(char for char in count if count[char] >= SEEN))


class Reader:
    """Tells the signs of texts to a network that knows these characters."""

    def __init__(self, chars: str):
        self.chars = chars
        self.numbers = {char: i for i, char in enumerate(chars, FIRST_KNOWN)}

    def number(self, char: str) -> int:
        other = HAN if is_han(char) else LETTER if char.isalpha() else SIGN
        return self.numbers.get(char, other)

    def signs(self, text: Text) -> Signs:
        """For each character its number, its part, its case, and its words."""
        lower = small(text.text)
        length = len(lower)
        kinds, after, before = [0] * length, [0] * length, [0] * length
        for part in text.parts:
            number = (KINDS.index(part.kind) + 1) * 2
            kinds[part.start : part.end] = [number] * (part.end - part.start)
            kinds[part.start] = number - 1
        for i in range(length - 1):
            if is_han(lower[i]):
                after[i] = before[i + 1] = number_of(lower[i : i + 2])
        for word in WORD.finditer(lower):
            start, end = word.span()
            after[start:end] = [number_of(word.group())] * (end - start)
        cases = [int(char != own) for char, own in zip(text.text, lower)]
        return [self.number(char) for char in lower], kinds, cases, after, before
