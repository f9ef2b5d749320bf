"""What the parts of a picture are made of, how their edges fall off, and how light falls on them.

Shapes are arrays of coverage from 0 to 1; heights and distances are in pixels.
"""
import numpy as np

FORMS = ("round", "bevel", "puff", "flat")
SKY = np.array([0.44, 0.55, 0.78])
SUN = np.array([-0.46, -0.62, 0.64])
SUN = SUN / np.linalg.norm(SUN)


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


def shade(mask, material, height, slope):
    """Colours of a part with this height under a sun in the upper left; slope makes even flat parts lighter towards it."""
    dy, dx = np.gradient(height)
    length = np.sqrt(dx * dx + dy * dy + 1.0)
    nx, ny, nz = -dx / length, -dy / length, 1.0 / length
    lambert = nx * SUN[0] + ny * SUN[1] + nz * SUN[2]

    light = 0.12 + 0.68 * np.maximum(lambert, -0.1)
    inside = mask > 0.5
    if slope and inside.any():
        rows, columns = np.indices(mask.shape, dtype=np.float32)
        away = -SUN[0] * columns - SUN[1] * rows
        near, far = away[inside].min(), away[inside].max()
        light += slope * (0.5 - ((away - near) / max(far - near, 1.0)).clip(0, 1))
    if material.mirror:
        # Bright sky above, a dark horizon, a warm ground: what makes metal look like metal.
        up = -2.0 * nz * ny
        seen = ((0.62, 0.22, 0.30), (-0.42, 0.26, -0.34), (-0.95, 0.20, 0.20))
        light += material.mirror * sum(bright * np.exp(-((up - where) / wide) ** 2) for where, wide, bright in seen)
    colour = material.colour(light.clip(0, 1))

    half = SUN + np.array([0, 0, 1.0])
    half /= np.linalg.norm(half)
    sharp = material.gloss * 3
    spark = np.maximum(nx * half[0] + ny * half[1] + nz * half[2], 0.0) ** sharp - half[2] ** sharp
    colour += (1.0 - colour) * (spark.clip(0, 1) * material.shine)[..., None]

    # The sky lights dark edges that turn away from the sun.
    back = ((-nx * SUN[0] - ny * SUN[1] - 0.45) * 0.5).clip(0, 0.14)[..., None]
    return colour + (SKY - colour) * back * (1.6 - 2.0 * colour.mean(axis=2, keepdims=True)).clip(0, 1)


def grown(mask, reach):
    """The shape with a margin around it, with a smooth edge."""
    away = distance(1.0 - mask, reach + 1.0)
    return np.maximum((reach - away + 0.5).clip(0, 1), mask)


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
