# make: size=2400x1080
import sys

from _ruin import ruin

ruin("humans", sys.argv[1])
