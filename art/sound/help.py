from _synth import in_room, mix, pitch, pluck, save, strings

# Two voices answer each other and meet.
notes = ((0, "A4", 0.8), (0.13, "D5", 0.8), (0.26, "F#5", 0.9), (0.26, "A4", 0.6), (0.26, "D4", 0.6))
warmth = [(0.2, 0.12, strings(pitch(name), 0.6, 0.15, 0.4)) for name in ("D4", "A4")]
save(in_room(mix(0.85, *((start, loud, pluck(pitch(name), 0.9, 1.0)) for start, name, loud in notes), *warmth), 0.3, 0.7))
