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
                fields_.push_back({field->name(), field->text(), field->caret(), field->has_focus()});
    }
    void put_back(Control& body) const {
        for (const Typed& typed : fields_) {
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
    std::vector<Typed> fields_;
};

}  // namespace

WindowLayer::WindowLayer(Controls& controls, Shell& shell)
    : shell_(shell), layer_(controls.add_layer(LAYER_OF_WINDOWS)), frame_(layer_.add<WindowFrame>()) {
    frame_.place(Control::FULL);
    layer_.set_visible(false);
    frame_.on_close = [this] { close(); };
    frame_.on_beside = [this](Vec2 at) {
        close();
        if (!is_open()) on_beside(at);
    };
    connections_.push_back(controls.button_pressed.connect([this](Button& button) {
        if (shows_card() && button.inside(frame_)) pressed_card_ = *stack_.back().body;
    }));
    connections_.push_back(shell.game.changed.connect([this] { state_changed_ = true; }));
    connections_.push_back(frames::passed().connect([this](double) { pass(); }));
}

WindowLayer::~WindowLayer() { layer_.remove(); }

void WindowLayer::show(std::string_view name, Fill fill, bool above) {
    if (above && is_open()) {
        stack_.back().offset = frame_.scroll().offset();
        stack_.back().body->set_visible(false);
    } else {
        leave_all();
    }
    const bool appears = !layer_.visible() || frame_.is_card();
    stack_.push_back({name, std::move(fill), &frame_.content().add<Body>(shell_)});
    layer_.set_visible(true);
    frame_.wait_for_fingers();
    refill(0);
    if (appears && is_open() && !frame_.is_card()) on_appear(frame_);
    switched();
}

std::vector<Button*> WindowLayer::buttons() const {
    std::vector<Button*> buttons = frame_.all<Button>();
    std::erase_if(buttons, [](const Button* button) { return !button->Control::shown(); });
    return buttons;
}

void WindowLayer::close() {
    if (!is_open()) return;
    shell_.popup.hide();
    since_ = frames::now();
    stack_.back().body->remove();
    stack_.pop_back();
    if (is_open()) {
        stack_.back().body->set_visible(true);
        refill(stack_.back().offset);
    } else {
        frame_.set_footer(nullptr);
        layer_.set_visible(false);
    }
    switched();
}

void WindowLayer::close_all() {
    while (stack_.size() > 1) {
        stack_.front().body->remove();
        stack_.erase(stack_.begin());
    }
    close();
}

void WindowLayer::forget_player() {
    close_all();
    remembered_.clear();
}

void WindowLayer::close(const Body& body) {
    if (is_open() && stack_.back().body == &body) close();
}

void WindowLayer::leave_all() {
    for (const Open& window : stack_) window.body->remove();
    stack_.clear();
}

void WindowLayer::pass() {
    bool changed = std::exchange(state_changed_, false);
    if (const Handle<Body> card = std::exchange(pressed_card_, {})) close(*card);
    if (!is_open()) return;
    Body& body = *stack_.back().body;
    changed |= std::exchange(body.has_news_, false);
    changed |= body.has_object_changed();
    const double now = body.now();
    if (std::erase_if(body.ends_, [now](double end) { return end <= now; }) > 0) body.renew();
    if (changed && (!body.signature_ || body.signature_() != body.last_signature_)) body.renew();
    if (body.stale_ && !is_moving()) refill(frame_.scroll().offset());
}

/// A finger holds something in the window, or has just given it a push.
bool WindowLayer::is_moving() const {
    return frame_.touched() || std::ranges::any_of(frame_.all<ScrollArea>(), &ScrollArea::glides);
}

/// Runs the open window's function again. It may close or replace its window.
void WindowLayer::refill(double offset) {
    const Handle<Body> body(*stack_.back().body);
    const TypedTexts typed(*body);
    const Fill fill = stack_.back().fill;
    body->clear();
    body->begin();
    fill(*body);
    if (!body) return;
    if (body->signature_) body->last_signature_ = body->signature_();
    typed.put_back(*body);
    frame_.set_title(body->look_.title);
    frame_.set_compact(body->look_.compact);
    frame_.set_card(body->look_.card);
    frame_.set_footer(std::move(body->look_.footer));
    frame_.scroll().stop_gliding();
    frame_.scroll().set_offset(offset);
}
