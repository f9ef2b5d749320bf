#include "engine/drawing/frame.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <new>
#include <optional>

#include "engine/drawing/clip.h"
#include "engine/drawing/font_face.h"

namespace {

/// A tint for corners that are already coloured: parts of 256, and what is left above 1 as a gain.
struct Tint {
    explicit Tint(const Colour& c) : plain(c == WHITE) {
        if (plain) return;
        const float most = std::max({c.r, c.g, c.b, 1.0F});
        gain = most;
        r = part(c.r / most);
        g = part(c.g / most);
        b = part(c.b / most);
        a = part(c.a);
    }

    void apply(Corner& corner) const {
        corner.r = times(corner.r, r);
        corner.g = times(corner.g, g);
        corner.b = times(corner.b, b);
        corner.a = times(corner.a, a);
        if (gain > 1)
            corner.gain =
                static_cast<std::uint8_t>(std::min(static_cast<float>(corner.gain) * gain + 0.5F, 255.0F));
    }

    const bool plain;

  private:
    static unsigned part(float share) {
        return static_cast<unsigned>(std::clamp(share, 0.0F, 1.0F) * 256 + 0.5F);
    }
    static std::uint8_t times(std::uint8_t value, unsigned part) {
        return static_cast<std::uint8_t>((value * part + 128) >> 8);
    }

    unsigned r = 256, g = 256, b = 256, a = 256;
    float gain = 1;
};

/// A matrix in single precision, for many corners.
struct Placing {
    explicit Placing(const Matrix& m) : x(m.x), y(m.y), origin(m.origin) {}
    Point operator*(Point p) const { return x * p.x + y * p.y + origin; }

    Point x, y, origin;
};

/// The smallest rectangle around a placed one.
Area around(const Placing& place, const Area& area) {
    const Point middle = place * Point{(area.left + area.right) / 2, (area.top + area.bottom) / 2};
    const float width = (area.right - area.left) / 2, height = (area.bottom - area.top) / 2;
    const float across = std::abs(place.x.x) * width + std::abs(place.y.x) * height;
    const float down = std::abs(place.x.y) * width + std::abs(place.y.y) * height;
    return {middle.x - across, middle.y - down, middle.x + across, middle.y + down};
}

Area common(const Area& a, const Area& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
            std::min(a.bottom, b.bottom)};
}

bool contains(const Area& outer, const Area& inner) {
    return inner.left >= outer.left && inner.top >= outer.top && inner.right <= outer.right &&
           inner.bottom <= outer.bottom;
}

/// Text that was made for exactly these pixels is moved onto them.
void snap(Placing& placing, const Mesh::Run& run, float detail) {
    const bool exact = placing.x.y == 0 && placing.y.x == 0 &&
                       std::abs(placing.x.x - detail) < detail * 1e-4F &&
                       std::abs(placing.y.y - detail) < detail * 1e-4F;
    if (!run.snaps || !exact) return;
    const Point anchor = placing * run.anchor;
    placing.origin = placing.origin + Point{std::round(anchor.x), std::round(anchor.y)} - anchor;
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

    bool moves_corners() const { return programmed && programmed->program->moves_corners; }

    const Tint tint;
    const MaterialData* programmed = nullptr;  ///< the one whose program draws, if any
    std::uint8_t additive = 0, grey = 0;
    bool round = false;
};

void Frame::build(ItemNode& root, const View& view) {
    seen = view;
    used = 0;
    drawn.clear();
    sees_time = false;
    visit(root, {.place = view.place,
                 .clip = {0, 0, static_cast<float>(view.width), static_cast<float>(view.height)}});
}

bool Frame::same_as(const Frame& other) const {
    return seen == other.seen && used == other.used && drawn == other.drawn &&
           std::memcmp(static_cast<const void*>(buffer.get()), other.buffer.get(), used * sizeof(Corner)) ==
               0;
}

void Frame::visit(ItemNode& node, const Inherited& above) {
    if (!node.visible || (node.mask & seen.mask) == 0) return;
    Inherited here{above.place * node.matrix, above.tint * node.tint, above.material, above.clip,
                   above.zooms};
    if (here.tint.a <= 0) return;
    if (const MaterialData* material = MaterialData::of(node.subtree_material)) here.material = material;
    here.zooms |= node.root == ItemNode::Root::WORLD;
    if (node.clip) {
        here.clip = common(here.clip, Area(here.place.around(*node.clip)));
        if (here.clip.left >= here.clip.right || here.clip.top >= here.clip.bottom) return;
    }

    if (node.unsorted) node.sort_children();
    auto child = node.children.begin();
    for (; child != node.children.end() && (*child)->behind; ++child) visit(**child, here);
    if (node.mesh_is_old || !node.mesh.stays_empty()) draw(node, here);
    for (; child != node.children.end(); ++child) visit(**child, here);
}

/// The scale for which an item's drawing is made. What stands still on the screen, or nearly so while it is
/// animated, gets the screen's own; for the rest a few steps are enough.
float Frame::detail(double scale) const {
    const double zoom = scale / seen.scale;
    if (zoom >= 0.8 && zoom <= 1.1) return static_cast<float>(seen.scale);
    if (zoom <= 0) return 0;
    return static_cast<float>(seen.scale * std::exp2(std::round(std::log2(zoom) * 4) / 4));
}

void Frame::draw(ItemNode& node, const Inherited& here) {
    Mesh& mesh = node.mesh;
    const bool old = node.mesh_is_old || mesh.incomplete;
    const float wanted = old || !mesh.scalable ? detail(here.place.scale()) : mesh.detail;
    if (old || (!mesh.scalable && (wanted != mesh.detail || mesh.glyphs != FontFace::generation))) {
        build_mesh(*node.recording, {wanted, here.zooms}, mesh);
        node.mesh_is_old = false;
    }
    if (mesh.corners.empty()) return;

    const Look look(MaterialData::of(node.material), here.material, here.tint * node.own_tint);
    bool cut = false;
    if (!look.moves_corners()) {
        const Area bounds = around(Placing(here.place), mesh.bounds);
        const Area shown = common(bounds, here.clip);
        if (shown.left > shown.right || shown.top > shown.bottom) return;
        cut = !contains(here.clip, bounds);
    }
    for (const Mesh::Run& run : mesh.runs) draw_run(node, run, here, look, cut);
}

void Frame::draw_run(const ItemNode& node, const Mesh::Run& run, const Inherited& here, const Look& look,
                     bool cut) {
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

    const Corner* const from = &node.mesh.corners[std::size_t{run.first} * 4];
    const std::size_t count = std::size_t{run.count} * 4;
    Corner* const to = reserve(count);
    Placing placing(look.moves_corners() ? Matrix() : here.place);
    snap(placing, run, node.mesh.detail);
    // A material's program finds its picture itself.
    const Point uv_start = look.programmed ? Point{0, 0} : Point{picture.u, picture.v};
    const Point uv_size = look.programmed ? Point{1, 1} : Point{picture.width, picture.height};
    for (std::size_t i = 0; i < count; ++i) {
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

    if (cut) {
        clipped.clear();
        clip_quads({to, count}, here.clip, clipped);
        std::copy(clipped.begin(), clipped.end(), reserve(clipped.size()));
        used += clipped.size();
    } else {
        used += count;
    }
    drawn.back().count = static_cast<std::uint32_t>(used / 4) - drawn.back().first;
}

/// Room behind the corners that are used.
Corner* Frame::reserve(std::size_t count) {
    if (used + count > capacity) {
        capacity = std::max(used + count, capacity * 2);
        // The corners are written right away: nothing needs to be cleared first.
        std::unique_ptr<Corner[], Free> larger(
            static_cast<Corner*>(::operator new(capacity * sizeof(Corner))));
        std::copy_n(buffer.get(), used, larger.get());
        buffer = std::move(larger);
    }
    return buffer.get() + used;
}

Frame::Batch& Frame::begin_batch() {
    ++batch_number;
    Batch& batch = drawn.emplace_back();
    batch.first = static_cast<std::uint32_t>(used / 4);
    return batch;
}

/// The number of a texture in the present batch, or in a new one when that has no room.
std::uint8_t Frame::plain_slot(Sheet* sheet, Sheet::Reading reading) {
    if (drawn.empty() || drawn.back().material) begin_batch();
    if (!sheet) return Corner::NO_SLOT;
    Sheet::Slot& slot = sheet->slots[reading.number()];
    if (slot.batch != batch_number) {
        if (drawn.back().picture_count == texture_unit::PICTURES) begin_batch();
        Batch& batch = drawn.back();
        slot = {batch_number, static_cast<std::uint8_t>(batch.picture_count)};
        batch.pictures[batch.picture_count++] = {sheet, reading};
    }
    return slot.number;
}

/// The same for a material's program, where the numbers are those of places on the batch's only sheet.
std::uint8_t Frame::own_slot(const MaterialData* material, const TextureData::Place& picture,
                             Sheet::Reading reading, const Matrix& place) {
    const Program& program = *material->program;
    sees_time |= program.sees_time;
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
    if (!drawn.empty() && !program.sees_screen)
        if (const auto slot = slot_in(drawn.back())) return *slot;
    Batch& batch = begin_batch();
    batch.material = material;
    batch.item = item;
    return *slot_in(batch);
}
