"""Turns what a source drew into the file that the game loads."""
import subprocess
import wave
from pathlib import Path

import numpy as np
from PIL import Image

CLEAR = 2  # clear pixels that every cut-out picture keeps on each side
CLEAR_COLOURS = 16  # palette places kept for the colours of clear pixels


def picture(raw, output, size, cut):
    """Shrinks, cuts and packs a picture. Opaque ones become JPEG."""
    image = Image.open(raw)
    if output.suffix == ".jpg":
        image = image.convert("RGB")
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
    """Writes a palette picture where that loses nothing to the eye, else the full colours."""
    alpha = np.round(pixels[..., 3] * 255).astype(np.uint8)
    colours = np.round(np.clip(spread(pixels), 0, 1) * 255).astype(np.uint8)
    full = Image.fromarray(np.dstack([colours, alpha]), "RGBA")
    full.save(output, optimize=True)
    small = output.with_suffix(".small.png")
    done = subprocess.run(["pngquant", str(256 - CLEAR_COLOURS), "--quality=68-98", "--speed=1", "--strip",
                           "--output", str(small), str(output)], capture_output=True)
    if done.returncode == 0:
        write_palette(Image.open(small), colours, alpha, output)
    small.unlink(missing_ok=True)


def write_palette(image, colours, alpha, output):
    """A palette has one clear colour of its own; the places kept free take the colours of the clear pixels."""
    if image.mode != "P":
        return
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
        subprocess.run(["lame", "--quiet", "-V", "4", str(raw), str(output)], check=True)
        return
    mono = Path(str(raw) + ".mono.wav")
    subprocess.run(["sox", str(raw), "-r", "44100", "-c", "1", "-b", "16", str(mono),
                    "silence", "1", "0.001", "0.2%"], check=True)
    with wave.open(str(mono)) as file:
        samples = np.frombuffer(file.readframes(file.getnframes()), np.int16).astype(np.float64) / 32768
    # The ear judges by the loudest tenth of a second.
    window = min(4410, len(samples))
    power = np.convolve(samples**2, np.ones(window) / window, "valid").max()
    gain = min(0.2 / np.sqrt(max(power, 1e-9)), 0.95 / max(np.abs(samples).max(), 1e-9))
    with wave.open(str(output), "wb") as file:
        file.setparams((1, 2, 44100, 0, "NONE", ""))
        file.writeframes((samples * gain * 32767).astype(np.int16).tobytes())
