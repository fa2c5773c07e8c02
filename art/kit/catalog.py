"""The list of all that is to be made, and the places where it can go."""
from typing import NamedTuple


class Sheet(NamedTuple):
    name: str
    density: int = 2


class Folder(NamedTuple):
    """Loose files, in a folder below the build's."""
    path: str
    density: int = 2


FILE = Folder("assets")
BITMAP_FONTS = Folder("assets/fonts")
PARTICLES = Folder("assets/particleeffects")
SOUNDS = Folder("assets/sounds")
PRACTICE = Folder("practice", density=1)  # served by the practice server, never shipped

# The first two are loaded before anything is shown, the others while the splash screen stands.
STARTUP = Sheet("Yarvel_Parallax_Items")
LOW_RES = Sheet("Yarvel_Clouds_Title", density=1)  # for what is large and has no fine lines
GAMEPLAY = Sheet("Yarvel_GamePlay_Items")
PARTY = Sheet("Yarvel_Party_Items")
STORE = Sheet("Yarvel_Energy_Items")
LOBBY = Sheet("Yarvel_Lobby_Screen")
RESULTS = Sheet("Yarvel_LevelUp_Items")

FRAMES_PER_SECOND = 15

pictures = {}  # by place and file name
sounds = {}  # by path in the build: the function that makes the samples
films = {}  # by path in the build: the functions that draw its frames and make its samples
texts = {}  # by path in the build


def add(name, picture, *destinations):
    """Lists a picture as NAME.png in each of the places."""
    file = f"{name}.png"
    for destination in destinations:
        is_sheet = isinstance(destination, Sheet)
        conflicting = [other for other in pictures if isinstance(other, Sheet)] if is_sheet else [destination]
        if any(file in pictures.get(other, ()) for other in conflicting):
            raise ValueError(f"{file} is drawn twice")
        pictures.setdefault(destination, {})[file] = picture


def add_frames(stem, frames, *destinations):
    """Lists the frames of an animation as STEM1.png, STEM2.png and so on."""
    for number, picture in enumerate(frames, 1):
        add(f"{stem}{number}", picture, *destinations)


def add_sound(name, compose, destination=SOUNDS):
    """Lists NAME.mp3. The function that composes it is called only when its module has changed."""
    sounds[f"{destination.path}/{name}.mp3"] = compose


def add_film(name, draw, compose, destination):
    """Lists NAME.webm. `draw` makes all its pictures, FRAMES_PER_SECOND of them."""
    films[f"{destination.path}/{name}.webm"] = draw, compose


def add_text(file, text, destination):
    """Lists a text file that goes with a picture."""
    texts[f"{destination.path}/{file}"] = text
