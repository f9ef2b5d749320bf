"""Plays written music in a circle: what still sounds at the end is heard at the beginning, so the loop has no seam."""
import numpy as np
from _synth import RATE, chance, echo, pitch, save

CHORDS = {
    "D": ("D3", "A3", "D4", "F#4", "A4"), "Bm": ("B2", "F#3", "B3", "D4", "F#4"), "G": ("G2", "D3", "B3", "D4", "G4"),
    "A": ("A2", "E3", "A3", "C#4", "E4"), "Em": ("E3", "B3", "E4", "G4", "B4"), "F#m": ("F#2", "C#3", "A3", "C#4", "F#4"),
    "C": ("C3", "G3", "C4", "E4", "G4"), "Asus": ("A2", "E3", "A3", "D4", "E4"),
}


class Loop:
    """Two rows of samples, left and right, whose end meets their beginning."""

    def __init__(self, beats, tempo):
        self.beat = 60 / tempo
        self.size = round(beats * self.beat * RATE)
        self.sound = np.zeros((2, self.size))
        self.luck = chance(7)

    def add(self, at, samples, loud=1.0, side=0.0, loose=0.006):
        """Starts at a beat, a hair early or late as players are; side runs from -1, left, to 1, right."""
        first = round((at * self.beat + self.luck.normal(0, loose)) * RATE) % self.size
        gains = np.array([np.cos((side + 1) * np.pi / 4), np.sin((side + 1) * np.pi / 4)])
        places = (first + np.arange(len(samples))) % self.size
        self.sound[:, places] += loud * gains[:, None] * samples

    def room(self, wet, seconds, dark=3800):
        """The same hall for all; each ear hears its own echo."""
        for row, seed in zip(self.sound, (3, 4)):
            answer = np.zeros(self.size)
            tail = echo(seconds, dark, seed)
            answer[:len(tail)] = tail
            row += wet * np.fft.irfft(np.fft.rfft(row) * np.fft.rfft(answer), self.size)

    def save(self):
        # Round off the few highest peaks instead of making everything quieter for them.
        level = 3.2 * np.sqrt(np.mean(self.sound**2))
        save(np.tanh(self.sound / level / 1.6))


def notes(text):
    """Reads "F#5:2 E5 -:1": a pitch or a rest, and its beats where it is not one. Yields start, beats, Hz."""
    at = 0.0
    for word in text.replace("|", " ").split():
        name, _, beats = word.partition(":")
        beats = float(beats or 1)
        if name != "-":
            yield at, beats, pitch(name)
        at += beats
