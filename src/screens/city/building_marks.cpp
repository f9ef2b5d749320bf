/*
 * Shows the marks of one city building: plaque, timer, bubble, arrow and warning. The constructor
 * adds the controls to shared layers and keeps pointers to them. `show` turns the building's place
 * into canvas points, fills the controls and records the areas that they cover. `leave_to` and
 * `make_room` read those areas to clear space, so they belong after `show`, which sets visibility
 * afresh and thereby undoes what they did.
 */
#include "screens/city/building_marks.h"

#include <cmath>

#include "base/format.h"
#include "base/hash.h"
#include "content/buildings.h"
#include "kit/ui.h"
#include "screens/city/mark_pictures.h"

namespace {

using Work = BuildingNews::Work;
using Bubble = BuildingNews::Bubble;
using Arrow = BuildingNews::Arrow;

constexpr double SAFE_TOP = 96;  ///< nothing but plaques stands higher on the canvas
constexpr Vec2 BUBBLE{76, 86};
constexpr double NAMES_FROM = 0.5;  ///< zoom below which a plaque shows only the level
constexpr Colour LETTERS = Colour::hex("ffe7a8");

// Made once, and never freed: at the end of the program the screen is gone before such statics would be.
const Texture& bubble_texture() {
    static const Texture& texture = *new Texture(city::bubble_picture());
    return texture;
}
const Texture& cross_texture() {
    static const Texture& texture = *new Texture(city::cross_picture());
    return texture;
}

Texture menu_icon(const char* name) { return UI::tex(std::string("assets/sprites/ui/m_") + name + ".png"); }

Texture work_icon(const BuildingNews& news) {
    switch (news.work) {
        case Work::research:
            return menu_icon("research");
        case Work::heal:
            return menu_icon("heroes");
        case Work::train:
            return UI::icon_tex(name_of(news.trained));
        default:
            return menu_icon("build");
    }
}

// Apart from the cross for the wounded, the icon is what the building produces at its present
// level. A level that is not in the data, or one that produces nothing, gives an empty texture.
Texture bubble_icon_of(const BuildingNews& news) {
    if (news.bubble == Bubble::wounded) return cross_texture();
    const BuildingLevel* const level = data().building_level(news.key, news.level);
    return level && level->produces ? UI::icon_tex(name_of(*level->produces)) : Texture();
}

std::unique_ptr<Panel> box(const Style& style) {
    auto panel = std::make_unique<Panel>(style);
    panel->set_input(Control::Input::IGNORE);
    return panel;
}

Style plaque_style() {
    Style style = UI::box({0.05F, 0.09F, 0.2F, 0.92F}, UI::EDGE, 8, 2, 6);
    style.padding.top = 0;
    style.padding.bottom = 1;
    return style;
}

Vec2 needed(const Control& control) {
    const double width = control.needed_width();
    return {width, control.needed_height(width)};
}

/// Answers the area that it covers.
Rect put(Control& control, Vec2 top_left) {
    control.set_position(top_left);
    // Measured from the present content, so texts and icons have to be set before this call, or
    // the area fits the old ones.
    const Vec2 size = needed(control);
    return Rect::sized(top_left.x, top_left.y, size.x, size.y);
}

// y grows downwards, so the larger value is the lower place: 40 becomes 96, while 150 stays.
Vec2 below_edge(Vec2 at) { return {at.x, std::max(at.y, SAFE_TOP)}; }

// 38 is half the bubble's width of 76, which centres it. With `top` at (200, 300) and no bob, the
// corner lies at (162, 230) and the bubble reaches down to 316, 16 past the point.
Vec2 bubble_place(Vec2 top, Vec2 bob) { return below_edge(top - Vec2{38, 70} + bob); }

}  // namespace

// The layers own the controls and this object just points to them, so they have to outlive it.
// Members are initialised in the order of their declaration in the class, not of this list:
// `plaque_` must be declared before `name_`, and `bubble_` before `bubble_icon_`.
BuildingMarks::BuildingMarks(const city::Standing& building, const Layers& layers, Callback<void()> on_bubble)
    : building_(building),
      plaque_(&layers.signs.add(box(plaque_style()))),
      name_(&plaque_->add(UI::outlined("1", 16, LETTERS))),
      arrow_(&layers.signs.add(UI::image({}, {52, 52}))),
      bubble_(&layers.signs.add<ImageButton>(bubble_texture(), Image::Fit::STRETCH)),
      bubble_icon_(&bubble_->add(UI::image({}, {48, 48}))),
      timer_(&layers.timers.add(box(UI::box({0.03F, 0.06F, 0.14F, 0.88F}, UI::EDGE, 10, 2, 6)))),
      warning_(
          &layers.warnings.add(box(UI::box({0.78F, 0.08F, 0.06F, 0.96F}, Colour::hex("ffd0c0"), 22, 3, 0)))) {
    arrow_->set_name("arrow_" + std::string(key().text()));
    bubble_->set_name("bubble_" + std::string(key().text()));
    bubble_->set_min_size(BUBBLE);
    bubble_->on_press = std::move(on_bubble);
    // (76 - 48) / 2 = 14 centres the icon across; 12 from the top leaves 26 below it.
    bubble_icon_->set_position({14, 12});

    Row& row = timer_->add<Row>(4);
    timer_icon_ = &row.add(UI::image({}, {40, 40}));
    Column& column = row.add<Column>(0);
    time_ = &column.add(UI::outlined("", 18, LETTERS));
    bar_ = &column.add(UI::bar(0, 1, 120, 10, Colour::hex("6fd0ff")));

    warning_->set_min_size({44, 44});
    warning_->add(UI::outlined("!", 30, WHITE)).set_text_align(Align::CENTER, Align::CENTER);
}

Vec2 BuildingMarks::middle() const {
    const city::Slot* const slot = city::slot_of(key());
    return city::iso(slot ? slot->at : city::GATE);
}

Vec2 BuildingMarks::front() const {
    const city::Slot* const slot = city::slot_of(key());
    // The factor 0.85 stops short of the full `side * TH / 2`. A building without a slot counts as
    // side 3 at the gate, which gives 1.275 `TH` below the middle.
    return middle() + Vec2{0, 0.85 * (slot ? slot->side : 3) * city::TH / 2};
}

bool BuildingMarks::above_screen(const Canvas& canvas) const {
    return canvas.to_canvas(front()).y < SAFE_TOP;
}

BuildingMarks::Points BuildingMarks::points(const Canvas& canvas, double t) const {
    // Places are converted to canvas units before offsets are added, so the marks keep their size
    // at any zoom. The hash shifts the sine by 0 to 9, so that buildings don't all bob in step;
    // the swing is 5 units either way.
    return {.top = canvas.to_canvas(building_.sprite->above(0.86)),
            .middle = canvas.to_canvas(middle()),
            .front = canvas.to_canvas(front()),
            .bob = {0, 5 * std::sin(3 * t + hash_of(key().text()) % 10)}};
}

void BuildingMarks::show(const BuildingNews& news, const GameState& game, const Canvas& canvas, double t,
                         bool warns) {
    const Points at = points(canvas, t);
    show_plaque(news, game.race, canvas.camera()->zoom >= NAMES_FROM, at);
    // Has to come before `show_warning`, which hangs the warning on the `timer_area_` that is set
    // here.
    show_timer(news, game.sys_time(), at);
    show_bubble(news, at);
    show_arrow(news, at);
    show_warning(news, warns, at);
}

void BuildingMarks::show_plaque(const BuildingNews& news, Race race, bool with_name, const Points& at) {
    plaque_->set_visible(news.level > 0);
    // Leaves `plaque_area_` as it was, so the area counts only while the plaque is visible.
    if (news.level == 0) return;
    name_->set_text(with_name ? text::filled("%s · %d", data().building_name(key(), race), news.level)
                              : std::to_string(news.level));
    plaque_area_ = put(*plaque_, at.front - Vec2{plaque_->needed_width() / 2, 6});
}

void BuildingMarks::show_timer(const BuildingNews& news, double now, const Points& at) {
    timer_->set_visible(news.busy());
    if (!news.busy()) return;
    const double start = static_cast<double>(news.time.start), end = static_cast<double>(news.time.end);
    timer_icon_->set_texture(work_icon(news));
    time_->set_text(text::fmt_time(end - now));
    // At least 1, so that work whose start equals its end gives no empty range. With start 100,
    // end 160 and now 115, the text tells 45 and the bar stands at 15 of 60.
    bar_->set_range(0, std::max(1.0, end - start));
    bar_->set_value(now - start);
    const Vec2 size = needed(*timer_);
    // On an empty plot it leaves the front half to the workers.
    const Vec2 foot = news.level > 0 ? at.top + Vec2{0, 20} : at.middle - Vec2{0, 4};
    // `foot` is the middle of the lower edge: for a size of 160 by 50 and a foot at (400, 300),
    // the corner is (320, 250).
    timer_area_ = put(*timer_, below_edge(foot - Vec2{size.x / 2, size.y}));
}

void BuildingMarks::show_bubble(const BuildingNews& news, const Points& at) {
    bubble_->set_visible(news.bubble != Bubble::none);
    if (news.bubble == Bubble::none) return;
    bubble_icon_->set_texture(bubble_icon_of(news));
    put(*bubble_, bubble_place(at.top, at.bob));
    // The area is kept without the bob; otherwise the overlap tests in `leave_to` could change
    // their answer with each swing.
    const Vec2 still = bubble_place(at.top, {});
    bubble_area_ = Rect::sized(still.x, still.y, BUBBLE.x, BUBBLE.y);
}

void BuildingMarks::leave_to(const CityGuide& guide) {
    if (!guide.arrow) return;
    // For a guide's arrow at (500, 400), `POINTER` covers 468 to 532 across and 240 to 400 down,
    // and `RING` covers 442 to 558 and 342 to 458. `BESIDE` starts at 536, just clear of the
    // pointer.
    constexpr Rect POINTER{-32, -160, 32, 0}, RING{-58, -58, 58, 58};  // around the point
    constexpr Vec2 BESIDE{36, -112};
    if (arrow_->visible() && arrow_area_.overlaps(POINTER.moved(*guide.arrow)))
        arrow_->set_position(*guide.arrow + BESIDE);
    // Here the guide asks for a tap on this very bubble, so it has to stay.
    if (guide.collects && guide.building == key()) return;
    // Whoever taps ring or arrow means that building.
    if (bubble_area_.overlaps(RING.moved(*guide.arrow)) || bubble_area_.overlaps(POINTER.moved(*guide.arrow)))
        bubble_->set_visible(false);
}

void BuildingMarks::show_arrow(const BuildingNews& news, const Points& at) {
    arrow_->set_visible(news.arrow != Arrow::none);
    if (news.arrow == Arrow::none) return;
    const bool first = news.arrow == Arrow::build;
    arrow_->set_texture(menu_icon(first ? "build" : "upgrade"));
    // 26 is half the arrow's 52. Unlike the bubble's, this area includes the bob.
    arrow_area_ =
        put(*arrow_, below_edge((first ? at.middle - Vec2{26, 40} : at.top - Vec2{26, 52}) + at.bob));
}

/// Beside whatever else the building shows above its roof.
void BuildingMarks::show_warning(const BuildingNews& news, bool warns, const Points& at) {
    warning_->set_visible(warns);
    if (!warns) return;
    Vec2 place = at.top - Vec2{22, 40};
    // The bubble goes before the timer if both are shown. The warning sits on its upper right
    // corner and, by using the same `bob`, moves along with it.
    if (news.bubble != Bubble::none)
        place = bubble_place(at.top, at.bob) + Vec2{48, -12};
    else if (news.busy())
        place = {timer_area_.right - 28, timer_area_.top - 16};
    // The offsets may lift it over the edge again: beside a bubble held at 96 it would stand at
    // 84, and is brought back to 96.
    put(*warning_, below_edge(place));
}

void BuildingMarks::make_room(std::span<const BuildingMarks> all, const std::optional<Rect>& bottom_bar) {
    // Without this, the last line would bring back the plaque of an empty plot, since it sets
    // visibility from the bottom bar alone.
    if (!plaque_->visible()) return;
    // The object knows itself by its address, so `all` has to be the span that it lives in; in a
    // span of copies its own timer would count as another's.
    const bool covered = std::ranges::any_of(all, [this](const BuildingMarks& other) {
        return &other != this && other.timer_->visible() && other.timer_area_.overlaps(plaque_area_);
    });
    // Set in both cases, so that the plaque regains full strength once no timer covers it.
    plaque_->item().set_tint(WHITE.with_alpha(covered ? 0.3F : 1));
    plaque_->set_visible(!bottom_bar || !bottom_bar->overlaps(plaque_area_));
}
