#include "engine/control.h"

#include <cassert>

#include "engine/animation.h"
#include "engine/controls_parts.h"
#include "engine/frames.h"

namespace {

/// Removed controls, until the end of the frame.
std::vector<std::unique_ptr<Control>>& removed() {
    static std::vector<std::unique_ptr<Control>> controls;
    return controls;
}

/// One side of a rectangle that is `from` to `to` long but has to hold `needed`.
void grow(double& from, double& to, double needed, Align kept) {
    const double missing = needed - (to - from);
    if (missing <= 0) return;
    const double before = kept == Align::END ? missing : kept == Align::CENTER ? missing / 2 : 0;
    from -= before;
    to += missing - before;
}

/// The part of a room that something `needed` long takes.
void align_in(double& from, double& to, double needed, Align align) {
    const double spare = to - from - needed;
    if (align == Align::FILL || spare <= 0) return;
    from += align == Align::END ? spare : align == Align::CENTER ? spare / 2 : 0;
    to = from + needed;
}

Task<> act_after(double seconds, Callback<void()> action) {
    co_await frames::after(seconds);
    action();
}

Task<> act_every(double seconds, Callback<void()> action) {
    for (;;) {
        if (seconds > 0)
            co_await frames::after(seconds);
        else
            co_await frames::next();
        action();
    }
}

}  // namespace

struct Control::Belongings {
    Tasks tasks;
    std::vector<Connection> connections;
    std::vector<Animation> animations;

    Signal<> size_changed;
    bool tells_size = false;
    Vec2 told_size;

    /// The lists themselves stay: whoever is just adding to one may have caused this.
    void end() {
        tasks.clear();
        connections.clear();
        animations.clear();
    }
};

void Control::free_removed() {
    // What goes can take other controls with it.
    while (!removed().empty()) std::exchange(removed(), {}).clear();
}

Control::Control() : Control(Item()) {}

Control::Control(Item item) : canvas_item(std::move(item)) {
    canvas_item.set_painter([this](Item& painted) {
        draw(painted, now);
        drawing(painted, now);
    });
}

Control::~Control() {
    if (life) life->control = nullptr;
}

void Control::adopt(std::unique_ptr<Control> child) {
    assert(!child->above && !child->tree);
    Control& added = *child;
    added.above = this;
    added.canvas_item.set_parent(&canvas_item);
    below.push_back(std::move(child));
    renew();
    if (tree) added.enter(tree);
}

std::unique_ptr<Control> Control::take() {
    assert(above);
    auto& siblings = above->below;
    const auto place = std::find_if(siblings.begin(), siblings.end(),
                                    [this](const auto& sibling) { return sibling.get() == this; });
    std::unique_ptr<Control> self = std::move(*place);
    siblings.erase(place);
    canvas_item.set_parent(nullptr);
    std::exchange(above, nullptr)->renew();
    enter(nullptr);
    return self;
}

void Control::remove() {
    if (!above && !tree) return;
    end_life();
    removed().push_back(above ? take() : tree->take_layer(*this));
}

void Control::clear() {
    while (!below.empty()) below.back()->remove();
}

void Control::move_to(int place) {
    auto& siblings = above->below;
    const auto self = std::find_if(siblings.begin(), siblings.end(),
                                   [this](const auto& sibling) { return sibling.get() == this; });
    const auto target = place < 0 ? siblings.end() - 1 : siblings.begin() + place;
    if (self < target)
        std::rotate(self, self + 1, target + 1);
    else
        std::rotate(target, self, self + 1);
    // Items lie in the order of their coming.
    for (auto at = std::min(self, target); at != siblings.end(); ++at)
        (*at)->canvas_item.set_parent(&above->canvas_item);
    above->renew();
}

bool Control::inside(const Control& other) const {
    const Control* at = this;
    while (at && at != &other) at = at->above;
    return at;
}

const std::shared_ptr<Control::Life>& Control::life_of() const {
    if (!life) life = std::make_shared<Life>(Life{const_cast<Control*>(this)});
    return life;
}

void Control::end_life() {
    life_of()->control = nullptr;
    if (own) own->end();
    for (const auto& child : below) child->end_life();
}

Control::Belongings& Control::belongings() {
    if (!own) own = std::make_unique<Belongings>();
    return *own;
}

Tasks& Control::tasks() { return belongings().tasks; }

void Control::after(double seconds, Callback<void()> action) {
    tasks().add(act_after(seconds, std::move(action)));
}

void Control::every(double seconds, Callback<void()> action) {
    tasks().add(act_every(seconds, std::move(action)));
}

void Control::animate(Animation animation) {
    std::vector<Animation>& animations = belongings().animations;
    std::erase_if(animations, [](const Animation& held) { return !held.running(); });
    animations.push_back(std::move(animation));
    animations.back().start();
}

void Control::keep(Connection connection) { belongings().connections.push_back(std::move(connection)); }

Signal<>& Control::size_changed() {
    Belongings& mine = belongings();
    if (!std::exchange(mine.tells_size, true)) {
        mine.told_size = size();
        if (tree) tree->parts->sized.emplace_back(*this);
    }
    return mine.size_changed;
}

bool Control::tell_size() {
    if (own->told_size == now) return false;
    own->told_size = now;
    own->size_changed();
    return true;
}

void Control::enter(Controls* new_tree) {
    tree = new_tree;
    if (tree) {
        if (own && own->tells_size) tree->parts->sized.emplace_back(*this);
        if (has_halo) tree->parts->with_halo.emplace_back(*this);
        renew_look();
        entered();
    }
    // Who enters may add children, which enter by themselves.
    for (std::size_t i = 0; i < below.size(); ++i)
        if (below[i]->tree != tree) below[i]->enter(tree);
}

// Another theme brings other fonts, gaps and colours.
void Control::renew_look() {
    needs_layout = true;
    width_needed = height_needed = UNKNOWN;
    redraw();
}

// Whoever needs another size may change all that holds it, so everything up to the layer is measured and
// arranged anew. What is hidden changes nothing above it, and whoever waits for it already has told the rest.
void Control::renew() {
    for (Control* at = this; at; at = at->above) {
        const bool waits = at->needs_layout && at->width_needed == UNKNOWN && at->height_needed == UNKNOWN;
        at->needs_layout = true;
        at->width_needed = at->height_needed = UNKNOWN;
        if (waits || !at->visible()) break;
    }
}

void Control::resized() {
    renew();
    redraw();
}

void Control::place(const Sides& new_anchors, const Sides& new_offsets) {
    if (is_placed && anchors == new_anchors && offsets == new_offsets) return;
    is_placed = true;
    anchors = new_anchors;
    offsets = new_offsets;
    if (above) above->renew();
}

void Control::set_growth(Align across, Align down) {
    growth[0] = across;
    growth[1] = down;
    if (above) above->renew();
}

void Control::set_min_size(Vec2 size) {
    if (least == size) return;
    least = size;
    renew();
}

double Control::needed_width() const {
    if (width_needed == UNKNOWN) {
        width_needed = std::max(least.x, content_width());
        shares_needed = content_shares();
    }
    return width_needed;
}

double Control::needed_height(double width) const {
    if (height_needed == UNKNOWN || height_needed_for != width) {
        height_needed = std::max(least.y, content_height(width));
        height_needed_for = width;
    }
    return height_needed;
}

// What wants to expand for its content's sake needs the room, however it is aligned.
double Control::width_in(double room) const {
    const double needed = needed_width();
    return align[0] == Align::FILL || shares_needed.x > 0 ? room : std::min(room, needed);
}

double Control::height_in(double room) const { return needed_height(width_in(room)); }

Vec2 Control::shares() const {
    needed_width();
    return {own_shares.x == UNKNOWN ? shares_needed.x : own_shares.x,
            own_shares.y == UNKNOWN ? shares_needed.y : own_shares.y};
}

void Control::expand_width(double share) {
    own_shares.x = share;
    if (above) above->renew();
}

void Control::expand_height(double share) {
    own_shares.y = share;
    if (above) above->renew();
}

void Control::set_align(Align across, Align down) {
    align[0] = across;
    align[1] = down;
    if (above) above->renew();
}

Rect Control::placed_in(Vec2 room) const {
    Rect rect{anchors.left * room.x + offsets.left, anchors.top * room.y + offsets.top,
              anchors.right * room.x + offsets.right, anchors.bottom * room.y + offsets.bottom};
    grow(rect.left, rect.right, needed_width(), growth[0]);
    grow(rect.top, rect.bottom, needed_height(rect.width()), growth[1]);
    return rect;
}

void Control::arrange(Vec2 size) {
    for (const auto& child : below)
        if (child->visible()) put_placed(*child, size);
}

void Control::put_placed(Control& child, Vec2 parent_size) { put(child, child.placed_in(parent_size)); }

void Control::put(Control& child, const Rect& rect) {
    child.canvas_item.set_position({rect.left, rect.top});
    const Vec2 size{rect.width(), rect.height()};
    if (child.now != size) {
        child.now = size;
        child.needs_layout = true;
        if (child.clips) child.clip_content();
        child.redraw();
    }
    if (std::exchange(child.needs_layout, false)) child.arrange(size);
}

void Control::put_aligned(Control& child, const Rect& room) {
    Rect rect = room;
    align_in(rect.left, rect.right, child.width_in(room.width()), child.align[0]);
    align_in(rect.top, rect.bottom, child.needed_height(rect.width()), child.align[1]);
    put(child, rect);
}

void Control::settle() const {
    const Control* top = this;
    while (top->above) top = top->above;
    if (!top->needs_layout) return;
    const double width = top->needed_width();
    const Vec2 size = tree ? tree->size() : Vec2{width, top->needed_height(width)};
    const Vec2 at = tree ? top->canvas_item.position() : Vec2();
    put(const_cast<Control&>(*top), Rect::sized(at.x, at.y, size.x, size.y));
}

Vec2 Control::size() const {
    settle();
    return now;
}

Rect Control::rect() const {
    settle();
    const Vec2 at = canvas_item.position();
    return Rect::sized(at.x, at.y, now.x, now.y);
}

Rect Control::on_canvas() const {
    settle();
    return canvas_item.matrix_to_root().around({0, 0, now.x, now.y});
}

Vec2 Control::to_local(Vec2 on_canvas) const {
    settle();
    return canvas_item.matrix_to_root().inverse() * on_canvas;
}

bool Control::meets(Vec2 on_canvas) const {
    const Vec2 point = to_local(on_canvas);
    if (Rect{0, 0, now.x, now.y}.contains(point) && hit(point, now)) return true;
    return has_halo && tree && tree->at(on_canvas) == this;
}

void Control::set_visible(bool visible) {
    if (canvas_item.visible() == visible) return;
    canvas_item.set_visible(visible);
    if (above) above->renew();
}

void Control::set_drawing(Callback<void(Item&, Vec2)> new_drawing) {
    drawing = std::move(new_drawing);
    redraw();
}

void Control::set_theme(std::shared_ptr<const Theme> theme) {
    own_theme = std::move(theme);
    for (Control* control : all()) control->renew_look();
    if (above) above->renew();
}

const Theme& Control::theme() const {
    for (const Control* at = this; at; at = at->above)
        if (at->own_theme) return *at->own_theme;
    static const Theme plain;
    return tree ? tree->theme() : plain;
}

void Control::set_halo(bool halo) {
    if (std::exchange(has_halo, halo) != halo && halo && tree) tree->parts->with_halo.emplace_back(*this);
}

void Control::listen(Callback<bool(const InputEvent&)> new_listener) {
    listener = std::move(new_listener);
    if (input_mode == Input::IGNORE) input_mode = Input::PASS;
}

/// The topmost control there that takes input.
Control* Control::met_by(Vec2 point_in_parent) {
    const Matrix place = canvas_item.matrix();
    if (!visible() || place.area() == 0) return nullptr;
    const Vec2 point = place.inverse() * point_in_parent;
    const bool within = Rect{0, 0, now.x, now.y}.contains(point);
    if (clips && !within) return nullptr;
    if (within && covers(point, now)) return this;
    for (auto child = below.rbegin(); child != below.rend(); ++child)
        if (Control* const met = (*child)->met_by(point)) return met;
    return within && takes_input() && hit(point, now) ? this : nullptr;
}

bool Control::hears(const InputEvent& event) {
    return listener(event) || (tree && (handle(event) || (on_tap && follow_tap(event))));
}

bool Control::follow_tap(const InputEvent& event) {
    if (event.tap_press())
        is_pressed = true;
    else if (event.source == InputEvent::Source::MOUSE && event.kind != InputEvent::Kind::MOVE)
        if (std::exchange(is_pressed, false) && event.tap_release() && meets(event.position))
            on_tap(event.position);
    return event.pointer();
}

void Control::clip_content() {
    clips = true;
    canvas_item.set_clip(Rect{0, 0, now.x, now.y});
}
