"""The colours of the game. All pictures use them, so that they look alike."""
from typing import NamedTuple


class Tone(NamedTuple):
    """The three shades of an object: its highlights, its surface, and its lower edge."""
    light: str
    face: str
    edge: str


INK = "#214444"
WHITE = "#ffffff"

ORANGE = Tone("#ffb566", "#ff8a1f", "#c9500a")  # play
VIOLET = Tone("#bf85ec", "#9b45d8", "#6b21a8")  # party
GREEN = Tone("#7fe3a2", "#2fbb62", "#1b8548")  # right, yes, buy
RED = Tone("#ff939b", "#f4515f", "#b52a3a")  # wrong, no
YELLOW = Tone("#fff3b0", "#ffda27", "#dd9a0c")
GOLD = Tone("#ffe270", "#f4b427", "#c97a06")
BLUE = Tone("#7fd8ff", "#2f9be8", "#1c68ad")
PINK = Tone("#ffc4d6", "#ff7aa8", "#cf4679")
TEAL = Tone("#3aa59a", "#2b7d78", "#1c5a58")
NIGHT = Tone("#2f5f5e", INK, "#142d2e")
CREAM = Tone("#fffdf5", "#fff6dc", "#dccb98")
PAPER = Tone(WHITE, "#fffdf5", "#cfc7a2")
BROWN = Tone("#c98a4b", "#a2622b", "#6e3d17")
GREY = Tone("#cfd8d6", "#9fb0ad", "#728582")
TINTED = Tone(WHITE, WHITE, "#c4c4c4")  # for pictures that the game colours


def mix(first, second, share):
    """Returns a mixture of two colours. `share` is the amount of the second one, from 0 to 1."""
    ends = [[int(colour[at:at + 2], 16) for at in (1, 3, 5)] for colour in (first, second)]
    return "#" + "".join(f"{round(a + (b - a) * share):02x}" for a, b in zip(*ends))
