#include "screens/hud/quest_guide.h"

#include <cmath>

#include "content/races.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/city/sight.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/city/city_view.h"
#include "screens/hud/guide_drawing.h"
#include "screens/hud/stories.h"
#include "screens/shell/outlook.h"
#include "screens/shell/popup.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"
#include "screens/windows/list.h"

namespace {

using Place = QuestTarget::Place;

constexpr double PINNED = 90, TIP_LASTS = 6, LOOKS_EVERY = 0.25;  // seconds

}  // namespace

QuestGuide::QuestGuide(Control& root, Shell& shell, const Control& plaque)
    : shell(shell), plaque(plaque), area(root.add<Control>()) {
    area.set_name("guide");
    area.place(Control::FULL);
    area.set_drawing([this](Item& item, Vec2) { draw(item); });
    state_changed = shell.game.changed.connect([this] { changed = true; });
}

void QuestGuide::goto_quest(const QuestTask& task) {
    const QuestTarget to = rules::quest_target(shell.game, task);
    shell.windows.close_all();
    switch (to.place) {
        case Place::building:
            goto_building(to.building, false);
            target.at = to;
            target.at.toast.clear();
            if (to.opens && rules::building_level(shell.game, to.building) > 0)
                shell.windows.open(window::building, to.building);
            break;
        case Place::object: {
            const Vec2 cell = shell.game.kingdom->objects.find(to.object)->at();
            rules::reveal(shell.game, cell, 3);
            shell.guide.focus_map(cell + Vec2{0, 1});
            shell.map.set_zoom_level(0);
            target = {.at = to};
            break;
        }
        case Place::fog:
            shell.guide.focus_map(to.cell + Vec2{0, 1});
            shell.map.set_zoom_level(0);
            target = {.at = to};
            shell.windows.open(window::scout, to.cell);
            break;
        case Place::heroes:
            shell.windows.open(window::heroes, HeroId());
            break;
        case Place::alliance:
            shell.windows.open(window::alliance);
            break;
        case Place::none:
            if (!to.toast.empty()) break;
            shell.outlook.show(View::map);
            shell.toasts.show(
                "Цели задания на карте сейчас нет — разведайте туман, за ним новые лагеря и источники");
    }
    if (!to.toast.empty()) shell.toasts.show(to.toast);
}

void QuestGuide::goto_building(BuildingId key, bool pin) {
    shell.windows.close_all();
    shell.outlook.show(View::city);
    shell.outlook.city.go_to(key);
    target = {.at = {.place = Place::building, .building = key}};
    if (pin) target.pinned_until = frames::now() + PINNED;
}

std::optional<CityGuide> QuestGuide::in_city() const {
    if (target.at.place != Place::building) return {};
    // The city may have moved since the arrow was drawn.
    return CityGuide{target.at.building, at && !at_plaque ? in_streets() : std::nullopt, target.at.collects};
}

void QuestGuide::update() {
    if (std::exchange(changed, false) || frames::now() >= next_look) {
        next_look = frames::now() + LOOKS_EVERY;
        choose();
    }
    const std::optional<Vec2> before = std::exchange(at, find_point());
    if (!at && !before) return;
    tip_box = find_tip_place();
    area.redraw();
}

void QuestGuide::choose() {
    target = next_guide_target(shell.game, target, frames::now());
    if (!target.at.toast.empty()) shell.toasts.show(std::exchange(target.at.toast, {}));
    look_for_advice();
}

/// A tip is given once, while the arrow shows what it is about.
void QuestGuide::look_for_advice() {
    tip.clear();
    const QuestTask* const task = rules::current_quest(shell.game);
    if (!task || at_plaque || is_quiet()) return;
    const std::string text = advice(task->id, shell.game.race);
    if (text.empty() || !guides_to(shell.game, target, *task)) return;
    if (!at && !told.contains(task->id)) return;
    // He speaks of something that is not there yet.
    if (target.at.collects && !shell.outlook.city.bubble_point(target.at.building)) return;
    if (!told.contains(task->id)) told[task->id] = frames::now();
    const double first = told.get(task->id);
    if (frames::now() < first + TIP_LASTS) tip = text;
}

std::optional<Vec2> QuestGuide::find_point() {
    at_plaque = false;
    if (shell.windows.is_open() || shell.popup.shown() || shell.map.order()) return {};
    if (!target.plaque && is_under_way(shell.game, target.at)) return {};
    if (!target.plaque) {
        const std::optional<Vec2> place = shell.outlook.on_map() ? on_map() : in_streets();
        if (!shows_way(place)) return place;
    }
    constexpr double BESIDE = 12;
    if (!plaque.shown()) return {};
    at_plaque = true;
    const Rect box = plaque.on_canvas();
    return Vec2{box.right + BESIDE, box.center().y};
}

/// A newcomer who doesn't see where his task is done is led to the plaque: a tap on it brings him there.
bool QuestGuide::shows_way(std::optional<Vec2> place) const {
    if (place && is_free(*place)) return false;
    return is_led(shell.game) && target.at.seen() && !shell.outlook.city.celebrating(target.at.building);
}

/// What the HUD covers is as good as off the screen: a tap there means something else.
bool QuestGuide::is_free(Vec2 place) const {
    const Rect arrow = guide_drawing::arrow_area(place), screen = area.on_canvas();
    return screen.contains({arrow.left, arrow.top}) && screen.contains({arrow.right, arrow.bottom}) &&
           std::ranges::none_of(shell.hud.parts(),
                                [&](const Control* part) { return part->on_canvas().overlaps(arrow); });
}

std::optional<Vec2> QuestGuide::in_streets() const {
    const CityView& city = shell.outlook.city;
    const BuildingId building = target.at.building;
    if (target.at.place != Place::building || city.celebrating(building)) return {};
    if (target.at.collects)
        if (const auto bubble = city.bubble_point(building)) return bubble;
    return city.guide_point(building);
}

std::optional<Vec2> QuestGuide::on_map() {
    const GameState& game = shell.game;
    if (shell.map.zoom_level() >= KingdomMap::WHOLE) return {};
    if (target.at.place == Place::object) {
        const MapObject* const object = game.kingdom->objects.find(target.at.object);
        if (!object) return {};
        if (rules::obj_alive(*object)) return shell.map.to_canvas(object->position_at(game.sys_time()));
        target = {};
    } else if (target.at.place == Place::fog) {
        if (!rules::is_revealed(game, target.at.cell) && !rules::scout_going(game, target.at.cell))
            return shell.map.to_canvas(target.at.cell);
        target = {};
    }
    return {};
}

std::string QuestGuide::caption() const {
    if (!shell.outlook.on_map()) return "";
    if (target.at.place == Place::fog) return "Туман — коснитесь: «Разведать»";
    if (target.at.place != Place::object) return "";
    const MapObject* const object = shell.game.kingdom->objects.find(target.at.object);
    return object ? rules::obj_name(*object) : "";
}

std::optional<Rect> QuestGuide::tip_place() const {
    const Rect here = area.on_canvas();
    return tip_box ? std::optional(tip_box->moved({here.left, here.top})) : std::nullopt;
}

std::optional<Rect> QuestGuide::find_tip_place() const {
    if (!at || tip.empty()) return {};
    const Vec2 point = area.to_local(*at);
    std::vector<Rect> taken{guide_drawing::arrow_area(point)};
    const Rect here = area.on_canvas();
    if (const std::string text = caption(); !text.empty())
        taken.push_back(guide_drawing::caption_area(point, text));
    else if (const auto name = shell.outlook.city.name_place(target.at.building))
        taken.push_back(name->moved({-here.left, -here.top}));
    for (const Control* const part : shell.hud.parts())
        taken.push_back(part->on_canvas().moved({-here.left, -here.top}));
    return guide_drawing::free_place(point, guide_drawing::bubble_size(tip), area.size(), taken);
}

void QuestGuide::draw(Item& item) const {
    if (!at) return;
    const Vec2 point = area.to_local(*at);
    if (tip_box) {
        const Id mentor = data().races[shell.game.race].start_hero;
        guide_drawing::bubble(item, *tip_box, tip, UI::face_tex(mentor.text()));
    }
    const double now = frames::now();
    if (at_plaque) return guide_drawing::arrow_left(item, point, now);
    guide_drawing::arrow_down(item, point, now);
    if (const std::string text = caption(); !text.empty()) guide_drawing::caption(item, point, text);
}
