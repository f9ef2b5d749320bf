/*
 * Finds the wall of a city in its picture and brings attackers up to it. front() places a whole
 * squad by scanning inwards from outside the picture; hug() then shifts each column by the way
 * that gaps() found for it. lunge() and draw_wall_spark() share the beat LUNGE_T, so that sparks
 * fly when a blow is at its farthest.
 */
#include "effects/wall.h"

#include <algorithm>

#include "effects/particles.h"
#include "effects/steps.h"

namespace {

constexpr double WALL_GAP = 3;   ///< between feet and wall, on the screen
constexpr double HUG_MAX = 150;  ///< the farthest way to the wall
constexpr double STEP = 2;
constexpr Vec2 FEET{0, 14};  ///< from a figure's ground
constexpr double LUNGE_T = 1.2;

// Counts columns across `dir`, so a figure moved along `dir` keeps its column. 60 to the side
// gives 1.25, which is column 1.
int column_of(const BattleFigure& figure, Vec2 S, Vec2 dir) {
    constexpr double COLUMN = 48;
    return math::to_int(math::round((figure.ground - S).dot({dir.y, -dir.x}) / COLUMN));
}

}  // namespace

// Points outside the area are never solid, which also keeps the pixel asked for within the
// picture.
bool CityWall::is_solid(Vec2 p) const {
    if (!area_.contains(p)) return false;
    const double x = (p.x - area_.left) / area_.width() * picture_.width();
    const double y = (p.y - area_.top) / area_.height() * picture_.height();
    return picture_.opacity(math::to_int(x), math::to_int(y)) > 127;
}

std::optional<CityWall::Front> CityWall::front(Vec2 dir, double px) const {
    const Vec2 side{dir.y, -dir.x};
    // Half the diagonal would reach the corners of a centred picture; 0.6 and a figure's height
    // start the scan beyond them.
    const double outside = 0.6 * Vec2{area_.width(), area_.height()}.length() + BattleFigure::FIG;
    // Five feet, 60 to either side at most, are tried at each distance, and the first to touch
    // stops the squad. It then goes back one step and the gap: a touch at 100 gives 105 when `px`
    // is 1.
    for (double r = outside; r > 0; r -= STEP)
        for (int i = -2; i <= 2; ++i)
            if (const Vec2 foot = dir * (r + WALL_FRONT) + side * (30 * i) + FEET; is_solid(foot))
                return Front{r + STEP + WALL_GAP * px, foot + dir * STEP};
    return {};
}

std::optional<double> CityWall::gap(Vec2 ground, Vec2 dir) const {
    const Vec2 feet = ground + FEET;
    // Feet in the wall look for the way out, which counts as negative; others look inwards for the
    // wall. Both give up beyond HUG_MAX.
    if (is_solid(feet)) {
        for (double way = STEP; way <= HUG_MAX; way += STEP)
            if (!is_solid(feet + dir * way)) return -way;
        return {};
    }
    for (double way = STEP; way <= HUG_MAX; way += STEP)
        if (is_solid(feet - dir * way)) return way;
    return {};
}

std::map<int, double> CityWall::gaps(std::span<const BattleFigure> figures, Vec2 S, Vec2 T, Vec2 dir) const {
    std::map<int, double> gaps;
    for (const BattleFigure& figure : figures)
        if (const auto way = gap(figure.ground - T, dir)) {
            const auto [known, is_new] = gaps.try_emplace(column_of(figure, S, dir), *way);
            // The smallest way decides, so the figure nearest to the wall or deepest in it leads
            // its column.
            known->second = std::min(known->second, *way);
        }
    return gaps;
}

void CityWall::hug(std::span<BattleFigure> figures, Vec2 S, Vec2 T, Vec2 dir, double px) const {
    // All ways are measured before anyone moves, and a column moves as one, so its rows keep their
    // distances.
    const std::map<int, double> ways = gaps(figures, S, T, dir);
    for (BattleFigure& figure : figures) {
        const auto found = ways.find(column_of(figure, S, dir));
        if (found == ways.end()) continue;
        // With `px` 1, a way of 20 moves the column 17 inwards, and one of -6 moves it 9 outwards.
        const Vec2 by = dir * (found->second - WALL_GAP * px);
        figure.p -= by;
        figure.ground -= by;
    }
}

// Out and back within the first 0.3 seconds of each beat, farthest at 0.15; then rest until the
// beat ends.
double lunge(double t) {
    constexpr double LASTS = 0.3;
    const double phase = t - std::floor(t / LUNGE_T) * LUNGE_T;
    return phase < LASTS ? math::sin(math::PI * phase / LASTS) : 0;
}

void draw_wall_spark(Item& item, Vec2 w, Vec2 dir, double t, double px) {
    // BEGINS is the middle of the lunge, when the blow lands.
    constexpr double BEGINS = 0.15, LASTS = 0.35, FLASH = 0.2, TAIL = 0.18;
    const double turn = std::floor(t / LUNGE_T), phase = t - turn * LUNGE_T - BEGINS;
    if (phase < 0 || phase > LASTS) return;
    const double k = phase / LASTS, flash = share(1 - phase / FLASH);
    if (flash > 0) {
        draw_soft(item, w, Vec2{92, 92} * px, {1, 0.9F, 0.55F, alpha(flash)});
        draw_soft(item, w, Vec2{44, 44} * px, {1, 1, 0.9F, alpha(flash)});
        item.draw_circle(w, (7 * flash + 2) * px, {1, 1, 0.95F, alpha(flash)});
    }
    const Colour colour{1, alpha(0.95 - 0.35 * k), alpha(0.6 - 0.3 * k), alpha(1 - 0.6 * k)};
    for (int j = 0; j < 7; ++j) {
        // Seeded by the beat, so a splinter keeps its way from frame to frame and gets another in
        // the next beat.
        const int number = scatter(31 * math::to_int(turn) + 7 * j);
        const Vec2 way = Vec2::at_angle(dir.angle() + 0.38 * (j - 3) + 0.03 * (number % 10)) *
                         ((50 + (number >> 4) % 40) * px);
        // The drop grows with the square of the share, which bends the flight downwards.
        const auto at = [&](double share) { return w + way * share + Vec2{0, 90 * px * share * share}; };
        item.draw_line(at(std::max(0.0, k - TAIL)), at(k), colour, 3.2 * px);
    }
}
