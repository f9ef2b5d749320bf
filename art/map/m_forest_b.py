# make: size=480x320
import sys

from _woods import wood

wood(sys.argv[1], (480, 320), seed=8, firs=0.88, cell=66)
