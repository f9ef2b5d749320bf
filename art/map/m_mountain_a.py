# make: size=384x384
import sys

from _peaks import peaks

peaks(sys.argv[1], (384, 384), seed=23, summits=[
    (-0.5, -1.55, 1.9, 2.4), (1.1, -1.3, 1.6, 1.9), (-1.6, -0.8, 1.0, 1.3), (0.6, -0.7, 0.9, 1.3),
])
