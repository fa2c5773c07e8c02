"""Instruments, and functions that combine their sounds.

A sound is an array of samples with one channel. Times are in seconds.
"""
import io
import wave

import numpy as np

RATE = 44100
LOUDNESS = -17  # decibels relative to full scale, in the loudest part of a sound
LOUDNESS_WINDOW = .08  # the length of that part
MAX_PEAK = .85  # less than 1, because encoding makes the peaks a little higher

_SEMITONES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def frequency(note):
    """Returns the frequency of a note such as "A4". There are no sharps, because all sounds are in C major."""
    return 440 * 2 ** ((_SEMITONES[note[0]] - 9) / 12 + int(note[1]) - 4)


def _times(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def with_soft_ends(samples, attack=.004, release=.03):
    """Fades the sound in and out, so that it does not click."""
    time = np.arange(len(samples)) / RATE
    ramp = np.minimum(np.minimum(time / attack, time[::-1] / release), 1)
    return samples * np.sin(ramp * np.pi / 2) ** 2


def _decaying_note(note, seconds, partials):
    """Each partial has a multiple of the pitch, a strength, and a factor by which it decays faster than the note."""
    time, pitch = _times(seconds), frequency(note)
    return with_soft_ends(sum(
        strength * np.sin(2 * np.pi * pitch * multiple * time) * np.exp(-4.5 * decay * time / seconds)
        for multiple, strength, decay in partials if pitch * multiple < 12000))


def marimba(note, seconds=.4):
    return _decaying_note(note, seconds, ((1, 1, 1), (2, .12, 2), (4, .3, 4), (10, .05, 10)))


def bell(note, seconds=.7):
    return _decaying_note(note, seconds, ((1, 1, 1), (2, .35, 1.5), (3, .14, 2.5), (5.4, .07, 5)))


def pluck(note, seconds=.3):
    return _decaying_note(note, seconds,
                          [(multiple, 1 / multiple ** 1.4, .6 + .4 * multiple) for multiple in range(1, 8)])


def wood(note):
    return _decaying_note(note, .09, ((1, 1, 1.2), (2.6, .35, 2.5)))


def _glide(start, end, time):
    return frequency(start) * (frequency(end) / frequency(start)) ** (time / time[-1])


def horn(note, seconds, to=None, brightness=1):
    """A steady note with a little vibrato. With `to`, it slides to that note."""
    time = _times(seconds)
    pitch = _glide(note, to or note, time) * (1 + .006 * np.sin(2 * np.pi * 5.5 * time) * np.minimum(time * 4, 1))
    phase = 2 * np.pi * np.cumsum(pitch) / RATE
    tone = sum(np.sin(multiple * phase) / multiple * np.exp(-(multiple - 1) * .32 / brightness)
               for multiple in range(1, 10))
    return with_soft_ends(.6 * tone * np.exp(-.9 * time), .018, seconds * .35)


def bubble(start, end, seconds=.1):
    time = _times(seconds)
    phase = 2 * np.pi * np.cumsum(_glide(start, end, time)) / RATE
    return with_soft_ends((np.sin(phase) + .15 * np.sin(2 * phase)) * np.exp(-2.5 * time / seconds))


def _noise(seconds, centre):
    """Returns noise of about one octave around a frequency. The samples are the same in each build."""
    samples = np.random.default_rng(round(centre)).normal(size=len(_times(seconds)))
    octaves = np.log2(np.maximum(np.fft.rfftfreq(len(samples), 1 / RATE), 1) / centre)
    band = np.fft.irfft(np.fft.rfft(samples) * np.exp(-3 * octaves ** 2), len(samples))
    return .3 * band / band.std()


def whoosh(seconds, start, end):
    """Noise that gets louder and softer again, while its frequency moves from `start` to `end`."""
    share = _times(seconds) / seconds
    bands = np.geomspace(start, end, 6)
    air = sum(_noise(seconds, centre) * np.exp(-((share - index / 5) * 4) ** 2) for index, centre in enumerate(bands))
    return air * np.sin(np.pi * share) ** 2


def shaker():
    return with_soft_ends(_noise(.07, 6500) * np.exp(-55 * _times(.07)), .006)


def clap():
    return with_soft_ends(_noise(.13, 1700) * np.exp(-34 * _times(.13)))


def drum():
    return bubble("C3", "C2", .14)


def mix(*parts):
    """Adds up sounds. Each part has a start time, a sound, and optionally a gain."""
    placed = [(round(start * RATE), samples * (gain[0] if gain else 1)) for start, samples, *gain in parts]
    result = np.zeros(max(first + len(samples) for first, samples in placed))
    for first, samples in placed:
        result[first:first + len(samples)] += samples
    return result


def play(instrument, notes, step, *seconds):
    """Plays notes that start one step apart. "." is a rest, and "C4+E4" are two notes at the same time."""
    return mix(*((index * step, instrument(note, *seconds)) for index, chord in enumerate(notes.split())
                 for note in chord.split("+") if note != "."))


def with_reverb(samples, share=.16):
    tail = _noise(.4, 1800) * np.exp(-13 * _times(.4))
    length = len(samples) + len(tail)
    size = 1 << length.bit_length()
    echo = np.fft.irfft(np.fft.rfft(samples, size) * np.fft.rfft(tail / np.linalg.norm(tail), size))[:length]
    return mix((0, samples), (.015, echo, share))


def loudness(samples):
    energy = np.cumsum(np.pad(samples, round(LOUDNESS_WINDOW * RATE)) ** 2)
    window = round(LOUDNESS_WINDOW * RATE)
    return 10 * np.log10((energy[window:] - energy[:-window]).max() / window)


def wave_file(samples):
    """Returns the sound as a WAV file, with the same loudness as all other sounds."""
    samples = with_soft_ends(samples, .002, .02)
    samples *= min(10 ** ((LOUDNESS - loudness(samples)) / 20), MAX_PEAK / np.abs(samples).max())
    file = io.BytesIO()
    with wave.open(file, "wb") as writer:
        writer.setparams((1, 2, RATE, 0, "NONE", ""))
        writer.writeframes(np.round(samples * 32767).astype("<i2").tobytes())
    return file.getvalue()
