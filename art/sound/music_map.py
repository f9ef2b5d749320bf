"""The open land: a walking tune in the Dorian mode, six times eight bars of four beats in two minutes."""
from _score import Loop
from _synth import horn, strings

ROAD = "D5:1.5 E5:.5 F5 A5 | G5:1.5 F5:.5 E5 C5 | D5 F5 A5:1.5 G5:.5 | B5:2 G5:2 | A5:1.5 G5:.5 F5 C5 | E5:1.5 F5:.5 G5 E5 | D5 G5 F5 E5 | D5:3 -"
ROAD_CHORDS = "Dm C Dm G F C G Dm"
SKY = "D5:3 F5 | C5:3 A4 | E5:2 G5:2 | F5:3 E5 | D5:2 F5:2 | A5:3 G5 | G5 E5 F5 G5 | E5:2 C#5:2"
SKY_CHORDS = "Bb F C Dm Bb F C A"
CALLS = "-:4 | -:4 | A3:1.5 D4:2.5 | -:4 | -:4 | -:4 | G3:1.5 C4:.5 D4:2 | A3:3 -"
CALLS_CHORDS = "Dm C Dm G Dm C G Dm"

STEPS, WAVE = "0-3-1-34", "01342343"
HANDS = "O-s-osso"


def viola(hertz, seconds):
    return 1.5 * strings(hertz, seconds + 0.1, 0.14, 0.2)


loop = Loop(48, 4, 96)
part = (loop.bar * 8 * i for i in range(6))

at = next(part)
loop.sing(at, ROAD)
loop.accompany(at, ROAD_CHORDS, STEPS, 1.1)
loop.beat_drum(at, 8, HANDS, 0.7)

at = next(part)
loop.pick(at, ROAD, 0.9)
loop.accompany(at, ROAD_CHORDS, STEPS)
loop.hold(at, ROAD_CHORDS)
loop.beat_drum(at, 8, HANDS, 0.9)

at = next(part)
loop.sing(at, SKY, 1.1, viola, -0.3)
loop.accompany(at, SKY_CHORDS, WAVE)
loop.hold(at, SKY_CHORDS, 1.1)
loop.beat_drum(at, 8, "O---o---", 0.7)

at = next(part)
loop.sing(at, ROAD)
loop.pick(at, ROAD, 0.45, 0.5)
loop.accompany(at, ROAD_CHORDS, WAVE)
loop.hold(at, ROAD_CHORDS, 1.1)
loop.beat_drum(at, 8, HANDS)

at = next(part)
loop.sing(at, CALLS, 1.4, horn, 0.4)
loop.accompany(at, CALLS_CHORDS, WAVE, 1.1)
loop.hold(at, CALLS_CHORDS, 0.8)

at = next(part)
loop.sing(at, SKY)
loop.sing(at, SKY, 0.6, viola, -0.4)
loop.accompany(at, SKY_CHORDS, WAVE)
loop.hold(at, SKY_CHORDS, 1.1)
loop.beat_drum(at, 8, HANDS, 0.8)

loop.save(0.4, 2.1)
