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
#include "screens/shell/toasts.h"
#include "screens/windows/list.h"

namespace {

using Place = QuestTarget::Place;

constexpr double PINNED = 90, TIP_LASTS = 6, LOOKS_EVERY = 0.25;  // seconds
constexpr int KINGDOM = 2;                                        ///< zoom from which nothing is pointed at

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
    return CityGuide{target.at.building, at_plaque ? std::nullopt : at};
}

void QuestGuide::update() {
    if (std::exchange(changed, false) || frames::now() >= next_look) {
        next_look = frames::now() + LOOKS_EVERY;
        choose();
    }
    const std::optional<Vec2> before = std::exchange(at, find_point());
    if (at || before) area.redraw();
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
    if (!told.contains(task->id)) told[task->id] = frames::now();
    const double first = told.get(task->id);
    if (frames::now() < first + TIP_LASTS) tip = text;
}

std::optional<Vec2> QuestGuide::find_point() {
    at_plaque = false;
    if (shell.windows.is_open() || shell.popup.shown() || shell.map.order()) return {};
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
    if (place && Rect{0, 0, area.size().x, area.size().y}.contains(area.to_local(*place))) return false;
    return is_led(shell.game) && target.at.seen() && !is_under_way(shell.game, target.at) &&
           !shell.outlook.city.celebrating(target.at.building);
}

std::optional<Vec2> QuestGuide::in_streets() const {
    if (target.at.place != Place::building || rules::building_queue_entry(shell.game, target.at.building))
        return {};
    const CityView& city = shell.outlook.city;
    if (city.celebrating(target.at.building)) return {};
    return city.guide_point(target.at.building);
}

std::optional<Vec2> QuestGuide::on_map() {
    const GameState& game = shell.game;
    if (shell.map.zoom_level() >= KINGDOM) return {};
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

void QuestGuide::draw(Item& item) const {
    if (!at) return;
    const Vec2 point = area.to_local(*at);
    if (!tip.empty()) draw_bubble(item, point);
    const double now = frames::now();
    if (at_plaque) return guide_drawing::arrow_left(item, point, now);
    guide_drawing::arrow_down(item, point, now);
    if (const std::string text = caption(); !text.empty()) guide_drawing::caption(item, point, text);
}

void QuestGuide::draw_bubble(Item& item, Vec2 point) const {
    const Texture face = UI::face_tex(data().races[shell.game.race].start_hero.text());
    guide_drawing::bubble(item, point, area.size().x, tip, face);
}
