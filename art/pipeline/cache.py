"""Stores finished files under a digest of everything that they were made from. Several builds can share one cache."""
import hashlib
import os
import pathlib
import shutil
import tempfile
import time

MAX_UNUSED_SECONDS = 14 * 24 * 3600


def digest(*parts):
    result = hashlib.sha256()
    for part in parts:
        result.update(part if isinstance(part, bytes) else repr(part).encode())
    return result.hexdigest()[:32]


def default_folder(build):
    """Returns a folder that all checkouts of the user share. If it is not writable, returns one in the build folder."""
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

    def get_or_create(self, key, create):
        """Returns the folder with the files for a key. If there is none, `create` writes the files into a new folder.

        Other builds see the new folder only when it is complete.
        """
        entry = self.folder / key
        try:
            os.utime(entry)
            return entry
        except FileNotFoundError:
            pass
        with tempfile.TemporaryDirectory(dir=self.folder) as scratch:
            draft = pathlib.Path(scratch) / key
            draft.mkdir()
            create(draft)
            try:
                draft.rename(entry)
            except OSError:
                if not entry.is_dir():  # otherwise another build has created the same folder
                    raise
        return entry

    def remove_unused(self):
        for entry in self.folder.iterdir():
            try:
                if entry.stat().st_mtime < time.time() - MAX_UNUSED_SECONDS:
                    shutil.rmtree(entry, ignore_errors=True)
            except FileNotFoundError:
                pass
