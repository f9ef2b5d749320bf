#include "mapview/soldiers.h"

#include <algorithm>

#include "base/smoothstep.h"

FieldSoldiers::FieldSoldiers(std::vector<BattleFigure> all, Vec2 middle, double n0, double n, double t)
    : figures_(std::move(all)), n0_(std::max(1.0, n0)), on_bar_(n), since_(t) {
    for (BattleFigure& figure : figures_) {
        figure.p = figure.p - middle;
        figure.ground = figure.ground - middle;
    }
    std::ranges::stable_sort(figures_, {},
                             [](const BattleFigure& figure) { return figure.ground.length_squared(); });
}

void FieldSoldiers::draw(Item& item, double n, int walks_to, const Colour& tint, double t) {
    constexpr double FEWEST = 3, MOST = 15, LEAVE = 10, CLOSED = 0.28, CLOSE_FOR = 0.9, SINK = 14, STEP = 6;
    const auto all = static_cast<double>(figures_.size());
    const double kept = math::clamp(math::round(MOST * n / n0_), std::min(FEWEST, all), all);
    if (seen_ < 0)
        seen_ = all;
    else
        seen_ += math::clamp(kept - seen_, -LEAVE * (t - seen_at_), LEAVE * (t - seen_at_));
    seen_at_ = t;
    const double spread = 1 - CLOSED * math::smoothstep(0, CLOSE_FOR, t - since_);
    std::vector<BattleFigure> seen_ones;
    for (std::size_t i = 0; i < figures_.size(); ++i) {
        const double strength = math::clamp(seen_ - static_cast<double>(i), 0, 1);
        if (strength <= 0.02) break;
        BattleFigure figure = figures_[i];
        const Vec2 height = figure.p - figure.ground;
        const double bob = walks_to == 0 ? 0 : std::abs(math::sin(7 * t + figure.i % 7)) * STEP;
        figure.ground = figure.ground * spread;
        figure.p = figure.ground + height + Vec2{0, (1 - strength) * SINK - bob};
        figure.tint = tint.faded(static_cast<float>(strength));
        if (walks_to != 0) figure.fwd = {static_cast<double>(walks_to), 0};
        seen_ones.push_back(figure);
    }
    std::ranges::stable_sort(seen_ones, {}, [](const BattleFigure& figure) { return figure.p.y; });
    for (const BattleFigure& figure : seen_ones) draw_figure(item, figure, t, false);
    drawn_.clear();
    add_bodies(drawn_, seen_ones);
}

double FieldSoldiers::shown_number(double n, double t) const {
    constexpr double RUNS_FOR = 0.5;
    return math::round(math::lerp(on_bar_, n, math::smoothstep(0, RUNS_FOR, t - since_)));
}
