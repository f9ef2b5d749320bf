from _synth import RATE, in_room, mix, noise, save, swell, time
import numpy as np


def beat(length, seed):
    """A wing pushes the air: a soft rush that rises and sinks."""
    return noise(length, 160, 900, seed) * swell(length, length * 0.35, length * 0.6)


t = time(0.2)
cry = np.sin(2 * np.pi * np.cumsum(1500 - 2600 * t + 40 * np.sin(2 * np.pi * 38 * t)) / RATE) * swell(0.2, 0.03, 0.15)
save(in_room(mix(0.42, (0, 0.9, beat(0.2, 1)), (0.17, 1.0, beat(0.24, 2)), (0.05, 0.16, cry)), 0.2, 0.35))
