"""The border in wartime: slow drums, horns and low strings, five times eight bars of four beats in two minutes."""
from _score import Loop
from _synth import horn, strings

BANNER = "E4:1.5 G4:.5 B4:2 | C5:1.5 B4:.5 G4:2 | A4:1.5 B4:.5 C5 A4 | B4:4 | E5:2 D5 C5 | B4:1.5 A4:.5 G4:2 | A4 F#4 G4 A4 | E4:4"
BANNER_CHORDS = "Em C Am B C G D Em"
WATCH = "B4:3 E5 | G5:3 F#5 | E5:2 C5:2 | B4:3 D5 | E5:3 G5 | A5:2 C6:2 | B5:2 A5 G5 | F#5:2 D#5:2"
WATCH_CHORDS = "Em G Am G C Am Em B"
EMBERS = "-:4 | -:2 B4 E5 | G5:4 | F#5:3 - | -:4 | -:2 A4 C5 | F#5:2 D#5:2 | B4:4"
EMBERS_CHORDS = "Em Em G B Am Am B Em"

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
