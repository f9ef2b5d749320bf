from _synth import RATE, in_room, mix, noise, pitch, ring, save, swell, time
import numpy as np

# A falling tone with a burst behind it and a few sparks.
t = time(0.3)
fall = np.sin(2 * np.pi * np.cumsum(320 + 900 * np.exp(-t / 0.06)) / RATE) * np.exp(-t / 0.09) * np.clip(t / 0.004, 0, 1)
burst = noise(0.3, 250, 1800) * swell(0.3, 0.02, 0.27)
sparks = [(0.05 + 0.05 * i, 0.25, ring(0.2, ((pitch(name), 1.0, 0.05),))) for i, name in enumerate(("E6", "B5", "A6"))]
save(in_room(mix(0.42, (0, 0.8, fall), (0.01, 0.5, burst), *sparks), 0.35, 0.5))
