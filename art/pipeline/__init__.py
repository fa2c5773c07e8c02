"""Makes the files that the modules in art/ have added to the catalog."""
import pathlib

ART = pathlib.Path(__file__).resolve().parents[1]
PROJECT = ART.parent
STATIC_ASSETS = PROJECT / "assets"
