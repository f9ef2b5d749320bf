#include "screens/shell/window_layer.h"

#include <algorithm>

#include "engine/controls.h"
#include "engine/frames.h"
#include "engine/text_field.h"
#include "game/state.h"
#include "screens/shell/popup.h"

namespace {

constexpr int LAYER_OF_WINDOWS = 3;

/// What the player has typed, while the fields around it are made anew.
class TypedTexts {
  public:
    explicit TypedTexts(Control& body) {
        for (const TextField* const field : body.all<TextField>())
            if (!field->name().empty())
                fields.push_back({field->name(), field->text(), field->caret(), field->has_focus()});
    }
    void put_back(Control& body) const {
        for (const Typed& typed : fields) {
            TextField* const field = body.find<TextField>(typed.field);
            if (!field) continue;
            field->set_text(typed.text);
            if (typed.focus) field->focus();
            field->set_caret(typed.caret);
        }
    }

  private:
    struct Typed {
        std::string field, text;
        int caret;
        bool focus;
    };
    std::vector<Typed> fields;
};

}  // namespace

WindowLayer::WindowLayer(Controls& controls, Shell& shell)
    : shell(shell), layer(controls.add_layer(LAYER_OF_WINDOWS)), frame(layer.add<WindowFrame>()) {
    frame.place(Control::FULL);
    layer.set_visible(false);
    frame.on_close = [this] { close(); };
    frame.on_beside = [this](Vec2 at) {
        close();
        if (!is_open()) on_beside(at);
    };
    connections.push_back(controls.button_pressed.connect([this](Button& button) {
        if (shows_card() && button.inside(frame)) pressed_card = *stack.back().body;
    }));
    connections.push_back(shell.game.changed.connect([this] { state_changed = true; }));
    connections.push_back(frames::passed().connect([this](double) { pass(); }));
}

WindowLayer::~WindowLayer() { layer.remove(); }

void WindowLayer::show(std::string_view name, Fill fill, bool above) {
    if (above && is_open()) {
        stack.back().offset = frame.scroll().offset();
        stack.back().body->set_visible(false);
    } else {
        leave_all();
    }
    const bool appears = !layer.visible() || frame.is_card();
    stack.push_back({name, std::move(fill), &frame.content().add<Body>(shell)});
    layer.set_visible(true);
    frame.wait_for_fingers();
    refill(0);
    if (appears && is_open() && !frame.is_card()) on_appear(frame);
    switched();
}

std::vector<Button*> WindowLayer::buttons() const {
    std::vector<Button*> buttons = frame.all<Button>();
    std::erase_if(buttons, [](const Button* button) { return !button->Control::shown(); });
    return buttons;
}

void WindowLayer::close() {
    if (!is_open()) return;
    shell.popup.hide();
    since = frames::now();
    stack.back().body->remove();
    stack.pop_back();
    if (is_open()) {
        stack.back().body->set_visible(true);
        refill(stack.back().offset);
    } else {
        frame.set_footer(nullptr);
        layer.set_visible(false);
    }
    switched();
}

void WindowLayer::close_all() {
    while (stack.size() > 1) {
        stack.front().body->remove();
        stack.erase(stack.begin());
    }
    close();
}

void WindowLayer::forget_player() {
    close_all();
    remembered.clear();
}

void WindowLayer::close(const Body& body) {
    if (is_open() && stack.back().body == &body) close();
}

void WindowLayer::leave_all() {
    for (const Open& window : stack) window.body->remove();
    stack.clear();
}

void WindowLayer::pass() {
    bool changed = std::exchange(state_changed, false);
    if (const Handle<Body> card = std::exchange(pressed_card, {})) close(*card);
    if (!is_open()) return;
    Body& body = *stack.back().body;
    changed |= std::exchange(body.has_news, false);
    const double now = body.now();
    if (std::erase_if(body.ends, [now](double end) { return end <= now; }) > 0) body.renew();
    if (changed && (!body.signature || body.signature() != body.last_signature)) body.renew();
    if (body.stale && !is_moving()) refill(frame.scroll().offset());
}

/// A finger holds something in the window, or has just given it a push.
bool WindowLayer::is_moving() const {
    return frame.touched() || std::ranges::any_of(frame.all<ScrollArea>(), &ScrollArea::glides);
}

/// Runs the open window's function again. It may close or replace its window.
void WindowLayer::refill(double offset) {
    const Handle<Body> body(*stack.back().body);
    const TypedTexts typed(*body);
    const Fill fill = stack.back().fill;
    body->clear();
    body->begin();
    fill(*body);
    if (!body) return;
    if (body->signature) body->last_signature = body->signature();
    typed.put_back(*body);
    frame.set_title(body->look.title);
    frame.set_compact(body->look.compact);
    frame.set_card(body->look.card);
    frame.set_footer(std::move(body->look.footer));
    frame.scroll().stop_gliding();
    frame.scroll().set_offset(offset);
}
