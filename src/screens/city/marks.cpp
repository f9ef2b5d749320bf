#include "screens/city/marks.h"

#include "engine/frames.h"
#include "game/city/actions.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"

namespace {

constexpr double COUNT_EVERY = 0.5;  ///< seconds

}  // namespace

CityMarks::CityMarks(Control& layer, const Canvas& canvas, GameState& game, CityHost& host)
    : canvas(canvas),
      game(game),
      host(host),
      root(layer.add<Control>()),
      layers{root.add<Control>(), root.add<Control>(), root.add<Control>()} {
    for (Control* const group : {&root, &layers.signs, &layers.timers, &layers.warnings})
        group->place(Control::FULL);
}

void CityMarks::set_buildings(std::span<const city::Standing> buildings) {
    for (Control* const group : {&layers.signs, &layers.timers, &layers.warnings}) group->clear();
    marks.clear();
    for (const city::Standing& building : buildings)
        marks.emplace_back(building, layers, [this, key = building.key] { tap_bubble(key); });
}

void CityMarks::tap_bubble(BuildingId key) {
    if (key == rules::HOSPITAL)
        host.open_building(key);
    else
        action::collect(game, key);
}

const BuildingMarks* CityMarks::marks_of(BuildingId key) const {
    const auto found = std::ranges::find(marks, key, &BuildingMarks::key);
    return found == marks.end() ? nullptr : &*found;
}

std::optional<Vec2> CityMarks::bubble_point(BuildingId key) const {
    const BuildingMarks* const its = marks_of(key);
    return its ? its->bubble_point() : std::nullopt;
}

std::optional<Rect> CityMarks::name_place(BuildingId key) const {
    const BuildingMarks* const its = marks_of(key);
    return its ? its->name_place() : std::nullopt;
}

void CityMarks::update(double t, BuildingId celebrating) {
    if (frames::now() >= next_count) {
        beds_full = rules::hosp_full(game);
        next_count = frames::now() + COUNT_EVERY;
    }
    news.clear();
    for (const BuildingMarks& mark : marks) {
        news.push_back(city::news_of(game, mark.key()));
        if (mark.key() == celebrating) news.back().bubble = BuildingNews::Bubble::none;
        if (mark.above_screen(canvas)) news.back().fall_silent();
    }
    const std::optional<CityGuide> guide = host.guide();
    city::keep_most_urgent(news, guide ? guide->building : BuildingId());

    for (std::size_t i = 0; i < marks.size(); ++i) {
        const BuildingId key = marks[i].key();
        const bool warns = key == rules::HOSPITAL && beds_full && key != celebrating;
        marks[i].show(news[i], game, canvas, t, warns && !marks[i].above_screen(canvas));
    }
    const std::optional<CityGuide> pointer = host.guide();  // moves with the marks
    for (BuildingMarks& mark : marks) {
        if (pointer) mark.leave_to(*pointer);
        mark.make_room(marks, host.hud_part("nav_bottom"));
    }
}
