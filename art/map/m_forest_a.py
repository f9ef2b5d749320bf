# make: size=480x320
import sys

from _woods import wood

wood(sys.argv[1], (480, 320), seed=3, firs=0.20, cell=66)
