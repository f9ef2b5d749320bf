from _synth import mix, noise, ring, save, time
import numpy as np

# A fingertip on a small wooden box.
tap = noise(0.02, 500, 3500) * np.exp(-time(0.02) / 0.003)
save(mix(0.1, (0, 1.0, ring(0.1, ((540, 1.0, 0.034), (1130, 0.5, 0.02), (1890, 0.25, 0.009), (2900, 0.1, 0.006)))), (0, 0.3, tap)))
