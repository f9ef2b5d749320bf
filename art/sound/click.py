from _synth import mix, noise, ring, save, time
import numpy as np

# A fingertip on a small wooden box.
tap = noise(0.02, 300, 1600) * np.exp(-time(0.02) / 0.003)
save(mix(0.09, (0, 1.0, ring(0.09, ((430, 1.0, 0.016), (910, 0.4, 0.009), (1490, 0.12, 0.005)))), (0, 0.4, tap)))
