"""Finished files, kept under a digest of all that went into them. Any number of builds may share one cache."""
import hashlib
import os
import pathlib
import shutil
import tempfile
import time

KEPT_SECONDS = 14 * 24 * 3600


def digest(*ingredients):
    result = hashlib.sha256()
    for ingredient in ingredients:
        result.update(ingredient if isinstance(ingredient, bytes) else repr(ingredient).encode())
    return result.hexdigest()[:32]


def usual_folder(build):
    """The user's cache folder, so that a second checkout draws nothing again; else one in the build."""
    folder = pathlib.Path(os.environ.get("XDG_CACHE_HOME") or os.path.expanduser("~/.cache")) / "quiz-art"
    try:
        folder.mkdir(parents=True, exist_ok=True)
    except OSError:
        pass
    return folder if os.access(folder, os.W_OK) else build / "art-cache"


class Cache:
    def __init__(self, folder):
        self.folder = folder
        folder.mkdir(parents=True, exist_ok=True)

    def entry(self, key, fill):
        """The folder of that key. If there is none, `fill` writes one, which others see only once it is whole."""
        entry = self.folder / key
        try:
            os.utime(entry)
            return entry
        except FileNotFoundError:
            pass
        with tempfile.TemporaryDirectory(dir=self.folder) as scratch:
            draft = pathlib.Path(scratch) / key
            draft.mkdir()
            fill(draft)
            try:
                draft.rename(entry)
            except OSError:
                if not entry.is_dir():  # otherwise another build was quicker
                    raise
        return entry

    def forget_unused(self):
        for entry in self.folder.iterdir():
            try:
                if entry.stat().st_mtime < time.time() - KEPT_SECONDS:
                    shutil.rmtree(entry, ignore_errors=True)
            except FileNotFoundError:
                pass
