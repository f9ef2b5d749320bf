# make: size=384x384
import sys

from _peaks import peaks

peaks(sys.argv[1], (384, 384), seed=53, snow=1.65, summits=[
    (0.8, -1.4, 2.3, 2.1), (-0.9, -1.5, 2.5, 2.1), (-1.8, -0.9, 1.1, 1.1), (0.1, -0.8, 0.9, 1.4),
])
