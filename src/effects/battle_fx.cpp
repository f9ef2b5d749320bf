/*
 * Draws battles on the map and in an open field, and keeps the bars and plates for the end so that
 * they lie over all the fights. `begin` stores the frame and empties the lists; then `draw` or
 * `draw_field` runs for each battle, and `end` finds room for all signs together and draws them.
 * Each battle first refills `last_squads`, which the later steps of the same battle read. `signs_`
 * and `battles_` grow in step, so one index serves both, while `gone_` outlives `begin` because
 * fallen bars fade over several frames.
 */
#include "effects/battle_fx.h"

#include <algorithm>

#include "base/profile.h"
#include "effects/areas.h"
#include "effects/boss.h"
#include "effects/particles.h"
#include "effects/standard.h"
#include "effects/steps.h"
#include "effects/wall.h"

namespace {

constexpr double FIG = BattleFigure::FIG;
constexpr Colour GROUND{0.3F, 0.22F, 0.1F, 0.35F};

/// The soldiers of some groups, each shared by `squads`.
template <class Count>
std::vector<FigureGroup> soldiers(const std::vector<BattleView::Group>& groups, std::span<const int> places,
                                  Count count, double squads = 1) {
    // Both the present count and the first one are divided, so the ratio of losses stays the same
    // in each part. With 900 defenders against three squads, 300 stand before each. Groups without
    // a type have no figures and are left out.
    std::vector<FigureGroup> all;
    for (const int place : places) {
        const BattleView::Group& group = groups[static_cast<std::size_t>(place)];
        if (group.type) all.push_back({*group.type, count(place) / squads, group.n0 / squads});
    }
    return all;
}

std::vector<int> places_of(const std::vector<BattleView::Group>& groups) {
    std::vector<int> places(groups.size());
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = static_cast<int>(i);
    return places;
}

/// How an outer squad lines up.
Cluster formation(const BattleView& V, const BattleSquad& squad) {
    // `dir` points from the centre out to the squad, so the soldiers look along `-dir`. A squad at
    // a wall keeps the wide form even in compact view, because `add_outer` afterwards moves its
    // figures to the wall.
    constexpr double OFF = 70, SPREAD = 1.6, COMPACT_OFF = 40;
    if (V.compact && !squad.at_wall)
        return {.c = squad.place + squad.dir * COMPACT_OFF,
                .fwd = -squad.dir,
                .seed = 1000 * squad.sq,
                .cap = std::min(V.cap_out, 12),
                .per_row = 6,
                .fit = true};
    return {.c = squad.place + squad.dir * OFF,
            .fwd = -squad.dir,
            .seed = 1000 * squad.sq,
            .cap = V.cap_out,
            .spread = SPREAD,
            .fit = !squad.at_wall};
}

void dress(std::span<BattleFigure> figures, Race race, const Colour& tint, Vec2 target) {
    for (BattleFigure& figure : figures) {
        figure.race = race;
        figure.tint = tint;
        figure.tgt = target;
    }
}

/// Where the bar of a squad at a wall hangs: over all its soldiers, or below them when they stand below the
/// city.
Vec2 wall_anchor(std::span<const BattleFigure> figures, Vec2 dir, double px) {
    // `figures` must not be empty, since the first one gives the starting height. Downwards is
    // positive: with `dir.y` above 0.3 the squad is below the city and the bar hangs under its
    // lowest soldier, elsewhere above the highest.
    double x = 0, highest = figures.front().p.y, lowest = highest;
    for (const BattleFigure& figure : figures) {
        x += figure.p.x / static_cast<double>(figures.size());
        highest = std::min(highest, figure.p.y);
        lowest = std::max(lowest, figure.p.y);
    }
    return {x, dir.y > 0.3 ? lowest + 0.28 * FIG + 26 * px : highest - 0.72 * FIG - 20 * px};
}

/// A ring on the ground around soldiers, in the colour of their side.
void draw_oval(Item& item, std::span<const BattleFigure> figures, const Colour& colour, double px) {
    if (figures.empty()) return;
    Vec2 low = figures.front().ground, high = low;
    for (const BattleFigure& figure : figures) {
        low = {std::min(low.x, figure.ground.x), std::min(low.y, figure.ground.y)};
        high = {std::max(high.x, figure.ground.x), std::max(high.y, figure.ground.y)};
    }
    // The margin keeps `rx` above zero even for a single figure, so the division in the next step
    // holds.
    const double rx = (high.x - low.x) / 2 + 0.45 * FIG;
    const double flat = std::max((high.y - low.y) / 2 + 0.3 * FIG, 0.42 * rx) / rx;
    item.draw_set_transform((low + high) / 2 + Vec2{0, 6}, 0, {1, flat});
    item.draw_circle({}, rx, colour.with_alpha(0.13F));
    // The transform squeezes heights by `flat`, so the stroke is divided by it. With `px` 1 and
    // `flat` 0.42, 3 becomes about 4.3 at the sides and 1.8 at top and bottom.
    item.draw_ring({}, rx, colour.with_alpha(0.8F), std::max(2.0, 3 * px) / flat * 0.6);
    item.draw_set_transform({});
}

/// The part of a city's picture that hides whoever stands behind it.
void draw_wall_over(Item& item, const Rect& hidden, const Rect& wall, const Texture& picture) {
    // Just the overlap of hidden soldiers and wall is painted again; the rest of the picture would
    // cover things that were drawn over it meanwhile.
    const Rect common{std::max(hidden.left, wall.left), std::max(hidden.top, wall.top),
                      std::min(hidden.right, wall.right), std::min(hidden.bottom, wall.bottom)};
    if (common.empty()) return;
    // Turns map distances into pixels of the picture: with a picture of 400 on a wall 200 wide, a
    // part that begins 50 from the left is read from pixel 100.
    const Vec2 scale{picture.width() / wall.width(), picture.height() / wall.height()};
    item.draw_texture_part(picture, common,
                           {(common.left - wall.left) * scale.x, (common.top - wall.top) * scale.y,
                            (common.right - wall.left) * scale.x, (common.bottom - wall.top) * scale.y});
}

/// Where a deed strikes that has no look of its own: light, and a ring that runs over the ground.
void draw_impact(Item& item, Vec2 hit, const Colour& colour, double age, double fresh, bool fx_low) {
    // `fresh` falls from 1 to 0 while `age` grows, so the ring fades as it widens, from 22 to
    // nearly 97 at half a second. Low effects drop the light but keep the ring.
    if (!fx_low) draw_soft(item, hit, {140, 100}, colour.lightened(0.5F).with_alpha(alpha(0.5 * fresh)));
    item.draw_set_transform(hit + Vec2{0, 14}, 0, {1, 0.42});
    item.draw_ring({}, 22 + 150 * age, {1, 0.95F, 0.8F, alpha(0.65 * fresh)}, 5);
    item.draw_set_transform({});
}

/// Tells battles apart that are alike, or drawn one after the other at the same place.
std::uint64_t identity(Vec2 place, const BattleView& V) {
    // Needs at least one frame. It uses the first frame and not the current one, so the number
    // stays the same while troops fall and `fade` can find its bar again.
    const BattleFrame& first = V.frames.front();
    return hash_of(math::round(place.x), math::round(place.y), V.name_b, V.enemy.name, first.troops_a,
                   first.troops_b);
}

}  // namespace

// `gone_` is left alone here: clearing it would start the fading of a fallen bar again in each
// frame.
void BattleFx::begin(const Frame& now) {
    frame_ = now;
    places_.begin_fights();
    signs_.clear();
    battles_.clear();
}

void BattleFx::draw(Item& item, Vec2 T, const BattleView& V) {
    // The first frame is read further down by `identity`, so a battle without frames must end
    // here.
    if (V.frames.empty()) return;
    const double start = clocks::steady();
    const BattleMoment moment(V);
    // Must come before all the drawing below: ground, figures, casts, deeds and signs take their
    // squads from here, and `add_outer` still changes them.
    last_squads = squads_of(V, T, px());
    double lap = profile::lap("fxp.pre", start);
    draw_ground(item, T, V);
    lap = profile::lap("fxp.areas", lap);
    std::vector<BattleFigure> figures = stand(item, T, V, moment);
    lap = profile::lap("fxp.lay", lap);
    if (!V.over) draw_struggle(item, T, V, figures);
    lap = profile::lap("fxp.l_lines", lap);
    const std::vector<SkillFx::Cast> casts =
        casts_of(V, [&](const BattleEvent& event) { return way_of(event, T, V); });
    // The figures have to pass through here before `draw_sorted`, which orders them by height,
    // records their boxes and draws them; any change after that would come too late.
    SkillFx::recoil(figures, casts);
    lap = profile::lap("fxp.fxprep", lap);
    draw_sorted(item, figures, T, V);
    for (const SkillFx::Cast& cast : casts) SkillFx::draw(item, cast, frame_.fx_low);
    if (!V.over) draw_clashes(item);
    if (!V.over) draw_deeds(item, T, V);
    lap = profile::lap("fxp.figs", lap);
    // The signs are gathered after `stand`, because `add_outer` sets `bar_shift` in `last_squads`
    // there.
    signs_.push_back(signs_of(V, moment, T, last_squads, px()));
    battles_.push_back(identity(T, V));
    profile::add("fxp.b_prep", lap);
    profile::add("fx.draw", start);
    if (V.wall_tex) profile::add("fx.draw_wall", start);
}

void BattleFx::draw_ground(Item& item, Vec2 T, const BattleView& V) {
    for (const BattleSquad& squad : last_squads) {
        draw_soft(item, squad.middle + Vec2{0, 10}, {190, 190 * 0.45}, GROUND);
        if (!V.over) draw_dust(item, squad.middle, frame_.t, squad.sq);
    }
    // Dust and areas stop once the battle is over, but the shade under the squads stays.
    if (!V.over) draw_areas(item, T, V, px());
}

std::vector<BattleFigure> BattleFx::stand(Item& item, Vec2 T, const BattleView& V,
                                          const BattleMoment& moment) {
    std::vector<BattleFigure> figures;
    const std::vector<int> centre = places_of(V.gb);
    // The whole centre faces each outer squad, so its count is looked up by place and then shared
    // among the squads below.
    const auto left = [&](int place) { return moment.count(SideKey::b, place); };
    for (BattleSquad& squad : last_squads) {
        double lap = clocks::steady();
        const std::span<const BattleFigure> outside = add_outer(figures, squad, T, V, moment);
        lap = profile::lap("fxp.l_out", lap);
        // For such an enemy neither side gets an oval; the soldiers outside have already been
        // added and still appear.
        if (!foe_figs(V.enemy.kind)) continue;
        // `outside` looks into `figures`, so it must be used before the next `add_cluster`, which
        // may move the vector's storage.
        draw_oval(item, outside, outer_colour(V), px());
        lap = profile::lap("fxp.l_ov", lap);
        const std::size_t from = figures.size();
        // A lone squad meets up to 5 defenders, several meet up to 4 each. The 500 added to the
        // seed sets the defenders apart from the outer squad, whose seed is 1000 times `sq`.
        add_cluster(figures, soldiers(V.gb, centre, left, static_cast<double>(last_squads.size())),
                    {.c = squad.blow,
                     .fwd = squad.dir,
                     .seed = 1000 * squad.sq + 500,
                     .cap = last_squads.size() == 1 ? 5 : 4,
                     .spread = 1.2,
                     .fit = true});
        lap = profile::lap("fxp.l_in", lap);
        const std::span<BattleFigure> inside = std::span(figures).subspan(from);
        dress(inside, V.race_center, V.tint_center, squad.place);
        lap = profile::lap("fxp.l_set", lap);
        draw_oval(item, inside, centre_colour(V), px());
        profile::add("fxp.l_ov", lap);
    }
    return figures;
}

// Adds the figures of one outer squad and returns a view of just these, which holds until
// `figures` grows again. At a wall it also moves them up to the wall and stores in `squad` how far
// the bar must shift.
std::span<const BattleFigure> BattleFx::add_outer(std::vector<BattleFigure>& figures, BattleSquad& squad,
                                                  Vec2 T, const BattleView& V, const BattleMoment& moment) {
    const std::size_t from = figures.size();
    const Cluster cluster = formation(V, squad);
    add_cluster(figures,
                soldiers(V.ga, squad.groups, [&](int place) { return moment.count(SideKey::a, place); }),
                cluster);
    const std::span<BattleFigure> added = std::span(figures).subspan(from);
    dress(added, V.race_outer, WHITE, squad.blow);
    if (!squad.at_wall) return added;

    const double start = clocks::steady();
    const CityWall wall(V.wall_tex, V.wall_rect);
    wall.hug(added, squad.place, T, squad.dir, px());
    // The gaps are measured before the lunge below moves the figures, and are divided by `px()` to
    // give pixels of the screen.
    if (wall_gaps)
        for (const auto& [column, gap] : wall.gaps(added, squad.place, T, squad.dir))
            wall_gaps->push_back(gap / px());
    // `dir` points away from the city, so the negative step leads towards the wall. The figure and
    // its point on the ground move together, or the oval would stay behind.
    const Vec2 by = squad.dir * (V.over ? 0 : -6 * px() * lunge(frame_.t));
    for (BattleFigure& figure : added) {
        figure.p += by;
        figure.ground += by;
        // Soldiers above the city stand behind it; `draw_sorted` draws them first and then paints
        // the wall over them.
        figure.behind = squad.dir.y < -0.2;
    }
    // The bar stays where it hung over the whole squad.
    std::vector<BattleFigure> whole;
    const auto at_first = [&](int place) { return V.ga[static_cast<std::size_t>(place)].n0; };
    add_cluster(whole, soldiers(V.ga, squad.groups, at_first), cluster);
    wall.hug(whole, squad.place, T, squad.dir, px());
    // The squad is laid out a second time with its first numbers, in the same formation and at the
    // same wall but without the lunge. So the bar neither sways nor wanders as soldiers fall.
    // `wall_anchor` needs at least one figure.
    if (!whole.empty()) squad.bar_shift = wall_anchor(whole, squad.dir, px()) - squad.top(px());
    profile::add("fx.wall_calc", start);
    return added;
}

void BattleFx::draw_struggle(Item& item, Vec2 T, const BattleView& V, std::span<const BattleFigure> figures) {
    for (const BattleSquad& squad : last_squads) {
        // At right angles to the line of attack: the two lines lie on opposite sides of it, 5 away
        // at the squad and 2.5 at the centre, so they don't cover each other.
        const Vec2 aside = Vec2{-squad.dir.y, squad.dir.x} * 5;
        // Runs between 0.15 and 0.55; `sq` shifts the phase so that the squads don't pulse
        // together.
        const double pulse = 0.35 + 0.2 * math::sin(5 * frame_.t + squad.sq);
        item.draw_line(squad.place + aside, T + aside / 2, outer_colour(V).with_alpha(alpha(pulse)), 2, true);
        item.draw_line(T - aside / 2, squad.place - aside, centre_colour(V).with_alpha(alpha(0.8 * pulse)), 2,
                       true);
    }
    draw_shots(item, figures, frame_.t);
    if (V.enemy.kind == ObjectKind::boss)
        shake_to(draw_boss_hits(item, T, last_squads, V.size, frame_.t, V.enemy.sub.text()));
}

void BattleFx::draw_sorted(Item& item, std::vector<BattleFigure>& figures, Vec2 T, const BattleView& V) {
    // Whoever stands lower on the screen is nearer and must be drawn later. The stable sort keeps
    // figures of equal height in the order they came in, so they don't swap from frame to frame.
    std::ranges::stable_sort(figures, {}, [](const BattleFigure& figure) { return figure.p.y; });
    last_figs.clear();
    Rect hidden{T.x, T.y, T.x, T.y};
    bool any_hidden = false;
    for (const BattleFigure& figure : figures) {
        last_figs.push_back(figure.box());
        if (!figure.behind) continue;
        draw_figure(item, figure, frame_.t, !V.over);
        // Figures behind the city are already on the item, so the wall must cover the union of
        // their boxes, with 16 to spare for what reaches beyond a box.
        const Rect box = figure.box().grown(16);
        hidden = any_hidden ? Rect{std::min(hidden.left, box.left), std::min(hidden.top, box.top),
                                   std::max(hidden.right, box.right), std::max(hidden.bottom, box.bottom)}
                            : box;
        any_hidden = true;
    }
    // Has to stand between the two loops: after the hidden figures, before those in front, who
    // would vanish under the wall otherwise.
    if (any_hidden) draw_wall_over(item, hidden, V.wall_rect.moved(T), V.wall_tex);
    for (const BattleFigure& figure : figures)
        if (!figure.behind) draw_figure(item, figure, frame_.t, !V.over);
}

void BattleFx::draw_clashes(Item& item) {
    for (const BattleSquad& squad : last_squads) {
        draw_sparks(item, squad.middle, frame_.t, squad.sq);
        if (squad.at_wall) draw_wall_spark(item, *squad.at_wall, squad.dir, frame_.t, px());
    }
}

// Collects the skills that are running at `V.sec`, each with the way from caster to target that
// `place` gives. `draw` passes `way_of`; `draw_field` passes the middles of its two sides.
template <class Place>
std::vector<SkillFx::Cast> BattleFx::casts_of(const BattleView& V, Place place) const {
    constexpr double LONGEST = 10;
    std::vector<SkillFx::Cast> casts;
    if (V.over || last_squads.empty()) return casts;
    for (const BattleEvent& event : V.events) {
        const double age = V.sec - event.second;
        // Sorts out most events by age before their look is searched. It is also an upper bound: a
        // look that lives longer than 10 seconds would end here.
        if (age < 0 || age > LONGEST) continue;
        const SkillEffect* const effect = SkillFx::effect(event);
        if (!effect || age > SkillFx::life(*effect)) continue;
        const auto [own, tgt] = place(event);
        casts.push_back({.effect = effect, .own = own, .tgt = tgt, .age = age, .seed = event.second});
    }
    return casts;
}

std::pair<Vec2, Vec2> BattleFx::way_of(const BattleEvent& event, Vec2 T, const BattleView& V) const {
    if (last_squads.empty()) return {T, T};
    if (side_of(V, event) == SideKey::a) {
        const BattleSquad& squad = *squad_of(last_squads, V.heroes_a, event.who, event.hero);
        return {squad.place, squad.blow};
    }
    const auto turn = static_cast<std::size_t>(std::max(0, event.second));
    // The centre strikes the squads in turn by the second of the event: with three squads, second
    // 7 hits index 1. The lower bound keeps a negative second from turning into a huge unsigned
    // number.
    return {T, last_squads[turn % last_squads.size()].place};
}

void BattleFx::draw_deeds(Item& item, Vec2 T, const BattleView& V) {
    constexpr double LASTS = 0.5;
    if (last_squads.empty()) return;
    for (const BattleEvent& event : V.events) {
        const double age = V.sec - event.second;
        // Opens slightly before the event and lasts until 1.2 seconds after it, the time a
        // dragon's breath needs; the early ages are raised to 0 wherever they are used.
        if (!row_of(event.kind).is_deed || age < -0.05 || age > 1.2) continue;
        // True if the deed belongs to the player's side, whether that side is the outer one or the
        // centre.
        const bool own = (side_of(V, event) == SideKey::a) == V.mine_outer;
        const Vec2 hit = way_of(event, T, V).second;
        if (side_of(V, event) == SideKey::b && V.enemy.sub == "dragon"_id)
            draw_breath(item, T + dragon_mouth(V.size), hit, std::max(0.0, age));
        // Must follow the breath, which goes on after the flash and the shaking have ended.
        if (age >= LASTS) continue;
        // A quarter of a second after the event this is 0.5, and the shaking has fallen from 0.35
        // to 0.175.
        const double fresh = 1 - std::max(0.0, age) / LASTS;
        shake_to(0.35 * fresh);
        // An event with a look of its own is drawn through `casts_of`, so a second flash is left
        // out.
        if (!SkillFx::effect(event))
            draw_impact(item, hit, deed_colour(event, own), std::max(0.0, age), fresh, frame_.fx_low);
    }
    if (!frame_.fx_low && !slow_.is_lite()) draw_area_hits(item, T, V, px());
}

void BattleFx::draw_field(Item& item, Vec2 M, Vec2 d, const BattleView& V) {
    constexpr double FIELD_GAP = 100;
    const std::array centres{M - d * FIELD_GAP, M + d * FIELD_GAP};
    // Cleared before the early return, so that figures of an earlier field don't linger. The
    // centre serves as `mid` for a side that gets no figures.
    for (std::size_t i = 0; i < 2; ++i) last_field[i] = {.mid = centres[i], .figs = {}};
    if (V.frames.empty()) return;
    const double start = clocks::steady();
    const BattleMoment moment(V);
    // The field has no squads around a centre, but `casts_of` gives up when this list is empty, so
    // one squad stands for the whole clash. It also replaces those left by an earlier `draw`.
    last_squads = {{.sq = 0,
                    .dir = -d,
                    .place = centres[0],
                    .blow = centres[1],
                    .middle = M,
                    .at_wall = {},
                    .groups = {},
                    .bar_shift = {}}};
    // Both sides must stand before the casts are collected, because `line_up` moves `mid`, from
    // which skills start and where they land.
    line_up(SideKey::a, centres, V, moment);
    line_up(SideKey::b, centres, V, moment);
    for (const SideKey key : {SideKey::a, SideKey::b}) draw_field_ground(item, key, V);
    // A copy of both sides, so sorting and recoil leave the figures kept in `last_field` as they
    // were.
    std::vector<BattleFigure> figures = last_field[0].figs;
    figures.insert(figures.end(), last_field[1].figs.begin(), last_field[1].figs.end());
    if (!V.over) {
        draw_dust(item, M, frame_.t, 3);
        draw_shots(item, figures, frame_.t);
    }
    const std::vector<SkillFx::Cast> casts = casts_of(V, [&](const BattleEvent& event) {
        const bool first = side_of(V, event) == SideKey::a;
        return std::pair(last_field[first ? 0 : 1].mid, last_field[first ? 1 : 0].mid);
    });
    SkillFx::recoil(figures, casts);
    draw_sorted(item, figures, M, V);
    for (const SkillFx::Cast& cast : casts) SkillFx::draw(item, cast, frame_.fx_low);
    if (!V.over) draw_sparks(item, M, frame_.t, 3);
    draw_standard(item, centres[0], d, field_colour(V, SideKey::a), SideKey::a, frame_.t);
    draw_standard(item, centres[1], -d, field_colour(V, SideKey::b), SideKey::b, frame_.t);
    signs_.push_back(field_signs_of(V, moment, centres, px()));
    battles_.push_back(identity(M, V));
    profile::add("fx.draw", start);
}

void BattleFx::line_up(SideKey key, const std::array<Vec2, 2>& centres, const BattleView& V,
                       const BattleMoment& moment) {
    constexpr int MOST = 15, FEWEST = 4;
    const bool first = key == SideKey::a;
    const std::vector<BattleView::Group>& groups = first ? V.ga : V.gb;
    const Vec2 centre = centres[first ? 0 : 1], enemy = centres[first ? 1 : 0];
    // Both sides are measured against the larger one; the 1 avoids a division by zero when nobody
    // is left.
    const double strongest = std::max({1.0, moment.total(SideKey::a), moment.total(SideKey::b)});
    FieldSide& side = last_field[first ? 0 : 1];
    side.n = moment.total(key);
    side.n0 = 0;
    for (const BattleView::Group& group : groups) side.n0 += group.n0;
    side.n0 = std::max(1.0, side.n0);
    add_cluster(side.figs,
                soldiers(groups, places_of(groups), [&](int place) { return moment.count(key, place); }),
                {.c = centre,
                 .fwd = (enemy - centre).normalised(),
                 .seed = first ? 7 : 1007,
                 .cap = math::clamp(math::to_int(math::round(MOST * side.n / strongest)), FEWEST, MOST),
                 .spread = 1.35,
                 .exact = true,
                 .per_row = 3});
    if (side.figs.empty()) return;
    Vec2 sum;
    for (BattleFigure& figure : side.figs) {
        figure.race = first ? V.race_a : V.race_b;
        figure.tgt = enemy;
        sum += figure.ground;
    }
    // Moves the middle from the planned centre to where the figures really stand, so ring and
    // skills fit them.
    side.mid = sum / static_cast<double>(side.figs.size());
}

void BattleFx::draw_field_ground(Item& item, SideKey key, const BattleView& V) {
    constexpr double FLAT = 0.4;
    const FieldSide& side = last_field[key == SideKey::a ? 0 : 1];
    if (side.figs.empty()) return;
    double span = 0;
    for (const BattleFigure& figure : side.figs) span = std::max(span, figure.ground.distance(side.mid));
    // The ring follows the farthest soldier with a margin of 28, but stays between 60 and 120, so
    // few soldiers still get a visible one and many don't fill the field.
    const double r = math::clamp(span + 28, 60, 120);
    const Vec2 at = side.mid + Vec2{0, 12};
    draw_soft(item, at, {2.5 * r, 2.5 * r * FLAT}, GROUND);
    item.draw_set_transform(at, 0, {1, FLAT});
    // Divided by FLAT because the transform squeezes the stroke as well: at top and bottom it ends
    // up 2 pixels of the screen thick, at the sides 5.
    item.draw_ring({}, r, field_colour(V, key).with_alpha(0.85F), 2 * px() / FLAT);
    item.draw_set_transform({});
}

void BattleFx::end(Item& item) {
    if (signs_.empty()) return;
    const double start = clocks::steady();
    slow_.pass(start);
    FightRoom room(places_, frame_.zoom);
    // All signs are placed in one go, so that bars of neighbouring battles can make room for each
    // other.
    PlacedSigns placed = place_signs(signs_, room, frame_.fx_low);
    const double lap = profile::lap("fxp.b_clear", start);
    // Runs on over the bars of all signs, in the order in which `placed.bars` holds them: after a
    // first sign with two bars, bar 1 of the second is at 3. Bars in a field don't fade but must
    // still be counted.
    std::size_t place = 0;
    for (std::size_t i = 0; i < signs_.size(); ++i)
        for (std::size_t bar = 0; bar < signs_[i].bars.size(); ++bar, ++place)
            if (!signs_[i].in_field) fade(placed.bars[place], battles_[i], bar);
    // Removed after the placing, so the bars keep the places they found beside the plates.
    if (frame_.result_card) placed.plates.clear();
    draw_signs(item, placed, frame_.t, px());
    profile::add("fxp.b_draw", lap);
    profile::add("fx.draw", start);
}

/// A bar stays for a moment after the last soldier has fallen.
void BattleFx::fade(BattleBar& bar, std::uint64_t battle, std::size_t number) {
    constexpr double GONE_T = 0.3, GONE_SEEN = 1;
    // Forgets bars that haven't been drawn for over a second, and those seen later than now, which
    // happens when the clock has jumped back. This must come before the search, since erasing
    // makes iterators invalid.
    std::erase_if(gone_,
                  [&](const Gone& one) { return frame_.t - one.seen > GONE_SEEN || one.seen > frame_.t; });
    const auto known = std::ranges::find_if(
        gone_, [&](const Gone& one) { return one.battle == battle && one.bar == number; });
    if (bar.n > 0) {
        // Soldiers are there again, so a later fall has to start its fading anew.
        if (known != gone_.end()) gone_.erase(known);
        return;
    }
    // In the first frame without soldiers `start` is now and the bar is still fully visible; 0.15
    // seconds later it is at half. The entry stays after that as long as the bar keeps coming, or
    // the fading would begin again.
    Gone& one = known != gone_.end() ? *known : gone_.emplace_back(Gone{battle, number, frame_.t, frame_.t});
    one.seen = frame_.t;
    bar.alpha = 1 - share((frame_.t - one.start) / GONE_T);
    // `draw_rage` takes no alpha, so the pips would stay bright over a fading bar.
    if (bar.alpha < 1) bar.rage.reset();
}
