"""Turns what the modules have listed into files."""
import pathlib

ART = pathlib.Path(__file__).resolve().parents[1]
PROJECT = ART.parent
STATIC_ASSETS = PROJECT / "assets"
