"""The look of every icon and skin: flat shapes become lit relief in gold, steel, cloth.

    art = Relief()                                  # 128 x 128 units and pixels
    art.add("gold round 6", "M64 8L80 46z")         # from back to front
    art.save()

The words say what a part is made of and how its edge falls off:

    material    a name from MATERIALS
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

OVERSAMPLE = 4
FORMS = ("round", "bevel", "puff", "flat")
INK = np.array([0x1b, 0x10, 0x12], np.float32) / 255.0
SKY = np.array([0.44, 0.55, 0.78])
LIGHT = np.array([-0.46, -0.62, 0.64])
LIGHT = LIGHT / np.linalg.norm(LIGHT)


class Material:
    """Colours from shadow to highlight, how sharply it shines, how strongly it mirrors its surroundings."""

    def __init__(self, ramp, shine=0.3, gloss=20, mirror=0.0):
        stops = ramp.split()
        self.ramp = np.array([[int(s[i:i + 2], 16) / 255.0 for i in (0, 2, 4)] for s in stops])
        self.at = np.linspace(0.0, 1.0, len(stops))
        self.shine, self.gloss, self.mirror = shine, gloss, mirror

    def colour(self, light):
        return np.stack([np.interp(light, self.at, self.ramp[:, i]) for i in range(3)], axis=-1)


MATERIALS = {
    "gold": Material("4a1f08 8f4a0e d98a1e f9c243 ffe98e fffbe0", 0.75, 26, 0.5),
    "bronze": Material("35170a 6e3512 a9602a d79150 f6c98e fff0d8", 0.5, 22, 0.4),
    "steel": Material("1d2536 46546e 8496b0 bccada e9f1f8 ffffff", 0.7, 30, 0.55),
    "silver": Material("2c3346 68758c a5b2c4 d5dee8 f6fafd ffffff", 0.7, 26, 0.5),
    "iron": Material("12161f 2a3242 4b566b 77849a aebacb e6eef6", 0.5, 24, 0.4),
    "wood": Material("2a1108 552711 8a4a20 b9702f dd9c54 f6cf94", 0.12, 12),
    "leather": Material("240d08 4d1f10 80391c ae5a2c d4885a f2bd94", 0.2, 14),
    "paper": Material("6b4522 a87a43 dcb578 f5dcaa fff1cf fffbee", 0.1, 10),
    "skin": Material("5a2416 9c4f30 d98a5c f5b88a ffd9b6 fff0de", 0.15, 10),
    "white": Material("55607c 8d9ab5 c6d0e0 eef2f8 ffffff ffffff", 0.2, 16),
    "red": Material("3d060c 7d1016 bf2420 e84a34 ff8a66 ffd6bd", 0.35, 18),
    "blue": Material("0b1747 163a8c 2563d0 4391f2 86c4ff dcf2ff", 0.35, 18),
    "green": Material("0a2a12 17571f 2f8a2c 5cba3c a2e268 eaffc0", 0.35, 18),
    "violet": Material("1e0a45 44198a 7434cc a262f0 d0a0ff f6e6ff", 0.4, 18),
    "pink": Material("3d0530 7d0f62 c9238e f0559e ffa0cc ffe6f4", 0.5, 18),
    "cyan": Material("05304f 0b6493 159fd0 45d0f2 a2f2ff f0ffff", 0.5, 18),
    "orange": Material("571303 a63407 e8650e ff9a2a ffcf6a fff6c8", 0.35, 18),
    "yellow": Material("6b3605 b4700c eeb01c ffd944 fff092 fffde0", 0.3, 18),
    "stone": Material("22242c 474b58 757b89 a2a9b4 cdd3da f4f7f9", 0.08, 10),
    "dark": Material("05060b 0e1220 1b2338 2f3b58 53648a 9fb2d6", 0.3, 18),
    "navy": Material("060b1c 0d1936 172a54 254178 4669a8 9cbcec", 0.3, 18),
}


def distance(mask, reach):
    """How far every pixel of a soft-edged shape lies from its edge, up to reach."""
    # The partly covered pixels tell where between them the edge runs: without that, slopes come out in steps.
    edge = mask < 0.998
    columns = np.arange(mask.shape[1])
    left = np.maximum.accumulate(np.where(edge, columns, -99999), axis=1)
    right = np.minimum.accumulate(np.where(edge, columns, 99999)[:, ::-1], axis=1)[:, ::-1]
    nearest = np.where(columns - left <= right - columns, left, right)
    best = np.minimum(np.abs(columns - nearest), 9999).astype(np.float32) ** 2
    part = np.take_along_axis(mask, nearest.clip(0, mask.shape[1] - 1), axis=1)
    across, around = best.copy(), part.copy()
    for step in range(1, int(reach) + 3):
        for here, there in ((slice(step, None), slice(None, -step)), (slice(None, -step), slice(step, None))):
            far = across[there] + step * step
            closer = far < best[here]
            np.copyto(best[here], far, where=closer)
            np.copyto(part[here], around[there], where=closer)
    return (np.sqrt(best) + part - 0.5).clip(0, reach)


def blur(field, radius):
    if radius <= 0:
        return field
    # PIL blurs floating point pictures only through 8 bits, so the kernel is applied here.
    half = int(np.ceil(radius * 2.6))
    kernel = np.exp(-0.5 * (np.arange(-half, half + 1) / radius) ** 2).astype(np.float32)
    kernel /= kernel.sum()
    for axis in (0, 1):
        pad = [(half, half) if a == axis else (0, 0) for a in (0, 1)]
        wide = np.pad(field, pad, mode="edge")
        size = field.shape[axis]
        total = np.zeros_like(field)
        for i, weight in enumerate(kernel):
            total += weight * (wide[i:i + size] if axis == 0 else wide[:, i:i + size])
        field = total
    return field


def swell(mask):
    """A soft dome over the whole shape: a membrane blown up from below."""
    if min(mask.shape) <= 24:
        height = np.zeros_like(mask)
        rounds = 120
    else:
        h, w = mask.shape
        small = mask[:h // 2 * 2, :w // 2 * 2].reshape(h // 2, 2, w // 2, 2).mean(axis=(1, 3))
        height = np.repeat(np.repeat(swell(small) * 4.0, 2, axis=0), 2, axis=1)
        height = np.pad(height, ((0, h - height.shape[0]), (0, w - height.shape[1])), mode="edge")
        rounds = 24
    for _ in range(rounds):
        p = np.pad(height, 1)
        height = (p[:-2, 1:-1] + p[2:, 1:-1] + p[1:-1, :-2] + p[1:-1, 2:] + 1.0) * 0.25 * mask
    return height


def surface(mask, form, width, scale):
    """Height of the part above its ground, in pixels."""
    if form == "flat":
        return np.zeros_like(mask)
    if form == "puff":
        height = np.sqrt(np.maximum(swell((mask > 0.5).astype(np.float32)), 0.0)) * width * 0.25
        return blur(height, 0.5 * scale)
    reach = width * scale
    depth = distance(mask, reach) / reach
    if form == "round":
        return blur(np.sqrt(1.0 - (1.0 - depth) ** 2) * reach * 0.8, 0.35 * scale)
    return blur(depth * reach * 0.75, 0.15 * scale)


def shade(mask, material, height, dusk):
    dy, dx = np.gradient(height)
    length = np.sqrt(dx * dx + dy * dy + 1.0)
    nx, ny, nz = -dx / length, -dy / length, 1.0 / length
    lambert = nx * LIGHT[0] + ny * LIGHT[1] + nz * LIGHT[2]

    light = 0.12 + 0.68 * np.maximum(lambert, -0.1)
    if dusk:
        # Even a flat part is lighter towards the sun.
        rows, columns = np.indices(mask.shape, dtype=np.float32)
        away = -LIGHT[0] * columns - LIGHT[1] * rows
        near, far = np.ptp(away[mask > 0.5]) and (away[mask > 0.5].min(), away[mask > 0.5].max()) or (0.0, 1.0)
        light += dusk * (0.5 - ((away - near) / (far - near)).clip(0, 1))
    if material.mirror:
        # Bright sky above, a dark horizon, a warm ground: what makes metal look like metal.
        up = -2.0 * nz * ny
        light += material.mirror * (0.30 * np.exp(-((up - 0.62) / 0.22) ** 2) - 0.34 * np.exp(-((up + 0.42) / 0.26) ** 2)
                                    + 0.20 * np.exp(-((up + 0.95) / 0.2) ** 2))
    colour = material.colour(np.clip(light, 0, 1))

    half = LIGHT + np.array([0, 0, 1.0])
    half /= np.linalg.norm(half)
    spark = np.maximum(nx * half[0] + ny * half[1] + nz * half[2], 0.0) ** (material.gloss * 3)
    flat = half[2] ** (material.gloss * 3)
    spark = np.clip(spark - flat, 0, 1) * material.shine
    colour += (1.0 - colour) * spark[..., None]
    # The sky lights edges that turn away from the sun.
    back = (-nx * LIGHT[0] - ny * LIGHT[1] - 0.45).clip(0, 1) * 0.5
    return colour + (SKY - colour) * np.minimum(back, 0.14)[..., None] * (colour.mean(axis=2, keepdims=True) < 0.5)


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

    def paint(self, shape, move=""):
        """Flat colour on what lies below, never beside it."""
        self.parts.append(([], self._element(shape, move)))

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

    def cover(self, colour, amount):
        self.colour += (colour - self.colour) * amount[..., None]

    def paint(self, picture):
        self.cover(picture[..., :3], picture[..., 3] * (self.alpha > 0))

    def add(self, mask, words):
        scale = self.scale
        material = next(MATERIALS[word] for word in words if word in MATERIALS)
        form = next((word for word in words if word in FORMS), "round")
        width = next((float(word) for word in words if word[0].isdigit()), 4.0)
        if "low" not in words:
            shadow = blur(np.roll(mask, (round(2.2 * scale), round(1.2 * scale)), (0, 1)), 1.8 * scale)
            self.cover(INK * 0.6, 0.62 * shadow * (1.0 - mask))
            if "soft" not in words:
                self.cover(INK * 0.6, 0.9 * grown(mask, 1.3 * scale) * (1.0 - mask))
        self.cover(shade(mask, material, surface(mask, form, width, scale), 0.0 if "even" in words else 0.30), mask)
        self.alpha = np.maximum(self.alpha, mask)

    def surround(self, width):
        """The dark outline that holds the picture together on any ground."""
        rim = grown(self.alpha, width * self.scale)
        self.colour = INK + (self.colour - INK) * (self.alpha / np.maximum(rim, 1e-6))[..., None]
        self.alpha = rim


def grown(mask, reach):
    """The shape with a margin around it, with a smooth edge."""
    away = distance(1.0 - mask, reach + 1.0)
    return np.maximum((reach - away + 0.5).clip(0, 1), mask)


def shrunk(canvas, size):
    """Colours are weighted by opacity, so that clear pixels lend nothing to the rim."""
    alpha = canvas.alpha[..., None]
    planes = np.moveaxis(np.concatenate([canvas.colour * alpha, alpha], axis=2), 2, 0)
    small = np.stack([np.asarray(Image.fromarray(plane).resize(size, Image.Resampling.BOX)) for plane in planes], axis=-1)
    colour = np.where(small[..., 3:] > 0.002, small[..., :3] / np.maximum(small[..., 3:], 0.002), INK)
    return Image.fromarray((np.dstack([colour, small[..., 3]]).clip(0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")
