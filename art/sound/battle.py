from _steel import clash
from _synth import drum, horn, in_room, mix, pitch, save

call = [(0.02, 0.3, horn(pitch(name), 1.2, 0.16, 0.7)) for name in ("E3", "B3", "E4", "G4")]
blades = ((0.0, 0.4, clash(0.94)), (0.24, 0.28, clash(1.1)), (0.52, 0.2, clash(0.88)))
save(in_room(mix(1.5, (0, 1.0, drum(105.0, 0.9, 0.8)), (0.24, 0.5, drum(140.0, 0.7, 0.8)), (0.4, 0.8, drum(105.0, 0.9, 0.8)), *call, *blades), 0.3, 0.9))
