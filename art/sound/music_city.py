"""A quiet day in the city: lute, flute and strings in three-four time, nine times eight bars in two minutes."""
from _score import CHORDS, Loop, notes
from _synth import drum, flute, noise, pitch, pluck, strings, time
import numpy as np

BAR = 3
THEME = "F#5:2 E5 | D5:1.5 E5:.5 F#5 | G5 F#5 E5 | E5:2 A4 | F#5:2 G5 | A5:1.5 G5:.5 B5 | A5 G5 E5 | D5:2 -"
THEME_CHORDS = "D Bm G A D G A D"
REPLY = "F#5 F#5:.5 G5:.5 E5 | D5:1.5 E5:.5 F#5 | G5:1.5 A5:.5 G5 | D5:2 - | E5 G5 B5 | A5:1.5 G5:.5 F#5 | D5 G5:.5 F#5:.5 E5 | D5:2.5 -:.5"
REPLY_CHORDS = "D Bm C G Em D Asus D"
LONGING = "B5:2 A5 | A5 F#5:2 | G5 A5:.5 G5:.5 D5 | F#5:2 - | G5:1.5 F#5:.5 E5 | F#5:1.5 E5:.5 D5 | D5 B4 D5 | E5 C#5:2"
LONGING_CHORDS = "Bm F#m G D Em Bm G A"
DANCE = "D5:.5 E5:.5 F#5 A5 | G5 E5 C5 | D5:.5 E5:.5 D5 B4 | D5:2 A4 | D5:.5 E5:.5 F#5 A5 | G5:.5 A5:.5 G5 E5 | D5 G5 D5 | E5:2 -"
DANCE_CHORDS = "D C G D D C G A"
REST_CHORDS = "Bm G D A Bm G Em A"
REST = "-:3 | -:3 | A5:3 | C#5:2 E5 | D5:3 | B4:2 D5 | G5:2 F#5 | E5:3"
DESCANT = "F#5:3 | E5:3 | D5:2 B4 | A4:3 | A5:3 | C5:2 E5 | B5:2 G5 | A5:2 -"

loop = Loop(72 * BAR, 108)


def sing(start, text, loud=1.0, player=flute, side=-0.15):
    for i, (at, beats, hertz) in enumerate(notes(text)):
        accent = 1.0 if at % BAR == 0 else 0.86
        loop.add(start + at, player(hertz, beats * loop.beat + 0.06, accent, i), 0.16 * loud * accent, side)


def pick(start, text, loud=1.0, octave=1, side=0.3):
    for at, beats, hertz in notes(text):
        loop.add(start + at, pluck(hertz * octave, 2.2, 1.25, 0.16), 0.42 * loud, side)


def accompany(start, chords, pattern, loud=1.0):
    """Broken chords: the pattern counts chord notes from the bass, one each half beat."""
    for bar, name in enumerate(chords.split()):
        for i, note in enumerate(pattern):
            if note != "-":
                accent = 1.0 if i == 0 else 0.62 + 0.08 * (i % 2 == 0)
                loop.add(start + bar * BAR + i / 2, pluck(pitch(CHORDS[name][int(note)]), 2.4, 0.8), 0.34 * loud * accent, 0.35 - 0.12 * int(note))


def hold(start, chords, loud=1.0, voices=(1, 2, 3)):
    for bar, name in enumerate(chords.split()):
        for voice in voices:
            samples = strings(pitch(CHORDS[name][voice]), BAR * loop.beat + 0.7, 0.55, 0.75, voice)
            loop.add(start + bar * BAR - 0.3, samples, 0.10 * loud, 0.5 * (voice - 2), 0)


def beat(start, bars, loud=1.0):
    shake = noise(0.08, 2500, 6500) * np.exp(-time(0.08) / 0.02)
    for bar in range(bars):
        at = start + bar * BAR
        loop.add(at, drum(88.0, 0.7, 0.25), 0.34 * loud, 0.05)
        loop.add(at + 2, drum(132.0, 0.5, 0.3), 0.15 * loud, 0.05)
        if bar % 2:
            loop.add(at + 2.5, drum(132.0, 0.5, 0.3), 0.10 * loud, 0.05)
        for half in (1, 2, 3, 5):
            loop.add(at + half / 2, shake, 0.035 * loud, -0.4)


WAVE, STROLL = "013432", "0-3-4-"
# Each part: bars, melody, who plays it, chords, and what lies below.
at = 0
sing(at, THEME, 0.9)
accompany(at, THEME_CHORDS, WAVE)

at += 8 * BAR
sing(at, REPLY)
accompany(at, REPLY_CHORDS, WAVE)
hold(at, REPLY_CHORDS, 0.7)

at += 8 * BAR
sing(at, LONGING)
accompany(at, LONGING_CHORDS, WAVE)
hold(at, LONGING_CHORDS)
beat(at, 8, 0.6)

at += 8 * BAR
sing(at, THEME)
pick(at, THEME, 0.4, 0.5)
accompany(at, THEME_CHORDS, WAVE)
hold(at, THEME_CHORDS, 0.9)
beat(at, 8, 0.8)

at += 8 * BAR
sing(at, REST, 0.55)
accompany(at, REST_CHORDS, "012343", 1.1)
hold(at, REST_CHORDS, 0.8)

at += 8 * BAR
pick(at, DANCE)
accompany(at, DANCE_CHORDS, STROLL)
beat(at, 8, 0.7)

at += 8 * BAR
pick(at, DANCE)
sing(at, DESCANT, 0.6)
accompany(at, DANCE_CHORDS, WAVE, 0.9)
hold(at, DANCE_CHORDS, 0.7)
beat(at, 8, 0.9)

at += 8 * BAR
sing(at, LONGING)
pick(at, LONGING, 0.35, 0.5)
accompany(at, LONGING_CHORDS, WAVE)
hold(at, LONGING_CHORDS, 1.2)
beat(at, 8, 0.8)

at += 8 * BAR
sing(at, REPLY, 0.95)
accompany(at, REPLY_CHORDS, WAVE)
hold(at, REPLY_CHORDS, 0.8)

loop.room(0.34, 1.7)
loop.save()
