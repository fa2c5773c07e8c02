"""The lists of all pictures, sounds, films and texts to make, and their possible destinations."""
from typing import NamedTuple


class Sheet(NamedTuple):
    """A sprite sheet, which contains many pictures. `density` is the number of pixels to a point."""
    name: str
    density: int = 2


class Folder(NamedTuple):
    """A folder for separate files, below the build folder."""
    path: str
    density: int = 2


FILE = Folder("assets")
BITMAP_FONTS = Folder("assets/fonts")
PARTICLES = Folder("assets/particleeffects")
SOUNDS = Folder("assets/sounds")
PRACTICE = Folder("practice", density=1)  # sent by the practice server, not part of the game

# The game loads the first two sheets before its first frame, and the others while it shows the splash screen.
STARTUP = Sheet("Yarvel_Parallax_Items")
LOW_RES = Sheet("Yarvel_Clouds_Title", density=1)  # for large pictures without fine lines
GAMEPLAY = Sheet("Yarvel_GamePlay_Items")
PARTY = Sheet("Yarvel_Party_Items")
STORE = Sheet("Yarvel_Energy_Items")
LOBBY = Sheet("Yarvel_Lobby_Screen")
RESULTS = Sheet("Yarvel_LevelUp_Items")

FRAMES_PER_SECOND = 15

pictures = {}  # destination -> file name -> picture
sounds = {}  # path in the build folder -> function that returns the samples
films = {}  # path in the build folder -> function that returns the frames, function that returns the samples
texts = {}  # path in the build folder -> text


def add(name, picture, *destinations):
    """Adds a picture as NAME.png to each of the destinations."""
    file = f"{name}.png"
    for destination in destinations:
        is_sheet = isinstance(destination, Sheet)
        conflicting = [other for other in pictures if isinstance(other, Sheet)] if is_sheet else [destination]
        if any(file in pictures.get(other, ()) for other in conflicting):
            raise ValueError(f"{file} is defined twice for the same destination")
        pictures.setdefault(destination, {})[file] = picture


def add_frames(stem, frames, *destinations):
    """Adds the frames of an animation as STEM1.png, STEM2.png and so on."""
    for number, picture in enumerate(frames, 1):
        add(f"{stem}{number}", picture, *destinations)


def add_sound(name, compose, destination=SOUNDS):
    """Adds the sound NAME.mp3. `compose` is called only when its module has changed."""
    sounds[f"{destination.path}/{name}.mp3"] = compose


def add_film(name, draw, compose, destination):
    """Adds the film NAME.webm. `draw` returns all frames, with FRAMES_PER_SECOND for each second."""
    films[f"{destination.path}/{name}.webm"] = draw, compose


def add_text(file, text, destination):
    """Adds a text file that describes a picture."""
    texts[f"{destination.path}/{file}"] = text
