"""The border in wartime: slow drums, horns and low strings, five times eight bars of four beats in two minutes."""
from _score import Loop
from _synth import horn, strings

BANNER = "D4:1.5 F4:.5 A4:2 | Bb4:1.5 A4:.5 F4:2 | G4:1.5 A4:.5 Bb4 G4 | A4:4 | D5:2 C5 Bb4 | A4:1.5 G4:.5 F4:2 | G4 E4 F4 G4 | D4:4"
BANNER_CHORDS = "Dm Bb Gm A Bb F C Dm"
WATCH = "A4:3 D5 | F5:3 E5 | D5:2 Bb4:2 | A4:3 C5 | D5:3 F5 | G5:2 Bb5:2 | A5:2 G5 F5 | E5:2 C#5:2"
WATCH_CHORDS = "Dm F Gm F Bb Gm Dm A"
EMBERS = "-:4 | -:2 A4 D5 | F5:4 | E5:3 - | -:4 | -:2 G4 Bb4 | E5:2 C#5:2 | A4:4"
EMBERS_CHORDS = "Dm Dm F A Gm Gm A Dm"

STEPS = "X--xX-xx"
DRUMS = "O--oO-oo"


def bows(hertz, seconds):
    return 1.6 * strings(hertz, seconds + 0.1, 0.12, 0.2)


loop = Loop(40, 4, 80)
part = (loop.bar * 8 * i for i in range(5))

at = next(part)
loop.accompany(at, EMBERS_CHORDS, "0-1-3-1-", 0.9)
loop.sing(at, EMBERS, 0.8)
loop.hold(at, EMBERS_CHORDS)
loop.beat_drum(at, 8, "O-----o-", 0.8)

at = next(part)
loop.sing(at, BANNER, 1.1, horn, 0.2)
loop.pulse(at, BANNER_CHORDS, STEPS)
loop.hold(at, BANNER_CHORDS, 0.8)
loop.beat_drum(at, 8, DRUMS)

at = next(part)
loop.sing(at, WATCH, 1.0, bows, -0.3)
loop.accompany(at, WATCH_CHORDS, "01342341", 0.8)
loop.pulse(at, WATCH_CHORDS, "X---x---", 0.9)
loop.hold(at, WATCH_CHORDS)
loop.beat_drum(at, 8, "O---o-o-", 0.9)

at = next(part)
loop.sing(at, BANNER, 1.2, horn, 0.2)
loop.sing(at, BANNER, 0.7, bows, -0.4)
loop.pulse(at, BANNER_CHORDS, STEPS, 1.1)
loop.hold(at, BANNER_CHORDS)
loop.beat_drum(at, 8, DRUMS, 1.2)

at = next(part)
loop.sing(at, WATCH, 0.9)
loop.accompany(at, WATCH_CHORDS, "01342341")
loop.hold(at, WATCH_CHORDS, 1.1)
loop.beat_drum(at, 8, "O---o---", 0.7)

loop.save(0.42, 2.3)
