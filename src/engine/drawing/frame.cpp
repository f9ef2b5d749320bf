#include "engine/drawing/frame.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <new>
#include <optional>

#include "engine/drawing/clip.h"
#include "engine/drawing/font_face.h"

namespace {

/// How far soft edges, hair lines and rounded letters may reach beyond an item's bounds, in pixels.
constexpr float SOFT = 3;

/// Pixels out of sight that are cheaper drawn than sorted out.
constexpr float FAR = 300;

/// A tint for corners that are already coloured: parts of 256, and what is left above 1 as a gain.
struct Tint {
    explicit Tint(const Colour& c) : plain(c == WHITE) {
        if (plain) return;
        const float most = std::max({c.r, c.g, c.b, 1.0F});
        gain_ = most;
        r_ = part(c.r / most);
        g_ = part(c.g / most);
        b_ = part(c.b / most);
        a_ = part(c.a);
    }

    void apply(Corner& corner) const {
        corner.r = times(corner.r, r_);
        corner.g = times(corner.g, g_);
        corner.b = times(corner.b, b_);
        corner.a = times(corner.a, a_);
        if (gain_ > 1)
            corner.gain =
                static_cast<std::uint8_t>(std::min(static_cast<float>(corner.gain) * gain_ + 0.5F, 255.0F));
    }

    const bool plain;

  private:
    static unsigned part(float share) {
        return static_cast<unsigned>(std::clamp(share, 0.0F, 1.0F) * 256 + 0.5F);
    }
    static std::uint8_t times(std::uint8_t value, unsigned part) {
        return static_cast<std::uint8_t>((value * part + 128) >> 8);
    }

    unsigned r_ = 256, g_ = 256, b_ = 256, a_ = 256;
    float gain_ = 1;
};

/// Text that was made for exactly these pixels is moved onto them.
void snap(Placing& placing, const Mesh::Run& run, float detail) {
    const bool exact = placing.x.y == 0 && placing.y.x == 0 &&
                       std::abs(placing.x.x - detail) < detail * 1e-4F &&
                       std::abs(placing.y.y - detail) < detail * 1e-4F;
    if (!run.snaps || !exact) return;
    const Point anchor = placing * run.anchor;
    placing.origin = placing.origin + Point{std::round(anchor.x), std::round(anchor.y)} - anchor;
}

/// Marks the quad of a disc, and makes it larger by a pixel: there its soft edge ends. `scale` leads from its
/// places to pixels.
void round_off(Corner* quad, float hole, float scale) {
    const float width = (quad[1].place - quad[0].place).length();
    const float height = (quad[3].place - quad[0].place).length();
    const float k = 1 + 2 / std::max(std::min(width, height) * scale, 1e-3F);
    const Point middle = (quad[0].place + quad[2].place) * 0.5F;
    for (int i = 0; i < 4; ++i) {
        quad[i].place = middle + (quad[i].place - middle) * k;
        quad[i].uv = quad[i].uv * k;
        quad[i].across = static_cast<std::int16_t>(hole);
        quad[i].slot = Corner::DISC;
    }
}

bool moves_corners(const MaterialData* material) { return material && material->moves_corners(); }

Area around(const Corner* quad) {
    Area area = Area::nowhere();
    for (int i = 0; i < 4; ++i) area.take_in(quad[i].place);
    return area;
}

}  // namespace

/// How an item's corners look, whatever they are: by its own material and by one for the whole subtree.
struct Frame::Look {
    Look(const MaterialData* own, const MaterialData* above, const Colour& tinted) : tint(tinted) {
        for (const MaterialData* material : {above, own}) {
            if (!material) continue;
            if (material->program) programmed = material;
            if (material->additive) additive = 255;
            if (material->grey) grey = 255;
            round |= material->circle;
        }
    }

    const Tint tint;
    const MaterialData* programmed = nullptr;  ///< the one whose program draws, if any
    std::uint8_t additive = 0, grey = 0;
    bool round = false;
};

void Frame::build(ItemNode& root, const View& view) {
    ++TextureData::frame;
    seen_ = view;
    used_ = 0;
    item_count_ = 0;
    drawn_.clear();
    sees_time_ = false;
    visit(root, {.place = view.place,
                 .shown = {0, 0, static_cast<float>(view.width), static_cast<float>(view.height)}});
    end_batch();
}

bool Frame::same_as(const Frame& other) const {
    return seen_ == other.seen_ && used_ == other.used_ && drawn_ == other.drawn_ &&
           std::memcmp(static_cast<const void*>(buffer_.get()), other.buffer_.get(),
                       used_ * sizeof(Corner)) == 0;
}

void Frame::visit(ItemNode& node, const Inherited& above) {
    if (!node.visible || node.left_out || (node.mask & seen_.mask) == 0) return;
    Inherited here{above.place * node.matrix,
                   above.tint * node.tint,
                   above.material,
                   above.shown,
                   above.clip,
                   above.zooms};
    const Placing placing(here.place);
    const bool known = node.reach_known == ItemNode::Reach::KNOWN;
    // One without children finds out by itself.
    if (known && !node.children.empty() && !moves_corners(here.material) &&
        !here.shown.meets(placing.around(node.reach).grown(SOFT)))
        return;
    if (here.tint.a <= 0) return;
    if (const MaterialData* material = MaterialData::of(node.subtree_material)) here.material = material;
    here.zooms |= node.root == ItemNode::Root::WORLD;
    if (node.clip) {
        const Area clip(here.place.around(*node.clip));
        here.clip = here.clip.common(clip);
        here.shown = here.shown.common(clip);
        if (here.shown.left >= here.shown.right || here.shown.top >= here.shown.bottom) return;
    }

    if (node.unsorted) node.sort_children();
    auto child = node.children.begin();
    for (; child != node.children.end() && (*child)->behind; ++child) visit(**child, here);
    if (node.mesh_is_old || !node.mesh.stays_empty()) draw(node, here, placing);
    for (; child != node.children.end(); ++child) visit(**child, here);
    if (!known) node.settle();
}

/// The scale for which an item's drawing is made. What stands still on the screen, or nearly so while it is
/// animated, gets the screen's own; for the rest a few steps are enough.
float Frame::detail(double scale) const {
    const double zoom = scale / seen_.scale;
    if (zoom >= 0.8 && zoom <= 1.1) return static_cast<float>(seen_.scale);
    if (zoom <= 0) return 0;
    return static_cast<float>(seen_.scale * std::exp2(std::round(std::log2(zoom) * 4) / 4));
}

void Frame::draw(ItemNode& node, const Inherited& here, const Placing& placing) {
    Mesh& mesh = node.mesh;
    const bool old = node.mesh_is_old || mesh.incomplete;
    const auto make = [&](float scale) { build_mesh(*node.recording, {scale, here.zooms}, mesh); };
    if (old) {
        make(detail(here.place.scale()));
        node.mesh_is_old = false;
    }

    const MaterialData* const own = MaterialData::of(node.material);
    bool far = false, cut = false;
    if (!moves_corners(own) && !moves_corners(here.material)) {
        const Area bounds = placing.around(mesh.bounds);
        if (!here.shown.meets(bounds.grown(SOFT))) return;
        far = !here.shown.grown(FAR).contains(bounds);
        cut = !here.clip.contains(bounds);
    }
    if (!old && !mesh.scalable) {
        const float wanted = detail(here.place.scale());
        if (wanted != mesh.detail || mesh.glyphs != FontFace::generation) make(wanted);
    }
    ++item_count_;
    const Look look(own, here.material, here.tint * node.own_tint);
    for (const Mesh::Run& run : mesh.runs) {
        Corner* const first = draw_run(node, run, here, look, placing, far);
        if (cut) cut_off(first, here.clip);
    }
}

/// Answers where its corners begin. Of an item that reaches far out of sight, what lies there is left out.
Corner* Frame::draw_run(const ItemNode& node, const Mesh::Run& run, const Inherited& here, const Look& look,
                        Placing placing, bool far) {
    const bool repeats = run.repeats || node.repeats;
    TextureData::Place picture{.sheet = run.glyphs};
    Sheet::Reading reading{1, false};
    if (run.texture) {
        picture = run.texture->place(repeats);
        // A smaller copy fits the direction that is squeezed most, and blurs the other.
        const Item::Filter filter = run.squeezed ? std::min(node.filter, Item::Filter::LINEAR) : node.filter;
        reading = {static_cast<std::uint8_t>(filter), repeats};
    }
    const std::uint8_t slot = look.programmed ? own_slot(look.programmed, picture, reading, here.place)
                                              : plain_slot(picture.sheet, reading);
    // A material's program finds its picture itself.
    const Point uv_start = look.programmed ? Point{0, 0} : Point{picture.u, picture.v};
    const Point uv_size = look.programmed ? Point{1, 1} : Point{picture.width, picture.height};

    const bool places_itself = moves_corners(look.programmed);
    if (places_itself) placing = Placing(Matrix());
    snap(placing, run, node.mesh.detail);

    const std::size_t count = std::size_t{run.count} * 4;
    Corner* const first = reserve(count);
    Corner* to = first;
    const Corner* const end = &node.mesh.corners[std::size_t{run.first} * 4] + count;
    for (const Corner* from = end - count; from != end; from += 4) {
        for (int i = 0; i < 4; ++i) {
            Corner& corner = to[i];
            corner = from[i];
            corner.place = placing * from[i].place;
            corner.uv = {uv_start.x + from[i].uv.x * uv_size.x, uv_start.y + from[i].uv.y * uv_size.y};
            corner.additive = look.additive;
            corner.grey = look.grey;
            corner.slot = slot;
            if (!look.round) corner.across = corner.down = 0;
            if (!look.tint.plain) look.tint.apply(corner);
        }
        if (run.discs && from->slot == Corner::DISC)
            round_off(to, from->across, places_itself ? static_cast<float>(here.place.scale()) : 1);
        if (!far || here.shown.meets(around(to))) to += 4;
    }
    used_ += static_cast<std::size_t>(to - first);
    return first;
}

/// Cuts the last corners, from the first one on.
void Frame::cut_off(Corner* first, const Area& area) {
    Corner* const end = buffer_.get() + used_;
    clipped_.clear();
    clip_quads({first, end}, area, clipped_);
    used_ -= static_cast<std::size_t>(end - first);
    std::copy(clipped_.begin(), clipped_.end(), reserve(clipped_.size()));
    used_ += clipped_.size();
}

/// Room behind the corners that are used.
Corner* Frame::reserve(std::size_t count) {
    if (used_ + count > capacity_) {
        capacity_ = std::max(used_ + count, capacity_ * 2);
        // The corners are written right away: nothing needs to be cleared first.
        std::unique_ptr<Corner[], Free> larger(
            static_cast<Corner*>(::operator new(capacity_ * sizeof(Corner))));
        std::copy_n(buffer_.get(), used_, larger.get());
        buffer_ = std::move(larger);
    }
    return buffer_.get() + used_;
}

void Frame::end_batch() {
    if (!drawn_.empty()) drawn_.back().count = static_cast<std::uint32_t>(used_ / 4) - drawn_.back().first;
}

Frame::Batch& Frame::begin_batch() {
    end_batch();
    ++batch_number;
    Batch& batch = drawn_.emplace_back();
    batch.first = static_cast<std::uint32_t>(used_ / 4);
    return batch;
}

/// The number of a texture in the present batch, or in a new one when that has no room.
std::uint8_t Frame::plain_slot(Sheet* sheet, Sheet::Reading reading) {
    if (drawn_.empty() || drawn_.back().material) begin_batch();
    if (!sheet) return Corner::NO_SLOT;
    Sheet::Slot& slot = sheet->slots[reading.number()];
    if (slot.batch != batch_number) {
        if (drawn_.back().picture_count == texture_unit::PICTURES) begin_batch();
        Batch& batch = drawn_.back();
        slot = {batch_number, static_cast<std::uint8_t>(batch.picture_count)};
        batch.pictures[batch.picture_count++] = {sheet, reading};
    }
    return slot.number;
}

/// The same for a material's program, where the numbers are those of places on the batch's only sheet.
std::uint8_t Frame::own_slot(const MaterialData* material, const TextureData::Place& picture,
                             Sheet::Reading reading, const Matrix& place) {
    const Program& program = *material->program;
    sees_time_ |= program.sees_time;
    const Matrix item = program.moves_corners ? place : Matrix();
    const Batch::Picture sheet{picture.sheet, reading};
    const auto slot_in = [&](Batch& batch) -> std::optional<std::uint8_t> {
        if (batch.material != material || batch.item != item) return {};
        if (!picture.sheet) return Corner::NO_SLOT;
        if (batch.picture_count > 0 && batch.pictures[0] != sheet) return {};
        const auto end = batch.areas.begin() + batch.area_count;
        const auto known = std::find(batch.areas.begin(), end, picture);
        if (known == batch.areas.end()) return {};
        if (known == end) batch.areas[batch.area_count++] = picture;
        batch.pictures[0] = sheet;
        batch.picture_count = 1;
        return static_cast<std::uint8_t>(known - batch.areas.begin());
    };
    if (!drawn_.empty() && !program.sees_screen)
        if (const auto slot = slot_in(drawn_.back())) return *slot;
    Batch& batch = begin_batch();
    batch.material = material;
    batch.item = item;
    return *slot_in(batch);
}
