/*
 * Turns the frames of a battle report into two series of numbers and draws them as lines with
 * labels. report_chart collects the series once, UI::chart moves them into a drawing callback, and
 * draw_chart works out positions afresh for the size it is handed. Scale does the mapping from
 * values to places, while own_top and enemy_top give the value that reaches the upper edge. In a
 * boss battle the two lines have different tops, and the axis numbers then belong to the own line.
 */
#include "screens/windows/army/report_chart.h"

#include <cmath>

#include "base/format.h"
#include "kit/ui.h"

namespace {

constexpr double LEFT = 74, RIGHT = 70;  // beside the lines, for numbers
constexpr Colour OWN = Colour::hex("6fa8ff"), ENEMY = Colour::hex("ff6a5a");
constexpr double LETTERS = 17, AXIS_LETTERS = 16, BETWEEN = 18;

/// Where values stand in an area of some size.
struct Scale {
    Vec2 size;

    // Spreads count points evenly between the margins: at a width of 900 the lines get 756, so
    // point 1 of 4 stands at 74 + 252 = 326. The max keeps a single point from dividing by zero.
    double x(std::size_t i, std::size_t count) const {
        return LEFT + (size.x - LEFT - RIGHT) * static_cast<double>(i) /
                          static_cast<double>(std::max<std::size_t>(1, count - 1));
    }
    // y grows downwards with 10 free at both ends: at a height of 150, zero stands at 140 and top
    // at 10. Values outside 0..top are held at the edge; top must not be zero.
    double y(double value, double top) const {
        return size.y - 10 - (size.y - 20) * math::clamp(value / top, 0, 1);
    }
    // Draws only the first count values but spaces them for the whole series, which leaves room on
    // the right for the tail. count must not exceed values.size().
    std::vector<Vec2> line(const std::vector<double>& values, std::size_t count, double top) const {
        std::vector<Vec2> points;
        for (std::size_t i = 0; i < count; ++i) points.push_back({x(i, values.size()), y(values[i], top)});
        return points;
    }
    double within(double y) const { return math::clamp(y, 16, size.y - 2); }
};

void write(Item& item, Vec2 at, const std::string& text, const Colour& colour, double letters = LETTERS) {
    item.draw_string(UI::font_body, at, text, Item::Align::LEFT, -1, letters, colour);
}

void draw_axis(Item& item, const Scale& scale, double top) {
    const double right = scale.size.x - RIGHT;
    for (const auto& [share, alpha] : {std::pair(0.0, 0.18F), {0.5, 0.1F}, {1.0, 0.18F}}) {
        const double y = scale.y(share, 1);
        item.draw_line({LEFT, y}, {right, y}, WHITE.with_alpha(alpha), 1);
    }
    const auto number = [&](double y, const std::string& text) {
        item.draw_string(UI::font_body, {4, y}, text, Item::Align::RIGHT, LEFT - 10, AXIS_LETTERS, UI::DIM);
    };
    number(scale.y(1, 1) + 6, text::fmt(top));
    number(scale.y(0, 1) + 2, "0");
}

/// The last number of the battle, where the lightly wounded have changed it since.
void write_battle_end(Item& item, const ReportChart& chart, const Scale& scale, double start_label) {
    // The point before the tail. This relies on has_tail, which report_chart sets only for a
    // series of at least three points; with fewer than two the unsigned subtraction would wrap.
    const std::size_t last = chart.own.size() - 2;
    const double value = chart.own[last];
    if (std::abs(chart.own.back() - value) < 1) return;
    const std::string text = text::fmt(value);
    const double width = UI::font_body.width(text, LETTERS), top = chart.own_top();
    const Vec2 at{scale.x(last, chart.own.size()), scale.y(value, top)};
    // A smaller y before means the line came down from the upper left, so the number goes below
    // it; otherwise it goes above.
    const bool falls = last > 0 && scale.y(chart.own[last - 1], top) < at.y - 0.5;
    double y = falls ? at.y + 22 : at.y - 8;
    // Changes sides if the number would leave the area: at a height of 150, a fall to zero gives
    // 140 + 22 = 162, so 132 is used.
    if (y < 16 || y > scale.size.y - 2) y = falls ? at.y - 8 : at.y + 22;
    const double start_end =
        scale.x(0, chart.own.size()) + 6 + UI::font_body.width(text::fmt(chart.own.front()), LETTERS);
    const double x = at.x - 6 - width;
    // Left out when it would run into the first own number, that is, when it is close to it both
    // across and in height.
    if (x > start_end + 12 || std::abs(y - start_label) > 20) write(item, {x, y}, text, OWN);
}

std::string health(double value, double top) {
    return text::filled("%d%%", math::to_int(math::round(100 * value / top)));
}

void draw_chart(Item& item, Vec2 size, const ReportChart& chart) {
    const Scale scale{size};
    const double own_top = chart.own_top(), enemy_top = chart.enemy_top();
    item.draw_rect({0, 0, size.x, size.y}, {0.03F, 0.06F, 0.14F, 0.6F});
    draw_axis(item, scale, own_top);

    const double first = scale.y(chart.own.front(), own_top);
    // Above the line by default, below it near the upper edge: a first point at 10 puts the label
    // at 30.
    const double own_label = first < 30 ? first + 20 : first - 8;
    double enemy_label = scale.y(chart.enemy.front(), enemy_top) + 20;
    if (std::abs(enemy_label - own_label) < BETWEEN) enemy_label = own_label + BETWEEN;

    item.draw_polyline(scale.line(chart.enemy, chart.enemy.size(), enemy_top), ENEMY, 4, true);
    // The solid line stops at the last frame; the dashed one goes on from there to the tail point
    // at the right margin.
    const std::size_t fought = chart.own.size() - (chart.has_tail ? 1 : 0);
    const std::vector<Vec2> own = scale.line(chart.own, fought, own_top);
    item.draw_polyline(own, OWN, 4, true);
    if (chart.has_tail) {
        item.draw_dashed_line(own.back(),
                              {scale.x(fought, chart.own.size()), scale.y(chart.own.back(), own_top)}, OWN, 3,
                              8, true);
        write_battle_end(item, chart, scale, own_label);
    }

    const double start = LEFT + 6, end = size.x - RIGHT + 6;
    write(item, {start, own_label}, text::fmt(chart.own.front()), OWN);
    write(item, {start, scale.within(enemy_label)},
          chart.is_boss ? health(chart.enemy.front(), enemy_top) : text::fmt(chart.enemy.front()), ENEMY);
    double own_end = scale.within(scale.y(chart.own.back(), own_top) + 6);
    double enemy_end = scale.within(scale.y(chart.enemy.back(), enemy_top) + 6);
    // The lower number moves down first, and the upper one gives way only if the bottom stops it.
    // With both at 146 in a height of 150, the lower gets 148 and the upper 130.
    if (std::abs(own_end - enemy_end) < BETWEEN) {  // neither number may hide the other
        double& lower = own_end > enemy_end ? own_end : enemy_end;
        double& upper = own_end > enemy_end ? enemy_end : own_end;
        lower = std::min(upper + BETWEEN, size.y - 2);
        upper = std::min(upper, lower - BETWEEN);
    }
    write(item, {end, own_end}, text::fmt(chart.own.back()), OWN);
    write(item, {end, enemy_end},
          chart.is_boss ? health(chart.enemy.back(), enemy_top) : text::fmt(chart.enemy.back()), ENEMY);
}

}  // namespace

double ReportChart::own_top() const {
    // Both series must hold a value, since the result of max_element is dereferenced. The floor of
    // 1 keeps Scale::y and health from dividing by zero when everyone is gone.
    double top = std::max(1.0, *std::ranges::max_element(own));
    if (!is_boss) top = std::max(top, *std::ranges::max_element(enemy));
    return top;
}

double ReportChart::enemy_top() const {
    // A boss is measured against its full health, so one that enters hurt starts below the upper
    // edge. Otherwise both sides share one scale and their lines can be compared.
    return is_boss ? std::max({1.0, boss_health, *std::ranges::max_element(enemy)}) : own_top();
}

std::optional<ReportChart> report_chart(const Report& report) {
    if (!report.battle || report.battle->replay.frames.size() < 2) return {};
    const BattleReport& battle = *report.battle;
    ReportChart chart{.is_boss = report.kind == ReportKind::boss,
                      .boss_health = battle.boss ? battle.boss->max : 0};
    for (const BattleFrame& frame : battle.replay.frames) {
        chart.own.push_back(frame.troops_a);
        chart.enemy.push_back(frame.troops_b);
    }
    const double light = report.loss_kind ? army_size(report.light) : 0;
    if (light < 1) return chart;
    // 812 left and 40 lightly wounded give a tail at 852. The enemy's last value is repeated so
    // that both series stay equally long and their points line up.
    chart.own.push_back(chart.own.back() + light);
    chart.enemy.push_back(chart.enemy.back());
    chart.has_tail = true;
    return chart;
}

std::unique_ptr<Control> UI::chart(ReportChart chart) {
    auto made = spacer(900, 150);
    made->expand_width();
    made->set_drawing([chart = std::move(chart)](Item& item, Vec2 size) { draw_chart(item, size, chart); });
    return made;
}
