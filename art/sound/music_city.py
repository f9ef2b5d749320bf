"""A quiet day in the city: lute, flute and strings in three-four time, nine times eight bars in two minutes."""
from _score import Loop

THEME = "F#5:2 E5 | D5:1.5 E5:.5 F#5 | G5 F#5 E5 | E5:2 A4 | F#5:2 G5 | A5:1.5 G5:.5 B5 | A5 G5 E5 | D5:2 -"
THEME_CHORDS = "D Bm G A D G A D"
REPLY = "F#5 F#5:.5 G5:.5 E5 | D5:1.5 E5:.5 F#5 | G5:1.5 A5:.5 G5 | D5:2 - | E5 G5 B5 | A5:1.5 G5:.5 F#5 | D5 G5:.5 F#5:.5 E5 | D5:2.5 -:.5"
REPLY_CHORDS = "D Bm C G Em D Asus D"
LONGING = "B5:2 A5 | A5 F#5:2 | G5 A5:.5 G5:.5 D5 | F#5:2 - | G5:1.5 F#5:.5 E5 | F#5:1.5 E5:.5 D5 | D5 B4 D5 | E5 C#5:2"
LONGING_CHORDS = "Bm F#m G D Em Bm G A"
DANCE = "D5:.5 E5:.5 F#5 A5 | G5 E5 C5 | D5:.5 E5:.5 D5 B4 | D5:2 A4 | D5:.5 E5:.5 F#5 A5 | G5:.5 A5:.5 G5 E5 | D5 G5 D5 | E5:2 -"
DANCE_CHORDS = "D C G D D C G A"
DESCANT = "F#5:3 | E5:3 | D5:2 B4 | A4:3 | A5:3 | C5:2 E5 | B5:2 G5 | A5:2 -"
REST = "-:3 | -:3 | A5:3 | C#5:2 E5 | D5:3 | B4:2 D5 | G5:2 F#5 | E5:3"
REST_CHORDS = "Bm G D A Bm G Em A"

WAVE, STROLL, CLIMB = "013432", "0-3-4-", "012343"
HANDS = "Oss-os"

loop = Loop(72, 3, 108)
part = (loop.bar * 8 * i for i in range(9))

at = next(part)
loop.sing(at, THEME, 0.9)
loop.accompany(at, THEME_CHORDS, WAVE)

at = next(part)
loop.sing(at, REPLY)
loop.accompany(at, REPLY_CHORDS, WAVE)
loop.hold(at, REPLY_CHORDS, 0.7)

at = next(part)
loop.sing(at, LONGING)
loop.accompany(at, LONGING_CHORDS, WAVE)
loop.hold(at, LONGING_CHORDS)
loop.beat_drum(at, 8, HANDS, 0.6)

at = next(part)
loop.sing(at, THEME)
loop.pick(at, THEME, 0.4, 0.5)
loop.accompany(at, THEME_CHORDS, WAVE)
loop.hold(at, THEME_CHORDS, 0.9)
loop.beat_drum(at, 8, HANDS, 0.8)

at = next(part)
loop.sing(at, REST, 0.6)
loop.accompany(at, REST_CHORDS, CLIMB, 1.1)
loop.hold(at, REST_CHORDS, 0.8)

at = next(part)
loop.pick(at, DANCE)
loop.accompany(at, DANCE_CHORDS, STROLL)
loop.beat_drum(at, 8, HANDS, 0.7)

at = next(part)
loop.pick(at, DANCE)
loop.sing(at, DESCANT, 0.6)
loop.accompany(at, DANCE_CHORDS, WAVE, 0.9)
loop.hold(at, DANCE_CHORDS, 0.7)
loop.beat_drum(at, 8, HANDS, 0.9)

at = next(part)
loop.sing(at, LONGING)
loop.pick(at, LONGING, 0.35, 0.5)
loop.accompany(at, LONGING_CHORDS, WAVE)
loop.hold(at, LONGING_CHORDS, 1.2)
loop.beat_drum(at, 8, HANDS, 0.8)

at = next(part)
loop.sing(at, REPLY, 0.95)
loop.accompany(at, REPLY_CHORDS, WAVE)
loop.hold(at, REPLY_CHORDS, 0.8)

loop.save()
