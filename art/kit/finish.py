"""Turns what a source drew into the file that the game loads."""
import subprocess
import wave
from pathlib import Path

import numpy as np
from PIL import Image

CLEAR = 2  # clear pixels that every cut-out picture keeps on each side
CLEAR_COLOURS = 16  # palette places kept for the colours of clear pixels
DIMMED = ("concept_", "city_bg_")  # full-screen pictures that lie dark behind texts
DIMMED_SIZE = (1600, 720)

RATE = 44100
RISE = 0.002  # seconds in which every effect fades in
AROUND = 1152  # samples of a loop that its coder hears again on either side


def picture(raw, output, size, cut):
    """Shrinks, cuts and packs a picture. Opaque ones become JPEG."""
    image = Image.open(raw)
    if output.suffix == ".jpg":
        image = image.convert("RGB")
        if output.name.startswith(DIMMED):
            size = DIMMED_SIZE
        if size and image.size != size:
            image = image.resize(size, Image.LANCZOS)
        image.save(output, quality=86, optimize=True, progressive=True)
        return
    pixels = np.asarray(image.convert("RGBA")).astype(np.float32) / 255
    pixels[..., :3] *= pixels[..., 3:]
    if size and image.size != size:
        pixels = shrink(pixels, size)
    if cut:
        pixels = CUTS[cut](pixels)
    pack(pixels, output)


def shrink(pixels, size):
    """Colours are weighted by opacity, so that edges take no colour from the clear ground."""
    channels = [Image.fromarray(pixels[..., i]).resize(size, Image.BOX) for i in range(4)]
    return np.clip(np.stack([np.asarray(channel) for channel in channels], axis=-1), 0, 1)


def bounds(pixels):
    rows, columns = np.where(pixels[..., 3] > 0.02)
    return columns.min(), rows.min(), columns.max() + 1, rows.max() + 1


def cut_trim(pixels):
    """Only the thing itself, with its clear margin."""
    left, top, right, bottom = bounds(pixels)
    return np.pad(pixels[top:bottom, left:right], ((CLEAR, CLEAR), (CLEAR, CLEAR), (0, 0)))


def cut_stand(pixels):
    """The same, but the middle column stays the middle: there the thing is pinned to the ground."""
    left, top, right, bottom = bounds(pixels)
    middle = pixels.shape[1] // 2
    half = min(max(middle - left, right - middle) + CLEAR, middle)
    return np.pad(pixels[top:bottom, middle - half:middle + half], ((CLEAR, CLEAR), (0, 0), (0, 0)))


CUTS = {"trim": cut_trim, "stand": cut_stand}


def spread(pixels):
    """Colours for the clear pixels, taken from the nearest edge.

    Without them a picture gets a dark rim when it is drawn smaller.
    """
    height, width = pixels.shape[:2]
    if height == 1 and width == 1:
        return pixels[..., :3] / np.maximum(pixels[..., 3:], 1e-6)
    even = np.pad(pixels, ((0, height % 2), (0, width % 2), (0, 0)))
    half = even.reshape(even.shape[0] // 2, 2, even.shape[1] // 2, 2, 4).mean(axis=(1, 3))
    around = spread(half).repeat(2, axis=0).repeat(2, axis=1)[:height, :width]
    alpha = pixels[..., 3:]
    return np.where(alpha > 0.004, pixels[..., :3] / np.maximum(alpha, 1e-6), around)


def pack(pixels, output):
    """Writes a palette picture: a third of the size, and nobody sees a difference."""
    alpha = np.round(pixels[..., 3] * 255).astype(np.uint8)
    colours = np.round(np.clip(spread(pixels), 0, 1) * 255).astype(np.uint8)
    small = output.with_suffix(".small.png")
    Image.fromarray(np.dstack([colours, alpha]), "RGBA").save(small)
    subprocess.run(["pngquant", str(256 - CLEAR_COLOURS), "--speed=1", "--strip", "--force", "--output", str(small), str(small)],
                   check=True)
    write_palette(Image.open(small), colours, alpha, output)
    small.unlink()


def write_palette(image, colours, alpha, output):
    """A palette has one clear colour of its own; the places kept free take the colours of the clear pixels."""
    index = np.array(image)
    palette = np.array(image.getpalette(), np.uint8).reshape(-1, 3)[:256 - CLEAR_COLOURS]
    opacity = np.full(256, 255, np.uint8)
    known = image.info.get("transparency", b"")
    if isinstance(known, int):
        opacity[known] = 0
    else:
        opacity[:len(known)] = np.frombuffer(known, np.uint8)
    clear = alpha == 0
    if clear.any():
        around = Image.fromarray(colours[clear].reshape(1, -1, 3), "RGB")
        around = around.quantize(CLEAR_COLOURS, dither=Image.Dither.NONE)
        kept = np.array(around.getpalette(), np.uint8).reshape(-1, 3)[:CLEAR_COLOURS]
        index[clear] = np.asarray(around)[0] + len(palette)
        opacity[len(palette):] = 0
        palette = np.vstack([palette, kept])
    packed = Image.fromarray(index, "P")
    packed.putpalette(palette.tobytes())
    packed.save(output, optimize=True, transparency=opacity[:len(palette)].tobytes())


def sound(raw, output):
    """Music becomes MP3; effects become short mono files of one loudness, without silence in front."""
    if output.suffix == ".mp3":
        loop(raw, output)
        return
    mono = Path(str(raw) + ".mono.wav")
    subprocess.run(["sox", str(raw), "-r", str(RATE), "-c", "1", "-b", "16", str(mono)], check=True)
    samples = samples_of(mono)[:, 0] / 32768
    loudest = max(np.abs(samples).max(), 1e-9)
    samples = samples[np.argmax(np.abs(samples) > 0.002 * loudest):]
    # A wave that begins in its middle clicks.
    samples = samples * np.clip(np.arange(len(samples)) / (RISE * RATE), 0, 1)
    # The ear judges by the loudest tenth of a second.
    window = min(RATE // 10, len(samples))
    power = np.convolve(samples**2, np.ones(window) / window, "valid").max()
    gain = min(0.2 / np.sqrt(max(power, 1e-9)), 0.95 / loudest)
    write_samples(output, samples * gain * 32767)


def loop(raw, output):
    """Stores music that flows into its own beginning.

    MP3 spreads each moment over its neighbours. So the coder also gets what is heard before the beginning and after
    the end; the file says how much of both the player leaves out.
    """
    samples = samples_of(raw)
    longer = Path(str(raw) + ".longer.wav")
    write_samples(longer, np.concatenate([samples[-AROUND:], samples, samples[:AROUND]]))
    subprocess.run(["lame", "--quiet", "-V", "4", str(longer), str(output)], check=True)

    file = bytearray(output.read_bytes())
    tag = file.index(b"LAME")
    left_out = int.from_bytes(file[tag + 21:tag + 24], "big") + (AROUND << 12) + AROUND
    file[tag + 21:tag + 24] = left_out.to_bytes(3, "big")
    frame = file.index(b"\xff\xfb")
    file[tag + 34:tag + 36] = checksum(file[frame:tag + 34]).to_bytes(2, "big")
    output.write_bytes(file)


def checksum(data):
    """CRC-16, as the tag of an MP3 file has it."""
    rest = 0
    for byte in data:
        rest ^= byte
        for _ in range(8):
            rest = rest >> 1 ^ (0xA001 if rest & 1 else 0)
    return rest


def samples_of(path):
    with wave.open(str(path)) as file:
        return np.frombuffer(file.readframes(file.getnframes()), "<i2").reshape(-1, file.getnchannels())


def write_samples(path, samples):
    with wave.open(str(path), "wb") as file:
        file.setparams((1 if samples.ndim == 1 else samples.shape[1], 2, RATE, 0, "NONE", ""))
        file.writeframes(samples.round().astype("<i2").tobytes())
