"""The look of every icon and skin: flat shapes become lit relief in gold, steel, cloth.

    art = Relief()                                  # 128 x 128 units and pixels
    art.add("gold round 6", "M64 8L80 46z")         # from back to front
    art.save()

The words say what a part is made of and how its edge falls off:

    material    a name from MATERIALS in _surface.py
    form        round  rounded edge, flat top       bevel  chiselled edge, flat top
                puff   swollen all over             flat   no relief
    number      how far the edge reaches inwards; for puff, how high it swells
    low         lies in the surface below: it throws no shadow and has no line around it
    soft        throws a shadow, but has no line around it
    even        as light at the top as at the bottom, for what will be stretched
"""
import io
import subprocess
import sys

import numpy as np
from PIL import Image, ImageFilter

from _surface import FORMS, MATERIALS, blur, grown, shade, surface

OVERSAMPLE = 4
INK = np.array([0x1b, 0x10, 0x12], np.float32) / 255.0


class Relief:
    """One picture. Shapes are SVG: path data, or whole elements."""

    def __init__(self, width=128, height=128, outline=4.0, zoom=1):
        self.size = (width, height)
        self.outline = outline
        self.zoom = zoom
        self.parts = []
        self.defs = ""

    def add(self, words, shape, move=""):
        """A part of some material; move is an SVG transform."""
        self.parts.append((words.split(), self._element(shape, move)))

    def paint(self, colour, shape, move="", opacity=1):
        """Flat colour on what lies below, never beside it."""
        self.parts.append(([], f'<g fill="{colour}" fill-opacity="{opacity}">{self._element(shape, move)}</g>'))

    def draw(self, colour, width, path, move="", opacity=1, dash="none"):
        """Lines on what lies below. Dashes have blunt ends."""
        ends = "round" if dash == "none" else "butt"
        style = f'fill="none" stroke="{colour}" stroke-width="{width}" stroke-opacity="{opacity}" stroke-linecap="{ends}" stroke-dasharray="{dash}"'
        self.parts.append(([], f"<g {style}>{self._element(path, move)}</g>"))

    def save(self, stretched=False):
        self.render().save(sys.argv[1])
        if stretched:
            # Few colours from the start: mixing them from dots later would show as streaks.
            subprocess.run(["pngquant", "--nofs", "--speed=1", "--force", "--output", sys.argv[1], "220", sys.argv[1]], check=True)

    def render(self):
        scale = self.zoom * OVERSAMPLE
        canvas = Canvas((self.size[1] * scale, self.size[0] * scale), scale)
        for (words, _), picture in zip(self.parts, self._drawn(scale)):
            if words:
                canvas.add(picture[..., 3], words)
            else:
                canvas.paint(picture)
        if self.outline:
            canvas.surround(self.outline)
        picture = shrunk(canvas, (self.size[0] * self.zoom, self.size[1] * self.zoom))
        return picture.filter(ImageFilter.UnsharpMask(0.6, 60, 0))

    @staticmethod
    def _element(shape, move):
        element = shape if shape.startswith("<") else f'<path d="{shape}"/>'
        return f'<g transform="{move}">{element}</g>' if move else element

    def _drawn(self, scale):
        """Every part drawn alone, as straight colour and opacity. One sheet for all saves most of the time."""
        width, height = self.size
        columns = int(np.ceil(np.sqrt(len(self.parts))))
        places = [(i % columns, i // columns) for i in range(len(self.parts))]
        rows = places[-1][1] + 1
        cells = "".join(f'<svg x="{x * width}" y="{y * height}" width="{width}" height="{height}">{part}</svg>'
                        for (x, y), (_, part) in zip(places, self.parts))
        sheet = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{columns * width * scale}" height="{rows * height * scale}" '
                 f'viewBox="0 0 {columns * width} {rows * height}"><defs>{self.defs}</defs>{cells}</svg>')
        png = subprocess.run(["rsvg-convert", "--unlimited"], input=sheet.encode(), stdout=subprocess.PIPE, check=True).stdout
        pixels = np.asarray(Image.open(io.BytesIO(png)).convert("RGBA"))
        width, height = width * scale, height * scale
        for x, y in places:
            yield pixels[y * height:(y + 1) * height, x * width:(x + 1) * width].astype(np.float32) / 255.0


class Canvas:
    """The picture while it grows, several times as large as it will be."""

    def __init__(self, shape, scale):
        self.colour = np.zeros(shape + (3,), dtype=np.float32)
        self.alpha = np.zeros(shape, dtype=np.float32)
        self.scale = scale

    def paint(self, picture):
        cover(self.colour, picture[..., :3], picture[..., 3] * (self.alpha > 0))

    def add(self, mask, words):
        scale = self.scale
        material = next(MATERIALS[word] for word in words if word in MATERIALS)
        form = next((word for word in words if word in FORMS), "round")
        width = next((float(word) for word in words if word[0].isdigit()), 4.0)
        place = around(mask, 8 * scale)
        mask, below = mask[place], self.colour[place]
        if "low" not in words:
            shadow = blur(np.roll(mask, (round(2.2 * scale), round(1.2 * scale)), (0, 1)), 1.8 * scale)
            cover(below, INK * 0.6, 0.62 * shadow * (1.0 - mask))
            if "soft" not in words:
                cover(below, INK * 0.6, 0.9 * grown(mask, 1.3 * scale) * (1.0 - mask))
        cover(below, shade(mask, material, surface(mask, form, width, scale), 0.0 if "even" in words else 0.3), mask)
        self.alpha[place] = np.maximum(self.alpha[place], mask)

    def surround(self, width):
        """The dark outline that holds the picture together on any ground."""
        rim = grown(self.alpha, width * self.scale)
        self.colour = INK + (self.colour - INK) * (self.alpha / np.maximum(rim, 1e-6))[..., None]
        self.alpha = rim


def around(mask, margin):
    """The part of the canvas that a shape and its shadow touch."""
    spans = []
    for axis in (1, 0):
        filled = np.nonzero(mask.any(axis=axis))[0]
        spans.append(slice(max(filled[0] - margin, 0), filled[-1] + margin))
    return tuple(spans)


def cover(below, colour, amount):
    below += (colour - below) * amount[..., None]


def shrunk(canvas, size):
    """Colours are weighted by opacity, so that clear pixels lend nothing to the rim."""
    alpha = canvas.alpha[..., None]
    planes = np.moveaxis(np.concatenate([canvas.colour * alpha, alpha], axis=2), 2, 0)
    small = np.stack([np.asarray(Image.fromarray(plane).resize(size, Image.Resampling.BOX)) for plane in planes], axis=-1)
    colour = np.where(small[..., 3:] > 0.002, small[..., :3] / np.maximum(small[..., 3:], 0.002), INK)
    return Image.fromarray((np.dstack([colour, small[..., 3]]).clip(0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")
