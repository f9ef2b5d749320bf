#include "mapview/painted_gate.h"

#include "engine/assets.h"
#include "kit/sprites.h"
#include "mapview/ridges.h"

namespace {

Rect scaled(const Rect& cells, double tile) {
    return {cells.left * tile, cells.top * tile, cells.right * tile, cells.bottom * tile};
}

}  // namespace

std::optional<PaintedGate::Pictures> PaintedGate::pictures_of(const GateViews& views, const Bridge& bridge,
                                                              bool is_in_ground) {
    using Form = Pictures::Form;
    if (is_in_ground) {
        const auto ground = views.ground(bridge.p);
        if (!ground) return {};
        Pictures pictures{.form = Form::in_ground, .front = ground->front, .wall_top = ground->wall_top};
        pictures.back.push_back(ground->front);
        if (ground->full) pictures.back.push_back(*ground->full);
        return pictures;
    }
    auto view = views.place(*bridge.kind, bridge.p, bridge.a, bridge.b);
    if (!view || !assets::exists(view->file)) return {};
    Pictures pictures{.form = view->back.empty() ? Form::single : Form::layers, .before = view->occ};
    if (pictures.form == Form::single) {
        pictures.front = {view->file, view->rect};
        pictures.back.push_back(pictures.front);
        return pictures;
    }
    for (const std::string& file : {view->shadow, view->back})
        if (!file.empty()) pictures.back.push_back({file, view->rect});
    pictures.front = {view->front, view->rect};
    pictures.doors = std::move(view->doors);
    return pictures;
}

std::unique_ptr<PaintedGate> PaintedGate::of(const MapStage& stage, const GateViews& views,
                                             const Bridge& bridge, bool is_in_ground) {
    auto pictures = pictures_of(views, bridge, is_in_ground);
    if (!pictures) return {};
    return std::unique_ptr<PaintedGate>(new PaintedGate(stage, std::move(*pictures), bridge));
}

PaintedGate::PaintedGate(const MapStage& stage, Pictures all, const Bridge& bridge)
    : land(stage.land),
      pictures(std::move(all)),
      passage(bridge.p, bridge.a, bridge.b),
      is_throne(bridge.kind == GateKind::throne),
      area(scaled(pictures.front.rect, land.tile)),
      item(&stage.layers.objects) {
    const Vec2 foot = passage.door * land.tile;
    item.set_position(foot);
    for (Item* const part : {&beyond, &back, &door, &within, &front, &top, &before})
        part->set_position(-foot);
    for (Item* const room : {&beyond, &within, &before}) room->set_sorted_by_y(true);
    for (const auto& [file, rect] : pictures.back)
        back.draw_texture_rect(UI::tex(file), scaled(rect, land.tile));
    draw_front();
    draw_door(door_frame(pictures.doors.size(), open));
    show_covers(false, false);
}

void PaintedGate::draw_front() {
    const Texture picture = UI::tex(pictures.front.file);
    if (pictures.form != Pictures::Form::single) return front.draw_texture_rect(picture, area);
    for (const std::vector<Vec2>& piece : around_door(pictures.front.rect, passage)) {
        std::vector<Vec2> points, places;
        for (const Vec2 p : piece) {
            const Rect& whole = pictures.front.rect;
            points.push_back(p * land.tile);
            places.push_back({(p.x - whole.left) / whole.width(), (p.y - whole.top) / whole.height()});
        }
        front.draw_textured_polygon(points, places, picture);
    }
}

std::vector<std::vector<Vec2>> PaintedGate::around_door(const Rect& area, const GatePassage& passage) {
    const auto corners = [](const Rect& r) {
        return std::vector<Vec2>{{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
    };
    const auto hole = passage.hole();
    if (!hole) return {corners(area)};
    std::vector<std::vector<Vec2>> pieces;
    const double middle = math::clamp(passage.door.x, area.left, area.right);
    for (const Rect& half :
         {Rect{area.left, area.top, middle, area.bottom}, Rect{middle, area.top, area.right, area.bottom}})
        for (std::vector<Vec2>& piece : geometry::difference(corners(half), *hole))
            if (geometry::signed_area(piece) > 0) pieces.push_back(std::move(piece));
    return pieces;
}

void PaintedGate::draw(const GateLook& look) {
    constexpr double AROUND = 5.5, BEFORE = 0.6;  // cells
    top.clear();
    if (pictures.before)
        top.draw_texture_rect(UI::tex(pictures.before->file), scaled(pictures.before->rect, land.tile));
    if (is_throne && pictures.form != Pictures::Form::in_ground) {  // the wall's own stones stand before it
        std::vector<Standing> stones;
        ridges::add_mountains(land, ridges::Part::wall,
                              Rect::around(passage.door, passage.door).grown(AROUND), stones);
        std::erase_if(stones, [&](const Standing& stone) {
            const Vec2 foot = stone.foot / land.tile;
            return foot.distance(passage.door) > AROUND || passage.along(foot) < BEFORE;
        });
        standing::draw_pictures(top, stones);
    }
    if (look.is_held()) draw_gate_flag(top, look, land.tile, pictures.wall_top);
}

void PaintedGate::pass(double seconds) {
    constexpr double OPENS_WITHIN = 0.5, LONGEST_STEP = 0.1;
    const double step = math::clamp(seconds, 0, LONGEST_STEP) / OPENS_WITHIN;
    open = math::clamp(open + (std::exchange(is_near, false) ? step : -step), 0, 1);
    if (const Frame frame = door_frame(pictures.doors.size(), open); *shown != frame) draw_door(frame);
    show_covers(std::exchange(is_passed, false), std::exchange(is_entered, false));
}

/// What the ground or another picture shows already is only drawn over somebody.
void PaintedGate::show_covers(bool for_who_is_beyond, bool for_who_is_within) {
    back.set_visible(pictures.form != Pictures::Form::in_ground || for_who_is_beyond);
    front.set_visible(pictures.form == Pictures::Form::layers || for_who_is_within);
}

void PaintedGate::draw_door(const Frame& frame) {
    shown = frame;
    door.clear();
    if (frame.alpha > 0 && frame.number < pictures.doors.size())
        door.draw_texture_rect(UI::tex(pictures.doors[frame.number]), area, false,
                               WHITE.with_alpha(static_cast<float>(frame.alpha)));
}

PaintedGate::Frame PaintedGate::door_frame(std::size_t count, double share) {
    constexpr double STEPS = 6;
    if (count > 1) return {math::to_int<std::size_t>(math::round(share * static_cast<double>(count - 1))), 1};
    return {0, 1 - std::floor(share * STEPS) / STEPS};
}

Item* PaintedGate::room(Vec2 at) {
    constexpr double OPENS_WITHIN = 6;  // cells
    const Vec2 cell = at / land.tile;
    if (cell.distance(passage.door) >= OPENS_WITHIN) return nullptr;
    is_near = true;
    if (!area.grown(land.tile).contains(at)) return nullptr;
    if (!passage.covers(cell)) return &before;
    const bool is_beyond = passage.phase(cell) == GatePassage::Phase::behind;
    (is_beyond ? is_passed : is_entered) = true;
    (is_beyond ? back : front).set_visible(true);
    return is_beyond ? &beyond : &within;
}
