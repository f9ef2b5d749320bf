#include "engine/drawing/texture_data.h"

#include <algorithm>

#include "engine/drawing/changes.h"

namespace {

constexpr int LARGEST_SHARED = 512;

/// Never destroyed: when the program ends, pictures that were being read leave their sheets last.
std::vector<std::shared_ptr<Sheet>>& shared_sheets() {
    static auto* const sheets = new std::vector<std::shared_ptr<Sheet>>;
    return *sheets;
}

/// The picture with the pixels of its edge repeated around it.
Picture bordered(const Picture& picture, int width, int height) {
    Picture cell(width, height);
    for (int y = 0; y < height; ++y) {
        const Pixel* const from = &picture.at(0, std::clamp(y - Sheet::BORDER, 0, picture.height() - 1));
        Pixel* const to = &cell.at(0, y);
        const int end = Sheet::BORDER + picture.width();
        std::fill(to, to + Sheet::BORDER, *from);
        std::copy_n(from, picture.width(), to + Sheet::BORDER);
        std::fill(to + end, to + width, from[picture.width() - 1]);
    }
    return cell;
}

constexpr int whole_borders(int length) {
    return (length + 3 * Sheet::BORDER - 1) / Sheet::BORDER * Sheet::BORDER;
}

}  // namespace

TextureData::Ready TextureData::prepare(Picture picture) {
    Ready ready;
    const std::size_t count = static_cast<std::size_t>(picture.width()) * picture.height();
    Pixel* const pixels = picture.data();
    if (std::any_of(pixels, pixels + count, [](Pixel p) { return p.a < 255; })) {
        ready.opacity.resize(count);
        for (std::size_t i = 0; i < count; ++i) {
            Pixel& p = pixels[i];
            const auto times_alpha = [&p](std::uint8_t part) {
                return static_cast<std::uint8_t>((part * p.a + 127) / 255);
            };
            p = {times_alpha(p.r), times_alpha(p.g), times_alpha(p.b), p.a};
            ready.opacity[i] = p.a;
        }
    }
    ready.pixels = std::move(picture);
    return ready;
}

Texture TextureData::drawn(std::unique_ptr<Sheet> sheet) {
    Texture texture(new TextureData);
    TextureData& data = *texture.data;
    data.state = Texture::State::READY;
    data.width = sheet->width;
    data.height = sheet->height;
    data.own = std::move(sheet);
    changes.pixels();
    return texture;
}

void TextureData::take(Ready ready) {
    waiting = std::move(ready.pixels);
    opacity = std::move(ready.opacity);
    width = waiting.width();
    height = waiting.height();
    state = Texture::State::READY;
    changes.pixels();
}

const TextureData::Place& TextureData::found_place(bool alone) {
    if (!alone && !own && !shared && std::max(width, height) <= LARGEST_SHARED) to_shared_sheet();
    if (!alone && shared) return on_shared;
    if (!own) to_own_sheet();
    on_own = {own.get()};
    return on_own;
}

void TextureData::to_shared_sheet() {
    const int cell_width = whole_borders(width), cell_height = whole_borders(height);
    for (const auto& sheet : shared_sheets())
        if (const auto found = sheet->shelves.take(cell_width, cell_height)) {
            shared = sheet;
            cell = *found;
            break;
        }
    if (!shared) {
        shared = shared_sheets().emplace_back(
            std::make_shared<Sheet>(Sheet::Kind::SHARED, Sheet::SIDE, Sheet::SIDE));
        cell = *shared->shelves.take(cell_width, cell_height);
    }
    shared->write_cell(cell.x, cell.y, bordered(waiting, cell_width, cell_height));
    waiting = {};
    const float share = 1.0F / static_cast<float>(shared->width);
    on_shared = {shared.get(), static_cast<float>(cell.x + Sheet::BORDER) * share,
                 static_cast<float>(cell.y + Sheet::BORDER) * share, static_cast<float>(width) * share,
                 static_cast<float>(height) * share};
}

void TextureData::leave_shared_sheet() {
    if (!shared) return;
    shared->shelves.give_back(cell);
    if (shared->shelves.empty()) std::erase(shared_sheets(), shared);
    shared.reset();
}

void TextureData::to_own_sheet() {
    own = std::make_unique<Sheet>(Sheet::Kind::ALONE, width, height);
    if (shared)
        own->copy(*shared, cell.x + Sheet::BORDER, cell.y + Sheet::BORDER);
    else
        own->write(0, 0, width, height, waiting.data());
    waiting = {};
}
