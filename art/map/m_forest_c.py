# make: size=480x320
import sys

from _woods import wood

wood(sys.argv[1], (480, 320), seed=14, firs=0.5, cell=66)
