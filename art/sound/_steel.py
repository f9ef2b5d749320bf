"""Blades that meet."""
import numpy as np
from _synth import noise, ring, time


def clash(pitch=1.0, length=0.6, fade=1.0):
    """A bar's tones are no harmonics: that is what makes them steel."""
    tones = ((620, 0.5, 0.05), (1130, 0.8, 0.11), (1790, 0.7, 0.09), (2610, 0.45, 0.06), (3370, 0.25, 0.045), (4480, 0.12, 0.03))
    steel = ring(length, [(hertz * pitch, loud, seconds * fade) for hertz, loud, seconds in tones], 0.001)
    scrape = noise(length, 900, 4200) * np.exp(-time(length) / 0.012)
    return 0.5 * steel + 0.5 * scrape
