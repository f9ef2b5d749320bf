#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/signal.h"
#include "base/task.h"
#include "engine/callback.h"
#include "engine/input.h"
#include "engine/item.h"
#include "engine/theme.h"

class Animation;
class Controls;

/// Where something stands in the room that it is given.
enum class Align : std::uint8_t { FILL, BEGIN, CENTER, END };

/// A part of the user interface: an area on the canvas that draws itself, holds other controls, and can take
/// input. A parent owns its children:
///
///     Column& list = window.add<Column>();
///     list.add<Label>("Отряды");
///     list.add<Button>("Отправить").on_press = [this] { send(); };
///
/// Controls can also be made first and added later (`add(std::move(card))`). Whoever keeps a control for
/// later keeps a `Handle`, which goes empty when the control is removed.
class Control {
  public:
    Control();
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;
    virtual ~Control();

    // The tree. Later children lie above earlier ones and get input first.

    template <std::derived_from<Control> C>
    C& add(std::unique_ptr<C> child) {
        C& added = *child;
        adopt(std::move(child));
        return added;
    }
    template <std::derived_from<Control> C, class... Args>
    requires std::constructible_from<C, Args...> C& add(Args&&... args) {
        return add(std::make_unique<C>(std::forward<Args>(args)...));
    }

    /// Off the screen at once, with all below it, and gone at the end of the frame: a control can remove
    /// itself from within its own callbacks.
    void remove();
    /// Removes all children.
    void clear();
    /// Leaves its parent, to be added elsewhere.
    [[nodiscard]] std::unique_ptr<Control> take();
    /// Moves it among its siblings: 0 is the lowest place, -1 the highest.
    void move_to(int place);

    Control* parent() const { return above_; }
    const std::vector<std::unique_ptr<Control>>& children() const { return below_; }
    /// What shows it, or nothing while it is on no layer.
    Controls* controls() const { return tree_; }
    /// Whether it is `other` or lies somewhere below it.
    bool inside(const Control& other) const;

    /// Names are for finding, and need not be unique.
    void set_name(std::string name) { own_name_ = std::move(name); }
    const std::string& name() const { return own_name_; }
    void add_tag(std::string tag) { tags_.push_back(std::move(tag)); }
    bool has_tag(std::string_view tag) const {
        return std::find(tags_.begin(), tags_.end(), tag) != tags_.end();
    }

    /// Every control of a kind in this tree, itself included, in the order of drawing.
    template <class C = Control>
    std::vector<C*> all();
    /// The first one of that name in this tree, or nothing.
    template <class C = Control>
    C* find(std::string_view name);

    // What ends with the control: once it is removed, nothing of this runs any more.

    /// Waiting for an answer that only this window needs, say.
    Tasks& tasks();
    void after(double seconds, Callback<void()> action);
    /// Again and again; with 0, once a frame.
    void every(double seconds, Callback<void()> action);
    void animate(Animation animation);
    /// Listens to a signal of others.
    template <class... Args>
    void hear(Signal<Args...>& signal, std::type_identity_t<Callback<void(Args...)>> receiver) {
        keep(signal.connect(std::move(receiver)));
    }

    // Its place. Rows, columns and other containers place their children themselves, as large as these need
    // or larger. Everywhere else a child stands where `place` says.

    /// Each side stands at a share of the parent's size, moved by an offset. Where that leaves less than the
    /// control needs, it grows.
    void place(const Sides& anchors, const Sides& offsets = {});
    bool placed() const { return is_placed_; }
    static constexpr Sides FULL{0, 0, 1, 1}, TOP{0, 0, 1, 0}, BOTTOM{0, 1, 1, 1};
    static constexpr Sides TOP_LEFT{0, 0, 0, 0}, TOP_CENTER{0.5, 0, 0.5, 0}, TOP_RIGHT{1, 0, 1, 0};
    static constexpr Sides BOTTOM_LEFT{0, 1, 0, 1}, BOTTOM_CENTER{0.5, 1, 0.5, 1}, BOTTOM_RIGHT{1, 1, 1, 1};
    static constexpr Sides CENTERED{0.5, 0.5, 0.5, 0.5};
    /// At a point of the parent, as large as it needs to be.
    void set_position(Vec2 position) { place(TOP_LEFT, {position.x, position.y, position.x, position.y}); }
    /// What stays where it is when it grows: BEGIN the left and top sides, END the right and bottom ones,
    /// CENTER the middle.
    void set_growth(Align across, Align down);

    void set_min_size(Vec2 size);
    Vec2 min_size() const { return least_; }
    /// What it needs with its content: the least width, and the height at a given width.
    double needed_width() const;
    double needed_height(double width) const;
    /// The height that it needs in a room of this width, of which its alignment may leave some free.
    double height_in(double room) const;

    /// In a row, column or grid, those that expand share by these numbers what the others leave over; nobody
    /// gets less than he needs. Who says nothing expands when something in it does, as a wrapped text does.
    void expand_width(double share = 1);
    void expand_height(double share = 1);
    Vec2 shares() const;
    /// How it uses the room that its container gives it.
    void set_align(Align across, Align down);

    /// Always as they are now: asking lays out what has changed. What is hidden stays as it was.
    Vec2 size() const;
    Rect rect() const;       ///< in its parent
    Rect on_canvas() const;  ///< the smallest one around it
    Vec2 to_local(Vec2 on_canvas) const;
    /// Fires before a frame for which the control has got another size. Who hears it may change whatever he
    /// likes: the frame waits for it.
    Signal<>& size_changed();
    /// Whether a point of the canvas meets it, by its own hit test.
    bool meets(Vec2 on_canvas) const;

    // Its look.

    /// A hidden control takes no room in its container.
    void set_visible(bool visible);
    bool visible() const { return canvas_item_.visible(); }
    /// Whether it and all above it are visible and on a layer.
    bool shown() const { return tree_ && canvas_item_.shown(); }

    /// For tint, material, scale, pivot and rotation of the control with all that it holds. What it draws and
    /// where it stands are the control's own business.
    Item& item() { return canvas_item_; }

    /// Draws something of one's own above the control's usual look, in its coordinates; again whenever its
    /// size changes or `redraw` asks for it.
    void set_drawing(Callback<void(Item&, Vec2 size)> drawing);
    void redraw() { canvas_item_.repaint(); }

    void set_theme(std::shared_ptr<const Theme> theme);
    const Theme& theme() const;

    // Input.

    /// What meets a control goes up from there through all that hold it, until one uses it up; at last the
    /// world may get it. What follows a press takes the same way, wherever the finger is by then.
    enum class Input : std::uint8_t {
        TAKE,   ///< the world is spared
        PASS,   ///< the world gets what nobody uses
        IGNORE  ///< as if it were not there; its children still take theirs
    };
    /// It was tapped: pressed and let go inside, once for a touch, and no drag took it meanwhile. Says where
    /// on the canvas. Whatever has this takes its input, except for buttons and others that have their own
    /// use for taps.
    Callback<void(Vec2 on_canvas)> on_tap;
    /// Whether a finger or the mouse holds it, or something in it.
    bool touched() const;

    void set_input(Input mode) { input_mode_ = mode; }
    Input input() const { return input_mode_; }
    /// Small as it is, fingers shall find it: a press beside it counts as its own, as if it were as large as
    /// `Controls::halo`, where nothing else takes it.
    void set_halo(bool halo);
    /// Hears the control's input before it does itself, and answers whether that is used up. A control that
    /// ignored input passes it from now on.
    void listen(Callback<bool(const InputEvent&)> listener);

    /// Shown beside the mouse after it has rested on the control for a while.
    void set_tooltip(std::string text) { tip_ = std::move(text); }
    const std::string& tooltip() const { return tip_; }

  protected:
    /// Draws the control's usual look; its children are drawn above it.
    virtual void draw(Item&, Vec2 /*size*/) {}
    /// What its content needs. `resized` has to be called when that may have changed.
    virtual double content_width() const { return 0; }
    virtual double content_height(double /*width*/) const { return 0; }
    /// By how much it wants to expand for its content's sake.
    virtual Vec2 content_shares() const { return {}; }
    void resized();
    /// Gives each visible child its place, with one of the three below.
    virtual void arrange(Vec2 size);
    static void put(Control& child, const Rect& rect);
    /// Where its `place` says.
    static void put_placed(Control& child, Vec2 parent_size);
    /// Inside a room that may be larger, as the child is aligned.
    static void put_aligned(Control& child, const Rect& room);

    /// Whether a point of its rectangle belongs to it.
    virtual bool hit(Vec2 /*point*/, Vec2 /*size*/) const { return true; }
    /// Whether it takes a press there although a child may lie above.
    virtual bool covers(Vec2 /*point*/, Vec2 /*size*/) const { return false; }
    /// Answers whether the event was used up.
    virtual bool handle(const InputEvent&) { return false; }
    /// Sees a press that began on it or on something below it, and what follows from it, before whoever has
    /// it. Answering true to a move takes the press over, as a drag.
    virtual bool watch(const InputEvent&) { return false; }
    /// Its drags are its own: nobody above sees its moves.
    virtual bool keeps_drags() const { return false; }
    /// The mouse moves over it with no button down, or has left it.
    virtual void mouse_over(std::optional<Vec2> /*point*/) {}
    virtual void focused(bool) {}

    /// It came onto a layer.
    virtual void entered() {}
    /// Shows only what lies inside its rectangle.
    void clip_content();

  private:
    friend class Controls;
    template <class C>
    friend class Handle;

    struct Life {
        Control* control;
    };

    /// What few controls have.
    struct Belongings;
    Belongings& belongings();
    void keep(Connection connection);
    /// Answers whether it had another size to tell of.
    bool tell_size();

    explicit Control(Item item);

    /// Frees what was removed since the last call.
    static void free_removed();

    void adopt(std::unique_ptr<Control> child);
    template <class Visitor>
    bool visit(const Visitor& visitor);
    const std::shared_ptr<Life>& life_of() const;
    void end_life();
    void enter(Controls* new_tree);
    void renew();
    void renew_look();
    void settle() const;
    Control* met_by(Vec2 point_in_parent);
    bool takes_input() const { return input_mode_ != Input::IGNORE || on_tap; }
    bool hears(const InputEvent& event);
    bool follow_tap(const InputEvent& event);
    /// How much of a room it takes: all of it, or what it needs.
    double width_in(double room) const;
    Rect placed_in(Vec2 room) const;

    Control* above_ = nullptr;
    Controls* tree_ = nullptr;
    std::vector<std::unique_ptr<Control>> below_;
    Item canvas_item_;
    mutable std::shared_ptr<Life> life_;

    Sides anchors_, offsets_;
    static constexpr double UNKNOWN = -1;
    Vec2 least_, now_, own_shares_{UNKNOWN, UNKNOWN};
    mutable double width_needed_ = UNKNOWN, height_needed_ = UNKNOWN, height_needed_for_ = UNKNOWN;
    mutable Vec2 shares_needed_;  ///< known together with the width
    Align growth_[2] = {Align::BEGIN, Align::BEGIN}, align_[2] = {Align::FILL, Align::FILL};
    Input input_mode_ = Input::IGNORE;
    bool needs_layout_ = true;
    bool clips_ = false;
    bool is_placed_ = false;
    bool has_halo_ = false;
    bool is_pressed_ = false;  ///< and will have been tapped if it is let go inside

    std::string own_name_, tip_;
    std::vector<std::string> tags_;
    Callback<bool(const InputEvent&)> listener_;
    Callback<void(Item&, Vec2)> drawing_;
    std::unique_ptr<Belongings> own_;
    std::shared_ptr<const Theme> own_theme_;
};

/// Finds a control as long as it exists. Late answers see by it whether their window is still there:
///
///     answer.then([label = Handle(status)] { if (label) label->set_text("Готово"); });
template <class C>
class Handle {
  public:
    Handle() = default;
    Handle(C& to) : life_(to.life_of()), control_(&to) {}  // NOLINT(google-explicit-constructor)

    C* get() const { return life_ && life_->control ? control_ : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    C* operator->() const { return get(); }
    C& operator*() const { return *get(); }

  private:
    std::shared_ptr<const Control::Life> life_;
    C* control_ = nullptr;
};

template <class Visitor>
bool Control::visit(const Visitor& visitor) {
    if (!visitor(*this)) return false;
    for (const auto& child : below_)
        if (!child->visit(visitor)) return false;
    return true;
}

template <class C>
std::vector<C*> Control::all() {
    std::vector<C*> found;
    visit([&](Control& control) {
        if (auto* const one = dynamic_cast<C*>(&control)) found.push_back(one);
        return true;
    });
    return found;
}

template <class C>
C* Control::find(std::string_view name) {
    C* found = nullptr;
    visit([&](Control& control) {
        if (control.own_name_ == name) found = dynamic_cast<C*>(&control);
        return !found;
    });
    return found;
}
