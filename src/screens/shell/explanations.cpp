/*
 * Remembers the disabled button under a press and, at the release, shows a toast with the reason
 * why it can't be used. take() passes the point to find(), which admits disabled buttons inside
 * covered areas, and why_text() picks the words. Press and release share pressed_ and from_, so
 * both events have to reach take().
 */
#include "screens/shell/explanations.h"

#include "engine/label.h"
#include "kit/palette.h"
#include "screens/shell/toasts.h"

namespace {

constexpr double DRAG = 24;  ///< a finger that went so far meant something else

}  // namespace

void Explanations::take(const InputEvent& event) {
    if (event.tap_press()) {
        pressed_ = {};
        if (Button* const button = find(event.position)) pressed_ = *button;
        from_ = event.position;
    } else if (event.tap_release()) {
        // Emptied at the release, so a second one without a press shows nothing. The button is
        // checked again, since it may be gone or enabled by now.
        const Handle<Button> button = std::exchange(pressed_, {});
        if (button && !button->enabled() && event.position.distance(from_) < DRAG)
            shell_.toasts.show(why_text(*button));
    }
}

Button* Explanations::find(Vec2 point) const {
    // The hit may be a label inside a button, hence the climb to the nearest one.
    Control* at = controls_.at(point);
    while (at && !dynamic_cast<Button*>(at)) at = at->parent();
    auto* const button = dynamic_cast<Button*>(at);
    const bool explained =
        button && !button->enabled() && std::ranges::any_of(areas_, [button](const Handle<Control>& area) {
            // An area may have gone since cover(); its empty handle is skipped.
            return area && button->inside(*area);
        });
    return explained ? button : nullptr;
}

std::string why_text(Button& button) {
    if (!button.reason().empty()) return button.reason();
    if (!button.tooltip().empty()) return button.tooltip();
    if (button.parent())
        for (const Label* const label : button.parent()->all<Label>())
            if (label->shown() && label->look().colour == UI::RED && !label->text().empty())
                return label->text();
    return "Пока недоступно";
}
