"""Makes single files, through the cache: pictures, sheets, sounds and texts."""
import inspect
import io
import os
import pathlib
import subprocess

import make_sheet
from kit import synth
from PIL import Image

from . import SHIPPED
from .cache import digest

FONTS = SHIPPED / "fonts"


def _source(*files):
    return digest(*(pathlib.Path(file).read_bytes() for file in files))


class Press:
    def __init__(self, cache):
        self.cache = cache
        self.own_source = _source(__file__)
        self.fonts = _source(*sorted(FONTS.glob("*.ttf")))
        self.packer = _source(make_sheet.__file__)
        # Lettering must not depend on the fonts of the machine.
        settings = f"<fontconfig><dir>{FONTS}</dir><cachedir>{cache.folder / 'fonts'}</cachedir></fontconfig>"
        folder = cache.entry(digest(settings), lambda draft: (draft / "fonts.conf").write_text(settings))
        self.environment = dict(os.environ, FONTCONFIG_FILE=str(folder / "fonts.conf"))

    def picture(self, picture, density):
        """The PNG file of a picture."""
        document = picture.document().encode()

        def render(draft):
            png = subprocess.run(["rsvg-convert", "--zoom", str(density)], input=document, stdout=subprocess.PIPE,
                                 env=self.environment, check=True).stdout
            make_sheet.save(Image.open(io.BytesIO(png)).convert("RGBA"), draft / "picture.png", density)

        return self.cache.entry(digest(self.own_source, self.fonts, document, density), render) / "picture.png"

    def sheet(self, sheet, frames):
        """The property list and the picture of a sheet, from its frames' PNG files by name."""
        def pack(draft):
            make_sheet.write(draft / f"{sheet.name}.plist", {name: Image.open(file) for name, file in frames.items()},
                             sheet.density)

        key = digest(self.packer, sheet, sorted((name, file.parent.name) for name, file in frames.items()))
        return sorted(self.cache.entry(key, pack).iterdir())

    def sound(self, name, compose):
        """The MP3 file of a sound."""
        def encode(draft):
            subprocess.run(["lame", "--quiet", "-V", "3",
                            "-", draft / "sound.mp3"], input=synth.wave_file(compose()), check=True)

        score = _source(inspect.getsourcefile(compose), synth.__file__)
        return self.cache.entry(digest(self.own_source, score, name), encode) / "sound.mp3"

    def text(self, text):
        """The file of a text."""
        return self.cache.entry(digest("text", text), lambda draft: (draft / "text").write_text(text)) / "text"
