#include "screens/city/marks.h"

#include <cmath>

#include "base/format.h"
#include "base/hash.h"
#include "engine/frames.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "screens/city/mark_pictures.h"

namespace {

using Work = BuildingNews::Work;
using Bubble = BuildingNews::Bubble;
using Arrow = BuildingNews::Arrow;

constexpr double SAFE_TOP = 96;      ///< what asks for a tap never stands higher on the canvas
constexpr double NAMES_FROM = 0.5;   ///< zoom below which a plaque shows only the level
constexpr double COUNT_EVERY = 0.5;  ///< seconds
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

std::string plaque_text(const BuildingNews& news, Race race, double zoom) {
    if (zoom < NAMES_FROM) return std::to_string(news.level);
    return text::filled("%s · %d", data().building_name(news.key, race), news.level);
}

std::unique_ptr<Panel> plaque() {
    Style style = UI::box({0.05F, 0.09F, 0.2F, 0.92F}, UI::EDGE, 8, 2, 6);
    style.padding.top = 0;
    style.padding.bottom = 1;
    auto panel = std::make_unique<Panel>(style);
    panel->set_input(Control::Input::IGNORE);
    return panel;
}

std::unique_ptr<Panel> warning() {
    auto panel =
        std::make_unique<Panel>(UI::box({0.78F, 0.08F, 0.06F, 0.96F}, Colour::hex("ffd0c0"), 22, 3, 0));
    panel->set_input(Control::Input::IGNORE);
    panel->set_min_size({44, 44});
    panel->add(UI::outlined("!", 30, WHITE)).set_text_align(Align::CENTER, Align::CENTER);
    return panel;
}

Rect put(Control& control, Vec2 top_left) {
    control.set_position(top_left);
    const double width = control.needed_width();
    return Rect::sized(top_left.x, top_left.y, width, control.needed_height(width));
}

}  // namespace

struct CityMarks::Mark {
    BuildingId key;
    const CitySprite* sprite;

    Panel* plaque;
    Label* name;
    Image* arrow;
    ImageButton* bubble;
    Image* bubble_icon;
    Panel* timer;
    Image* timer_icon;
    Label* time;
    ProgressBar* bar;
    Panel* warning;

    Rect plaque_area, timer_area;  ///< on the canvas
};

CityMarks::CityMarks(Control& layer, const Canvas& canvas, GameState& game, CityHost& host)
    : canvas(canvas),
      game(game),
      host(host),
      root(layer.add<Control>()),
      signs(root.add<Control>()),
      timers(root.add<Control>()),
      warnings(root.add<Control>()) {
    for (Control* const group : {&root, &signs, &timers, &warnings}) group->place(Control::FULL);
}

CityMarks::~CityMarks() = default;

void CityMarks::set_buildings(std::span<const city::Standing> buildings) {
    for (Control* const group : {&signs, &timers, &warnings}) group->clear();
    marks.clear();
    for (const city::Standing& standing : buildings) marks.push_back(make(standing));
}

CityMarks::Mark CityMarks::make(const city::Standing& standing) {
    Mark mark{};
    mark.key = standing.key;
    mark.sprite = standing.sprite;

    mark.plaque = &signs.add(plaque());
    mark.name = &mark.plaque->add(UI::outlined("1", 16, LETTERS));
    mark.arrow = &signs.add(UI::image({}, {52, 52}));
    mark.bubble = &signs.add<ImageButton>(bubble_texture(), Image::Fit::STRETCH);
    mark.bubble->set_min_size({76, 86});
    mark.bubble->on_press = [this, key = mark.key] {
        if (key == rules::HOSPITAL)
            host.open_building(key);
        else
            action::collect(game, key);
    };
    mark.bubble_icon = &mark.bubble->add(UI::image({}, {48, 48}));
    mark.bubble_icon->set_position({14, 12});

    mark.timer = &timers.add<Panel>(UI::box({0.03F, 0.06F, 0.14F, 0.88F}, UI::EDGE, 10, 2, 6));
    mark.timer->set_input(Control::Input::IGNORE);
    Row& row = mark.timer->add<Row>(4);
    mark.timer_icon = &row.add(UI::image({}, {40, 40}));
    Column& column = row.add<Column>(0);
    mark.time = &column.add(UI::outlined("", 18, LETTERS));
    mark.bar = &column.add(UI::bar(0, 1, 120, 10, Colour::hex("6fd0ff")));

    mark.warning = &warnings.add(warning());
    return mark;
}

void CityMarks::update(double t, BuildingId celebrating) {
    if (frames::now() >= next_count) {
        beds_full = city::hospital_full(game);
        next_count = frames::now() + COUNT_EVERY;
    }
    const std::optional<CityGuide> guide = host.guide();
    news.clear();
    for (const Mark& mark : marks) {
        news.push_back(city::news_of(game, mark.key));
        if (mark.key == celebrating) news.back().bubble = Bubble::none;
    }
    city::keep_most_urgent(news, guide ? guide->building : BuildingId());
    for (std::size_t i = 0; i < marks.size(); ++i) place(marks[i], news[i], t, marks[i].key == celebrating);
    make_room();
}

void CityMarks::place(Mark& mark, const BuildingNews& news, double t, bool celebrates) {
    const city::Slot* const slot = city::slot_of(mark.key);
    const Vec2 ground = slot ? slot->at : city::GATE;
    const Vec2 top = canvas.to_canvas(mark.sprite->above(0.86));
    const Vec2 middle = canvas.to_canvas(city::iso(ground));
    const Vec2 front =
        canvas.to_canvas(city::iso(ground) + Vec2{0, (slot ? slot->side : 3) * city::TH / 2 * 0.85});
    const Vec2 bob{0, 5 * std::sin(3 * t + hash_of(mark.key.text()) % 10)};
    const auto below_edge = [](Vec2 at) { return Vec2{at.x, std::max(at.y, SAFE_TOP)}; };

    mark.plaque->set_visible(news.level > 0);
    if (news.level > 0) {
        mark.name->set_text(plaque_text(news, game.race, canvas.camera()->zoom));
        mark.plaque_area = put(*mark.plaque, front - Vec2{mark.plaque->needed_width() / 2, 6});
    }

    mark.timer->set_visible(news.busy());
    if (news.busy()) {
        const double start = static_cast<double>(news.time.start), end = static_cast<double>(news.time.end);
        const double now = game.sys_time();
        mark.timer_icon->set_texture(work_icon(news));
        mark.time->set_text(text::fmt_time(end - now));
        mark.bar->set_range(0, std::max(1.0, end - start));
        mark.bar->set_value(now - start);
        const double width = mark.timer->needed_width(), height = mark.timer->needed_height(width);
        const Vec2 at = news.level > 0 ? top + Vec2{0, 20 - height} : middle - Vec2{0, 30};
        mark.timer_area = put(*mark.timer, below_edge(at - Vec2{width / 2, 0}));
    }

    const Vec2 bubble_at = below_edge(top - Vec2{38, 70} + bob);
    mark.bubble->set_visible(news.bubble != Bubble::none);
    if (news.bubble != Bubble::none) {
        const BuildingLevel* const level = data().building_level(mark.key, news.level);
        mark.bubble_icon->set_texture(news.bubble == Bubble::wounded ? cross_texture()
                                      : level && level->produces     ? UI::icon_tex(name_of(*level->produces))
                                                                     : Texture());
        put(*mark.bubble, bubble_at);
    }

    mark.arrow->set_visible(news.arrow != Arrow::none);
    if (news.arrow != Arrow::none) {
        mark.arrow->set_texture(menu_icon(news.arrow == Arrow::build ? "build" : "upgrade"));
        const Vec2 at = news.arrow == Arrow::build ? middle - Vec2{26, 40} : top - Vec2{26, 52};
        put(*mark.arrow, below_edge(at + bob));
    }

    const bool warns = mark.key == rules::HOSPITAL && news.level > 0 && beds_full && !celebrates;
    mark.warning->set_visible(warns);
    if (warns)
        put(*mark.warning,
            below_edge(news.bubble != Bubble::none ? bubble_at + Vec2{48, -12}
                       : news.busy() ? Vec2{mark.timer_area.right - 28, mark.timer_area.top - 16}
                                     : top - Vec2{22, 40}));
}

/// A plaque gives way to another building's countdown, and to the bar at the bottom.
void CityMarks::make_room() {
    const std::optional<Rect> bar = host.bottom_bar();
    for (Mark& mark : marks) {
        if (!mark.plaque->visible()) continue;
        const bool under_timer = std::ranges::any_of(marks, [&](const Mark& other) {
            return other.key != mark.key && other.timer->visible() &&
                   other.timer_area.overlaps(mark.plaque_area);
        });
        mark.plaque->item().set_tint(WHITE.with_alpha(under_timer ? 0.3F : 1));
        mark.plaque->set_visible(!bar || !bar->overlaps(mark.plaque_area));
    }
}
