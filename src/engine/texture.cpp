/*
 * Lets textures share their pixels: copies point to the same data, which counts its users and is
 * deleted with the last one. A texture without data is absent and has no size. Loading is left to
 * the loader, whose finished work is taken over when someone asks for the state. A change by
 * update() shows in the copies too.
 */
#include "engine/texture.h"

#include <algorithm>
#include <cassert>

#include "engine/assets.h"
#include "engine/drawing/changes.h"
#include "engine/drawing/texture_data.h"
#include "engine/drawing/texture_loader.h"

// The constructor called here counts the first user; an empty picture gets no data at all.
Texture::Texture(const Picture& picture) : Texture(picture.empty() ? nullptr : new TextureData) {
    if (data_) data_->take(TextureData::prepare(picture));
}

Texture::Texture(TextureData* held) : data_(held) {
    if (data_) ++data_->users;
}

Texture::Texture(const Texture& other) : Texture(other.data_) {}

Texture::~Texture() {
    if (data_ && --data_->users == 0) delete data_;
}

Texture Texture::load(const std::string& path, When when) {
    if (!assets::exists(path)) return {};
    return texture_loader::load(path, when, 1);
}

Texture Texture::decode(std::string bytes, When when) {
    return texture_loader::decode(std::move(bytes), when);
}

Texture::State Texture::state() const {
    if (!data_) return State::ABSENT;
    // Taking over finished work can change the state, so it is read again afterwards.
    if (data_->state == State::LOADING) texture_loader::hand_over();
    return data_->state;
}

const Texture& Texture::wait() const {
    // state() has already taken over what was finished, so this waits only for a texture still
    // loading.
    if (state() == State::LOADING) texture_loader::finish(*this);
    return *this;
}

void Texture::prepare() const {
    if (*this) data_->place(false);
}

bool Texture::any_loading() {
    texture_loader::hand_over();
    return texture_loader::busy();
}

bool Texture::any_arriving() { return texture_loader::places(); }

int Texture::width() const { return data_ ? data_->width : 0; }
int Texture::height() const { return data_ ? data_->height : 0; }

std::uint8_t Texture::opacity(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return 0;
    // An empty table means that each pixel is opaque. An absent texture has no size, so it has
    // returned above.
    return data_->opacity.empty() ? 255 : data_->opacity[static_cast<std::size_t>(y) * width() + x];
}

void Texture::update(const Picture& part, int x, int y) {
    assert(x >= 0 && y >= 0 && x + part.width() <= width() && y + part.height() <= height());
    assert(data_->has_all_pixels());
    if (data_->waiting_.empty()) data_->place(true);  // it may have to be read again
    data_->asset.clear();                             // which no longer shows the same
    const std::size_t count = static_cast<std::size_t>(width()) * height();
    const TextureData::Ready ready = TextureData::prepare(part);
    // The table is made once the first part with transparency arrives; until then the pixels
    // counted as 255.
    if (data_->opacity.empty() && !ready.opacity.empty()) data_->opacity.assign(count, 255);
    if (!data_->opacity.empty())
        for (int row = 0; row < part.height(); ++row)
            for (int column = 0; column < part.width(); ++column)
                data_->opacity[static_cast<std::size_t>(y + row) * width() + x + column] =
                    part.at(column, row).a;

    // Pixels that still wait are changed where they wait; otherwise the sheet is written to.
    if (!data_->waiting_.empty()) {
        for (int row = 0; row < part.height(); ++row)
            std::copy_n(&ready.pixels.at(0, row), part.width(), &data_->waiting_.at(x, y + row));
    } else {
        data_->place(true).sheet->write(x, y, part.width(), part.height(), ready.pixels.data());
        data_->leave_shared_sheet();
    }
    changes.pixels();
}
