"""Makes pictures, sprite sheets, sounds, films and texts, unless they are in the cache."""
import inspect
import io
import os
import pathlib
import subprocess
from concurrent.futures import ThreadPoolExecutor
from html import escape

import make_sheet
from kit import catalog, synth
from PIL import Image

from . import STATIC_ASSETS
from .cache import digest

FONTS = STATIC_ASSETS / "fonts"


def _digest_of(*files):
    return digest(*(pathlib.Path(file).read_bytes() for file in files))


class Renderer:
    def __init__(self, cache):
        self.cache = cache
        self.own_digest = _digest_of(__file__)
        self.fonts_digest = _digest_of(*sorted(FONTS.glob("*.ttf")))
        self.packer_digest = _digest_of(make_sheet.__file__)
        # Uses only the fonts of the game, so that the pictures are the same on all machines.
        fonts, font_cache = escape(str(FONTS)), escape(str(cache.folder / "fonts"))
        settings = f"<fontconfig><dir>{fonts}</dir><cachedir>{font_cache}</cachedir></fontconfig>"
        folder = cache.get_or_create(digest(settings), lambda draft: (draft / "fonts.conf").write_text(settings))
        self.environment = dict(os.environ, FONTCONFIG_FILE=str(folder / "fonts.conf"))

    def picture(self, picture, density):
        """Returns the PNG file of a picture."""
        document = picture.document().encode()

        def render(draft):
            make_sheet.save_png(self._render(document, density).convert("RGBA"), draft / "picture.png", density)

        key = digest(self.own_digest, self.fonts_digest, document, density)
        return self.cache.get_or_create(key, render) / "picture.png"

    def _render(self, document, density=1):
        png = subprocess.run(["rsvg-convert", "--zoom", str(density)], input=document, stdout=subprocess.PIPE,
                             env=self.environment, check=True).stdout
        return Image.open(io.BytesIO(png))

    def sheet(self, sheet, frames):
        """Returns the property list and the picture of a sprite sheet. `frames` has the PNG files by name."""
        def pack(draft):
            pictures = {name: Image.open(file) for name, file in frames.items()}
            make_sheet.write_sheet(draft / f"{sheet.name}.plist", pictures, sheet.density)

        key = digest(self.packer_digest, sheet, sorted((name, file.parent.name) for name, file in frames.items()))
        return sorted(self.cache.get_or_create(key, pack).iterdir())

    def sound(self, name, compose):
        """Returns the MP3 file of a sound."""
        def encode(draft):
            subprocess.run(["lame", "--quiet", "-V", "3",
                            "-", draft / "sound.mp3"], input=synth.wave_file(compose()), check=True)

        source_digest = _digest_of(inspect.getsourcefile(compose), synth.__file__)
        return self.cache.get_or_create(digest(self.own_digest, source_digest, name), encode) / "sound.mp3"

    def film(self, name, draw, compose):
        """Returns the WebM file of a film."""
        documents = [frame.document().encode() for frame in draw()]

        def encode(draft):
            with ThreadPoolExecutor(os.cpu_count()) as pool:
                rendered = dict(zip(set(documents), pool.map(self._render, set(documents))))
            frames = [rendered[document].convert("RGB") for document in documents]
            width, height = frames[0].size
            sound = draft / "sound.wav"
            sound.write_bytes(synth.wave_file(compose()))
            subprocess.run(["gst-launch-1.0", "--quiet", "webmmux", "name=film", "!", "filesink",
                            f"location={draft / 'film.webm'}",
                            "fdsrc", "!", "rawvideoparse", "format=rgb", f"width={width}", f"height={height}",
                            f"framerate={catalog.FRAMES_PER_SECOND}/1", "!", "videoconvert", "!",
                            "vp8enc", "deadline=1", "end-usage=cq", "cq-level=12", "target-bitrate=600000", "!",
                            "film.",
                            "filesrc", f"location={sound}", "!", "wavparse", "!", "audioconvert", "!",
                            "vorbisenc", "!", "film."],
                           input=b"".join(frame.tobytes() for frame in frames), check=True)
            sound.unlink()

        source_digest = _digest_of(inspect.getsourcefile(compose), synth.__file__)
        key = digest(self.own_digest, self.fonts_digest, documents, source_digest, name)
        return self.cache.get_or_create(key, encode) / "film.webm"

    def text(self, text):
        """Returns a file that contains the text."""
        return self.cache.get_or_create(digest("text", text), lambda draft: (draft / "text").write_text(text)) / "text"
