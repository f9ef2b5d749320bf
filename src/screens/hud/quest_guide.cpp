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
    : shell_(shell), plaque_(plaque), area_(root.add<Control>()) {
    area_.set_name("guide");
    area_.place(Control::FULL);
    area_.set_drawing([this](Item& item, Vec2) { draw(item); });
    state_changed_ = shell.game.changed.connect([this] { changed_ = true; });
}

void QuestGuide::goto_quest(const QuestTask& task) {
    const QuestTarget to = rules::quest_target(shell_.game, task);
    shell_.windows.close_all();
    switch (to.place) {
        case Place::building:
            goto_building(to.building, false);
            target_.at = to;
            target_.at.toast.clear();
            if (to.opens && rules::building_level(shell_.game, to.building) > 0)
                shell_.windows.open(window::building, to.building);
            break;
        case Place::object: {
            const Vec2 cell = shell_.game.kingdom->objects.find(to.object)->at();
            rules::reveal(shell_.game, cell, 3);
            shell_.guide.focus_map(cell + Vec2{0, 1});
            shell_.map.set_zoom_level(0);
            target_ = {.at = to};
            break;
        }
        case Place::fog:
            shell_.guide.focus_map(to.cell + Vec2{0, 1});
            shell_.map.set_zoom_level(0);
            target_ = {.at = to};
            shell_.windows.open(window::scout, to.cell);
            break;
        case Place::heroes:
            shell_.windows.open(window::heroes, HeroId());
            break;
        case Place::alliance:
            shell_.windows.open(window::alliance);
            break;
        case Place::none:
            if (!to.toast.empty()) break;
            shell_.outlook.show(View::map);
            shell_.toasts.show(
                "Цели задания на карте сейчас нет — разведайте туман, за ним новые лагеря и источники");
    }
    if (!to.toast.empty()) shell_.toasts.show(to.toast);
}

void QuestGuide::goto_building(BuildingId key, bool pin) {
    shell_.windows.close_all();
    shell_.outlook.show(View::city);
    shell_.outlook.city.go_to(key);
    target_ = {.at = {.place = Place::building, .building = key}};
    if (pin) target_.pinned_until = frames::now() + PINNED;
}

std::optional<CityGuide> QuestGuide::in_city() const {
    if (target_.at.place != Place::building) return {};
    // The city may have moved since the arrow was drawn.
    return CityGuide{target_.at.building, at_ && !at_plaque_ ? in_streets() : std::nullopt,
                     target_.at.collects};
}

void QuestGuide::update() {
    if (std::exchange(changed_, false) || frames::now() >= next_look_) {
        next_look_ = frames::now() + LOOKS_EVERY;
        choose();
    }
    const std::optional<Vec2> before = std::exchange(at_, find_point());
    if (!at_ && !before) return;
    tip_box_ = find_tip_place();
    area_.redraw();
}

void QuestGuide::choose() {
    target_ = next_guide_target(shell_.game, target_, frames::now());
    if (!target_.at.toast.empty()) shell_.toasts.show(std::exchange(target_.at.toast, {}));
    look_for_advice();
}

/// A tip is given once, while the arrow shows what it is about.
void QuestGuide::look_for_advice() {
    tip_.clear();
    const QuestTask* const task = rules::current_quest(shell_.game);
    if (!task || at_plaque_ || is_quiet()) return;
    const std::string text = advice(task->id, shell_.game.race);
    if (text.empty() || !guides_to(shell_.game, target_, *task)) return;
    if (!at_ && !told_.contains(task->id)) return;
    // He speaks of something that is not there yet.
    if (target_.at.collects && !shell_.outlook.city.bubble_point(target_.at.building)) return;
    if (!told_.contains(task->id)) told_[task->id] = frames::now();
    const double first = told_.get(task->id);
    if (frames::now() < first + TIP_LASTS) tip_ = text;
}

std::optional<Vec2> QuestGuide::find_point() {
    at_plaque_ = false;
    if (shell_.windows.is_open() || shell_.popup.shown() || shell_.map.order()) return {};
    if (!target_.plaque && is_under_way(shell_.game, target_.at)) return {};
    if (!target_.plaque) {
        const std::optional<Vec2> place = shell_.outlook.on_map() ? on_map() : in_streets();
        if (!shows_way(place)) return place;
    }
    constexpr double BESIDE = 12;
    if (!plaque_.shown()) return {};
    at_plaque_ = true;
    const Rect box = plaque_.on_canvas();
    return Vec2{box.right + BESIDE, box.center().y};
}

/// A newcomer who doesn't see where his task is done is led to the plaque: a tap on it brings him there.
bool QuestGuide::shows_way(std::optional<Vec2> place) const {
    if (place && is_free(*place)) return false;
    return is_led(shell_.game) && target_.at.seen() && !shell_.outlook.city.celebrating(target_.at.building);
}

/// What the HUD covers is as good as off the screen: a tap there means something else.
bool QuestGuide::is_free(Vec2 place) const {
    const Rect arrow = guide_drawing::arrow_area(place), screen = area_.on_canvas();
    return screen.contains({arrow.left, arrow.top}) && screen.contains({arrow.right, arrow.bottom}) &&
           std::ranges::none_of(shell_.hud.parts(),
                                [&](const Control* part) { return part->on_canvas().overlaps(arrow); });
}

std::optional<Vec2> QuestGuide::in_streets() const {
    const CityView& city = shell_.outlook.city;
    const BuildingId building = target_.at.building;
    if (target_.at.place != Place::building || city.celebrating(building)) return {};
    if (target_.at.collects)
        if (const auto bubble = city.bubble_point(building)) return bubble;
    return city.guide_point(building);
}

std::optional<Vec2> QuestGuide::on_map() {
    const GameState& game = shell_.game;
    if (shell_.map.zoom_level() >= KingdomMap::WHOLE) return {};
    if (target_.at.place == Place::object) {
        const MapObject* const object = game.kingdom->objects.find(target_.at.object);
        if (!object) return {};
        if (rules::obj_alive(*object)) return shell_.map.to_canvas(object->position_at(game.sys_time()));
        target_ = {};
    } else if (target_.at.place == Place::fog) {
        if (!rules::is_revealed(game, target_.at.cell) && !rules::scout_going(game, target_.at.cell))
            return shell_.map.to_canvas(target_.at.cell);
        target_ = {};
    }
    return {};
}

std::string QuestGuide::caption() const {
    if (!shell_.outlook.on_map()) return "";
    if (target_.at.place == Place::fog) return "Туман — коснитесь: «Разведать»";
    if (target_.at.place != Place::object) return "";
    const MapObject* const object = shell_.game.kingdom->objects.find(target_.at.object);
    return object ? rules::obj_name(*object) : "";
}

std::optional<Rect> QuestGuide::tip_place() const {
    const Rect here = area_.on_canvas();
    return tip_box_ ? std::optional(tip_box_->moved({here.left, here.top})) : std::nullopt;
}

std::optional<Rect> QuestGuide::find_tip_place() const {
    if (!at_ || at_plaque_ || tip_.empty()) return {};
    const Vec2 point = area_.to_local(*at_);
    std::vector<Rect> taken{guide_drawing::arrow_area(point)};
    const Rect here = area_.on_canvas();
    if (const std::string text = caption(); !text.empty())
        taken.push_back(guide_drawing::caption_area(point, text));
    else if (const auto name = shell_.outlook.city.name_place(target_.at.building))
        taken.push_back(name->moved({-here.left, -here.top}));
    for (const Control* const part : shell_.hud.parts())
        taken.push_back(part->on_canvas().moved({-here.left, -here.top}));
    return guide_drawing::free_place(point, guide_drawing::bubble_size(tip_), area_.size(), taken);
}

void QuestGuide::draw(Item& item) const {
    if (!at_) return;
    const Vec2 point = area_.to_local(*at_);
    if (tip_box_) {
        const Id mentor = data().races[shell_.game.race].start_hero;
        guide_drawing::bubble(item, *tip_box_, tip_, UI::face_tex(mentor.text()));
    }
    const double now = frames::now();
    if (at_plaque_) return guide_drawing::arrow_left(item, point, now);
    guide_drawing::arrow_down(item, point, now);
    if (const std::string text = caption(); !text.empty()) guide_drawing::caption(item, point, text);
}
