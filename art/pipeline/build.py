"""Updates the assets in a build folder from the modules in art/ and the files in assets/."""
import fcntl
import importlib
import json
import os
import shutil
from concurrent.futures import ThreadPoolExecutor

from kit import catalog

from . import ART, STATIC_ASSETS
from .renderer import Renderer

MANIFEST = "art.json"  # maps each file of the last build to its source


def import_modules():
    for module in sorted(ART.glob("*.py")):
        importlib.import_module(module.stem)


def _render_files(renderer, pictures, sounds, films, texts):
    """Makes all files, and returns their paths in the cache by their paths in the build folder."""
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        sound_jobs = {path: pool.submit(renderer.sound, path, compose) for path, compose in sounds.items()}
        film_jobs = {path: pool.submit(renderer.film, path, *film) for path, film in films.items()}
        picture_jobs = {destination: {name: pool.submit(renderer.picture, picture, destination.density)
                                      for name, picture in named_pictures.items()}
                        for destination, named_pictures in pictures.items()}
        files, sheets = {path: renderer.text(text) for path, text in texts.items()}, []
        for destination, jobs in picture_jobs.items():
            results = {name: job.result() for name, job in jobs.items()}
            if isinstance(destination, catalog.Sheet):
                sheets.append(pool.submit(renderer.sheet, destination, results))
            else:
                files.update({f"{destination.path}/{name}": file for name, file in results.items()})
        files.update({f"assets/spritesheets/{file.name}": file for job in sheets for file in job.result()})
        files.update({path: job.result() for path, job in (sound_jobs | film_jobs).items()})
    return files


def _replace_file(source, target):
    """Replaces the file in one step, so that a running game never reads an incomplete one."""
    target.parent.mkdir(parents=True, exist_ok=True)
    draft = target.with_name(target.name + ".new")
    draft.unlink(missing_ok=True)
    if source.is_relative_to(STATIC_ASSETS):
        draft.symlink_to(source)
    else:
        shutil.copyfile(source, draft)
    draft.replace(target)


def _read_manifest(file):
    try:
        return json.loads(file.read_text())
    except (FileNotFoundError, ValueError):
        return {}


def build(folder, cache, pictures, sounds, films, texts):
    """Updates the build folder, and returns the paths of all files that were written."""
    folder.mkdir(parents=True, exist_ok=True)
    with open(folder / "art.lock", "w") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        files = _render_files(Renderer(cache), pictures, sounds, films, texts)
        for file in STATIC_ASSETS.rglob("*"):
            if file.is_file() and files.setdefault(f"assets/{file.relative_to(STATIC_ASSETS)}", file) != file:
                raise ValueError(f"{file} has the same name as a generated file")

        previous = _read_manifest(folder / MANIFEST)
        for path in previous.keys() - files.keys():
            (folder / path).unlink(missing_ok=True)
        changed = [path for path, source in files.items()
                   if previous.get(path) != str(source) or not (folder / path).exists()]
        for path in changed:
            _replace_file(files[path], folder / path)
        (folder / MANIFEST).write_text(json.dumps({path: str(source) for path, source in files.items()}, indent=0))
    cache.remove_unused()
    return changed
