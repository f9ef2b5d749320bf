from _synth import drum, in_room, mix, pitch, pluck, save, strings

notes = [(0.07 * i, 0.75, pluck(pitch(name), 1.2, 1.2)) for i, name in enumerate(("D4", "A4", "D5", "F#5", "A5"))]
warmth = [(0.1, 0.16, strings(pitch(name), 1.1, 0.25, 0.6)) for name in ("D4", "F#4", "A4")]
save(in_room(mix(1.25, (0, 0.5, drum(120.0)), *notes, *warmth), 0.3, 0.9))
