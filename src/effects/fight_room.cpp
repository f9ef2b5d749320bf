/*
 * Finds free places for the bars, texts and name plates of battles. The constructor turns the
 * limits of the HUD into map lengths and collects the badges; `place` then settles one bar after
 * another, each keeping clear of those before it, so their order decides which one moves. `lower`
 * changes the home of two bars and thus has to come before `place`. The `clear_` methods for texts
 * only answer an area: later texts avoid it only once the caller has entered it in the shared
 * `FramePlaces`.
 */
#include "effects/fight_room.h"

#include <algorithm>
#include <array>

namespace {

constexpr int NUMBERS = FramePlaces::bar | FramePlaces::number | FramePlaces::crit;

constexpr double HUD_BOTTOM = 120, SCR_RIGHT = 110;  // of the canvas
constexpr double HUD_ROOM = 80;       ///< below the HUD and between bars under it, for their numbers
constexpr double SIDE_GAP = 36;       ///< to a bar that stands beside another one there
constexpr double SIDE_NUM_ROOM = 44;  ///< below it
constexpr double NEAR_CLEAR = 120, FAR_CLEAR = 200;  ///< how far a bar moves, at most

/// A way down counts half as much again: there the bar would cover its squad.
double cost_of(Vec2 by, double k) { return by.length() / k * (by.y > 0 ? 1.5 : 1); }

// Both sides are checked, because for rectangles apart in both directions two negative lengths
// would give a positive area.
double common_area(const Rect& a, const Rect& b) {
    const double width = std::min(a.right, b.right) - std::max(a.left, b.left);
    const double height = std::min(a.bottom, b.bottom) - std::max(a.top, b.top);
    return width > 0 && height > 0 ? width * height : 0;
}

/// Ways to try, the shortest first.
std::vector<Vec2> grid(int up, int down, int aside) {
    std::vector<Vec2> all;
    for (int y = -up; y <= down; ++y)
        for (int x = -aside; x <= aside; ++x) all.push_back({28.0 * x, 22.0 * y});
    // The searches stop at the first way that is too dear, which is right only in this order.
    // Among equal costs the higher row comes first, then the one further left.
    std::ranges::stable_sort(all, {}, [](Vec2 by) { return cost_of(by, 1); });
    return all;
}

// A line that lies wholly inside crosses no edge, hence the look at its ends.
bool meets(const Rect& r, Vec2 a, Vec2 b) {
    if (r.contains(a) || r.contains(b)) return true;
    const Vec2 corners[] = {{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
    for (std::size_t i = 0; i < 4; ++i)
        if (geometry::crossing(a, b, corners[i], corners[(i + 1) % 4])) return true;
    return false;
}

}  // namespace

Vec2 top_clear(Vec2 top, std::span<const Vec2> anchors, double px, double size) {
    constexpr double BAR_W = BattleBar::BAR_W, BAR_H = BattleBar::BAR_H;
    if (anchors.empty()) return top;
    const double highest = std::ranges::min(anchors, {}, &Vec2::y).y;
    std::vector<Vec2> candidates{top};
    // Places beside each bar at the wanted height. They are 64 pixels off, a little more than the
    // 60 that the test below asks for, so that a bar doesn't rule out its own neighbours.
    for (const Vec2 bar : anchors)
        for (const double side : {-1, 1})
            if (const double x = bar.x + side * (BAR_W + 64) * px;
                std::abs(x - top.x) < 0.6 * size + (BAR_W + 64) * px)
                candidates.push_back({x, top.y});
    candidates.push_back({top.x, std::min(top.y, highest - BAR_H * px)});
    // Just above the highest bar, in case no candidate passes, as when rounding spoils the one
    // that lies exactly a bar's height away.
    Vec2 best{top.x, highest - BAR_H * px};
    double least = std::numeric_limits<double>::infinity();
    for (const Vec2 c : candidates) {
        const double cost = std::abs(c.x - top.x) + 1.5 * std::abs(c.y - top.y);
        const bool is_free = std::ranges::none_of(anchors, [&](Vec2 bar) {
            return std::abs(bar.x - c.x) < (BAR_W + 60) * px && std::abs(c.y - bar.y) < BAR_H * px;
        });
        if (!is_free || cost >= least) continue;
        least = cost;
        best = c;
    }
    return best;
}

// The lower bound of the zoom keeps `px` finite, at most 20 map pixels.
FightRoom::FightRoom(FramePlaces& places, double zoom) : px(1 / std::max(zoom, 0.05)), places_(places) {
    const Rect& seen = places.seen();
    if (!seen.empty()) {
        hud_y_ = seen.top + HUD_BOTTOM * px;
        // As far above the view as `hud_y_` is below its upper edge. With the view's top at 0 and
        // zoom 2 they are -60 and 60. Bars that end above this limit are out of sight and aren't
        // pulled down.
        hud_lim_ = seen.top - HUD_BOTTOM * px;
        left_ = seen.left;
        right_ = seen.right - SCR_RIGHT * px;
    }
    // Badges and heads are copied here once. Those entered later don't move any bar of this
    // object.
    for (const FramePlaces::Taken& one : places.taken())
        if ((one.kind & (FramePlaces::badge | FramePlaces::head)) != 0) badges_.push_back(one.area);
}

// Bars.

void FightRoom::place(BattleBar& bar) {
    // First out of the way of badges and bars, then below the HUD. If that lowered the bar, it may
    // have landed on a badge and is cleared again, this time with its present top as the limit, so
    // that it doesn't climb back.
    const Vec2 clear = clear_of_badges(bar, bar.home);
    bar.at = under_hud(bar, clear);
    bar.is_under_hud = bar.at.y > clear.y + 0.5;
    if (bar.is_under_hud) bar.at = clear_of_badges(bar, bar.at, bar.box_at(bar.at).top);
    bar.link = link(bar);
    // Entered only after `link`, which would otherwise find the bar's own box in the way of its
    // line.
    bars_.push_back(bar.box_at(bar.at));
    places_.take(bars_.back(), FramePlaces::bar);
}

/// Among ways out, the cheapest one; what it still covers of badges adds to its cost.
struct FightRoom::Search {
    const Rect& box;
    const double k, min_top;
    const std::vector<Rect>&badges, &bars;
    Vec2 best;
    double cost = NONE;
    bool covers = false;  ///< the best one still lies on a badge

    // The way alone is a lower bound of the cost, so dear ones are dropped before any overlap is
    // measured. Another bar rules a way out, while a badge only makes it dearer: 10 by 10 covered
    // pixels cost as much as a way of 100.
    void try_way(Vec2 by) {
        const double own = cost_of(by, k);
        if (own >= cost) return;
        const Rect moved = box.moved(by);
        if (moved.top < min_top - 0.5) return;
        for (const Rect& bar : bars)
            if (bar.overlaps(moved)) return;
        double all = own;
        for (const Rect& badge : badges)
            if ((all += common_area(moved, badge) / (k * k)) >= cost) return;
        best = by;
        cost = all;
        covers = all > own + 0.5;
    }
};

// Tries ever worse answers: stay, a near place that is clear, a farther one that is clear, the
// cheapest near one that still covers a badge, and at last a place beyond all bars in the way.
Vec2 FightRoom::clear_of_badges(const BattleBar& bar, Vec2 p, double min_top) const {
    // The ways are in pixels of the screen and are scaled by `k` when used, so one grid serves
    // every zoom.
    static const std::vector<Vec2> GRID = grid(5, 3, 4), GRID_FAR = grid(10, 6, 8);
    const Rect box = bar.box_at(p);
    const double k = bar.k;
    const auto all_near = [](const std::vector<Rect>& all, const Rect& area) {
        std::vector<Rect> found;
        std::ranges::copy_if(all, std::back_inserter(found), [&](const Rect& r) { return r.overlaps(area); });
        return found;
    };
    std::vector<Rect> hits = all_near(badges_, box);
    std::ranges::copy(all_near(bars_, box), std::back_inserter(hits));
    if (hits.empty()) return p;

    // No way tried is longer than `FAR_CLEAR`, so whatever lies outside this area can't be met.
    const Rect around = box.grown((FAR_CLEAR + 10) * k);
    const std::vector<Rect> near_badges = all_near(badges_, around), near_bars = all_near(bars_, around);
    Search search{
        .box = box, .k = k, .min_top = min_top, .badges = near_badges, .bars = near_bars, .best = {}};
    // The shortest ways out over each edge of what is hit, with 2 pixels to spare. If the box ends
    // at 100 and the hit begins at 80, the way up is -22.
    for (const Rect& hit : hits)
        for (const Vec2 by : {Vec2{0, hit.top - box.bottom - 2 * k}, Vec2{hit.left - box.right - 2 * k, 0},
                              Vec2{hit.right - box.left + 2 * k, 0}, Vec2{0, hit.bottom - box.top + 2 * k}})
            if (cost_of(by, k) <= NEAR_CLEAR) search.try_way(by);
    for (const Vec2 by : GRID) {
        // Covered badges can only add to the cost, so no later way can beat the best one.
        if (const double cost = cost_of(by, 1); cost > NEAR_CLEAR || cost >= search.cost) break;
        search.try_way(by * k);
    }
    if (search.cost < NONE && !search.covers) return p + search.best;
    for (const Vec2 by : GRID_FAR) {
        if (cost_of(by, 1) > FAR_CLEAR) break;
        // A new search for each way: in a shared one, a cheap way that covers a badge would shut
        // out a dearer one that is clear.
        Search far{
            .box = box, .k = k, .min_top = min_top, .badges = near_badges, .bars = near_bars, .best = {}};
        far.try_way(by * k);
        if (far.cost < NONE && !far.covers) return p + far.best;
    }
    if (search.cost < NONE) return p + search.best;
    // Without a limit for its top the bar goes up. With one it has been put below the HUD and may
    // only go down.
    return stacked(bar, p, min_top == -NONE);
}

/// Beyond all bars that are in the way.
Vec2 FightRoom::stacked(const BattleBar& bar, Vec2 p, bool upward) const {
    // Each pass leaves one bar behind and the direction never changes, so no bar is met twice and
    // this many passes are enough.
    for (std::size_t pass = 0; pass <= bars_.size(); ++pass) {
        const Rect box = bar.box_at(p);
        const auto hit = std::ranges::find_if(bars_, [&](const Rect& other) { return other.overlaps(box); });
        if (hit == bars_.end()) break;
        p.y += upward ? hit->top - box.bottom - 2 * bar.k : hit->bottom - box.top + 2 * bar.k;
    }
    return p;
}

Vec2 FightRoom::under_hud(const BattleBar& bar, Vec2 p) const {
    const double k = bar.k;
    const Rect first = bar.box_at(p);
    if (first.top >= hud_y_ + HUD_ROOM * k || first.bottom < hud_lim_) return p;
    // The top comes to 200 pixels below the view's upper edge: 120 for the HUD and 80 for the
    // numbers.
    p.y += hud_y_ + HUD_ROOM * k - first.top;
    for (int pass = 0; pass < 3; ++pass) {
        const Rect box = bar.box_at(p);
        double down = 0, aside = 0;
        for (const Rect& other : bars_) {
            if (!other.grown(-2).overlaps(box)) continue;
            // `down` leads below the lowest bar that is hit, `aside` to the nearest free place
            // beside one of them, where 0 means none. A place aside wins, because it keeps the bar
            // near the HUD, and needs no further pass, as `side_free` has checked it against all
            // bars.
            down = std::max(down, other.bottom + HUD_ROOM * k - box.top);
            for (const double dx :
                 {other.left - SIDE_GAP * k - box.right, other.right + SIDE_GAP * k - box.left})
                if ((aside == 0 || std::abs(dx) < std::abs(aside)) && side_free(box.moved({dx, 0}), k))
                    aside = dx;
        }
        if (down <= 0) break;
        if (aside != 0) {
            p.x += aside;
            break;
        }
        p.y += down;
    }
    return p;
}

bool FightRoom::side_free(Rect box, double k) const {
    if (box.left < left_ || box.right > right_) return false;
    // The numbers below the bar need room too, so the box is tested with them.
    box.bottom += SIDE_NUM_ROOM * k;
    return std::ranges::none_of(bars_, [&](const Rect& other) { return other.grown(-2).overlaps(box); });
}

// Answers the first such bar in the order of placing. The pointer leads into `bars_` and holds
// only until the next bar is placed.
const Rect* FightRoom::hit(std::span<const Vec2> path) const {
    for (const Rect& bar : bars_)
        for (std::size_t i = 1; i < path.size(); ++i)
            if (meets(bar, path[i - 1], path[i])) return &bar;
    return nullptr;
}

void FightRoom::lower(BattleBar& a, BattleBar& b) const {
    double down = 0;
    bool is_seen = false;
    for (const BattleBar* const bar : {&a, &b}) {
        const Rect box = bar->box_at(bar->home);
        // Both bars go down by the larger need and so keep their position to each other: with tops
        // at 150 and 170 and a limit of 200, both move by 50. Neither ever goes up, and nothing
        // happens if both are out of sight.
        down = std::max(down, hud_y_ + HUD_ROOM * bar->k - box.top);
        is_seen |= box.bottom > hud_lim_;
    }
    if (!is_seen) return;
    a.home.y += down;
    b.home.y += down;
}

// The line from a moved bar back to its home. It is empty if the bar was put below the HUD or has
// moved less than 90 pixels.
std::vector<Vec2> FightRoom::link(const BattleBar& bar) const {
    constexpr double LINK_MIN = 90, BESIDE = 8, STUB = 14;
    const double k = bar.k;
    if (bar.is_under_hud || bar.at.distance(bar.home) < LINK_MIN * k) return {};
    const Vec2 to = bar.home + Vec2{0, (BattleBar::BAR_LINE + 10) * k};
    const Rect line = Rect::sized(bar.at.x - bar.width / 2 * k, bar.at.y, (bar.width + 12) * k,
                                  (BattleBar::BAR_LINE + 6) * k);
    // The point of the bar nearest to its home.
    const Vec2 from{math::clamp(to.x, line.left, line.right), math::clamp(to.y, line.top, line.bottom)};
    std::vector<Vec2> path{from, to};
    const Rect* const in_way = hit(path);
    if (!in_way) return path;
    std::vector<Vec2> shortest;
    double least = NONE;
    // Around the bar in the way, on its left or right: across, along it, and across again. The
    // shorter detour that meets no bar is taken.
    for (const double x : {in_way->left - BESIDE * k, in_way->right + BESIDE * k}) {
        const std::vector<Vec2> detour{from, {x, from.y}, {x, to.y}, to};
        const double length = std::abs(x - from.x) + std::abs(to.y - from.y) + std::abs(to.x - x);
        if (length >= least || hit(detour)) continue;
        least = length;
        shortest = detour;
    }
    if (!shortest.empty()) return shortest;
    // If both detours are blocked, a stub still shows the direction, but never reaches beyond the
    // home.
    return {from, from + (to - from).normalised() * std::min(STUB * k, from.distance(to))};
}

// Texts.

const FramePlaces::Taken* FightRoom::covered(const Rect& area, int kinds) const {
    for (const FramePlaces::Taken& one : places_.fights())
        if ((one.kind & kinds) != 0 && one.area.overlaps(area)) return &one;
    return nullptr;
}

Rect FightRoom::clear_text(Rect text, double anchor) const {
    const double gap = 4 * px;
    bool upward = true;
    if (is_below_hud(anchor) && text.top < hud_y_ + gap) {
        text = text.moved({0, hud_y_ + gap - text.top});
        upward = false;
    }
    // A text turns from up to down at most once, so it can meet each area once on either way. That
    // bounds the passes and keeps it from swinging between two areas.
    for (std::size_t pass = 0; pass <= 2 * places_.fights().size(); ++pass) {
        const FramePlaces::Taken* const hit = covered(text, NUMBERS | FramePlaces::aside);
        if (!hit) break;
        if (upward && is_below_hud(anchor) && hit->area.top - text.height() < hud_y_ + gap) upward = false;
        text = text.moved({0, upward ? hit->area.top - text.bottom : hit->area.bottom + gap - text.top});
    }
    return text;
}

// Moves only sideways, so that the column keeps its height unless the HUD pushes it down. A
// negative `way` means left, anything else right.
Rect FightRoom::clear_column(Rect column, double way, double anchor) const {
    const double gap = 10 * px;
    if (is_below_hud(anchor) && column.top < hud_y_ + gap)
        column = column.moved({0, hud_y_ + gap - column.top});
    for (std::size_t pass = 0; pass <= places_.fights().size(); ++pass) {
        const FramePlaces::Taken* const hit = covered(column, NUMBERS);
        if (!hit) break;
        column = column.moved(
            {way < 0 ? hit->area.left - gap - column.right : hit->area.right + gap - column.left, 0});
    }
    return column;
}

Rect FightRoom::clear_skill(Rect skill, double gap, double anchor) const {
    /// How far it must move to leave all that it covers, upward or down.
    const auto way_out = [&](bool upward) {
        // The largest distance over all areas covered now: with the bottom at 100, areas from 90
        // and 70 and a gap of 4, the way up is 34. It is 0 when nothing is covered, which ends the
        // loops below.
        double way = 0;
        for (const FramePlaces::Taken& one : places_.fights())
            if (one.area.overlaps(skill))
                way = std::max(
                    way, upward ? skill.bottom - one.area.top + gap : one.area.bottom - skill.top + gap);
        return upward ? -way : way;
    };
    const std::size_t passes = places_.fights().size();
    for (std::size_t pass = 0; pass <= passes; ++pass) {
        // The new place may cover other areas, so it is measured again after each move.
        const double way = way_out(true);
        if (way == 0) break;
        skill = skill.moved({0, way});
    }
    if (!is_below_hud(anchor) || skill.top >= hud_y_ + gap) return skill;
    // The way up has ended under the HUD, so the search starts again at its lower edge and goes
    // down.
    skill = skill.moved({0, hud_y_ + gap - skill.top});
    for (std::size_t pass = 0; pass <= passes; ++pass) {
        const double way = way_out(false);
        if (way == 0) break;
        skill = skill.moved({0, way});
    }
    return skill;
}

Rect FightRoom::clear_plate(Rect plate) const {
    std::vector<Rect> taken(places_.names().begin(), places_.names().end());
    for (const FramePlaces::Taken& one : places_.fights())
        if ((one.kind & (FramePlaces::result | FramePlaces::bar)) != 0) taken.push_back(one.area);
    // The plate only goes up, past names, results and bars. After six moves it stays where it is,
    // even if something is still covered.
    for (int pass = 0; pass < 6; ++pass) {
        const auto hit = std::ranges::find_if(taken, [&](const Rect& one) { return one.overlaps(plate); });
        if (hit == taken.end()) break;
        plate = plate.moved({0, hit->top - 4 * px - plate.bottom});
    }
    return plate;
}
