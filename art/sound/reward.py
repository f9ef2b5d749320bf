from _synth import in_room, mix, pitch, ring, save


def bell(name):
    hertz = pitch(name)
    return ring(0.28, ((hertz, 1.0, 0.08), (hertz * 2.0, 0.3, 0.04), (hertz * 3.01, 0.1, 0.02)))


# Heard several times a second, so it stays small.
save(in_room(mix(0.3, (0, 0.7, bell("D5")), (0.045, 1.0, bell("A5"))), 0.18, 0.3))
