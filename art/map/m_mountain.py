# make: size=384x384
import sys

from _peaks import peaks

peaks(sys.argv[1], (384, 384), seed=11, snow=1.75, summits=[
    (-0.2, -1.65, 2.7, 2.6), (1.3, -1.2, 1.7, 1.7), (-1.5, -1.1, 1.5, 1.6), (0.5, -0.8, 1.0, 1.4), (-0.7, -0.7, 0.8, 1.2),
])
