#include "screens/windows/city/guide_pulse.h"

#include <cmath>

#include "engine/containers.h"
#include "engine/frames.h"
#include "game/progress/quests.h"
#include "screens/shell/guide.h"

namespace {

constexpr Colour WARM = Colour::hex("ffd65a");
constexpr double ARROW = 24;        ///< its length
constexpr Sides ROOM{46, 6, 6, 8};  ///< around the button

/// Swings between 0 and 1, once a second.
double swing() { return 0.5 + 0.5 * std::sin(frames::now() / 0.16); }

void draw_pulse(Item& item, Vec2 size) {
    const double k = swing(), grown = 5 + 4 * k, tip = -grown - 4 - 6 * k;
    const Colour colour = WARM.with_alpha(static_cast<float>(0.45 + 0.55 * k));
    item.draw_box({-grown, -grown, size.x + grown, size.y + grown},
                  {.border = colour, .radius = Box::Corners(14), .border_width = Sides(4)});
    const Vec2 arrow[] = {{tip, size.y / 2},
                          {tip - ARROW, size.y / 2 - ARROW * 0.7},
                          {tip - ARROW * 0.7, size.y / 2},
                          {tip - ARROW, size.y / 2 + ARROW * 0.7}};
    item.draw_colored_polygon(arrow, WARM);
}

}  // namespace

bool is_next_task(const Shell& shell, BuildingId key) {
    const QuestTask* const task = shell.guide.current_quest();
    return task && task->type == TaskType::building && task->key == key &&
           !rules::quest_progress(shell.game, *task).done();
}

std::unique_ptr<Control> guide_pulse(std::unique_ptr<Button> button) {
    Control& pulse = button->add<Control>();
    pulse.set_name("guide_pulse");
    pulse.place(Control::FULL);
    pulse.set_drawing([](Item& item, Vec2 size) { draw_pulse(item, size); });
    pulse.every(0.04, [&pulse] { pulse.redraw(); });
    auto room = std::make_unique<Margins>(ROOM);
    room->add(std::move(button));
    return room;
}
