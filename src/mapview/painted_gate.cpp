#include "mapview/painted_gate.h"

#include "kit/sprites.h"
#include "mapview/ridges.h"

namespace {

Rect scaled(const Rect& cells, double tile) {
    return {cells.left * tile, cells.top * tile, cells.right * tile, cells.bottom * tile};
}

}  // namespace

std::unique_ptr<PaintedGate> PaintedGate::of(const MapStage& stage, const GateViews& views,
                                             const Bridge& bridge) {
    auto view = views.place(*bridge.kind, bridge.p, bridge.a, bridge.b);
    if (!view || view->back.empty()) return {};
    return std::unique_ptr<PaintedGate>(new PaintedGate(stage, std::move(*view), bridge));
}

PaintedGate::PaintedGate(const MapStage& stage, GateViews::Placed placed, const Bridge& bridge)
    : land(stage.land),
      view(std::move(placed)),
      passage(bridge.p, bridge.a, bridge.b),
      is_throne(bridge.kind == GateKind::throne),
      area(scaled(view.rect, land.tile)),
      item(&stage.layers.objects) {
    const Vec2 foot = passage.door * land.tile;
    item.set_position(foot);
    for (Item* const part : {&behind, &ground, &door, &within, &front, &before}) part->set_position(-foot);
    for (Item* const room : {&behind, &within, &before}) room->set_sorted_by_y(true);
}

void PaintedGate::draw(const GateLook& look) {
    constexpr double AROUND = 5.5, BEFORE = 0.6;  // cells
    ground.clear();
    for (const std::string& file : {view.shadow, view.back})
        if (!file.empty()) ground.draw_texture_rect(UI::tex(file), area);
    front.clear();
    front.draw_texture_rect(UI::tex(view.front), area);
    if (view.occ) front.draw_texture_rect(UI::tex(view.occ->file), scaled(view.occ->rect, land.tile));
    if (is_throne) {  // the wall's own stones stand before it
        std::vector<Standing> stones;
        ridges::add_mountains(land, ridges::Part::wall,
                              Rect::around(passage.door, passage.door).grown(AROUND), stones);
        std::erase_if(stones, [&](const Standing& stone) {
            const Vec2 foot = stone.foot / land.tile;
            return foot.distance(passage.door) > AROUND || passage.along(foot) < BEFORE;
        });
        standing::draw_pictures(front, stones);
    }
    if (look.is_held()) draw_gate_flag(front, look, land.tile);
    if (!shown) draw_door(door_frame(view.doors.size(), open));
}

void PaintedGate::pass(double seconds) {
    constexpr double OPENS_WITHIN = 0.5, LONGEST_STEP = 0.1;
    const double step = math::clamp(seconds, 0, LONGEST_STEP) / OPENS_WITHIN;
    open = math::clamp(open + (std::exchange(is_near, false) ? step : -step), 0, 1);
    if (const Frame frame = door_frame(view.doors.size(), open); shown && *shown != frame) draw_door(frame);
}

void PaintedGate::draw_door(const Frame& frame) {
    shown = frame;
    door.clear();
    if (frame.alpha > 0 && frame.number < view.doors.size())
        door.draw_texture_rect(UI::tex(view.doors[frame.number]), area, false,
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
    return passage.phase(cell) == GatePassage::Phase::behind ? &behind : &within;
}
