from _synth import drum, horn, in_room, mix, pitch, save, strings

# The same voices, slower, and sinking.
tune = (("A3", 0.0, 0.55), ("G3", 0.5, 0.45), ("F3", 0.9, 0.5), ("D3", 1.35, 1.2))
low = [(start, 0.4, horn(pitch(name), length, 0.1, length * 0.6)) for name, start, length in tune]
chords = (("D3", 0.0), ("A3", 0.0), ("F4", 0.0), ("Bb3", 0.85), ("D4", 0.85), ("F4", 0.85), ("A3", 1.35), ("D4", 1.35), ("F4", 1.35))
bows = [(start, 0.2, strings(pitch(name), 1.2, 0.12, 0.8)) for name, start in chords]
save(in_room(mix(2.6, *low, *bows, (0, 0.4, drum(110.0)), (1.35, 0.7, drum(100.0))), 0.45, 1.6))
