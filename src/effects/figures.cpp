/*
 * Turns the groups of an army into a handful of figures and draws those with their blows and
 * shots. add_cluster decides how many stand and where; it leaves race, tint, target and scale at
 * their defaults, for the caller to fill in before drawing. The drawing keeps no motion between
 * frames: where a figure leans or an arrow flies follows from the clock `t` and the figure's
 * number `i`. Pictures lie in tables that fill at first use, and prepare_figures can fill them
 * ahead, one step a call.
 */
#include "effects/figures.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "effects/steps.h"
#include "engine/pictures.h"
#include "kit/gfx_textures.h"
#include "kit/sprites.h"
#include "nav/fight_spot.h"

namespace {

using Lane = BattleFigure::Lane;

// Sizes the counters that add_cluster indexes by lane, so it has to match the number of values in
// Lane.
constexpr int LANES = 3;
constexpr double STEP = 30;  ///< between figures

Lane lane_of(TroopType type) {
    switch (type) {
        case TroopType::infantry:
        case TroopType::cavalry:
            return Lane::melee;
        case TroopType::flying:
            return Lane::fly;
        default:
            return Lane::back;
    }
}

/// How far in front of the middle a row stands.
double forward_of(Lane lane, int row, int melee_rows) {
    // With two rows of melee these stand at 18 and -12, and the first row behind them at 18 - 60 =
    // -42. Without melee the back lane starts at -40. Flyers start at -8 whoever else is there,
    // since they hang above the others.
    constexpr double FRONT = 18, ALONE = -40, FLYING = -8;
    if (lane == Lane::fly) return FLYING - STEP * row;
    if (lane == Lane::melee) return FRONT - STEP * row;
    return melee_rows > 0 ? FRONT - STEP * (melee_rows + row) : ALONE - STEP * row;
}

/// Never freed: at the end of the program the screen is gone before such a static would be.
const Texture& disc() {
    // White, so that the colour given while drawing decides how it looks; the last 3% of the
    // radius fade out to soften the edge.
    static const Texture& one =
        *new Texture(pictures::radial(64, 64, {{0, WHITE}, {0.97, WHITE}, {1, WHITE.with_alpha(0)}}));
    return one;
}

// The place in the table is the plain value of both enums, so these must count up from 0 without
// gaps. A picture that is still absent is asked for again at the next call.
const Texture& picture(Race race, TroopType type) {
    constexpr std::size_t RACES = names_of<Race>.size(), TYPES = TROOP_TYPES.size();
    static auto& all = *new std::array<std::array<Texture, TYPES>, RACES>;
    Texture& one = all[static_cast<std::size_t>(race)][static_cast<std::size_t>(type)];
    if (one.state() == Texture::State::ABSENT) one = UI::unit_tex(race, type);
    return one;
}

// The lower half of the sine is cut to 0, so a figure rests for half of each cycle between two
// blows.
double wave(double angle) { return std::max(0.0, math::sin(angle)); }

/// How far he has left his place for a blow, and how far along it he is.
struct Blow {
    // Before scaling: draw_figure multiplies it by the figure's `sc`.
    Vec2 offset;
    // From 0 to 1, and above 0 for infantry and cavalry alone; draw_strokes shows the arc of a
    // weapon by it.
    double swing = 0;
};

// Flyers bob up and down even without a fight; the others stand still then.
Blow blow(const BattleFigure& figure, double t, double phase, bool fighting) {
    const double bob = figure.type == TroopType::flying ? 5 * math::sin(1.4 * phase) : 0;
    Blow blow{{0, bob}};
    if (!fighting) return blow;
    switch (figure.type) {
        case TroopType::infantry:
            blow.swing = wave(1.6 * phase);
            blow.offset = figure.fwd * (8 * blow.swing);
            break;
        case TroopType::cavalry:
            blow.swing = wave(1.3 * phase);
            blow.offset = figure.fwd * (13 * blow.swing);
            break;
        case TroopType::flying: {
            // A cycle lasts 1 / 0.45, about 2.2 seconds, and its first 35% are the dive. The half
            // sine goes from 0 to 1 and back, so he comes at most three quarters of the way to his
            // target and is home when the dive ends. It is added to the bob, which goes on
            // meanwhile.
            constexpr double DIVES = 0.35;
            const double v = fraction(0.45 * t + 0.23 * figure.i);
            if (v < DIVES) blow.offset += (figure.tgt - figure.p) * (0.75 * math::sin(math::PI * v / DIVES));
            break;
        }
        case TroopType::archer:
            // Against the direction he looks: the archer leans back.
            blow.offset = -figure.fwd * (2.5 * wave(1.5 * phase));
            break;
        default:
            break;
    }
    return blow;
}

void draw_strokes(Item& item, const BattleFigure& figure, Vec2 at, double swing, double phase) {
    const double sc = figure.sc;
    // A sine is above 0.9 from about 64 to 116 degrees, so the arc flashes for roughly a seventh
    // of the cycle, at the far end of the step forward.
    if (swing > 0.9) {
        constexpr double REACH = 1.1;
        const double angle = figure.fwd.angle();
        item.draw_arc(at + (figure.fwd * 18 + Vec2{0, -14}) * sc, 13 * sc, angle - REACH, angle + REACH, 10,
                      WHITE.with_alpha(0.85F), 3 * sc, true);
    }
    if (figure.type == TroopType::mage) {
        const double glow = 0.5 + 0.5 * math::sin(2.2 * phase);
        // Pulses between 0.35 and 0.7, and fades together with the figure's tint.
        const auto alpha = static_cast<float>((0.35 + 0.35 * glow) * figure.tint.a);
        item.draw_circle(at + (figure.fwd * 13 + Vec2{0, -18}) * sc, (5 + 5 * glow) * sc,
                         {0.7F, 0.5F, 1, alpha});
    }
}

/// What a troop type shoots, and how.
struct Shot {
    // 0 marks those who do not shoot; draw_shots passes them over.
    double rate = 0;    ///< shots in a second
    double height = 0;  ///< of its way
};

Shot shot_of(TroopType type) {
    switch (type) {
        case TroopType::archer:
            return {0.9, 34};
        case TroopType::mage:
            return {0.7, 16};
        case TroopType::siege:
            return {0.45, 60};
        default:
            return {};
    }
}

// What is neither arrow nor spell is a stone, which has no trail: `tail` goes unused for it.
void draw_shot(Item& item, TroopType type, Vec2 tail, Vec2 head) {
    constexpr Colour ARROW = Colour::hex("5a3c1a"), STONE = Colour::hex("7a6a58");
    if (type == TroopType::archer) {
        item.draw_line(tail, head, ARROW, 2, true);
        item.draw_circle(head, 1.6, {0.92F, 0.92F, 0.95F});
    } else if (type == TroopType::mage) {
        item.draw_line(tail, head, {0.7F, 0.5F, 1, 0.6F}, 4, true);
        item.draw_circle(head, 4.5, {0.85F, 0.7F, 1, 0.95F});
    } else {
        item.draw_circle(head, 5, STONE);
    }
}

}  // namespace

void add_cluster(std::vector<BattleFigure>& figures, std::span<const FigureGroup> groups,
                 const Cluster& cluster) {
    double n = 0, n0 = 0;
    for (const FigureGroup& group : groups) {
        n += group.n;
        n0 += group.n0;
    }
    // With a cap of 14 and 50 of 100 soldiers left, 7 figures are wanted. Rounding up and the
    // lower limit keep one for the last soldier, the upper limit holds when there are more
    // soldiers than at the start, and the 1 below the fraction prevents a division by zero.
    const int wanted =
        cluster.exact
            ? cluster.cap
            : math::clamp(math::to_int(std::ceil(cluster.cap * n / std::max(1.0, n0))), 1, cluster.cap);
    // Counted from the old end of the list, which may already hold the figures of other clusters.
    const std::size_t first = figures.size(), most = first + static_cast<std::size_t>(cluster.cap);
    std::array<int, LANES> in_lane{};
    for (std::size_t j = 0; j < groups.size(); ++j) {
        const FigureGroup& group = groups[j];
        if (group.n < 1) continue;
        // A group that still has a soldier asks for at least one figure, so the sum can pass
        // `wanted`: 90, 5 and 5 soldiers with 7 wanted give 6 + 1 + 1 = 8. The cap ends the loop,
        // at the cost of the later groups.
        const int count = std::max(1, math::to_int(math::round(wanted * group.n / std::max(1.0, n))));
        for (int i = 0; i < count && figures.size() < most; ++i) {
            const Lane lane = lane_of(group.type);
            ++in_lane[static_cast<std::size_t>(lane)];
            // The number builds on the group's place in the list, empty groups included, so the
            // others keep theirs, and with it their rhythm, when a group dies out.
            figures.push_back({.type = group.type,
                               .i = cluster.seed + 7 * static_cast<int>(j) + i,
                               .fwd = cluster.fwd,
                               .lane = lane});
        }
    }

    // Taken after the last push_back, which may move the list in memory and would leave an earlier
    // span dangling.
    const std::span<BattleFigure> added = std::span(figures).subspan(first);
    const int per_row =
        cluster.fit ? fight_spot::fight_per_row(static_cast<int>(added.size()), cluster.fwd, cluster.per_row)
                    : cluster.per_row;
    // Rounded up: 7 fighters in rows of 5 make 2 rows. The back lane starts behind them. Index 0
    // is Lane::melee.
    const int melee_rows = (in_lane[0] + per_row - 1) / per_row;
    const Vec2 side{-cluster.fwd.y, cluster.fwd.x};
    std::array<int, LANES> placed{};
    for (BattleFigure& figure : added) {
        const auto lane = static_cast<std::size_t>(figure.lane);
        const int place = placed[lane]++, row = place / per_row;
        // The last row is centred by its own count: of 7 figures in rows of 5, the first row spans
        // -60 to 60 and the remaining two stand at -15 and 15.
        const int in_row = std::min(per_row, in_lane[lane] - row * per_row);
        const double lateral = (place % per_row - (in_row - 1) / 2.0) * STEP;
        // Drawn from the figure's number, not from a running random state, so that he does not
        // jump about when the cluster is built anew in the next frame.
        const Vec2 jitter{scatter(figure.i) % 9 - 4.0, scatter(5 * figure.i) % 7 - 3.0};
        figure.ground =
            cluster.c +
            (cluster.fwd * forward_of(figure.lane, row, melee_rows) + side * lateral) * cluster.spread +
            jitter / cluster.spread;
        constexpr double FLIES = 56;
        // The picture is lifted while `ground` stays below, where the shadow is drawn.
        figure.p = figure.ground - Vec2{0, figure.lane == Lane::fly ? FLIES : 0};
    }
}

void draw_figure(Item& item, const BattleFigure& figure, double t, bool fighting, int parts) {
    constexpr double FIG = BattleFigure::FIG;
    const double phase = 2.6 * t + 0.9 * figure.i, sc = figure.sc;
    if ((parts & FIGURE_SHADOW) != 0) {
        const bool flies = figure.type == TroopType::flying;
        // Flyers cast a smaller and paler shadow. It is tied to `ground` and not to the blow, so
        // it stays put while he lunges or dives.
        const double r = (flies ? 0.16 : 0.22) * FIG * sc;
        const Vec2 at = figure.ground + Vec2{0, 12 * sc};
        item.draw_texture_rect(disc(), {at.x - r, at.y - 0.45 * r, at.x + r, at.y + 0.45 * r}, false,
                               BLACK.with_alpha((flies ? 0.14F : 0.25F) * figure.tint.a));
    }
    if ((parts & (FIGURE_PICTURE | FIGURE_STROKES)) == 0) return;
    const Blow struck = blow(figure, t, phase, fighting);
    const Vec2 at = figure.p + struck.offset * sc;
    if ((parts & FIGURE_PICTURE) != 0) {
        Rect box = Rect::sized(at.x - FIG * sc / 2, at.y - BattleFigure::HEAD * FIG * sc, FIG * sc, FIG * sc);
        // A box with its sides swapped mirrors the picture for those who look left. The small
        // margin keeps a figure who looks almost straight up or down from being flipped.
        if (figure.fwd.x < -0.05) std::swap(box.left, box.right);
        item.draw_texture_rect(picture(figure.race, figure.type), box, false, figure.tint);
    }
    if ((parts & FIGURE_STROKES) != 0 && fighting) draw_strokes(item, figure, at, struck.swing, phase);
}

void draw_shots(Item& item, std::span<const BattleFigure> figures, double t) {
    for (const BattleFigure& figure : figures) {
        const Shot shot = shot_of(figure.type);
        if (shot.rate == 0) continue;
        // The share of the way flown, from 0 to 1, after which the next shot starts at once. The
        // number shifts the start, so that a row does not shoot as one.
        const double a = fraction(t * shot.rate + 0.31 * figure.i);
        const Vec2 from = figure.p + figure.fwd * 10 + Vec2{0, -20};
        const Vec2 to = figure.tgt + Vec2{scatter(figure.i) % 36 - 18.0, scatter(3 * figure.i) % 24 - 18.0};
        // A straight line, lifted by a half sine: an arrow is 34 above the line at half way and on
        // it at both ends.
        const auto on_way = [&](double share) {
            return from.lerp(to, share) - Vec2{0, shot.height * math::sin(math::PI * share)};
        };
        // The tail follows 8% behind and waits at the shooter until the head is that far.
        draw_shot(item, figure.type, on_way(std::max(0.0, a - 0.08)), on_way(a));
        // Over the last 8% of the way a burst grows where the shot lands, from radius 4 to about
        // 11.
        if (a > 0.92) item.draw_circle(to, 4 + 90 * (a - 0.92), {1, 0.8F, 0.4F, 0.5F});
    }
}

// Step 0 prepares the two shared textures, steps 1 to ALL one picture each, going through the
// types of a race before the next race. The counter is static, so the work is done once in a
// program, and later calls return false.
bool prepare_figures() {
    constexpr std::size_t TYPES = TROOP_TYPES.size(), ALL = RACE_KEYS.size() * TYPES;
    static std::size_t next = 0;
    if (next > ALL) return false;
    if (next == 0) {
        disc().prepare();
        Gfx::soft().prepare();
    } else {
        picture(RACE_KEYS[(next - 1) / TYPES], TROOP_TYPES[(next - 1) % TYPES]).prepare();
    }
    ++next;
    return true;
}
