"""The fight: driving strings in threes and twos, drums and horns, eight times eight bars of four beats in two minutes."""
from _score import Loop
from _synth import horn, strings

CHARGE = "D5:.5 E5:.5 F5 D5 A5 | Bb5:1.5 A5:.5 F5:2 | G5:.5 A5:.5 Bb5 G5 D5 | E5:2 C#5:2 | D5:.5 E5:.5 F5 D5 A5 | C6:1.5 A5:.5 F5:2 | G5 E5 C5 E5 | D5:3 -"
CHARGE_CHORDS = "Dm Bb Gm A Dm F C Dm"
SHIELDS = "D4:3 A3 | F4:3 C4 | G4:2 D4:2 | E4:3 C#4 | D4:3 F4 | A4:3 C5 | Bb4:2 D5:2 | E4:2 C#4:2"
SHIELDS_CHORDS = "Dm F Gm A Dm F Bb A"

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
