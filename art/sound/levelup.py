from _synth import drum, horn, in_room, mix, pitch, pluck, save

run = [(0.08 * i, 0.5, pluck(pitch(name), 1.4, 1.2)) for i, name in enumerate(("D4", "F#4", "A4", "D5", "F#5", "A5"))]
tune = (("A3", 0.0, 0.22), ("D4", 0.24, 0.22), ("F#4", 0.48, 1.5), ("D4", 0.48, 1.5), ("A3", 0.48, 1.5), ("D3", 0.48, 1.5))
brass = [(start, 0.5 if length < 1 else 0.34, horn(pitch(name), length, 0.04, length * 0.6)) for name, start, length in tune]
save(in_room(mix(2.1, *brass, *((start + 0.48, loud, sound) for start, loud, sound in run), (0.48, 0.6, drum(105.0))), 0.35, 1.3))
