"""Plays written music in a circle: what still sounds at the end is heard at the beginning, so the loop has no seam.

Melodies are written as "F#5:2 E5 -:1 |": a pitch or a rest, and its beats where it is not one. Bar lines are for the eye.
Chords are written as "D Bm Asus", one a bar. Places and lengths are counted in beats.
"""
import numpy as np
from _synth import RATE, STEPS, chance, drum, echo, flute, noise, pitch, pluck, save, strings, time

THIRDS = {"": 4, "m": 3, "sus": 5}


def chord(name):
    """Five notes: bass, its fifth, and three close ones around middle C, so that chords flow into each other."""
    root = STEPS[name[0]]
    rest = name[1:]
    if rest[:1] in ("#", "b"):
        root, rest = root + (1 if rest[0] == "#" else -1), rest[1:]
    tones = [(root + step) % 12 for step in (0, THIRDS[rest], 7)]
    bass = 28 + (root - 4) % 12
    close = [step for step in range(47, 59) if step % 12 in tones]
    return [440.0 * 2 ** ((step - 57) / 12) for step in (bass, bass + 7, *close)]


def notes(text):
    at = 0.0
    for word in text.replace("|", " ").split():
        name, _, beats = word.partition(":")
        beats = float(beats or 1)
        if name != "-":
            yield at, beats, pitch(name)
        at += beats


class Loop:
    """Two rows of samples, left and right, whose end meets their beginning."""

    def __init__(self, bars, bar, tempo):
        self.bar = bar
        self.beat = 60 / tempo
        self.size = round(bars * bar * self.beat * RATE)
        self.sound = np.zeros((2, self.size))
        self.luck = chance(7)

    def add(self, at, samples, loud=1.0, side=0.0):
        """Starts at a beat, a hair early or late, louder or softer, as players are; side runs from -1, left, to 1, right."""
        first = round((at * self.beat + self.luck.normal(0, 0.005)) * RATE)
        loud *= 1 + 0.06 * self.luck.normal()
        places = (first + np.arange(len(samples))) % self.size
        self.sound[0, places] += loud * np.cos((side + 1) * np.pi / 4) * samples
        self.sound[1, places] += loud * np.sin((side + 1) * np.pi / 4) * samples

    def sing(self, start, text, loud=1.0, player=flute, side=-0.15):
        """A melody on an instrument that can hold its notes."""
        for at, beats, hertz in notes(text):
            accent = 1.0 if at % self.bar == 0 else 0.86
            self.add(start + at, player(hertz, beats * self.beat + 0.06), 0.16 * loud * accent, side)

    def pick(self, start, text, loud=1.0, octave=1, side=0.3):
        """A melody on the lute."""
        for at, _, hertz in notes(text):
            self.add(start + at, pluck(hertz * octave, 2.2, 1.25, 0.16), 0.42 * loud, side)

    def accompany(self, start, chords, pattern, loud=1.0):
        """Broken chords on the harp: the pattern counts the notes of the chord from the bass, one each half beat."""
        for bar, name in enumerate(chords.split()):
            tones = chord(name)
            for i, note in enumerate(pattern):
                if note != "-":
                    accent = 1.0 if i == 0 else 0.62 + 0.08 * (i % 2 == 0)
                    self.add(start + bar * self.bar + i / 2, pluck(tones[int(note)], 2.4, 0.8), 0.34 * loud * accent, 0.35 - 0.12 * int(note))

    def hold(self, start, chords, loud=1.0, voices=(1, 2, 3)):
        """Strings that lie under everything."""
        for bar, name in enumerate(chords.split()):
            for voice in voices:
                samples = strings(chord(name)[voice], self.bar * self.beat + 0.7, 0.55, 0.75, voice)
                self.add(start + bar * self.bar - 0.3 / self.beat, samples, 0.1 * loud, 0.5 * (voice - 2))

    def pulse(self, start, chords, pattern, loud=1.0, voices=(0, 1)):
        """Short strokes of low strings; the pattern marks the half beats: X loud, x soft."""
        for bar, name in enumerate(chords.split()):
            for i, mark in enumerate(pattern):
                if mark != "-":
                    for voice in voices:
                        stroke = strings(chord(name)[voice], 0.42 * self.beat + 0.08, 0.018, 0.16, voice)
                        self.add(start + bar * self.bar + i / 2, stroke, (0.26 if mark == "X" else 0.17) * loud, 0.3 * voice - 0.2)

    def beat_drum(self, start, bars, pattern, loud=1.0, low=88.0, high=132.0):
        """The pattern marks the half beats: O low drum, o high drum, s shaker."""
        shake = noise(0.08, 3000, 8000) * np.exp(-time(0.08) / 0.02)
        hands = {"O": (drum(low, 0.7, 0.25), 0.34), "o": (drum(high, 0.5, 0.3), 0.14), "s": (shake, 0.08)}
        for bar in range(bars):
            for i, mark in enumerate(pattern * (2 * self.bar // len(pattern))):
                if mark != "-":
                    samples, level = hands[mark]
                    self.add(start + bar * self.bar + i / 2, samples, level * loud, -0.35 if mark == "s" else 0.05)

    def save(self, wet=0.34, seconds=1.7):
        """Everybody plays in the same hall; each ear hears its own echo."""
        for row, seed in zip(self.sound, (3, 4)):
            answer = np.zeros(self.size)
            tail = echo(seconds, 6000, seed)
            answer[:len(tail)] = tail
            row += wet * np.fft.irfft(np.fft.rfft(row) * np.fft.rfft(answer), self.size)
        # Round off the few highest peaks instead of making everything quieter for them.
        save(np.tanh(self.sound / (5.1 * np.sqrt(np.mean(self.sound**2)))))
