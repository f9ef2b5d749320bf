"""Builds the programs that paint portraits, and lays portraits together as the game shows them."""
import subprocess
import threading
from pathlib import Path

from PIL import Image, ImageDraw

ROOT = Path(__file__).resolve().parents[2]
SPRITES = ROOT / "assets/sprites"
SIZES = (300, 120, 48)  # the hero window, a card, a march on the map
GAP = 8

_kit = threading.Lock()


def program(name, threads=2):
    """The program that paints the portrait of this name."""
    with _kit:
        _make("shared", threads)
    _make(f"build/art/{name}", threads)
    return ROOT / "build/art" / name


def _make(target, threads):
    done = subprocess.run(["make", "-f", "art/kit/portrait/Makefile", f"-j{threads}", target], cwd=ROOT, capture_output=True, text=True)
    if done.returncode != 0:
        raise RuntimeError(done.stderr)


def in_ring(face, side):
    """A face as the game frames it: a disc of 0.74 of the side behind its ring."""
    scale = 4
    disc = round(side * 0.74)
    mask = Image.new("L", (disc * scale, disc * scale))
    ImageDraw.Draw(mask).ellipse((0, 0, disc * scale - 1, disc * scale - 1), fill=255)
    framed = Image.new("RGBA", (side, side))
    corner = (side - disc) // 2
    framed.paste(face.resize((disc, disc), Image.LANCZOS), (corner, corner), mask.resize((disc, disc), Image.LANCZOS))
    ring = Image.open(SPRITES / "ui/portrait_ring.png").convert("RGBA").resize((side, side), Image.LANCZOS)
    framed.alpha_composite(ring)
    return framed


def sheet(faces, columns=5):
    """Each face in its ring, at all the sizes at which the game shows it."""
    wide, high = SIZES[0] + SIZES[1] + 2 * GAP, SIZES[0] + GAP
    rows = -(-len(faces) // columns)
    image = Image.new("RGBA", (min(columns, len(faces)) * wide, rows * high), (46, 54, 72, 255))
    for i, face in enumerate(faces):
        x, y = i % columns * wide, i // columns * high
        for size, place in zip(SIZES, ((0, 0), (SIZES[0] + GAP, 0), (SIZES[0] + GAP, SIZES[1] + GAP))):
            image.alpha_composite(in_ring(face, size), (x + place[0], y + place[1]))
    return image.convert("RGB")
