#include <utility>

#include "engine/controls_parts.h"

using Kind = InputEvent::Kind;
using Source = InputEvent::Source;

void Controls::handle(const InputEvent& event) {
    parts->route(event);
    if (event.source != Source::TOUCH || event.finger != 0 || !event.pointer()) return;
    InputEvent twin = event;
    twin.source = Source::MOUSE;
    twin.from_touch = true;
    twin.held = event.kind == Kind::PRESS || event.kind == Kind::MOVE;
    parts->route(twin);
}

void Controls::Parts::route(const InputEvent& event) {
    if (tooltip) tooltip->remove();
    telling.end();
    const bool taken = owner.hook(event);
    const bool other_button = event.source == Source::MOUSE && event.button != InputEvent::Button::LEFT;
    if (event.pointer() && !other_button)
        follow(event, taken);
    else if (!taken && !offer(event))
        tell_world(event);
}

void Controls::Parts::tell_world(const InputEvent& event) { owner.world(event); }

/// Who uses the event up or stops it, from the one that it meets upward.
Control* Controls::Parts::offer(const InputEvent& event) {
    const bool typed = event.kind == Kind::KEY || event.kind == Kind::TEXT;
    const bool stops = event.pointer();
    Control* at = typed ? owner.focused() : event.kind == Kind::BACK ? nullptr : owner.at(event.position);
    Control* stopped_by = nullptr;
    for (; at && at->tree; at = at->above) {
        if (at->input_mode == Control::Input::IGNORE) continue;
        if (at->hears(event)) return at;
        if (at->input_mode != Control::Input::TAKE) continue;
        // A wheel turned over a button scrolls the list in which it stands.
        if (stops) return at;
        if (!stopped_by) stopped_by = at;
    }
    return typed ? nullptr : stopped_by;
}

void Controls::Parts::follow(const InputEvent& event, bool taken) {
    const int number = event.source == Source::MOUSE ? 0 : event.finger + 1;
    if (number > FINGERS) return;
    Press& press = presses[static_cast<std::size_t>(number)];
    if (event.kind == Kind::PRESS) {
        if (!taken) begin(press, event);
    } else if (event.kind == Kind::MOVE) {
        if (!taken) move(press, event);
    } else if (taken || event.kind == Kind::CANCEL) {
        cancel(press);
    } else {
        end(press, event);
    }
}

void Controls::Parts::begin(Press& press, const InputEvent& event) {
    press = {Press::Owner::NOBODY, {}, event.source};
    Control* const met = owner.at(event.position);
    if (event.source == Source::MOUSE) {
        point_at(nullptr, {});
        Control* const typing = owner.focused();
        if (typing && !(met && met->inside(*typing))) owner.focus(nullptr);
        watch(met, event);
    }
    if (Control* const taker = offer(event)) {
        press.owner = Press::Owner::CONTROL;
        press.control = *taker;
    } else {
        press.owner = Press::Owner::WORLD;
        tell_world(event);
    }
}

void Controls::Parts::move(Press& press, const InputEvent& event) {
    if (press.owner == Press::Owner::WORLD) return tell_world(event);
    if (press.owner == Press::Owner::NOBODY) {
        if (event.source == Source::TOUCH || event.held) return;
        Control* const met = owner.at(event.position);
        if (!event.from_touch) point_at(met, event.position);
        if (!met) tell_world(event);
        return;
    }
    Control* const holder = press.control.get();
    if (!holder) return;
    if (event.source == Source::MOUSE && !holder->keeps_drags()) {
        Control* const dragged = watch(holder, event);
        if (dragged && dragged != holder) {
            press.control = *dragged;
            holder->hears({.kind = Kind::CANCEL, .position = event.position});
        }
        if (dragged) return;
    }
    holder->hears(event);
}

void Controls::Parts::end(Press& press, const InputEvent& event) {
    const Press ended = std::exchange(press, {});
    if (ended.owner == Press::Owner::WORLD) return tell_world(event);
    Control* const holder = ended.control.get();
    if (!holder) return;
    if (event.source == Source::MOUSE) watch(holder, event);
    holder->hears(event);
}

void Controls::Parts::cancel(Press& press) {
    const Source source = press.source;
    end(press, {.kind = Kind::CANCEL, .source = source});
}

/// Shows the event to all that hold a control. The first that makes a drag of it ends the round.
Control* Controls::Parts::watch(Control* from, const InputEvent& event) {
    for (Control* at = from; at && at->tree; at = at->above)
        if (at->watch(event)) return at;
    return nullptr;
}

void Controls::cancel_press() {
    for (Press& press : parts->presses)
        if (press.owner == Press::Owner::CONTROL) parts->cancel(press);
}

void Controls::focus(Control* control) {
    Control* const before = focused();
    // Who was removed lost the focus without a word.
    if (before == control && parts->has_focus == (control != nullptr)) return;
    parts->has_focus = control != nullptr;
    parts->focus = control ? Handle<Control>(*control) : Handle<Control>();
    if (before) before->focused(false);
    if (control) control->focused(true);
    focus_changed();
}

Control* Controls::focused() const { return parts->focus.get(); }

void Controls::Parts::point_at(Control* control, Vec2 position) {
    Control* const before = under_mouse.get();
    if (before && before != control) before->mouse_over({});
    under_mouse = control ? Handle<Control>(*control) : Handle<Control>();
    if (!control) return;
    control->mouse_over(control->to_local(position));
    telling = tell(position);
}
