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
FIRST = Sheet("Yarvel_Parallax_Items")
SOFT = Sheet("Yarvel_Clouds_Title", density=1)  # for what is large and has no fine lines
GAMEPLAY = Sheet("Yarvel_GamePlay_Items")
PARTY = Sheet("Yarvel_Party_Items")
STORE = Sheet("Yarvel_Energy_Items")
LOBBY = Sheet("Yarvel_Lobby_Screen")
RESULTS = Sheet("Yarvel_LevelUp_Items")

FRAMES_A_SECOND = 15

pictures = {}  # by place and file name
sounds = {}  # by path in the build: the function that makes the samples
films = {}  # by path in the build: the functions that draw its frames and make its samples
texts = {}  # by path in the build


def add(name, picture, *places):
    """Lists a picture as NAME.png in each of the places."""
    file = f"{name}.png"
    for place in places:
        rivals = [other for other in pictures if isinstance(other, Sheet)] if isinstance(place, Sheet) else [place]
        if any(file in pictures.get(rival, ()) for rival in rivals):
            raise ValueError(f"{file} is drawn twice")
        pictures.setdefault(place, {})[file] = picture


def add_frames(stem, frames, *places):
    """Lists the frames of an animation as STEM1.png, STEM2.png and so on."""
    for number, picture in enumerate(frames, 1):
        add(f"{stem}{number}", picture, *places)


def add_sound(name, compose, place=SOUNDS):
    """Lists NAME.mp3. The function that composes it is called only when its module has changed."""
    sounds[f"{place.path}/{name}.mp3"] = compose


def add_film(name, draw, compose, place):
    """Lists NAME.webm. `draw` makes all its pictures, FRAMES_A_SECOND of them."""
    films[f"{place.path}/{name}.webm"] = draw, compose


def add_text(file, text, place):
    """Lists a text file that goes with a picture."""
    texts[f"{place.path}/{file}"] = text
