/*
 * Brings pictures from files to sheets on the graphics chip and takes them off again when memory
 * runs short. load() and prepare() turn a file into a Ready, take() stores it, and the pixels wait
 * in memory until arrive() or the first request for a place uploads them. Small pictures share a
 * sheet; large ones, and those requested alone, get their own. After the upload the pixels in
 * memory are dropped, so a picture that make_room() has removed is read from its asset again when
 * it is next needed.
 */
#include "engine/drawing/texture_data.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/log.h"
#include "engine/assets.h"
#include "engine/drawing/changes.h"
#include "engine/graphics_memory.h"
#include "engine/pictures.h"

namespace {

/// Larger ones would leave too much of a sheet free.
constexpr int LARGEST_SHARED = 340;
/// So many frames ago: pictures for other purposes are drawn between those that the player sees.
constexpr std::uint64_t JUST_SEEN = 8;

/// Never destroyed: when the program ends, pictures that were being read leave their sheets last.
std::vector<std::shared_ptr<Sheet>>& shared_sheets() {
    static auto* const sheets = new std::vector<std::shared_ptr<Sheet>>;
    return *sheets;
}

/// The picture with the pixels of its edge repeated around it.
Picture bordered(const Picture& picture, int width, int height) {
    Picture cell(width, height);
    for (int y = 0; y < height; ++y) {
        // Rows above and below the picture take its first and last one: with a height of 10, cell
        // rows 0 to 8 show row 0, and those from 17 on show row 9.
        const Pixel* const from = &picture.at(0, std::clamp(y - Sheet::BORDER, 0, picture.height() - 1));
        Pixel* const to = &cell.at(0, y);
        const int end = Sheet::BORDER + picture.width();
        std::fill(to, to + Sheet::BORDER, *from);
        std::copy_n(from, picture.width(), to + Sheet::BORDER);
        // Up to the end of the cell, which can be more than one border, as cells are rounded up.
        std::fill(to + end, to + width, from[picture.width() - 1]);
    }
    return cell;
}

/// The mean of what each new pixel covers. Colours are multiplied by their alpha.
Picture shrunk(const Picture& picture, double share) {
    // A side never shrinks to nothing.
    const auto shorter = [share](int side) {
        return std::max(1, static_cast<int>(std::lround(side * share)));
    };
    Picture small(shorter(picture.width()), shorter(picture.height()));
    const float across = static_cast<float>(picture.width()) / static_cast<float>(small.width());
    const float down = static_cast<float>(picture.height()) / static_cast<float>(small.height());
    // Calls take() for each old pixel that a new one touches, with its share; the shares add up to
    // 1. With a length of 2.5, new pixel 1 covers 2.5 to 5: old pixel 2 counts 0.5 / 2.5 = 0.2,
    // and 3 and 4 count 0.4 each. The end guards against rounding past the last pixel.
    const auto each_covered = [](int place, float length, int end, auto take) {
        const float from = static_cast<float>(place) * length, to = from + length;
        for (int i = static_cast<int>(from); i < end && static_cast<float>(i) < to; ++i) {
            const auto at = static_cast<float>(i);
            take(i, (std::min(at + 1, to) - std::max(at, from)) / length);
        }
    };
    // Lines are summed up into this row first, then its columns into single pixels, so each old
    // line is weighted once and not for each new pixel.
    std::vector<std::array<float, 4>> row(static_cast<std::size_t>(picture.width()));
    for (int y = 0; y < small.height(); ++y) {
        std::fill(row.begin(), row.end(), std::array<float, 4>{});
        each_covered(y, down, picture.height(), [&](int line, float weight) {
            const Pixel* from = &picture.at(0, line);
            for (auto& sum : row) {
                sum = {sum[0] + weight * from->r, sum[1] + weight * from->g, sum[2] + weight * from->b,
                       sum[3] + weight * from->a};
                ++from;
            }
        });
        for (int x = 0; x < small.width(); ++x) {
            // Starts with a half, because the conversion to a byte below cuts off the fraction.
            std::array<float, 4> sum{0.5F, 0.5F, 0.5F, 0.5F};
            each_covered(x, across, picture.width(), [&](int column, float weight) {
                const auto& part = row[static_cast<std::size_t>(column)];
                for (std::size_t i = 0; i < 4; ++i) sum[i] += weight * part[i];
            });
            const auto byte = [](float part) { return static_cast<std::uint8_t>(std::min(part, 255.0F)); };
            small.at(x, y) = {byte(sum[0]), byte(sum[1]), byte(sum[2]), byte(sum[3])};
        }
    }
    return small;
}

// The length with a border on both sides, rounded up to a multiple of 8: 10 + 16 = 26 gives 32. As
// all cells have such sides, their positions are multiples of 8 too, and Sheet::write_cell() can
// halve them exactly.
constexpr int whole_borders(int length) {
    return (length + 3 * Sheet::BORDER - 1) / Sheet::BORDER * Sheet::BORDER;
}

}  // namespace

std::unordered_set<TextureData*>& TextureData::everyone() {
    // Never destroyed: the last pictures go when the program ends.
    static auto* const all = new std::unordered_set<TextureData*>;
    return *all;
}

// Its own sheet goes with it, but the cell on a shared one has to be given back.
TextureData::~TextureData() {
    leave_shared_sheet();
    everyone().erase(this);
}

// Counts just the cell on a shared sheet, but the whole of its own one. Where there is no sheet,
// the pointer is null and the size 0.
std::array<std::pair<const Sheet*, std::size_t>, 2> TextureData::shares() const {
    return {{{shared_.get(), shared_ ? shared_->bytes_of(cell_.width, cell_.height) : 0},
             {own_.get(), own_ ? own_->bytes() : 0}}};
}

// Multiplies the colours by alpha, then shrinks, so that transparent pixels don't tint their
// neighbours. Width, height and opacity keep the full size even if the pixels get fewer.
TextureData::Ready TextureData::prepare(Picture picture, double detail) {
    Ready ready{.width = picture.width(), .height = picture.height()};
    const std::size_t count = static_cast<std::size_t>(picture.width()) * picture.height();
    Pixel* const pixels = picture.data();
    // An opaque picture needs no multiplying, and its opacity stays empty.
    if (std::any_of(pixels, pixels + count, [](Pixel p) { return p.a < 255; })) {
        ready.opacity.resize(count);
        for (std::size_t i = 0; i < count; ++i) {
            Pixel& p = pixels[i];
            const auto times_alpha = [&p](std::uint8_t part) {
                // Adding 127 rounds to the nearest: 200 with alpha 128 gives (25600 + 127) / 255 =
                // 100.
                return static_cast<std::uint8_t>((part * p.a + 127) / 255);
            };
            p = {times_alpha(p.r), times_alpha(p.g), times_alpha(p.b), p.a};
            ready.opacity[i] = p.a;
        }
    }
    ready.pixels = detail < 1 ? shrunk(picture, detail) : std::move(picture);
    return ready;
}

TextureData::Ready TextureData::read(std::string_view file, double detail) {
    // Packed pictures come as they are: the detail doesn't apply to them, and they bring no
    // opacity.
    if (!ChipPicture::is_one(file)) return prepare(pictures::decode(file), detail);
    std::optional<ChipPicture> packed = ChipPicture::unpack(file);
    if (!packed) throw std::runtime_error("a damaged picture");
    Ready ready{.width = packed->width, .height = packed->height};
    ready.packed = std::move(packed);
    return ready;
}

TextureData::Ready TextureData::load(const std::string& asset, double detail) {
    const auto file = assets::read(asset);
    if (!file) throw std::runtime_error(asset + ": no such asset");
    try {
        return read(*file, detail);
    } catch (const std::runtime_error& error) {
        // Puts the asset's name before the message, which read() doesn't know.
        throw std::runtime_error(asset + ": " + error.what());
    }
}

Texture TextureData::drawn(std::unique_ptr<Sheet> sheet) {
    Texture texture(new TextureData);
    TextureData& data = *texture.data_;
    data.state = Texture::State::READY;
    data.width = data.columns_ = sheet->width;
    data.height = data.rows_ = sheet->height;
    data.own_ = std::move(sheet);
    changes.pixels();
    return texture;
}

// Plain pixels are READY at once, since found_place() can upload them whenever they are needed. A
// packed picture returns early and becomes READY in arrive(), once all of it is on the chip.
void TextureData::take(Ready ready) {
    if (ready.packed) {
        packed_ = std::move(ready.packed);
        width = columns_ = ready.width;
        height = rows_ = ready.height;
        return;
    }
    waiting_ = std::move(ready.pixels);
    opacity = std::move(ready.opacity);
    width = ready.width;
    height = ready.height;
    // The pixels there really are, while width and height are those of the picture before
    // shrinking.
    columns_ = waiting_.width();
    rows_ = waiting_.height();
    state = Texture::State::READY;
    changes.pixels();
}

// Returns false while a packed picture is incomplete; call it again to go on. Plain pixels go up
// in one piece, whatever the time.
bool TextureData::arrive(double until) {
    last_frame_ = frame;  // it makes no room for others before anybody could draw it
    if (!packed_) {
        place(false);
        return true;
    }
    // Made by the first call; later ones go on filling it.
    if (!own_) own_ = std::make_unique<Sheet>(*packed_);
    if (!own_->write_some(*packed_, until)) return false;
    packed_.reset();
    state = Texture::State::READY;
    changes.pixels();
    return true;
}

// Removes sheets that weren't seen lately, the oldest first, until the total is within the limit;
// 0 means no limit. If too few are old enough, the total stays above it.
void TextureData::make_room() {
    if (limit == 0) return;
    std::size_t bytes = graphics_memory::total();
    if (bytes <= limit) return;

    // A sheet only goes as a whole. What the program made cannot be read again.
    struct Users {
        std::uint64_t last_frame = 0;
        std::vector<TextureData*> textures;
    };
    std::map<const Sheet*, Users> sheets;
    for (TextureData* const texture : everyone())
        for (const Sheet* const sheet : {texture->shared_.get(), texture->own_.get()}) {
            if (!sheet) continue;
            Users& users = sheets[sheet];
            // The latest use by any texture counts for the whole sheet. One without an asset
            // counts as used right now, which keeps its sheet.
            users.last_frame =
                std::max(users.last_frame, texture->asset.empty() ? frame : texture->last_frame_);
            users.textures.push_back(texture);
        }
    std::vector<std::pair<std::uint64_t, const Sheet*>> unseen;
    // In frame 100, a sheet last used in frame 91 may go, as 91 + 8 < 100; one from frame 92
    // stays.
    for (const auto& [sheet, users] : sheets)
        if (users.last_frame + JUST_SEEN < frame) unseen.emplace_back(users.last_frame, sheet);
    std::ranges::sort(unseen);
    for (const auto& [last_frame, sheet] : unseen) {
        if (bytes <= limit) break;
        // Has to come before the loop, which destroys the sheet along with its last user.
        bytes -= sheet->bytes();
        for (TextureData* const texture : sheets[sheet].textures)
            if (texture->own_.get() == sheet)
                texture->own_.reset();
            else
                texture->leave_shared_sheet();
    }
}

/// It has left the graphics chip while nobody saw it.
void TextureData::read_again() {
    try {
        take(load(asset, detail));
        // A packed picture leaves waiting_ empty, so found_place() needs the sheet that this
        // makes.
        if (packed_) arrive();
    } catch (const std::exception& error) {
        logs::warning("{}", error.what());
        // A single pixel stands in, so that there is something to place and the broken asset isn't
        // read for each frame. Width and height stay as they were.
        waiting_ = Picture(1, 1);
        columns_ = rows_ = 1;
    }
}

// A texture can have both sheets: if it is shared and then requested alone, it gets a second one
// and keeps its cell. The result refers to a member which later calls can change.
const TextureData::Place& TextureData::found_place(bool alone) {
    if (waiting_.empty() && !shared_ && !own_) read_again();
    if (!alone && !own_ && !shared_ && std::max(columns_, rows_) <= LARGEST_SHARED) to_shared_sheet();
    if (!alone && shared_) return on_shared_;
    if (!own_) to_own_sheet();
    on_own_ = {own_.get()};
    return on_own_;
}

void TextureData::to_shared_sheet() {
    const int cell_width = whole_borders(columns_), cell_height = whole_borders(rows_);
    for (const auto& sheet : shared_sheets())
        if (const auto found = sheet->shelves.take(cell_width, cell_height)) {
            shared_ = sheet;
            cell_ = *found;
            break;
        }
    if (!shared_) {
        shared_ = shared_sheets().emplace_back(
            std::make_shared<Sheet>(Sheet::Kind::SHARED, Sheet::SIDE, Sheet::SIDE));
        // Can't fail on a new sheet: the largest shared side, 340, needs a cell of 360, and the
        // sheet has 1024.
        cell_ = *shared_->shelves.take(cell_width, cell_height);
    }
    shared_->write_cell(cell_.x, cell_.y, bordered(waiting_, cell_width, cell_height));
    waiting_ = {};
    const float share = 1.0F / static_cast<float>(shared_->width);
    // Shares of the sheet, without the border: a cell at x = 32 begins at (32 + 8) / 1024. The
    // same share serves both directions, as the sheet is square.
    on_shared_ = {shared_.get(), static_cast<float>(cell_.x + Sheet::BORDER) * share,
                  static_cast<float>(cell_.y + Sheet::BORDER) * share, static_cast<float>(columns_) * share,
                  static_cast<float>(rows_) * share};
}

void TextureData::leave_shared_sheet() {
    if (!shared_) return;
    shared_->shelves.give_back(cell_);
    // The list holds a pointer too, so an empty sheet has to leave it to be freed by the reset
    // below.
    if (shared_->shelves.empty()) std::erase(shared_sheets(), shared_);
    shared_.reset();
}

void TextureData::to_own_sheet() {
    own_ = std::make_unique<Sheet>(Sheet::Kind::ALONE, columns_, rows_);
    // A shared picture has no pixels left in memory, so they are copied on the chip, from inside
    // the border. Otherwise waiting_ must hold them.
    if (shared_)
        own_->copy(*shared_, cell_.x + Sheet::BORDER, cell_.y + Sheet::BORDER);
    else
        own_->write(0, 0, columns_, rows_, waiting_.data());
    waiting_ = {};
}
