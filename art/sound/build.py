from _synth import drum, in_room, mix, noise, ring, save, time
import numpy as np


def blow(pitch):
    """A hammer on a beam."""
    wood = ring(0.25, ((300 * pitch, 1.0, 0.045), (660 * pitch, 0.6, 0.03), (1130 * pitch, 0.35, 0.018), (1720 * pitch, 0.15, 0.01)))
    crack = noise(0.25, 500, 2600) * np.exp(-time(0.25) / 0.006)
    return wood + 0.35 * crack


save(in_room(mix(0.8, (0, 0.8, blow(1.0)), (0.19, 0.65, blow(1.12)), (0.38, 1.0, blow(0.94)), (0.38, 0.3, drum(120.0)))))
