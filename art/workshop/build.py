"""Brings a build's folders up to date with the modules in art/ and the files in assets/."""
import fcntl
import importlib
import json
import os
import shutil
from concurrent.futures import ThreadPoolExecutor

from kit import catalog

from . import ART, SHIPPED
from .press import Press

RECORD = "art.json"  # where each file of the last build came from


def read_modules():
    for module in sorted(ART.glob("*.py")):
        importlib.import_module(module.stem)


def _made_files(press, pictures, sounds, films, texts):
    """The files in the cache, by their paths in the build."""
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        heard = {path: pool.submit(press.sound, path, compose) for path, compose in sounds.items()}
        shot = {path: pool.submit(press.film, path, *film) for path, film in films.items()}
        drawn = {place: {name: pool.submit(press.picture, picture, place.density) for name, picture in listed.items()}
                 for place, listed in pictures.items()}
        files, sheets = {path: press.text(text) for path, text in texts.items()}, []
        for place, jobs in drawn.items():
            results = {name: job.result() for name, job in jobs.items()}
            if isinstance(place, catalog.Sheet):
                sheets.append(pool.submit(press.sheet, place, results))
            else:
                files.update({f"{place.path}/{name}": file for name, file in results.items()})
        files.update({f"assets/spritesheets/{file.name}": file for job in sheets for file in job.result()})
        files.update({path: job.result() for path, job in (heard | shot).items()})
    return files


def _put(source, target):
    """A running game sees the old file or the new one, never half of it."""
    target.parent.mkdir(parents=True, exist_ok=True)
    draft = target.with_name(target.name + ".new")
    draft.unlink(missing_ok=True)
    if source.is_relative_to(SHIPPED):
        draft.symlink_to(source)
    else:
        shutil.copyfile(source, draft)
    draft.replace(target)


def _read_record(file):
    try:
        return json.loads(file.read_text())
    except (FileNotFoundError, ValueError):
        return {}


def build(folder, cache, pictures, sounds, films, texts):
    """Returns the paths that were written anew."""
    folder.mkdir(parents=True, exist_ok=True)
    with open(folder / "art.lock", "w") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        files = _made_files(Press(cache), pictures, sounds, films, texts)
        for file in SHIPPED.rglob("*"):
            if file.is_file() and files.setdefault(f"assets/{file.relative_to(SHIPPED)}", file) != file:
                raise ValueError(f"{file} is both shipped and drawn")

        before = _read_record(folder / RECORD)
        for path in before.keys() - files.keys():
            (folder / path).unlink(missing_ok=True)
        changed = [path for path, source in files.items()
                   if before.get(path) != str(source) or not (folder / path).exists()]
        for path in changed:
            _put(files[path], folder / path)
        (folder / RECORD).write_text(json.dumps({path: str(source) for path, source in files.items()}, indent=0))
    cache.forget_unused()
    return changed
