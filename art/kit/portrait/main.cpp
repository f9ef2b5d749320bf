#include <png.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "portrait.h"
#include "threads.h"

namespace {

constexpr int RAYS = 9;  ///< for each pixel of a picture twice as large as wanted

bool save(const Painting& picture, const char* path) {
    std::vector<std::uint8_t> bytes;
    for (const Vec p : picture.pixels) {
        for (const float part : {p.x, p.y, p.z})
            bytes.push_back(static_cast<std::uint8_t>(clamp(part) * 255 + 0.5F));
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, path, 0, bytes.data(), 0, nullptr) != 0;
}

}  // namespace

/// PICTURE.png WIDTH HEIGHT [THREADS] [sketch]: a sketch shows the same in a few seconds.
int main(int count, char** words) {
    if (count < 4) {
        std::fprintf(stderr, "Usage: %s PICTURE.png WIDTH HEIGHT [THREADS] [sketch]\n", words[0]);
        return 2;
    }
    const int width = std::atoi(words[2]), height = std::atoi(words[3]);
    set_threads(count > 4 ? std::atoi(words[4]) : 2);
    const bool sketch = count > 5 && std::strcmp(words[5], "sketch") == 0;

    Figure figure;
    sit(figure);
    Painting picture = figure.painted(width * (sketch ? 1 : 2), height * (sketch ? 1 : 2), sketch ? 6 : RAYS);
    if (sketch) {
        paint_over(picture, 2.5F, 0.6F);
    } else {
        paint_over(picture, 5, 0.75F);
        picture = halved(picture);
    }
    return save(picture, words[1]) ? 0 : 1;
}
