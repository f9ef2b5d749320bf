from _synth import drum, horn, in_room, mix, pitch, save, strings

tune = (("D4", 0.0, 0.16), ("D4", 0.17, 0.16), ("D4", 0.34, 0.16), ("F#4", 0.51, 0.4), ("E4", 0.93, 0.2), ("F#4", 1.15, 1.3))
below = (("A3", 0.51, 0.4), ("A3", 0.93, 0.2), ("D4", 1.15, 1.3), ("A3", 1.15, 1.3), ("D3", 1.15, 1.3), ("A4", 1.15, 1.3))
brass = [(start, 0.62, horn(pitch(name), length, 0.03, length * 0.5)) for name, start, length in tune]
brass += [(start, 0.28, horn(pitch(name), length, 0.03, length * 0.5)) for name, start, length in below]
beats = [(at, loud, drum(105.0, 0.7, 0.8)) for at, loud in ((0, 0.4), (0.34, 0.3), (0.51, 0.6), (1.15, 0.9))]
warmth = [(1.1, 0.12, strings(pitch(name), 1.4, 0.2, 0.8)) for name in ("D4", "F#4", "A4")]
save(in_room(mix(2.6, *brass, *beats, *warmth), 0.4, 1.4))
