"""Seamless grounds. They are flattened to half their height, as the camera sees them."""
import numpy as np
from PIL import Image, ImageDraw


class Ground:
    """A square that repeats in both directions. Painted at twice its size, then shrunk."""

    def __init__(self, side, seed):
        self.side = side
        self.random = np.random.default_rng(seed)
        self.image = None

    def noise(self, size):
        """Soft noise between 0 and 1 with spots about `size` pixels wide."""
        side = self.side * 2
        white = np.fft.rfft2(self.random.standard_normal((side, side)))
        across, down = np.meshgrid(np.fft.rfftfreq(side), np.fft.fftfreq(side))
        field = np.fft.irfft2(white * np.exp(-((across * 2 * size)**2 + (down * size)**2) * 4), (side, side))
        return 0.5 + 0.5 * np.tanh(field / field.std() * 0.8)

    def clouds(self, dark, light, *sizes):
        """Fills the square with shades between two colours, from spots of several sizes."""
        shares = [1 / (i + 1) for i in range(len(sizes))]
        weight = sum(self.noise(size) * share for size, share in zip(sizes, shares)) / sum(shares)
        pixels = np.array(dark) + (np.array(light) - np.array(dark)) * weight[..., None]
        self.image = Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8), "RGB")

    def scatter(self, count, reach, paint):
        """Calls paint(draw, x, y) at random places, again on the far side where it crosses an edge. Top to bottom."""
        draw = ImageDraw.Draw(self.image)
        side = self.side * 2
        places = self.random.random((count, 2)) * side
        for x, y in places[np.argsort(places[:, 1])]:
            state = self.random.bit_generator.state
            for dx in (-side, 0, side):
                for dy in (-side, 0, side):
                    if -reach < x + dx < side + reach and -reach < y + dy < side + reach:
                        self.random.bit_generator.state = state
                        paint(draw, x + dx, y + dy)

    def shade(self, colour, spread):
        """The colour, a little darker or lighter."""
        light = self.random.uniform(1 - spread, 1 + spread)
        return tuple(int(min(255, part * light)) for part in colour)

    def even(self, size, colour=None):
        """Takes away shades wider than `size` pixels: seen from afar they would show how the ground repeats.

        With a colour, that becomes the mean of the whole.
        """
        pixels = np.asarray(self.image).astype(np.float32)
        side = self.side * 2
        across, down = np.meshgrid(np.fft.rfftfreq(side), np.fft.fftfreq(side))
        wide = np.exp(-(across**2 + down**2) * (size * 2)**2 * 4)
        for i in range(3):
            shades = np.fft.irfft2(np.fft.rfft2(pixels[..., i]) * wide, (side, side))
            pixels[..., i] += (pixels[..., i].mean() if colour is None else colour[i]) - shades
        self.image = Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8), "RGB")

    def balance(self, brightness):
        """Gives the whole the mean brightness that its blending counts on."""
        pixels = np.asarray(self.image).astype(float)
        self.image = Image.fromarray(np.clip(pixels * brightness * 255 / pixels.mean(), 0, 255).astype(np.uint8), "RGB")

    def liven(self, light, colour, tint=(1, 1, 1)):
        """Makes the whole lighter and more colourful: the city shows its grounds paler than they are painted."""
        pixels = np.asarray(self.image).astype(float) * light * np.array(tint)
        grey = pixels @ (0.299, 0.587, 0.114)
        pixels = grey[..., None] + (pixels - grey[..., None]) * colour
        self.image = Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8))

    def save(self, path):
        self.image.resize((self.side, self.side), Image.BOX).save(path)
