# make: size=384x384
import sys

from _peaks import peaks

peaks(sys.argv[1], (384, 384), seed=37, snow=1.55, summits=[
    (0.2, -1.65, 2.85, 2.6), (-1.3, -1.2, 1.9, 1.6), (1.6, -1.0, 1.4, 1.4), (-0.3, -0.7, 1.1, 1.3),
])
