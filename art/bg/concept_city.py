# make: size=2400x1080
import sys

from town import Town

Town("humans").draw().crop((500, 300, 3700, 1740)).save(sys.argv[1])
