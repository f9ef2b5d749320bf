/*
 * Keeps the marks of the standing buildings and decides in each update what they show. News is
 * gathered for all marks first, then silenced or thinned out, then shown, and only at the end do
 * the marks make room for each other. The lists of marks and news run in parallel, with one index
 * for the same building. A tap on a bubble leads back either to the game, which collects, or to
 * the host, which opens the hospital.
 */
#include "screens/city/marks.h"

#include "engine/frames.h"
#include "game/city/actions.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"

namespace {

constexpr double COUNT_EVERY = 0.5;  ///< seconds

}  // namespace

CityMarks::CityMarks(Control& layer, const Canvas& canvas, GameState& game, CityHost& host)
    : canvas_(canvas),
      game_(game),
      host_(host),
      root_(layer.add<Control>()),
      layers_{root_.add<Control>(), root_.add<Control>(), root_.add<Control>()} {
    for (Control* const group : {&root_, &layers_.signs, &layers_.timers, &layers_.warnings})
        group->place(Control::FULL);
}

void CityMarks::set_buildings(std::span<const city::Standing> buildings) {
    for (Control* const group : {&layers_.signs, &layers_.timers, &layers_.warnings}) group->clear();
    marks_.clear();
    // The callback copies the key, so it doesn't depend on the caller's list, but it holds `this`:
    // the object must stay where it is while its marks exist.
    for (const city::Standing& building : buildings)
        marks_.emplace_back(building, layers_, [this, key = building.key] { tap_bubble(key); });
}

void CityMarks::tap_bubble(BuildingId key) {
    if (key == rules::HOSPITAL)
        host_.open_building(key);
    else
        action::collect(game_, key);
}

const BuildingMarks* CityMarks::marks_of(BuildingId key) const {
    const auto found = std::ranges::find(marks_, key, &BuildingMarks::key);
    return found == marks_.end() ? nullptr : &*found;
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
    // The beds are counted twice a second rather than in each frame. `count_beds` sets the time to
    // 0 and so forces a count in the next update.
    if (frames::now() >= next_count_) {
        beds_full_ = rules::hosp_full(game_);
        next_count_ = frames::now() + COUNT_EVERY;
    }
    news_.clear();
    for (const BuildingMarks& mark : marks_) {
        news_.push_back(city::news_of(game_, mark.key()));
        // Only the bubble goes; work and arrow stay.
        if (mark.key() == celebrating) news_.back().bubble = BuildingNews::Bubble::none;
        // Marks beyond the upper edge fall silent before the choice below, so that they don't use
        // up one of the few bubbles or the only arrow.
        if (mark.above_screen(canvas_)) news_.back().fall_silent();
    }
    const std::optional<CityGuide> guide = host_.guide();
    // Without a guide an empty key is passed, and the usual ranking decides.
    city::keep_most_urgent(news_, guide ? guide->building : BuildingId());

    for (std::size_t i = 0; i < marks_.size(); ++i) {
        const BuildingId key = marks_[i].key();
        const bool warns = key == rules::HOSPITAL && beds_full_ && key != celebrating;
        marks_[i].show(news_[i], game_, canvas_, t, warns && !marks_[i].above_screen(canvas_));
    }
    const std::optional<CityGuide> pointer = host_.guide();  // moves with the marks
    // A second pass, because `make_room` gets the whole list and each mark has to be shown for
    // this frame before.
    for (BuildingMarks& mark : marks_) {
        if (pointer) mark.leave_to(*pointer);
        mark.make_room(marks_, host_.hud_part("nav_bottom"));
    }
}
