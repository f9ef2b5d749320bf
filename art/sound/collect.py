from _synth import in_room, mix, pitch, ring, save


def chime(name):
    hertz = pitch(name)
    return ring(0.35, ((hertz, 1.0, 0.11), (hertz * 2.01, 0.22, 0.05), (hertz * 3.9, 0.12, 0.02)))


save(in_room(mix(0.42, (0, 0.8, chime("A5")), (0.065, 0.9, chime("D6")), (0.13, 1.0, chime("F#6")))))
