from _synth import in_room, mix, noise, ring, save, swell, time
import numpy as np

string = ring(0.16, ((172, 1.0, 0.035), (344, 0.6, 0.025), (520, 0.35, 0.018), (861, 0.15, 0.01)))
flight = noise(0.16, 900, 2800) * swell(0.16, 0.05, 0.1)
wood = ring(0.2, ((410, 1.0, 0.03), (900, 0.6, 0.02), (1500, 0.3, 0.012)))
crack = noise(0.05, 500, 2800, 2) * np.exp(-time(0.05) / 0.004)
save(in_room(mix(0.4, (0, 0.7, string), (0.03, 0.3, flight), (0.17, 1.0, wood), (0.17, 0.4, crack)), 0.2, 0.35))
