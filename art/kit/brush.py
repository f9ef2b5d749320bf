"""Pictures painted without a scene: noise, colours that follow the light, and canvases that clear things lie on.

Light comes from the upper left, as it does on the painted land. Canvases hold colours multiplied by their opacity.
"""
import numpy as np
from PIL import Image

LIGHT = np.array([-0.62, -0.40, 0.67])  # towards it: right, down, to the viewer


def smooth(start, end, x):
    """Rises from 0 to 1 between two values; falls when the first is the greater one."""
    t = np.clip((x - start) / (end - start), 0, 1)
    return t * t * (3 - 2 * t)


def _dice(x, y, seed):
    x, y = np.atleast_1d(x), np.atleast_1d(y)  # single numbers would warn that they wrap around
    h = (x.astype(np.uint32) * np.uint32(0x9E3779B1)) ^ (y.astype(np.uint32) * np.uint32(0x85EBCA77))
    h ^= np.uint32(seed * 0xC2B2AE3D & 0xFFFFFFFF)
    h = (h ^ (h >> np.uint32(15))) * np.uint32(0x2C1B3C6D)
    h = (h ^ (h >> np.uint32(12))) * np.uint32(0x297A2D39)
    return h ^ (h >> np.uint32(15))


def chance(x, y, seed):
    """From 0 to 1, the same for the same whole numbers."""
    x, y = np.asarray(x).astype(np.int64), np.asarray(y).astype(np.int64)
    return (_dice(x, y, seed) >> np.uint32(8)).reshape(np.broadcast(x, y).shape) / 16777216


def noise(x, y, seed, octaves=1):
    """Smooth noise from about -1 to 1; its hills are one unit wide."""
    x, y = np.broadcast_arrays(np.asarray(x, float), np.asarray(y, float))
    shape, total, height = x.shape, 0, 1
    x, y = np.atleast_1d(x), np.atleast_1d(y)
    for octave in range(octaves):
        left, top = np.floor(x).astype(np.int64), np.floor(y).astype(np.int64)
        u, v = x - left, y - top
        a, b = u * u * u * (u * (u * 6 - 15) + 10), v * v * v * (v * (v * 6 - 15) + 10)

        def corner(dx, dy):
            h = _dice(left + dx, top + dy, seed + octave)
            slope = (h & np.uint32(0xFFFF)) / 32767.5 - 1, (h >> np.uint32(16)) / 32767.5 - 1
            return slope[0] * (u - dx) + slope[1] * (v - dy)

        upper = corner(0, 0) * (1 - a) + corner(1, 0) * a
        lower = corner(0, 1) * (1 - a) + corner(1, 1) * a
        total = total + height * 1.7 * (upper * (1 - b) + lower * b)
        x, y, height = x * 2.03 + 17, y * 2.03 - 9, height / 2
    return total.reshape(shape)


def ramp(colours, value):
    """The colour at a brightness from 0 to 1."""
    colours = np.array(colours, float) / 255
    steps = np.linspace(0, 1, len(colours))
    return np.stack([np.interp(value, steps, colours[:, i]) for i in range(3)], axis=-1)


def painted(colour, alpha):
    alpha = np.broadcast_to(alpha, colour.shape[:-1])[..., None]
    return np.concatenate([colour * alpha, alpha], axis=-1)


def lay(canvas, top, left, upper):
    """Lays a picture on the canvas, its upper left corner at a place that may lie outside."""
    height, width = top.shape[:2]
    x, y = max(left, 0), max(upper, 0)
    right, below = min(left + width, canvas.shape[1]), min(upper + height, canvas.shape[0])
    if x < right and y < below:
        part = top[y - upper:below - upper, x - left:right - left]
        canvas[y:below, x:right] = canvas[y:below, x:right] * (1 - part[..., 3:]) + part


def shrink(canvas, times):
    height, width = canvas.shape[0] // times, canvas.shape[1] // times
    return canvas[:height * times, :width * times].reshape(height, times, width, times, -1).mean(axis=(1, 3))


def save(canvas, path):
    alpha = canvas[..., 3:]
    colour = canvas[..., :3] / np.maximum(alpha, 1e-6)
    Image.fromarray(np.round(np.clip(np.concatenate([colour, alpha], axis=-1), 0, 1) * 255).astype(np.uint8), "RGBA").save(path)
