from _synth import in_room, mix, pitch, pluck, save

notes = ((0, "G4"), (0, "D5"), (0.14, "A4"), (0.14, "F#5"))
save(in_room(mix(0.8, *((start, 0.8, pluck(pitch(name), 0.8, 1.1)) for start, name in notes)), 0.3, 0.7))
