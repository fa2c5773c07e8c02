"""Everything that the modules with pictures need: `from kit import *`."""
from .catalog import (BITMAP_FONTS, FILE, GAMEPLAY, LOBBY, LOW_RES, PARTICLES, PARTY, PRACTICE, RESULTS, STARTUP, STORE,
                      Sheet, add, add_frames, add_text)
from .faces import PEOPLE, Person, face, silhouette
from .icons import glyph, icon, sticker
from .mascot import owl, owl_face, owl_head, owl_wing
from .palette import *
from .shapes import *
from .svg import *
from .things import *
