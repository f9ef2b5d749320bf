#include "engine/texture.h"

#include <algorithm>
#include <cassert>

#include "engine/assets.h"
#include "engine/drawing/changes.h"
#include "engine/drawing/texture_data.h"
#include "engine/drawing/texture_loader.h"

Texture::Texture(const Picture& picture) : Texture(picture.empty() ? nullptr : new TextureData) {
    if (data) data->take(TextureData::prepare(picture));
}

Texture::Texture(TextureData* held) : data(held) {
    if (data) ++data->users;
}

Texture::Texture(const Texture& other) : Texture(other.data) {}

Texture::~Texture() {
    if (data && --data->users == 0) delete data;
}

Texture Texture::load(const std::string& path, When when) {
    if (!assets::exists(path)) return {};
    return texture_loader::load(path, when, 1);
}

Texture Texture::decode(std::string bytes, When when) {
    return texture_loader::decode(std::move(bytes), when);
}

Texture::State Texture::state() const {
    if (!data) return State::ABSENT;
    if (data->state == State::LOADING) texture_loader::hand_over();
    return data->state;
}

const Texture& Texture::wait() const {
    if (state() == State::LOADING) texture_loader::finish(*this);
    return *this;
}

void Texture::prepare() const {
    if (*this) data->place(false);
}

bool Texture::any_loading() {
    texture_loader::hand_over();
    return texture_loader::busy();
}

bool Texture::any_arriving() { return texture_loader::places(); }

int Texture::width() const { return data ? data->width : 0; }
int Texture::height() const { return data ? data->height : 0; }

std::uint8_t Texture::opacity(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return 0;
    return data->opacity.empty() ? 255 : data->opacity[static_cast<std::size_t>(y) * width() + x];
}

void Texture::update(const Picture& part, int x, int y) {
    assert(x >= 0 && y >= 0 && x + part.width() <= width() && y + part.height() <= height());
    assert(data->has_all_pixels());
    if (data->waiting.empty()) data->place(true);  // it may have to be read again
    data->asset.clear();                           // which no longer shows the same
    const std::size_t count = static_cast<std::size_t>(width()) * height();
    const TextureData::Ready ready = TextureData::prepare(part);
    if (data->opacity.empty() && !ready.opacity.empty()) data->opacity.assign(count, 255);
    if (!data->opacity.empty())
        for (int row = 0; row < part.height(); ++row)
            for (int column = 0; column < part.width(); ++column)
                data->opacity[static_cast<std::size_t>(y + row) * width() + x + column] =
                    part.at(column, row).a;

    if (!data->waiting.empty()) {
        for (int row = 0; row < part.height(); ++row)
            std::copy_n(&ready.pixels.at(0, row), part.width(), &data->waiting.at(x, y + row));
    } else {
        data->place(true).sheet->write(x, y, part.width(), part.height(), ready.pixels.data());
        data->leave_shared_sheet();
    }
    changes.pixels();
}
