/*
 * Leads each input event through the hook, the controls and the world, and keeps track of the
 * presses that are under way. A press stores the way it took, from the control it met up through
 * its holders, and its moves, release or cancel go along that stored way, whatever lies under the
 * pointer by then. The mouse and each finger have their own slot for this. A way holds handles,
 * not pointers, because a control that hears an event may remove others before their turn.
 */
#include <algorithm>
#include <utility>

#include "engine/controls_parts.h"

using Kind = InputEvent::Kind;
using Source = InputEvent::Source;

void Controls::handle(const InputEvent& event) {
    parts_->route(event);
    if (event.source != Source::TOUCH || event.finger != 0 || !event.pointer()) return;
    InputEvent twin = event;
    twin.source = Source::MOUSE;
    twin.from_touch = true;
    // A moving finger counts as held, so a move whose mouse press is already over is dropped in
    // `follow` instead of becoming a hover.
    twin.held = event.kind == Kind::PRESS || event.kind == Kind::MOVE;
    parts_->route(twin);
}

void Controls::Parts::route(const InputEvent& event) {
    // Done even for events that the hook then takes: whatever happens hides the tooltip and ends
    // the wait for the next one.
    if (tooltip) tooltip->remove();
    telling.end();

    const bool taken = owner.hook(event);
    // Only the left button makes a press with a slot. The others are offered once, to whatever
    // lies under them now.
    const bool other_button = event.source == Source::MOUSE && event.button != InputEvent::Button::LEFT;
    if (event.pointer() && !other_button) {
        follow(event, taken);
    } else if (!taken) {
        const bool typed = event.kind == Kind::KEY || event.kind == Kind::TEXT;
        Control* const from = typed ? owner.focused() : owner.at(event.position);
        // BACK skips the controls: the `||` then never calls `offer`. Typing without a focus has
        // an empty way, so it reaches the world as well.
        if (event.kind == Kind::BACK || !offer(way_up(from), event)) owner.world(event);
    }
}

// The innermost control comes first and its layer last. From nothing the way is empty, and `offer`
// answers false for it.
Controls::Parts::Way Controls::Parts::way_up(Control* from) {
    Way way;
    for (Control* at = from; at; at = at->above_) way.emplace_back(*at);
    return way;
}

/// Lets one control after the other hear the event until one uses it up. Answers whether the world is spared.
bool Controls::Parts::offer(const Way& way, const InputEvent& event) {
    // A control with `TAKE` shields the world even if nobody uses the event, but those above it
    // still get to hear it.
    bool stopped = false;
    for (const Handle<Control>& control : way) {
        if (!control || !control->takes_input()) continue;
        stopped |= control->input_mode_ == Control::Input::TAKE;
        if (control->hears(event)) return true;
    }
    return stopped;
}

// Touches are left out; the first finger gets here through its mouse twin.
void Controls::Parts::watch(const Way& way, const InputEvent& event) {
    if (event.source != Source::MOUSE) return;
    for (const Handle<Control>& control : way)
        if (control) control->watch(event);
}

void Controls::Parts::follow(const InputEvent& event, bool taken) {
    // The mouse has slot 0, finger 0 slot 1 and finger 9 slot 10. Finger 10 would need slot 11 and
    // is ignored.
    const int number = event.source == Source::MOUSE ? 0 : event.finger + 1;
    if (number > FINGERS) return;
    Press& press = presses[static_cast<std::size_t>(number)];
    // A release that the hook takes still has to end the press, or it would stay down. Other taken
    // events leave the press as it is.
    if (event.kind == Kind::CANCEL || (taken && event.kind == Kind::RELEASE))
        cancel(press);
    else if (taken)
        return;
    else if (event.kind == Kind::PRESS)
        begin(press, event);
    else if (event.kind == Kind::RELEASE)
        end(press, event);
    else if (press.down)
        move(press, event);
    else if (event.source == Source::MOUSE && !event.held)
        hover(event);
}

void Controls::Parts::begin(Press& press, const InputEvent& event) {
    Control* const met = owner.at(event.position);
    const Way way = way_up(met);
    press = {.down = true, .way = way, .source = event.source, .finger = event.finger};
    if (event.source == Source::MOUSE) {
        // While something is pressed, nothing counts as being under the mouse.
        point_at(nullptr, {});
        Control* const typing = owner.focused();
        if (typing && !(met && met->inside(*typing))) owner.focus(nullptr);
    }
    watch(way, event);
    // Remembered until the end: the world hears how a press ends only if it has heard the press.
    press.spares_world = offer(way, event);
    if (!press.spares_world) owner.world(event);
}

void Controls::Parts::move(Press& press, const InputEvent& event) {
    if (event.source == Source::MOUSE && drag(press, event)) return;
    // A copy, because a control that hears the move may end the press, which empties `press.way`
    // while `offer` goes through it.
    const Way way = press.way;
    if (!offer(way, event) && !press.spares_world) owner.world(event);
}

/// Whether something that holds what was pressed makes a drag of it. Then those below it lose the press.
bool Controls::Parts::drag(Press& press, const InputEvent& event) {
    // Goes from the innermost control outwards. With the way {A, B, C}, if A passes and B's
    // `watch` answers true, A gets a CANCEL and the way becomes {B, C}, which later moves and the
    // release follow.
    for (std::size_t i = 0; i < press.way.size(); ++i) {
        Control* const control = press.way[i].get();
        if (!control) continue;
        if (control->keeps_drags()) return false;
        if (!control->watch(event)) continue;
        if (!press.down) return true;  // ended by whoever heard of the drag
        const auto dragged = press.way.begin() + static_cast<std::ptrdiff_t>(i);
        const Way losers(press.way.begin(), dragged);
        press.way.erase(press.way.begin(), dragged);
        lose(losers, event.source);
        // The exchange makes sure that the world gets this CANCEL once, and nothing more of this
        // press.
        if (!std::exchange(press.spares_world, true)) owner.world({.kind = Kind::CANCEL});
        return true;
    }
    return false;
}

// Unlike `offer`, this doesn't stop at a control that uses the event: each one has to learn that
// its press is lost.
void Controls::Parts::lose(const Way& way, Source source) {
    for (const Handle<Control>& control : way)
        if (control && control->takes_input()) control->hears({.kind = Kind::CANCEL, .source = source});
}

void Controls::Parts::end(Press& press, const InputEvent& event) {
    // The slot is emptied before anybody hears of the end, so a cancel that a listener causes
    // finds nothing left to end.
    const Press ended = std::exchange(press, {});
    if (!ended.down) return;
    watch(ended.way, event);
    const bool used = offer(ended.way, event);
    if (ended.spares_world) return;
    // The world has seen the press, and has to learn that it is over.
    if (used)
        owner.world({.kind = Kind::CANCEL, .source = event.source, .finger = event.finger});
    else
        owner.world(event);
}

void Controls::Parts::cancel(Press& press) {
    const Press ended = std::exchange(press, {});
    if (!ended.down) return;
    // Built from what the press remembers, since the event that led here may be a RELEASE that the
    // hook took.
    const InputEvent event{.kind = Kind::CANCEL, .source = ended.source, .finger = ended.finger};
    watch(ended.way, event);
    lose(ended.way, ended.source);
    if (!ended.spares_world) owner.world(event);
}

void Controls::Parts::hover(const InputEvent& event) {
    Control* const met = owner.at(event.position);
    if (!event.from_touch) point_at(met, event.position);
    if (!met) owner.world(event);
}

void Controls::Parts::point_at(Control* control, Vec2 position) {
    Control* const before = under_mouse.get();
    // The old control hears that the mouse has left before the new one hears where it is.
    if (before && before != control) before->mouse_over({});
    under_mouse = control ? Handle<Control>(*control) : Handle<Control>();
    if (!control) return;
    control->mouse_over(control->to_local(position));
    telling = tell(position);
}

// Goes by the ways, not by `down`: a press on the world has an empty way and doesn't count, nor do
// controls that are gone since.
bool Controls::touched() const {
    return std::any_of(parts_->presses.begin(), parts_->presses.end(), [](const Parts::Press& press) {
        return std::any_of(press.way.begin(), press.way.end(),
                           [](const Handle<Control>& held) { return bool(held); });
    });
}

// Also true for whatever holds the pressed control, but no longer for those that lost the press to
// a drag.
bool Control::touched() const {
    return tree_ && std::any_of(tree_->parts_->presses.begin(), tree_->parts_->presses.end(),
                                [this](const Controls::Parts::Press& press) {
                                    return std::any_of(
                                        press.way.begin(), press.way.end(),
                                        [this](const Handle<Control>& held) { return held.get() == this; });
                                });
}

void Controls::focus(Control* control) {
    Control* const before = focused();
    // Who was removed lost the focus without a word.
    if (before == control && parts_->has_focus == (control != nullptr)) return;
    // `has_focus` outlasts a focused control that was removed. So `focus(nullptr)` still gets as
    // far as `focus_changed` then, though `before` is already null.
    parts_->has_focus = control != nullptr;
    parts_->focus = control ? Handle<Control>(*control) : Handle<Control>();
    if (before) before->focused(false);
    if (control) control->focused(true);
    focus_changed();
}

Control* Controls::focused() const { return parts_->focus.get(); }
