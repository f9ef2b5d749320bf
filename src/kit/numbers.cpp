/*
 * Offers two controls for choosing a number: a text field and a button that repeats while it is
 * held. The field hands over what was typed when it is left, and otherwise follows the caller's
 * number. The button steps once on the press, then a task on it makes further steps by the time it
 * has been held.
 */
#include "kit/numbers.h"

#include <cmath>
#include <cstdlib>

#include "engine/frames.h"
#include "kit/buttons.h"

namespace {

constexpr double HELD = 0.45, EVERY = 0.08;  // seconds

// Steps are counted from 1 while the button is held: the 1st to 7th change the number by 1, the
// 8th to 19th by 5, later ones by 25.
constexpr int step_size(int step) { return step < 8 ? 1 : step < 20 ? 5 : 25; }

double number_of(const std::string& text) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    // The whole text has to be a finite number: "12x" and "inf" give 0. Fractions are cut towards
    // zero, so "3.7" gives 3.
    return end == text.c_str() + text.size() && std::isfinite(number) ? std::trunc(number) : 0;
}

}  // namespace

std::unique_ptr<TextField> UI::number_field(Ask<double> number, Callback<void(double)> typed, double w) {
    auto made = std::make_unique<TextField>();
    TextField& field = *made;
    field.set_keyboard(TextField::Keyboard::NUMBER);
    field.set_limit(7);
    field.set_font_size(22);
    field.set_min_size({w, 52});
    field.set_align(Align::FILL, Align::CENTER);
    field.on_leave = [&field, typed = std::move(typed)] { typed(number_of(field.text())); };
    const auto show = [&field, number = std::move(number)] {
        // While the field has the focus its text belongs to the player and must not be
        // overwritten.
        if (field.has_focus()) return;
        const std::string now = std::to_string(static_cast<long long>(number()));
        if (field.text() != now) field.set_text(now);
    };
    show();
    field.every(0, show);
    return made;
}

std::unique_ptr<Button> UI::hold_button(std::string text, Callback<void(int by)> step) {
    auto made = button(std::move(text), {}, 28, 60);
    Button& held = *made;
    // This assignment replaces the button's own `on_down`, so the former one is kept in `shrink`
    // and called first.
    held.on_down = [&held, step, shrink = held.on_down] {
        shrink();
        step(1);
        // Captures nothing on purpose of lifetime: parameters live in the coroutine's frame,
        // whereas captures would be gone once `on_down` returns.
        const auto repeat = [](Button& button, Callback<void(int)> next) -> Task<> {
            // Repeats fall due after 0.45, 0.53, 0.61 seconds and so on. The inner loop makes up
            // for a frame longer than one interval by taking several steps at once.
            for (int steps = 0; button.held();) {
                while (button.held() && button.held_for() >= HELD + steps * EVERY) next(step_size(++steps));
                co_await frames::next();
            }
        };
        held.tasks().add(repeat(held, step));
    };
    return made;
}
