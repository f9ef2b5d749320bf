"""The ground of every window: only its middle, 320 x 80 at (150, 70), is shown, drawn many times as large."""
import sys

import numpy as np
from PIL import Image

y, x = np.mgrid[0:220, 0:620].astype(float)
across, down = (x - 310) / 160, ((y - 70) / 80).clip(0, 1)
near = np.exp(-0.5 * (across / 1.1) ** 2 - 1.6 * (down - 0.15) ** 2)[..., None]
colour = np.array([12, 18, 38]) + near * np.array([15, 26, 48])
# A grain of less than one step keeps the wide gradient free of bands.
colour += np.random.default_rng(1).uniform(-0.5, 0.5, colour.shape[:2])[..., None]
Image.fromarray(colour.round().astype(np.uint8), "RGB").save(sys.argv[1])
