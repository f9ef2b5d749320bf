from _synth import drum, in_room, mix, noise, save, time
import numpy as np


def hoof(hertz, seed):
    dirt = noise(0.12, 200, 1500, seed) * np.exp(-time(0.12) / 0.014)
    return mix(0.25, (0, 0.9, drum(hertz, 0.25, 0.8, seed)), (0, 0.6, dirt))


save(in_room(mix(0.42, (0, 0.7, hoof(240.0, 1)), (0.085, 0.8, hoof(215.0, 2)), (0.2, 1.0, hoof(185.0, 3))), 0.15, 0.3))
