/*
 * Keeps a tree of controls in which parents own their children, lays it out only when somebody
 * asks, and finds which control a point meets. Most changes end in renew, which forgets the
 * measured needs from there up towards the layer; the next question about size or place runs
 * settle, and put and arrange then work downwards from the top. Removal ends timers, connections
 * and handles at once, but parks the control itself in a list that free_removed empties. Entering
 * a tree passes the tree pointer on to the children and registers those whose sizes or halos the
 * tree has to follow.
 */
#include "engine/control.h"

#include <cassert>

#include "engine/animation.h"
#include "engine/controls_parts.h"
#include "engine/frames.h"

namespace {

/// Removed controls, until the end of the frame.
std::vector<std::unique_ptr<Control>>& removed() {
    // One list serves all trees, so freeing for one of them also frees what was removed from
    // another.
    static std::vector<std::unique_ptr<Control>> controls;
    return controls;
}

/// One side of a rectangle that is `from` to `to` long but has to hold `needed`.
void grow(double& from, double& to, double needed, Align kept) {
    // With 10 to 30 and 50 needed, 30 are missing: END gives -20 to 30, CENTER -5 to 45, and BEGIN
    // or FILL 10 to 60.
    const double missing = needed - (to - from);
    if (missing <= 0) return;
    const double before = kept == Align::END ? missing : kept == Align::CENTER ? missing / 2 : 0;
    from -= before;
    to += missing - before;
}

/// The part of a room that something `needed` long takes.
void align_in(double& from, double& to, double needed, Align align) {
    // 40 needed in a room from 0 to 100 leave 60 spare: BEGIN gives 0 to 40, CENTER 30 to 70, END
    // 60 to 100. Without spare room the whole room is taken, so what needs more is cut down to it.
    const double spare = to - from - needed;
    if (align == Align::FILL || spare <= 0) return;
    from += align == Align::END ? spare : align == Align::CENTER ? spare / 2 : 0;
    to = from + needed;
}

// The action comes by value so that the coroutine's own frame holds it; a reference would dangle
// once `after` has returned.
Task<> act_after(double seconds, Callback<void()> action) {
    co_await frames::after(seconds);
    action();
}

Task<> act_every(double seconds, Callback<void()> action) {
    // The wait comes first, so the action does not run at once, and the next wait starts only when
    // the action is through. The loop has no end of its own: it lasts until its task is dropped.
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
    // Set by the first call of size_changed and kept from then on, so that enter can register the
    // control again in another tree.
    bool tells_size = false;
    Vec2 told_size;

    /// The lists themselves stay: whoever is just adding to one may have caused this.
    void end() {
        tasks.clear();
        connections.clear();
        animations.clear();
    }
};

// The list is moved out before it is cleared: a destructor that removes further controls then adds
// to a fresh list and not to the one being destroyed.
void Control::free_removed() {
    // What goes can take other controls with it.
    while (!removed().empty()) std::exchange(removed(), {}).clear();
}

Control::Control() : Control(Item()) {}

// The painter keeps `this`, which holds because controls can be neither copied nor moved. It reads
// now_ when painting, so it draws at the size last arranged.
Control::Control(Item item) : canvas_item_(std::move(item)) {
    canvas_item_.set_painter([this](Item& painted) {
        draw(painted, now_);
        drawing_(painted, now_);
    });
}

// Covers controls that die without remove, such as one taken and then dropped: their handles go
// empty too.
Control::~Control() {
    if (life_) life_->control = nullptr;
}

void Control::adopt(std::unique_ptr<Control> child) {
    assert(!child->above_ && !child->tree_);
    Control& added = *child;
    added.above_ = this;
    added.canvas_item_.set_parent(&canvas_item_);
    below_.push_back(std::move(child));
    renew();
    // Without a tree here the child waits: it enters later together with this control.
    if (tree_) added.enter(tree_);
}

// Only for a control with a parent; a layer leaves through take_layer. Handles and timers go on
// working, since end_life is not called here.
std::unique_ptr<Control> Control::take() {
    assert(above_);
    auto& siblings = above_->below_;
    const auto place = std::find_if(siblings.begin(), siblings.end(),
                                    [this](const auto& sibling) { return sibling.get() == this; });
    // Ownership moves out before the erase, which would otherwise destroy the very control that is
    // running this.
    std::unique_ptr<Control> self = std::move(*place);
    siblings.erase(place);
    canvas_item_.set_parent(nullptr);
    std::exchange(above_, nullptr)->renew();
    enter(nullptr);
    return self;
}

void Control::remove() {
    // A control already removed has neither parent nor tree, so a second call does nothing.
    if (!above_ && !tree_) return;
    // Comes before the control leaves, so handles are empty and timers are dropped by the time its
    // parent or the tree lets go of it.
    end_life();
    removed().push_back(above_ ? take() : tree_->take_layer(*this));
}

void Control::clear() {
    while (!below_.empty()) below_.back()->remove();
}

// Needs a parent, and a place below the number of siblings.
void Control::move_to(int place) {
    auto& siblings = above_->below_;
    const auto self = std::find_if(siblings.begin(), siblings.end(),
                                   [this](const auto& sibling) { return sibling.get() == this; });
    const auto target = place < 0 ? siblings.end() - 1 : siblings.begin() + place;
    // The others keep their order. In A B C D, moving B to 3 gives A C D B, and moving D to 1
    // gives A D B C. What lies before both places is untouched, so the items are attached again
    // only from the lower one on.
    if (self < target)
        std::rotate(self, self + 1, target + 1);
    else
        std::rotate(target, self, self + 1);
    // Items lie in the order of their coming.
    for (auto at = std::min(self, target); at != siblings.end(); ++at)
        (*at)->canvas_item_.set_parent(&above_->canvas_item_);
    above_->renew();
}

bool Control::inside(const Control& other) const {
    const Control* at = this;
    while (at && at != &other) at = at->above_;
    return at;
}

// Made when first asked for, so a control that nobody holds by a handle does without it.
const std::shared_ptr<Control::Life>& Control::life_of() const {
    if (!life_) life_ = std::make_shared<Life>(Life{const_cast<Control*>(this)});
    return life_;
}

void Control::end_life() {
    // Makes the record if there was none, so that even a handle made after the removal is empty.
    life_of()->control = nullptr;
    if (own_) own_->end();
    for (const auto& child : below_) child->end_life();
}

Control::Belongings& Control::belongings() {
    if (!own_) own_ = std::make_unique<Belongings>();
    return *own_;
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
    // Finished animations are swept out only here, which keeps the list from growing with each new
    // one.
    std::erase_if(animations, [](const Animation& held) { return !held.running(); });
    animations.push_back(std::move(animation));
    animations.back().start();
}

void Control::keep(Connection connection) { belongings().connections.push_back(std::move(connection)); }

Signal<>& Control::size_changed() {
    Belongings& mine = belongings();
    // Only the first call registers. The present size counts as told, so a new listener hears of
    // later changes only. Without a tree, enter does the registering.
    if (!std::exchange(mine.tells_size, true)) {
        mine.told_size = size();
        if (tree_) tree_->parts_->sized.emplace_back(*this);
    }
    return mine.size_changed;
}

bool Control::tell_size() {
    if (own_->told_size == now_) return false;
    // Noted before the signal fires: if a listener causes yet another size, the next round sees
    // the difference and tells of it.
    own_->told_size = now_;
    own_->size_changed();
    return true;
}

void Control::enter(Controls* new_tree) {
    tree_ = new_tree;
    if (tree_) {
        // Who leaves and comes back before the next sweep may be listed twice; the second entry
        // then finds the size already told.
        if (own_ && own_->tells_size) tree_->parts_->sized.emplace_back(*this);
        if (has_halo_) tree_->parts_->with_halo.emplace_back(*this);
        renew_look();
        entered();
    }
    // Who enters may add children, which enter by themselves.
    for (std::size_t i = 0; i < below_.size(); ++i)
        if (below_[i]->tree_ != tree_) below_[i]->enter(tree_);
}

// Another theme brings other fonts, gaps and colours.
void Control::renew_look() {
    // Marks this control alone, so callers go through everything below it and renew the parent
    // themselves where there is one.
    needs_layout_ = true;
    width_needed_ = height_needed_ = UNKNOWN;
    redraw();
}

// Whoever needs another size may change all that holds it, so everything up to the layer is measured and
// arranged anew. What is hidden changes nothing above it, and whoever waits for it already has told the rest.
void Control::renew() {
    for (Control* at = this; at; at = at->above_) {
        // Has to be read before the fields are reset, or it would be true each time. When ten
        // labels in one visible column change in a row, the first walks up to the layer and the
        // others stop at the column.
        const bool waits = at->needs_layout_ && at->width_needed_ == UNKNOWN && at->height_needed_ == UNKNOWN;
        at->needs_layout_ = true;
        at->width_needed_ = at->height_needed_ = UNKNOWN;
        if (waits || !at->visible()) break;
    }
}

void Control::resized() {
    renew();
    redraw();
}

void Control::place(const Sides& new_anchors, const Sides& new_offsets) {
    // Placing at the same spot again and again costs no layout. The first call counts even with
    // default values, because it sets is_placed_.
    if (is_placed_ && anchors_ == new_anchors && offsets_ == new_offsets) return;
    is_placed_ = true;
    anchors_ = new_anchors;
    offsets_ = new_offsets;
    if (above_) above_->renew();
}

void Control::set_growth(Align across, Align down) {
    growth_[0] = across;
    growth_[1] = down;
    if (above_) above_->renew();
}

void Control::set_min_size(Vec2 size) {
    if (least_ == size) return;
    least_ = size;
    renew();
}

double Control::needed_width() const {
    if (width_needed_ == UNKNOWN) {
        width_needed_ = std::max(least_.x, content_width());
        shares_needed_ = content_shares();
    }
    return width_needed_;
}

double Control::needed_height(double width) const {
    // Only the last width is remembered, so asking for two widths in turn measures the content
    // each time.
    if (height_needed_ == UNKNOWN || height_needed_for_ != width) {
        height_needed_ = std::max(least_.y, content_height(width));
        height_needed_for_ = width;
    }
    return height_needed_;
}

// What wants to expand for its content's sake needs the room, however it is aligned.
double Control::width_in(double room) const {
    const double needed = needed_width();
    // Something that needs 80 takes 200 of 200 when it fills or its content expands, otherwise 80;
    // in a room of 50 it takes 50.
    return align_[0] == Align::FILL || shares_needed_.x > 0 ? room : std::min(room, needed);
}

double Control::height_in(double room) const { return needed_height(width_in(room)); }

Vec2 Control::shares() const {
    // Called for its side effect: it brings shares_needed_ up to date along with the width.
    needed_width();
    return {own_shares_.x == UNKNOWN ? shares_needed_.x : own_shares_.x,
            own_shares_.y == UNKNOWN ? shares_needed_.y : own_shares_.y};
}

void Control::expand_width(double share) {
    own_shares_.x = share;
    if (above_) above_->renew();
}

void Control::expand_height(double share) {
    own_shares_.y = share;
    if (above_) above_->renew();
}

void Control::set_align(Align across, Align down) {
    align_[0] = across;
    align_[1] = down;
    if (above_) above_->renew();
}

Rect Control::placed_in(Vec2 room) const {
    Rect rect{anchors_.left * room.x + offsets_.left, anchors_.top * room.y + offsets_.top,
              anchors_.right * room.x + offsets_.right, anchors_.bottom * room.y + offsets_.bottom};
    // Width goes first, because the needed height depends on the width after growing. CENTERED in
    // a room 800 wide puts both sides at 400; a need of 100 then gives 400 to 500 with BEGIN and
    // 350 to 450 with CENTER.
    grow(rect.left, rect.right, needed_width(), growth_[0]);
    grow(rect.top, rect.bottom, needed_height(rect.width()), growth_[1]);
    return rect;
}

void Control::arrange(Vec2 size) {
    for (const auto& child : below_)
        if (child->visible()) put_placed(*child, size);
}

void Control::put_placed(Control& child, Vec2 parent_size) { put(child, child.placed_in(parent_size)); }

void Control::put(Control& child, const Rect& rect) {
    child.canvas_item_.set_position({rect.left, rect.top});
    const Vec2 size{rect.width(), rect.height()};
    // A mere move leaves everything below untouched, since children stand relative to their
    // parent.
    if (child.now_ != size) {
        child.now_ = size;
        child.needs_layout_ = true;
        if (child.clips_) child.clip_content();
        child.redraw();
    }
    // The flag is cleared before arranging, so a renew that happens meanwhile sets it again and is
    // not lost.
    if (std::exchange(child.needs_layout_, false)) child.arrange(size);
}

void Control::put_aligned(Control& child, const Rect& room) {
    Rect rect = room;
    align_in(rect.left, rect.right, child.width_in(room.width()), child.align_[0]);
    align_in(rect.top, rect.bottom, child.needed_height(rect.width()), child.align_[1]);
    put(child, rect);
}

void Control::settle() const {
    const Control* top = this;
    while (top->above_) top = top->above_;
    // Changes mark all that holds them, so an unmarked top has nothing visible to lay out. It also
    // ends the recursion when arrange itself asks for a size.
    if (!top->needs_layout_) return;
    const double width = top->needed_width();
    // Outside a tree the top gets just what it needs, so a control can be measured before it is
    // added.
    const Vec2 size = tree_ ? tree_->size() : Vec2{width, top->needed_height(width)};
    const Vec2 at = tree_ ? top->canvas_item_.position() : Vec2();
    put(const_cast<Control&>(*top), Rect::sized(at.x, at.y, size.x, size.y));
}

Vec2 Control::size() const {
    settle();
    return now_;
}

Rect Control::rect() const {
    settle();
    const Vec2 at = canvas_item_.position();
    return Rect::sized(at.x, at.y, now_.x, now_.y);
}

Rect Control::on_canvas() const {
    settle();
    return canvas_item_.matrix_to_root().around({0, 0, now_.x, now_.y});
}

Vec2 Control::to_local(Vec2 on_canvas) const {
    settle();
    return canvas_item_.matrix_to_root().inverse() * on_canvas;
}

bool Control::meets(Vec2 on_canvas) const {
    const Vec2 point = to_local(on_canvas);
    if (Rect{0, 0, now_.x, now_.y}.contains(point) && hit(point, now_)) return true;
    // Beside its own area it counts only if the tree picks this very control, so of two
    // overlapping halos one wins.
    return has_halo_ && tree_ && tree_->at(on_canvas) == this;
}

void Control::set_visible(bool visible) {
    if (canvas_item_.visible() == visible) return;
    canvas_item_.set_visible(visible);
    if (above_) above_->renew();
}

void Control::set_drawing(Callback<void(Item&, Vec2)> new_drawing) {
    drawing_ = std::move(new_drawing);
    redraw();
}

void Control::set_theme(std::shared_ptr<const Theme> theme) {
    // Null gives up the own theme, and theme() looks further up again.
    own_theme_ = std::move(theme);
    for (Control* control : all()) control->renew_look();
    if (above_) above_->renew();
}

const Theme& Control::theme() const {
    for (const Control* at = this; at; at = at->above_)
        if (at->own_theme_) return *at->own_theme_;
    static const Theme plain;
    return tree_ ? tree_->theme() : plain;
}

void Control::set_halo(bool halo) {
    // Only switching on registers. Switching off just clears the flag, and by_halo drops the entry
    // later.
    if (std::exchange(has_halo_, halo) != halo && halo && tree_) tree_->parts_->with_halo.emplace_back(*this);
}

void Control::listen(Callback<bool(const InputEvent&)> new_listener) {
    listener_ = std::move(new_listener);
    if (input_mode_ == Input::IGNORE) input_mode_ = Input::PASS;
}

/// The topmost control there that takes input.
Control* Control::met_by(Vec2 point_in_parent) {
    // Reads now_ without settling, so the caller lays out first. A place of no area could not be
    // inverted.
    const Matrix place = canvas_item_.matrix();
    if (!visible() || place.area() == 0) return nullptr;
    const Vec2 point = place.inverse() * point_in_parent;
    const bool within = Rect{0, 0, now_.x, now_.y}.contains(point);
    // Without clipping the search goes on, because children may reach beyond their parent's
    // rectangle.
    if (clips_ && !within) return nullptr;
    if (within && covers(point, now_)) return this;
    for (auto child = below_.rbegin(); child != below_.rend(); ++child)
        if (Control* const met = (*child)->met_by(point)) return met;
    return within && takes_input() && hit(point, now_) ? this : nullptr;
}

bool Control::hears(const InputEvent& event) {
    // The listener may remove the control, which clears tree_; the check then keeps the control's
    // own handling from running.
    return listener_(event) || (tree_ && (handle(event) || (on_tap && follow_tap(event))));
}

bool Control::follow_tap(const InputEvent& event) {
    // A press arms the tap and moves leave it armed. Any other mouse event disarms it, and the tap
    // fires only if that event is a tap release inside.
    if (event.tap_press())
        is_pressed_ = true;
    else if (event.source == InputEvent::Source::MOUSE && event.kind != InputEvent::Kind::MOVE)
        if (std::exchange(is_pressed_, false) && event.tap_release() && meets(event.position))
            on_tap(event.position);
    return event.pointer();
}

// One call is enough for good: put calls it again at each new size, as the clip holds fixed
// numbers.
void Control::clip_content() {
    clips_ = true;
    canvas_item_.set_clip(Rect{0, 0, now_.x, now_.y});
}
