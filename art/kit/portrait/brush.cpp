#include "brush.h"

#include <array>
#include <numbers>

#include "threads.h"

namespace {

constexpr std::size_t SECTORS = 8;

using Weights = std::array<float, SECTORS>;

/// How much a place within the round brush counts for each of its sectors.
Weights weights_at(float x, float y, float soft) {
    constexpr float HALF_SECTOR = std::numbers::pi_v<float> / 8;
    const float narrow = (soft + std::cos(HALF_SECTOR)) / (std::sin(HALF_SECTOR) * std::sin(HALF_SECTOR));
    Weights all{};
    float sum = 0;
    for (std::size_t i = 0; i < SECTORS; i += 2) {
        for (std::size_t k = 0; k < 2; ++k) {
            const float angle = static_cast<float>(i + k) * std::numbers::pi_v<float> / 4;
            const float along = x * std::cos(angle) + y * std::sin(angle),
                        across = y * std::cos(angle) - x * std::sin(angle);
            const float w = std::max(along + soft - narrow * across * across, 0.F);
            all[i + k] = w * w;
            sum += w * w;
        }
    }
    const float fall = std::exp(-3.1F * (x * x + y * y)) / std::max(sum, 1e-6F);
    for (float& w : all) w *= fall;
    return all;
}

/// A mean over a square around every pixel.
std::vector<Vec> smoothed(std::vector<Vec> field, int width, int height, int reach) {
    std::vector<Vec> out(field.size());
    for (int round = 0; round < 4; ++round) {
        const bool across = round % 2 == 0;
        const int lines = across ? height : width, size = across ? width : height;
        const std::size_t step = across ? 1 : static_cast<std::size_t>(width),
                          next = across ? static_cast<std::size_t>(width) : 1;
        side_by_side(lines, [&](int line) {
            const std::size_t start = static_cast<std::size_t>(line) * next;
            const auto value = [&](int i) {
                return field[start + static_cast<std::size_t>(std::clamp(i, 0, size - 1)) * step];
            };
            Vec sum;
            for (int i = -reach; i <= reach; ++i) sum += value(i);
            for (int i = 0; i < size; ++i) {
                out[start + static_cast<std::size_t>(i) * step] = sum / static_cast<float>(2 * reach + 1);
                sum += value(i + reach + 1) - value(i - reach);
            }
        });
        std::swap(field, out);
    }
    return field;
}

}  // namespace

void develop(Painting& picture) {
    const auto curve = [](float light) {
        light = std::max(light, 0.F) * 0.80F;
        return std::pow(clamp(light * (2.51F * light + 0.03F) / (light * (2.43F * light + 0.59F) + 0.14F)),
                        1 / 2.2F);
    };
    const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            Vec& p = picture.at(x, y);
            p = {curve(p.x), curve(p.y), curve(p.z)};
            // Fuller colours, and corners that leave the light to the face
            const float grey = dot(p, {0.30F, 0.59F, 0.11F});
            const Vec off{(static_cast<float>(x) + 0.5F) / width - 0.5F,
                          (static_cast<float>(y) + 0.5F) / height - 0.42F, 0};
            p = mix(Vec{grey, grey, grey}, p, 1.14F) * (1 - 0.55F * ramp(0.42F, 0.85F, length(off)));
        }
    }
}

void paint_over(Painting& picture, float stroke, float amount) {
    const int width = picture.width, height = picture.height;
    const Painting before = picture;
    const auto pixel = [&](int x, int y) {
        return before.at(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1));
    };

    // Where colours change, and in which direction: the stroke runs across that.
    std::vector<Vec> changes(picture.pixels.size());
    side_by_side(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const Vec dx = pixel(x + 1, y) - pixel(x - 1, y), dy = pixel(x, y + 1) - pixel(x, y - 1);
            changes[static_cast<std::size_t>(y * width + x)] = {dot(dx, dx), dot(dy, dy), dot(dx, dy)};
        }
    });
    changes = smoothed(std::move(changes), width, height, static_cast<int>(stroke * 0.7F) + 1);

    constexpr int TABLE = 32;
    std::vector<Weights> table;
    for (int y = -TABLE; y <= TABLE; ++y) {
        for (int x = -TABLE; x <= TABLE; ++x)
            table.push_back(
                weights_at(static_cast<float>(x) / TABLE, static_cast<float>(y) / TABLE, 2 / stroke));
    }

    side_by_side(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const Vec change = changes[static_cast<std::size_t>(y * width + x)];
            const float gap =
                std::sqrt((change.x - change.y) * (change.x - change.y) + 4 * change.z * change.z);
            const float order =
                gap / std::max(change.x + change.y, 1e-6F);  // 1: all changes in one direction
            const float angle =
                0.5F * std::atan2(2 * change.z, change.x - change.y) + std::numbers::pi_v<float> / 2;
            const float c = std::cos(angle), s = std::sin(angle);
            const float longer = stroke * (1 + order), shorter = stroke / (1 + order);

            std::array<Vec, SECTORS> mean{}, square{};
            Weights total{};
            const int reach = static_cast<int>(longer);
            for (int dy = -reach; dy <= reach; ++dy) {
                for (int dx = -reach; dx <= reach; ++dx) {
                    const float u = (static_cast<float>(dx) * c + static_cast<float>(dy) * s) / longer;
                    const float v = (static_cast<float>(dy) * c - static_cast<float>(dx) * s) / shorter;
                    if (u * u + v * v > 1) continue;
                    const int row = static_cast<int>((v + 1) * TABLE + 0.5F),
                              column = static_cast<int>((u + 1) * TABLE + 0.5F);
                    const Weights& weights = table[static_cast<std::size_t>(row * (2 * TABLE + 1) + column)];
                    const Vec p = pixel(x + dx, y + dy);
                    for (std::size_t k = 0; k < SECTORS; ++k) {
                        mean[k] += p * weights[k];
                        square[k] += p * p * weights[k];
                        total[k] += weights[k];
                    }
                }
            }
            Vec sum;
            float share = 0;
            for (std::size_t k = 0; k < SECTORS; ++k) {
                if (total[k] < 1e-6F) continue;
                const Vec m = mean[k] / total[k];
                const float unrest = std::max((square[k] / total[k] - m * m).sum(), 0.F);
                const float calm = 1 / (1 + std::pow(unrest * 900, 3.F));
                sum += m * calm;
                share += calm;
            }
            picture.at(x, y) = mix(before.at(x, y), sum / std::max(share, 1e-9F), amount);
        }
    });
}

Painting halved(const Painting& picture) {
    Painting small{picture.width / 2, picture.height / 2, {}};
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            small.pixels.push_back((picture.at(2 * x, 2 * y) + picture.at(2 * x + 1, 2 * y) +
                                    picture.at(2 * x, 2 * y + 1) + picture.at(2 * x + 1, 2 * y + 1)) /
                                   4);
        }
    }
    return small;
}
