#!/usr/bin/env python3
"""Makes every sound of the game out of sines and noise and writes it to assets/sounds/ as OGG.

Needs Python 3 and sox. The results are committed: run it again only after a change in here.
With names (`make_sounds.py click timer`) it makes only those.
"""
import math
import random
import subprocess
import sys
from array import array
from functools import lru_cache
from pathlib import Path

RATE = 44100
FOLDER = Path(__file__).resolve().parent.parent / "assets" / "sounds"
NAMES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(note):
    """Frequency of a note such as A4, C#5 or Bb3."""
    sharp = {"#": 1, "b": -1}.get(note[1], 0)
    return 440 * 2 ** ((NAMES[note[0]] + sharp - 9) / 12 + int(note[-1]) - 4)


# ---- instruments: each gives one note as a list of samples ----

def partial(frequency, decay, level, seconds):
    """A sine that dies away to a thousandth in `decay` seconds."""
    r = 0.001 ** (1 / (decay * RATE))
    a, b = 2 * r * math.cos(2 * math.pi * frequency / RATE), r * r
    before, now = 0.0, level * math.sin(2 * math.pi * frequency / RATE)
    samples = []
    for _ in range(int(seconds * RATE)):
        samples.append(before)
        before, now = now, a * now - b * before
    return samples


def struck(frequency, seconds, partials, attack=0.002):
    """Something struck or plucked: partials as (multiple, decay, level), soft at both ends."""
    tones = [partial(frequency * m, d, l, seconds) for m, d, l in partials if frequency * m < RATE / 2.5]
    return faded([sum(s) for s in zip(*tones)], attack, 0.02)


def faded(samples, attack, release):
    for count, step in ((int(attack * RATE), 1), (int(release * RATE), -1)):
        for i in range(min(count, len(samples))):
            at = i if step == 1 else len(samples) - 1 - i
            samples[at] *= 0.5 - 0.5 * math.cos(math.pi * i / count)
    return samples


@lru_cache(None)
def mallet(note, seconds=1.4):
    return struck(pitch(note), seconds, [(1, 1.3, 1), (2, 0.5, 0.12), (3.93, 0.16, 0.22)])


@lru_cache(None)
def bell(note, seconds=2.0):
    return struck(pitch(note), seconds, [(1, 2.0, 1), (2.001, 1.2, 0.35), (3.01, 0.7, 0.16), (5.4, 0.25, 0.07)], 0.004)


@lru_cache(None)
def bass(note, seconds):
    return struck(pitch(note), seconds, [(1, 1.6, 1), (2, 0.7, 0.4), (3, 0.35, 0.16)], 0.006)


@lru_cache(None)
def pad(note, seconds):
    f = pitch(note)
    tones = [partial(f * m, 60, l, seconds) for m, l in ((0.9975, 0.5), (1.0025, 0.5), (2.004, 0.12), (3, 0.04))]
    return faded([sum(s) for s in zip(*tones)], 0.5, 0.7)


@lru_cache(None)
def noise(seconds, decay, softness):
    """A breath of noise; the higher the softness (0 to 1), the darker."""
    dice, value, samples = random.Random(3), 0.0, []
    for i in range(int(seconds * RATE)):
        value += (dice.uniform(-1, 1) - value) * (1 - softness)
        samples.append(value * 0.001 ** (i / (decay * RATE)))
    return faded(samples, 0.002, 0.01)


def sweep(start, end, seconds, decay):
    """A sine that glides from one frequency to another."""
    phase, samples = 0.0, []
    for i in range(int(seconds * RATE)):
        t = i / RATE
        phase += 2 * math.pi * (end + (start - end) * math.exp(-t * 5 / seconds)) / RATE
        samples.append(math.sin(phase) * 0.001 ** (t / decay))
    return faded(samples, 0.003, 0.02)


class Track:
    """A stretch of sound into which notes are mixed. What a looping one plays past its end sounds at its start."""

    def __init__(self, seconds, loops=False):
        self.samples, self.loops = [0.0] * round(seconds * RATE), loops

    def add(self, seconds, note, level=1.0):
        at, size = round(seconds * RATE), len(self.samples)
        for i, sample in enumerate(note, at):
            if i >= size:
                if not self.loops:
                    break
                i %= size
            self.samples[i] += sample * level
        return self

    def echo(self, seconds, level):
        """Three echoes, each weaker by `level`."""
        dry, gap = self.samples, round(seconds * RATE)
        out = list(dry)
        for n in (1, 2, 3):
            shift = gap * n
            past = dry[-shift:] + dry[:-shift] if self.loops else [0.0] * shift + dry[:-shift]
            out = [o + p * level ** n for o, p in zip(out, past)]
        self.samples = out
        return self


# ---- effects ----

def click():
    return Track(0.12).add(0, struck(880, 0.1, [(1, 0.09, 1), (2.4, 0.03, 0.4)])).add(0, noise(0.02, 0.015, 0.5), 0.3)


def tick(frequency):
    return struck(frequency, 0.12, [(1, 0.08, 1), (2.7, 0.035, 0.5)], 0.001)


def timer():
    return Track(2, loops=True).add(0, tick(1250)).add(1, tick(940))


def timer_running_out():
    track = Track(1, loops=True)
    for at, frequency in ((0, 1500), (0.12, 1500), (0.5, 1180), (0.62, 1180)):
        track.add(at, tick(frequency), 1 if at in (0, 0.5) else 0.45)
    return track


def out_of_time():
    track = Track(1.3)
    for at, note in ((0, "G4"), (0.16, "E4"), (0.32, "C4")):
        track.add(at, mallet(note, 0.9)).add(at, bass(note[0] + "3", 0.6), 0.5)
    return track.echo(0.11, 0.25)


def correct_answer():
    return Track(1.2).add(0, bell("E5", 1.0), 0.8).add(0.09, bell("G5", 1.0), 0.8).add(0.18, bell("C6", 1.0)).echo(0.13, 0.25)


def wrong_answer():
    track = Track(0.7)
    for at, note, other in ((0, "E3", "E4"), (0.15, "C3", "Eb4")):
        track.add(at, bass(note, 0.45)).add(at, mallet(other, 0.4), 0.6)
    return track


def question_appearing():
    whoosh = faded(list(noise(0.35, 0.5, 0.86)), 0.2, 0.1)
    return Track(0.8).add(0, whoosh, 1.2).add(0.16, mallet("G4", 0.5), 0.5).add(0.24, mallet("D5", 0.5), 0.6)


def challenge():
    track = Track(1.5)
    for at, note in ((0, "A4"), (0.12, "D5"), (0.24, "F#5"), (0.48, "D5"), (0.6, "A5")):
        track.add(at, bell(note, 0.8), 0.8)
    return track.echo(0.16, 0.25)


def level_up():
    track = Track(2.6)
    for i, note in enumerate(("C5", "E5", "G5", "C6", "E6")):
        track.add(i * 0.09, bell(note, 1.2), 0.7)
    for note in ("C4", "G4", "E5", "C6"):
        track.add(0.55, bell(note, 1.8), 0.6)
    return track.add(0.5, noise(1.2, 1.0, 0.1), 0.08).echo(0.17, 0.3)


def category_boom():
    return (Track(1.1).add(0, sweep(190, 52, 0.7, 0.6)).add(0, noise(0.3, 0.2, 0.8), 0.9)
            .add(0.05, mallet("C5", 0.6), 0.25).add(0.1, mallet("G5", 0.6), 0.25).echo(0.12, 0.2))


# ---- music: a bar is its chord, and the notes of its tune, one for each beat or half beat ----

CHORDS = {"C": "C3 G3 C4 E4 G4", "Am": "A2 E3 A3 C4 E4", "F": "F2 C3 A3 C4 F4", "G": "G2 D3 G3 B3 D4",
          "Dm": "D3 A3 D4 F4 A4", "Em": "E3 B3 E4 G4 B4", "E": "E2 B2 G#3 B3 E4"}
MENU = """C: G5 - E5 - | Am: C5 - D5 E5 | F: A4 - C5 - | G: D5 - - - | C: E5 - G5 - | Am: A5 G5 E5 - | Dm: F5 - D5 - | G: G5 - - -
        | F: A5 - C6 - | G: B5 - G5 - | Em: G5 - E5 - | Am: C5 - - - | F: A5 - G5 F5 | C: E5 - C5 - | Dm: D5 - F5 E5 | G: D5 - - -"""
GAME = """Am: | F: | C: | G: | Am: | F: | Dm: | E:
        | Am: A4 - C5 - E5 - D5 C5 | F: A4 - C5 - F5 - E5 - | C: G4 - C5 - E5 - D5 C5 | G: B4 - D5 - G5 - - -
        | Am: A4 - C5 - E5 - D5 C5 | F: A4 - C5 - A5 - G5 - | Dm: F5 - E5 D5 - - A4 - | E: B4 - E5 - G#4 - - -
        | F: C5 - - A4 C5 - F5 - | G: D5 - - B4 D5 - G5 - | Em: E5 - - B4 E5 - G5 - | Am: E5 - C5 - A4 - - -
        | F: C5 - - A4 C5 - F5 - | G: D5 - - B4 D5 - G5 - | E: E5 - G#5 - B5 - - - | E: B4 - - - E5 - - -"""


def bars(song):
    for number, bar in enumerate(song.split("|")):
        chord, tune = bar.split(":")
        yield number, CHORDS[chord.strip()].split(), tune.split()


def menu_music():
    beat = 60 / 80
    track = Track(16 * 4 * beat, loops=True)
    for number, chord, tune in bars(MENU):
        start = number * 4 * beat
        track.add(start, bass(chord[0], 3.2 * beat), 0.5)
        for note in chord[1:4]:
            track.add(start, pad(note, 4 * beat + 0.6), 0.13)
        for i, k in enumerate((1, 3, 2, 4, 3, 2, 4, 3)):
            track.add(start + i * beat / 2, mallet(chord[k]), 0.2 if i % 2 else 0.28)
        for i, note in enumerate(tune):
            if note != "-":
                track.add(start + i * beat, bell(note), 0.3)
    return track.echo(beat * 0.75, 0.3)


def game_music():
    beat = 60 / 120
    bar = 4 * beat
    tuned, drums = Track(24 * bar, loops=True), Track(24 * bar, loops=True)
    kick, shaker, clap = sweep(150, 48, 0.22, 0.2), noise(0.06, 0.05, 0.0), noise(0.12, 0.1, 0.35)
    for number, chord, tune in bars(GAME):
        start = number * bar
        for i in range(8):
            at = start + i * beat / 2
            tuned.add(at, bass(chord[0], 0.24), 0.6 if i % 2 == 0 else 0.36)
            tuned.add(at, mallet(chord[(4, 2, 3, 2, 4, 3, 2, 3)[i]], 0.7), 0.26 if i % 4 == 0 else 0.17)
            drums.add(at, shaker, 0.1 if i % 2 else 0.05)
        for i in range(4):
            drums.add(start + i * beat, clap if i % 2 else kick, 0.2 if i % 2 else 0.55)
        for note in chord[1:4]:
            tuned.add(start, pad(note, bar + 0.6), 0.09)
        for i, note in enumerate(tune):
            if note != "-":
                tuned.add(start + i * beat / 2, mallet(note), 0.42)
    return drums.add(0, tuned.echo(beat * 0.75, 0.25).samples)


# ---- loudness and files ----

# Each sound with its loudness in decibels: what is heard often or long lies lower.
SOUNDS = {
    "click": (click, -24), "timer": (timer, -27), "timerRunningOut": (timer_running_out, -24),
    "outOfTime": (out_of_time, -18), "correctAnswer": (correct_answer, -18), "wrongAnswer": (wrong_answer, -18),
    "questionAppearing": (question_appearing, -21), "challenge": (challenge, -18), "levelUp": (level_up, -18),
    "catBoom": (category_boom, -18), "menuMusic": (menu_music, -25), "gameMusic": (game_music, -25),
}


def loudness(samples):
    """Level in decibels of the loudest tenth of a second, basses counted less, as ears do."""
    low, window, loudest = 0.0, RATE // 10, 0.0
    squares = []
    for sample in samples:
        low += (sample - low) * 0.025
        squares.append((sample - low) ** 2)
    for at in range(0, max(1, len(squares) - window + 1), window // 2):
        loudest = max(loudest, sum(squares[at:at + window]) / window)
    return 10 * math.log10(loudest)


def write(name):
    make, target = SOUNDS[name]
    samples = make().samples
    gain = 10 ** ((target - loudness(samples)) / 20)
    peak = max(map(abs, samples)) * gain
    if peak > 0.9:
        sys.exit(f"{name} would be distorted: peak {peak:.2f}")
    raw = array("h", (round(s * gain * 32767) for s in samples))
    subprocess.run(["sox", "-D", "-t", "raw", "-r", str(RATE), "-e", "signed", "-b", "16", "-c", "1", "-",
                    "-C", "3", str(FOLDER / f"{name}.ogg")], input=raw.tobytes(), check=True)
    print(f"{name:18} {len(samples) / RATE:5.2f} s  peak {20 * math.log10(peak):6.1f} dB")


if __name__ == "__main__":
    FOLDER.mkdir(parents=True, exist_ok=True)
    for wanted in sys.argv[1:] or SOUNDS:
        write(wanted)
