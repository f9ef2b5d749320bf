from _steel import clash
from _synth import drum, in_room, mix, save

save(in_room(mix(0.4, (0, 0.8, clash(0.86, 0.4, 0.7)), (0, 0.5, drum(170.0, 0.3))), 0.2, 0.35))
