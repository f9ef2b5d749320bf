"""The fight: driving strings in threes and twos, drums and horns, eight times eight bars of four beats in two minutes."""
from _score import Loop
from _synth import horn, strings

CHARGE = "B4:.5 C#5:.5 D5 B4 F#5 | G5:1.5 F#5:.5 D5:2 | E5:.5 F#5:.5 G5 E5 B4 | C#5:2 A#4:2 | B4:.5 C#5:.5 D5 B4 F#5 | A5:1.5 F#5:.5 D5:2 | E5 C#5 A4 C#5 | B4:3 -"
CHARGE_CHORDS = "Bm G Em F# Bm D A Bm"
SHIELDS = "B3:3 F#3 | D4:3 A3 | E4:2 B3:2 | C#4:3 A#3 | B3:3 D4 | F#4:3 A4 | G4:2 B4:2 | C#4:2 A#3:2"
SHIELDS_CHORDS = "Bm D Em F# Bm D G F#"

DRIVE = "XxxXxxXx"
DRUMS = "OssOssos"


def fiddle(hertz, seconds):
    return 1.5 * strings(hertz, seconds + 0.06, 0.045, 0.12)


loop = Loop(64, 4, 128)
part = (loop.bar * 8 * i for i in range(8))

for first in (True, False):
    at = next(part)
    loop.pulse(at, CHARGE_CHORDS, DRIVE)
    loop.pick(at, CHARGE, 0.8)
    loop.beat_drum(at, 8, DRUMS, 0.9)

    at = next(part)
    loop.pulse(at, CHARGE_CHORDS, DRIVE)
    loop.sing(at, CHARGE, 1.1, fiddle, -0.3)
    loop.hold(at, CHARGE_CHORDS, 0.7)
    loop.beat_drum(at, 8, DRUMS, 1.1)

    at = next(part)
    loop.pulse(at, SHIELDS_CHORDS, DRIVE, 0.9)
    loop.sing(at, SHIELDS, 1.2, horn, 0.25)
    loop.hold(at, SHIELDS_CHORDS, 0.9)
    loop.beat_drum(at, 8, "O--OO-oo", 1.2)

    at = next(part)
    if first:
        loop.accompany(at, SHIELDS_CHORDS, "01341341", 1.1)
        loop.sing(at, SHIELDS, 0.8, fiddle, -0.3)
        loop.beat_drum(at, 8, "O-----o-")
    else:
        loop.pulse(at, CHARGE_CHORDS, DRIVE, 1.1)
        loop.sing(at, CHARGE, 1.0, fiddle, -0.3)
        loop.pick(at, CHARGE, 0.5)
        loop.hold(at, CHARGE_CHORDS)
        loop.beat_drum(at, 8, DRUMS, 1.2)

loop.save(0.3, 1.5)
