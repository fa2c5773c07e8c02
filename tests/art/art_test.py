"""Tests the build of pictures and sounds with small catalogs, and the assets that it has made for the game."""
import io
import pathlib
import plistlib
import tempfile
import unittest
import wave
from concurrent.futures import ThreadPoolExecutor

import numpy as np
from PIL import Image

import make_sheet
from kit import BLUE, FILE, GREEN, PRACTICE, RED, Picture, Sheet, button, catalog, rect, synth, word_button
from pipeline import PROJECT, build
from pipeline.cache import Cache

ASSETS = PROJECT / "build/assets"
SHEET = Sheet("things")


def frames_of(plist):
    """Returns the frames of a sprite sheet by name, cut out as the engine does it."""
    listed = plistlib.loads(plist.read_bytes())
    with Image.open(plist.with_name(listed["texture"])) as texture:
        density = make_sheet.pixel_density(texture)
        return {
            name:
            texture.crop([density * side for side in (at["x"], at["y"], at["x"] + at["width"], at["y"] + at["height"])])
            for name, at in listed["frames"].items()
        }


class ArtBuildTest(unittest.TestCase):
    def setUp(self):
        self.scratch = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.folder = self.scratch / "build"
        self.pictures = {
            SHEET: { "yes.png": word_button(91, 41, GREEN, "YES"), "no.png": button(50, 60, RED),
                    "twin.png": button(50, 60, RED) },
            FILE: { "yes.png": word_button(91, 41, GREEN, "YES") },
            PRACTICE: { "flag.png": button(30, 20, BLUE) },
        }

    def build(self, folder=None):
        return build.build(folder or self.folder, Cache(self.scratch / "cache"), self.pictures, {}, {}, {})

    def open(self, path):
        return self.enterContext(Image.open(self.folder / path))

    def test_game_pictures_have_two_pixels_per_point_and_server_pictures_one(self):
        self.build()
        loose, served = self.open("assets/yes.png"), self.open("practice/flag.png")
        self.assertEqual((loose.size, make_sheet.pixel_density(loose)), ((182, 82), 2))
        self.assertEqual((served.size, make_sheet.pixel_density(served)), ((30, 20), 1))
        frames = frames_of(self.folder / "assets/spritesheets/things.plist")
        self.assertEqual(frames["yes.png"].tobytes(), loose.tobytes())
        self.assertEqual(frames["twin.png"].size, (100, 120))
        self.assertTrue((self.folder / "assets/deployment.ini").is_file())

    def test_a_build_writes_only_changed_or_missing_files_and_removes_unlisted_ones(self):
        self.build()
        self.assertEqual(self.build(), [])
        self.pictures[SHEET]["no.png"] = button(50, 60, BLUE)
        del self.pictures[PRACTICE]
        (self.folder / "assets/yes.png").unlink()
        self.assertCountEqual(self.build(), ["assets/spritesheets/things.plist", "assets/spritesheets/things.png",
                                             "assets/yes.png"])
        self.assertFalse((self.folder / "practice/flag.png").exists())

    def test_concurrent_builds_can_share_a_cache_and_a_folder(self):
        folders = [self.folder, self.folder, self.scratch / "second", self.scratch / "third"]
        with ThreadPoolExecutor(len(folders)) as pool:
            list(pool.map(self.build, folders))
        for folder in folders:
            self.assertEqual(frames_of(folder / "assets/spritesheets/things.plist")["yes.png"].tobytes(),
                             self.open("assets/yes.png").tobytes())

    def test_frames_of_any_size_do_not_overlap_and_repeat_their_border(self):
        colours = {f"{index}.png": (index * 6, 255 - index * 6, 0, 255) for index in range(40)}
        self.pictures = {
            SHEET: { name: Picture(3 + index * 7 % 45, 2 + index * 11 % 38, rect(0, 0, 99, 99, f"rgb{colour[:3]}"))
                    for index, (name, colour) in enumerate(colours.items()) }
        }
        self.build()
        texture = self.open("assets/spritesheets/things.png")
        for name, at in plistlib.loads(
            (self.folder / "assets/spritesheets/things.plist").read_bytes())["frames"].items():
            wider = (at["x"] - 2, at["y"] - 2, at["x"] + at["width"] + 2, at["y"] + at["height"] + 2)
            self.assertEqual([colour
                              for _, colour in texture.crop([2 * side for side in wider]).getcolors()], [colours[name]])


class GameAssetsTest(unittest.TestCase):
    @classmethod
    def setUpClass(cls):
        build.import_modules()
        cls.sounds = {}
        for name, compose in catalog.sounds.items():
            with wave.open(io.BytesIO(synth.wave_file(compose()))) as file:
                cls.sounds[name.rpartition("/")[2].removeprefix("YQ_SD_").removesuffix(".mp3")] = np.frombuffer(
                    file.readframes(file.getnframes()), "<i2") / 32768

    def test_a_frame_cannot_be_in_two_sheets(self):
        with self.assertRaises(ValueError):
            catalog.add("coins", button(10, 10, RED), SHEET)

    def test_sprite_sheets_need_less_than_128_megabytes_of_memory(self):
        sizes = [self.enterContext(Image.open(file)).size for file in ASSETS.glob("spritesheets/*.png")]
        self.assertTrue(sizes)
        self.assertLess(sum(4 * width * height for width, height in sizes), 128 << 20)

    def test_scrolling_backgrounds_repeat_without_a_visible_seam(self):
        strips = {"clouds.png": self.enterContext(Image.open(ASSETS / "clouds.png"))}
        for sheet in (catalog.STARTUP, catalog.LOW_RES):
            strips |= frames_of(ASSETS / f"spritesheets/{sheet.name}.plist")
        for name in ("clouds.png", "house_middle_layer_1.png", "house_middle_layer_2.png"):
            with self.subTest(name):
                cover = np.asarray(strips[name].getchannel("A"), float)
                self.assertLess(np.abs(cover[:, 0] - cover[:, -1]).mean(), 2)

    def test_bitmap_font_has_every_letter_inside_its_box(self):
        heading, *lines = (ASSETS / "fonts/ArialBlack.fnt").read_text().splitlines()
        picture = self.enterContext(Image.open(ASSETS / "fonts" / heading.split()[0]))
        self.assertEqual(make_sheet.pixel_density(picture), 2)
        ink = np.asarray(picture.getchannel("A")) > 127
        self.assertEqual("".join(line[0] for line in lines), "YARVEL")
        for line in lines:
            x, y, width, height, _ = (2 * int(number) for number in line.split()[1:])
            self.assertGreater(ink[y:y + height, x:x + width].mean(), .25, line)
            ink[y:y + height, x:x + width] = False
        self.assertFalse(ink.any())

    def test_sounds_are_equally_loud_and_neither_clip_nor_click(self):
        for name, samples in self.sounds.items():
            with self.subTest(name):
                self.assertAlmostEqual(synth.loudness(samples), synth.LOUDNESS, delta=1)
                self.assertLess(np.abs(samples).max(), .9)
                self.assertLess(np.abs(samples[[0, 1, -2, -1]]).max(), .002)

    def test_question_music_lasts_until_the_game_repeats_it(self):
        self.assertEqual(len(self.sounds["Questionnaire_Music_Score_v5"]), 8 * synth.RATE)

    def test_sounds_of_success_are_an_octave_higher_than_those_of_failure(self):
        def pitch(name):
            power = np.abs(np.fft.rfft(self.sounds[name])) ** 2
            return np.average(np.fft.rfftfreq(len(self.sounds[name]), 1 / synth.RATE), weights=power)

        for good, bad in (("Questionnaire_CorrectAnswer_v3", "Questionnaire_WrongAnswer_v3"),
                          ("UI_Win_v3", "UI_Loose_v3"), ("Questionnaire_Like_v3", "Questionnaire_Dislike_v3")):
            self.assertGreater(pitch(good), 2 * pitch(bad), good)


if __name__ == "__main__":
    unittest.main()
