"""Instruments for music and effects, made of numbers alone.

Every instrument returns samples between -1 and 1. Times are seconds, pitches Hz; `pitch("F#5")` gives one by name.
Chance is seeded, so that a source always makes the same sound.
"""
import sys
import wave
from functools import lru_cache
from math import ceil, pi

import numpy as np

RATE = 44100
STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(name):
    step = STEPS[name[0]] + name.count("#") - name.count("b")
    return 440.0 * 2 ** ((step + 12 * int(name[-1]) - 57) / 12)


def time(length):
    return np.arange(int(length * RATE)) / RATE


def chance(seed=1):
    return np.random.default_rng(seed)


def band(samples, low, high):
    """Keeps what lies between two frequencies, with soft slopes."""
    size = len(samples)
    frequency = np.fft.rfftfreq(size, 1 / RATE) + 1e-9
    slope = 1 / np.sqrt((1 + (low / frequency) ** 4) * (1 + (frequency / high) ** 4))
    return np.fft.irfft(np.fft.rfft(samples) * slope, size)


def noise(length, low, high, seed=1):
    """Hiss between two frequencies, as loud as a tone."""
    hiss = band(chance(seed).standard_normal(int(length * RATE)), low, high)
    return hiss / (3 * np.sqrt(np.mean(hiss**2)))


def swell(length, attack, release):
    """Rises, holds, and is silent at the end."""
    t = time(length)
    return np.sin(np.clip(t / attack, 0, 1) * pi / 2) ** 2 * np.sin(np.clip((length - t) / release, 0, 1) * pi / 2) ** 2


def ring(length, partials, attack=0.002):
    """A struck body: each partial has its pitch, loudness and the time in which it falls to a third."""
    t = time(length)
    sound = sum(loud * np.sin(2 * pi * hertz * t) * np.exp(-t / fade) for hertz, loud, fade in partials)
    return sound * np.clip(t / attack, 0, 1) * np.clip((length - t) / 0.03, 0, 1)


def overtones(phase, louds):
    """A tone and its overtones, each with its loudness; these may change with time, as the phase does."""
    turn = np.exp(1j * phase)
    sound = 0
    for loud in reversed(louds):
        sound = (sound + loud) * turn
    return sound.imag


@lru_cache(None)
def pluck(hertz, length=2.4, bright=1.0, at=0.21):
    """A gut string, plucked at a fraction of its length."""
    sound = np.zeros(int(length * RATE))
    t = time(length)
    fade = 0.8 * (220 / hertz) ** 0.45
    for k in range(1, 46):
        partial = hertz * k * np.sqrt(1 + 0.00012 * k * k)
        if partial > 9000:
            break
        loud = np.sin(pi * k * at) / k ** (1.45 - 0.5 * bright)
        # A string loses half its tone at once and keeps the rest for long.
        life = fade / (1 + 0.08 * k)
        heard = t[:int(9 * life * RATE)]
        sound[:len(heard)] += loud * np.sin(2 * pi * partial * heard) * (0.6 * np.exp(-heard / (0.22 * life)) + 0.4 * np.exp(-heard / life))
    finger = noise(0.02, 900, 5500, int(hertz)) * np.exp(-time(0.02) / 0.005)
    sound[:len(finger)] += 0.12 * finger
    return 0.8 * sound * np.clip(t / 0.0015, 0, 1) * np.clip((length - t) / 0.2, 0, 1)


@lru_cache(None)
def flute(hertz, length, loud=1.0, seed=1):
    """A wooden flute; the tone trembles once it stands, and the breath is heard."""
    t = time(length)
    tremble = np.clip((t - 0.28) / 0.5, 0, 1) * np.sin(2 * pi * 4.9 * t + seed)
    bend = 1 + 0.0042 * tremble - 0.010 * np.exp(-t / 0.022)
    phase = 2 * pi * np.cumsum(hertz * bend) / RATE
    body = overtones(phase, (1.0, 0.4 * loud, 0.3 * loud, 0.15, 0.1, 0.06, 0.035, 0.02))
    breath = noise(length, hertz * 1.2, hertz * 9, seed) * (0.045 + 0.12 * np.exp(-t / 0.035))
    shape = swell(length, min(0.075, length / 3), min(0.11, length / 3)) * (0.9 + 0.1 * np.sin(pi * t / length))
    return 0.62 * (body * (1 + 0.07 * tremble) + breath) * shape


@lru_cache(None)
def strings(hertz, length, attack=0.5, release=0.6, seed=1):
    """A few bowed strings."""
    t = time(length)
    sound = np.zeros(len(t))
    louds = [1 / k / (1 + (hertz * k / 3600) ** 2) for k in range(1, 31) if hertz * k < 8000]
    for i, cents in enumerate((-7, 1, 8)):
        drift = 2 ** ((cents + 4 * np.sin(2 * pi * (4.3 + 0.5 * i) * t + seed + 2 * i)) / 1200)
        sound += overtones(2 * pi * np.cumsum(hertz * drift) / RATE + 1.7 * i, louds)
    return 0.3 * sound * swell(length, attack, release)


@lru_cache(None)
def horn(hertz, length, attack=0.09, release=0.2):
    """Brass: the louder, the brighter."""
    t = time(length)
    shape = swell(length, attack, release)
    phase = 2 * pi * np.cumsum(hertz * (1 - 0.02 * np.exp(-t / 0.04) + 0.002 * np.sin(2 * pi * 5 * t))) / RATE
    return 0.5 * overtones(phase, [shape ** (0.8 + 0.35 * k) / k ** 0.65 / (1 + (hertz * k / 3000) ** 2) for k in range(1, 25)])


@lru_cache(None)
def drum(hertz=82.0, length=0.7, skin=0.4, seed=1):
    """A hand on a frame drum."""
    t = time(length)
    phase = 2 * pi * np.cumsum(hertz * (1 + 0.4 * np.exp(-t / 0.025))) / RATE
    tones = ((1, 1.0, 0.15), (1.59, 0.5, 0.09), (2.14, 0.4, 0.07), (2.65, 0.3, 0.05), (3.5, 0.25, 0.035), (4.8, 0.15, 0.025))
    body = sum(loud * np.sin(ratio * phase) * np.exp(-t / fade) for ratio, loud, fade in tones)
    slap = noise(length, 300, 4000, seed) * np.exp(-t / 0.022)
    return 0.6 * (body + skin * slap) * np.clip(t / 0.0015, 0, 1) * np.clip((length - t) / 0.05, 0, 1)


def mix(length, *entries):
    """Lays sounds over each other; an entry is (start, loudness, samples)."""
    out = np.zeros(int(length * RATE))
    for start, loud, samples in entries:
        first = int(start * RATE)
        samples = samples[:len(out) - first]
        out[first:first + len(samples)] += loud * samples
    return out


def echo(seconds, dark=3500, seed=1):
    """How a room answers a clap: single walls first, then ever more, ever duller."""
    t = time(seconds * 1.5)
    tail = band(chance(seed).standard_normal(len(t)), 180, dark) * np.exp(-6.9 * t / seconds) * np.clip(t / 0.03, 0, 1)
    walls = chance(seed + 50)
    for _ in range(9):
        at = walls.uniform(0.006, 0.06)
        tail[int(at * RATE)] += walls.choice((-1, 1)) * 3 * np.exp(-at / 0.03)
    return tail / np.sqrt(np.sum(tail**2))


def in_room(samples, wet=0.22, seconds=0.5):
    """The sound in a small room, fading out at its end, without the bass that a phone cannot speak."""
    samples = band(samples, 160, 12000)
    size = 2 ** ceil(np.log2(2 * len(samples) + seconds * 1.5 * RATE))
    answer = np.fft.irfft(np.fft.rfft(samples, size) * np.fft.rfft(echo(seconds), size), size)[:len(samples)]
    end = np.clip(np.arange(len(samples), 0, -1) / (0.25 * len(samples)), 0, 1)
    return (samples + wet * answer) * end


def save(samples):
    """One row is mono, two are left and right. The file goes where the caller of the source wants it."""
    samples = np.atleast_2d(samples)
    loudest = np.abs(samples).max()
    with wave.open(sys.argv[1], "wb") as file:
        file.setparams((len(samples), 2, RATE, 0, "NONE", ""))
        file.writeframes((samples.T * (0.89 / loudest) * 32767).round().astype("<i2").tobytes())
