from _synth import RATE, in_room, mix, pitch, ring, save, time
import numpy as np

# The latch, the lid on its hinge, and what glitters inside.
latch = ring(0.12, ((820, 1.0, 0.012), (1480, 0.6, 0.01), (2350, 0.3, 0.006)))
t = time(0.3)
creak = np.sin(2 * np.pi * np.cumsum(210 + 260 * t) / RATE) ** 5 * np.sin(np.pi * t / 0.3) ** 2
lid = ring(0.2, ((260, 1.0, 0.03), (540, 0.5, 0.02), (980, 0.2, 0.01)))
glitter = []
for i, name in enumerate(("D6", "F#6", "A5", "D6", "E6", "A6")):
    hertz = pitch(name)
    glitter.append((0.34 + 0.07 * i, 0.42 - 0.04 * i, ring(0.4, ((hertz, 1.0, 0.13), (hertz * 2.01, 0.2, 0.05)))))
save(in_room(mix(1.05, (0, 0.6, latch), (0.05, 0.22, creak), (0.3, 0.7, lid), *glitter), 0.35, 0.8))
