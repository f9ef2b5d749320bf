#include "mapview/land_names.h"

#include <algorithm>
#include <cmath>

#include "kingdom/lands.h"
#include "kit/gfx_textures.h"
#include "kit/sprites.h"
#include "mapview/icons.h"
#include "mapview/labels.h"
#include "mapview/trials.h"

namespace {

constexpr double DRAWN_SIZE = 30, TOP_BAR = 120;  // pixels of the screen
constexpr double ZOOM_STEP = 1.06;
constexpr double OBJECTS_EVERY = 3;  ///< seconds between two answers to changed objects

struct Land {
    std::string_view name;
    Vec2 at;  ///< as shares of the map
};
constexpr Land OLD_LANDS[] = {{"Северная пуща", {0.24, 0.22}}, {"Каменные холмы", {0.78, 0.2}},
                              {"Долина Двух Рек", {0.5, 0.5}}, {"Пепельные пустоши", {0.2, 0.82}},
                              {"Золотые поля", {0.8, 0.8}},    {"Драконьи предгорья", {0.84, 0.6}},
                              {"Туманный край", {0.16, 0.5}}};
constexpr Land WAR_LANDS[] = {{"Земли раздора", {0.5, 0.42}},
                              {"Пепельный рубеж", {0.25, 0.25}},
                              {"Огненная гряда", {0.75, 0.25}},
                              {"Багровые топи", {0.25, 0.75}},
                              {"Обугленный лес", {0.75, 0.75}}};

/// In widths of the name and in lines.
constexpr Vec2 NEAR[] = {{0, 0},    {0, -1},   {0, 1},   {-0.3, 0}, {0.3, 0}, {0, -2}, {0, 2}, {-0.3, -1},
                         {0.3, -1}, {-0.3, 1}, {0.3, 1}, {-0.6, 0}, {0.6, 0}, {0, 3},  {0, -3}};

const std::vector<Vec2>& far_away() {
    static const std::vector<Vec2> offsets = [] {
        std::vector<Vec2> all;
        for (const double y : {0, -1, 1, -2, 2, -3, 3, -4, 4})
            for (const double x : {0.0, -0.3, 0.3, -0.6, 0.6, -0.9, 0.9}) all.push_back({x, y});
        return all;
    }();
    return offsets;
}

Rect box_of(Vec2 at, double width, double size) {
    return Rect::sized(at.x - width / 2, at.y - 0.8 * size, width, size);
}

double shared(const Rect& a, const Rect& b) {
    return std::max(0.0, std::min(a.right, b.right) - std::max(a.left, b.left)) *
           std::max(0.0, std::min(a.bottom, b.bottom) - std::max(a.top, b.top));
}

}  // namespace

double land_names::covered(Vec2 at, double width, double size, std::span<const Rect> blocks) {
    const Rect box = box_of(at, width, size);
    double sum = 0;
    for (const Rect& block : blocks) sum += shared(box, block);
    return sum / (width * size);
}

std::vector<std::optional<Vec2>> land_names::laid_out(std::span<const MapLandNames::Name> names, double size,
                                                      double top, std::span<const Rect> hud,
                                                      double map_height, bool is_strict) {
    constexpr double GOOD = 0.05, MOST_HIDDEN = 0.02;
    const double under_bar = top + 1.1 * size, from_above = top - std::max(1.5 * size, 0.1 * map_height);
    std::vector<Rect> taken(hud.begin(), hud.end());
    taken.push_back({-1e9, -1e9, 1e9, top + 0.25 * size});
    std::vector<std::optional<Vec2>> places;
    for (const MapLandNames::Name& name : names) {
        MapLandNames::Candidate best;
        double least = 1e9, hidden = 0;
        for (MapLandNames::Candidate candidate : name.candidates) {
            if (candidate.at.y > from_above && candidate.at.y < under_bar) {
                // Just below the bar it can still be read.
                candidate.at.y = under_bar;
                const double icons = covered(candidate.at, name.width, size, name.blocks);
                candidate.cost += icons - candidate.icons;
                candidate.icons = icons;
            }
            const double hit = covered(candidate.at, name.width, size, taken);
            if (const double total = candidate.cost + 3 * hit; total < least) {
                least = total;
                hidden = hit;
                best = candidate;
            }
            if (least < GOOD) break;
        }
        const bool has_room = hidden <= MOST_HIDDEN && !(is_strict && best.icons > 0);
        places.push_back(has_room ? std::optional(best.at) : std::nullopt);
        if (has_room) taken.push_back(box_of(best.at, name.width, size));
    }
    return places;
}

MapLandNames::MapLandNames(const MapStage& stage) : stage_(stage), item_(&stage.layers.names) {
    const auto add = [this](std::string_view text, Vec2 at) {
        const Vec2 size = this->stage_.land.size;
        Name& name = names_.emplace_back(Name{.text = text, .land = {at.x * size.x, at.y * size.y}});
        name.item.set_parent(&item_);
        const double half = MapLabels::width(text, DRAWN_SIZE) / 2;
        name.item.draw_string_outline(UI::font_body, {-half, 0}, text, Item::Align::LEFT, -1, DRAWN_SIZE,
                                      0.18 * DRAWN_SIZE, {0.12F, 0.08F, 0.04F, 0.8F});
        name.item.draw_string(UI::font_body, {-half, 0}, text, Item::Align::LEFT, -1, DRAWN_SIZE,
                              {0.98F, 0.9F, 0.7F, 0.75F});
    };
    if (stage.land.is_ring)
        for (const lands::Label& label : lands::land_names(stage.land.kingdom.size()))
            add(label.name, label.at);
    else
        for (const Land& land : stage.land.is_war ? std::span<const Land>(WAR_LANDS) : OLD_LANDS)
            add(land.name, land.at);
    if (stage.land.is_war) record_glow();
}

/// It deepens towards the altars.
void MapLandNames::record_glow() {
    for (const MapObject& object : stage_.land.kingdom.objects) {
        if (object.sub != "altar"_id) continue;
        const Vec2 at = object.at() * stage_.land.tile;
        for (const double cells : {6, 8, 10, 12})
            glow_.draw_texture_rect(Gfx::soft(), Rect::around(at, at).grown(cells * stage_.land.tile), false,
                                    {1, 0.35F, 0.05F, 0.16F});
    }
}

double MapLandNames::letter_size(double zoom) const {
    const double most = 200 * std::max(1.0, stage_.land.kingdom.size() / 240.0);
    return std::floor(math::clamp(DRAWN_SIZE / zoom, 40, most));
}

void MapLandNames::update(const MapFrame& frame) {
    item_.set_visible(frame.is_far());
    if (!frame.is_far() || !frame.is_new) return;
    const int step = static_cast<int>(std::floor(std::log(frame.zoom) / std::log(ZOOM_STEP)));
    const Vec2 city = stage_.land.game.home_pos();
    const bool has_news = world_ != frame.world && frame.now - placed_at_ >= OBJECTS_EVERY;
    if (step != zoom_step_ || city != home_ || has_news || names_.front().candidates.empty()) {
        zoom_step_ = step;
        home_ = city;
        world_ = frame.world;
        placed_at_ = frame.now;
        place_all(frame);
        seen_ = {};
    }
    std::vector<Rect> hud;
    for (const FramePlaces::Taken& taken : stage_.places.taken())
        if (taken.kind == FramePlaces::hud) hud.push_back(taken.area);
    const double grid = std::max(1.0, 0.3 * size_), top = frame.view.top + TOP_BAR / frame.zoom;
    const View now{std::trunc(top / grid),
                   std::trunc(frame.view.left / grid),
                   hud.size(),
                   {frame.view.width(), frame.view.height()}};
    if (std::exchange(seen_, now) != now) lay_out(frame, hud);
    for (const Name& name : names_)
        if (name.item.visible())
            stage_.places.take(box_of(name.item.position(), name.width, size_), FramePlaces::land);
}

void MapLandNames::find_blocks(const MapFrame& frame) {
    const MapLand& land = stage_.land;
    const double pixel = 1 / frame.zoom;
    const auto block = [&](Vec2 at, const Rect& around) {
        blocks_.push_back({at.x + around.left * pixel, at.y + around.top * pixel, at.x + around.right * pixel,
                           at.y + around.bottom * pixel});
    };
    blocks_.clear();
    block(land.game.home_pos() * land.tile, {-70, -70, 70, 100});
    for (const ObjectKind kind : MapIcons::kinds(land))
        for (const MapObject* const object : land.kingdom.objects.of(kind)) {
            const double half = MapIcons::width(land, *object, frame.zoom) / 2;
            if (half <= 0 || !land.holds(object->at())) continue;
            const Vec2 at = object->at() * land.tile;
            block(at, Rect{-half, -half, half, half}.grown(4));
            if (kind == ObjectKind::ai || kind == ObjectKind::boss)
                block(at, {-130, 20, 130, 92});
            else if (!land.is_big && (kind == ObjectKind::player || kind == ObjectKind::afort))
                block(at, {-90, 16, 90, 48});
        }
}

void MapLandNames::place_all(const MapFrame& frame) {
    ++stage_.trials.names_placed;
    find_blocks(frame);
    size_ = letter_size(frame.zoom);
    const double map_width = stage_.land.size.x, line = 0.9 * size_;
    const std::span<const Vec2> offsets = stage_.land.is_big ? std::span<const Vec2>(far_away()) : NEAR;
    // Names move down below the HUD's upper bar.
    const double down = std::max(1.5 * size_, 0.1 * stage_.land.size.y) + 1.2 * size_;
    for (Name& name : names_) {
        name.width = MapLabels::width(name.text, size_);
        name.candidates.clear();
        Rect around{1e9, 1e9, -1e9, -1e9};
        for (const Vec2 offset : offsets) {
            const double margin = name.width / 2 + 0.3 * size_;
            const Vec2 at{math::clamp(name.land.x + offset.x * name.width, margin, map_width - margin),
                          name.land.y + offset.y * line};
            const Rect box = box_of(at, name.width, size_);
            around = {std::min(around.left, box.left), std::min(around.top, box.top),
                      std::max(around.right, box.right), std::max(around.bottom, box.bottom + down)};
            name.candidates.push_back({at, 0, 0.01 * offset.length()});
        }
        name.blocks.clear();
        std::ranges::copy_if(blocks_, std::back_inserter(name.blocks),
                             [&](const Rect& block) { return block.overlaps(around); });
        for (Candidate& candidate : name.candidates) {
            candidate.icons = land_names::covered(candidate.at, name.width, size_, name.blocks);
            candidate.cost += candidate.icons;
        }
    }
}

void MapLandNames::lay_out(const MapFrame& frame, std::span<const Rect> hud) {
    ++stage_.trials.names_laid_out;
    const auto places = land_names::laid_out(names_, size_, frame.view.top + TOP_BAR / frame.zoom, hud,
                                             stage_.land.size.y, stage_.land.is_big);
    for (std::size_t i = 0; i < names_.size(); ++i) {
        names_[i].item.set_visible(places[i].has_value());
        if (places[i]) names_[i].item.set_position(*places[i]);
        names_[i].item.set_scale(size_ / DRAWN_SIZE);
    }
}
