from _synth import drum, in_room, mix, noise, save, time
import numpy as np


def step(seed):
    """Many boots at once, not quite together."""
    late = np.random.default_rng(seed).uniform(0, 0.035, 7)
    boot = noise(0.09, 250, 1700, seed) * np.exp(-time(0.09) / 0.018)
    return mix(0.2, *((at, 0.4, boot) for at in late))


beats = ((0, 1.0, drum(118.0, 0.7, 1.0)), (0.3, 0.45, drum(165.0, 0.5, 1.0)), (0.45, 0.5, drum(165.0, 0.5, 1.0)), (0.6, 1.0, drum(118.0, 0.7, 1.0)))
save(in_room(mix(1.2, *beats, (0, 0.9, step(1)), (0.3, 0.7, step(2)), (0.6, 0.9, step(3)), (0.9, 0.7, step(4))), 0.25, 0.6))
