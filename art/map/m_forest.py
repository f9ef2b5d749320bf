# make: size=320x320
import sys

from _woods import wood

wood(sys.argv[1], (320, 320), seed=5, firs=0.42, cell=66)
