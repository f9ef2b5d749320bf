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
    : land_(stage.land),
      pictures_(std::move(all)),
      passage_(bridge.p, bridge.a, bridge.b),
      is_throne_(bridge.kind == GateKind::throne),
      area_(scaled(pictures_.front.rect, land_.tile)),
      item_(&stage.layers.objects) {
    const Vec2 foot = passage_.door * land_.tile;
    item_.set_position(foot);
    for (Item* const part : {&beyond_, &back_, &door_, &within_, &front_, &top_, &before_})
        part->set_position(-foot);
    for (Item* const room : {&beyond_, &within_, &before_}) room->set_sorted_by_y(true);
    for (const auto& [file, rect] : pictures_.back)
        back_.draw_texture_rect(UI::tex(file), scaled(rect, land_.tile));
    draw_front();
    draw_door(door_frame(pictures_.doors.size(), open_));
    show_covers(false, false);
}

void PaintedGate::draw_front() {
    const Texture picture = UI::tex(pictures_.front.file);
    if (pictures_.form != Pictures::Form::single) return front_.draw_texture_rect(picture, area_);
    for (const std::vector<Vec2>& piece : around_door(pictures_.front.rect, passage_)) {
        std::vector<Vec2> points, places;
        for (const Vec2 p : piece) {
            const Rect& whole = pictures_.front.rect;
            points.push_back(p * land_.tile);
            places.push_back({(p.x - whole.left) / whole.width(), (p.y - whole.top) / whole.height()});
        }
        front_.draw_textured_polygon(points, places, picture);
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
    top_.clear();
    if (pictures_.before)
        top_.draw_texture_rect(UI::tex(pictures_.before->file), scaled(pictures_.before->rect, land_.tile));
    if (is_throne_ && pictures_.form != Pictures::Form::in_ground) {  // the wall's own stones stand before it
        std::vector<Standing> stones;
        ridges::add_mountains(land_, ridges::Part::wall,
                              Rect::around(passage_.door, passage_.door).grown(AROUND), stones);
        std::erase_if(stones, [&](const Standing& stone) {
            const Vec2 foot = stone.foot / land_.tile;
            return foot.distance(passage_.door) > AROUND || passage_.along(foot) < BEFORE;
        });
        standing::draw_pictures(top_, stones);
    }
    if (look.is_held()) draw_gate_flag(top_, look, land_.tile, pictures_.wall_top);
}

void PaintedGate::pass(double seconds) {
    constexpr double OPENS_WITHIN = 0.5, LONGEST_STEP = 0.1;
    const double step = math::clamp(seconds, 0, LONGEST_STEP) / OPENS_WITHIN;
    open_ = math::clamp(open_ + (std::exchange(is_near_, false) ? step : -step), 0, 1);
    if (const Frame frame = door_frame(pictures_.doors.size(), open_); *shown_ != frame) draw_door(frame);
    show_covers(std::exchange(is_passed_, false), std::exchange(is_entered_, false));
}

/// What the ground or another picture shows already is only drawn over somebody.
void PaintedGate::show_covers(bool for_who_is_beyond, bool for_who_is_within) {
    back_.set_visible(pictures_.form != Pictures::Form::in_ground || for_who_is_beyond);
    front_.set_visible(pictures_.form == Pictures::Form::layers || for_who_is_within);
}

void PaintedGate::draw_door(const Frame& frame) {
    shown_ = frame;
    door_.clear();
    if (frame.alpha > 0 && frame.number < pictures_.doors.size())
        door_.draw_texture_rect(UI::tex(pictures_.doors[frame.number]), area_, false,
                                WHITE.with_alpha(static_cast<float>(frame.alpha)));
}

PaintedGate::Frame PaintedGate::door_frame(std::size_t count, double share) {
    constexpr double STEPS = 6;
    if (count > 1) return {math::to_int<std::size_t>(math::round(share * static_cast<double>(count - 1))), 1};
    return {0, 1 - std::floor(share * STEPS) / STEPS};
}

Item* PaintedGate::room(Vec2 at) {
    constexpr double OPENS_WITHIN = 6;  // cells
    const Vec2 cell = at / land_.tile;
    if (cell.distance(passage_.door) >= OPENS_WITHIN) return nullptr;
    is_near_ = true;
    if (!area_.grown(land_.tile).contains(at)) return nullptr;
    if (!passage_.covers(cell)) return &before_;
    const bool is_beyond = passage_.phase(cell) == GatePassage::Phase::behind;
    (is_beyond ? is_passed_ : is_entered_) = true;
    (is_beyond ? back_ : front_).set_visible(true);
    return is_beyond ? &beyond_ : &within_;
}
