/*
 * Draws an arena replay as it stands at one moment, and answers when the clock and the result are
 * due. `sec` runs from the start of the show: for `LEAD` seconds the squads approach, after which
 * `battle_t` counts the seconds of the battle and stops at the last frame. Each draw builds a new
 * `Arena`, which groups the troops into squads, places them and paints from the ground up to the
 * score. Nothing is carried from one picture to the next, so a replay can be shown from any
 * second.
 */
#include "effects/arena_fx.h"

#include <algorithm>
#include <array>

#include "base/format.h"
#include "base/smoothstep.h"
#include "battle/battle_sim.h"
#include "effects/bars.h"
#include "effects/battle_fx.h"
#include "effects/particles.h"
#include "effects/skill_callout.h"
#include "effects/skill_fx.h"
#include "effects/steps.h"
#include "kit/sprites.h"

namespace {

using ArenaFx::LEAD;
using ArenaFx::Squad;

// A full squad shows 16 figures, in four ranks of four.
constexpr int FIGS = 16, COLS = 4;
constexpr double SC = 1.4;  ///< of skills, which are seen larger here

// Loaded in the background, so the picture may still have no width; `draw_background` allows for
// that.
Texture ground() { return UI::tex("assets/sprites/bg/arena_colosseum.jpg", Texture::When::LATER); }

// The number of the last frame: 31 frames end at 30. Never below 1, even for a replay without
// frames.
double last_second(const ArenaReplay& rep) {
    return std::max(1.0, static_cast<double>(rep.frames.size()) - 1);
}

/// One side as it stands at one moment.
struct Side {
    SideKey key{};
    // Both point into the replay, which has to outlive the side.
    const std::vector<ReplayGroup>* groups = nullptr;
    const std::vector<ArenaHero>* heroes = nullptr;
    Race race = Race::humans;
    Colour colour;
    std::vector<Squad> squads;
    // Runs parallel to `squads`: the same number means the same squad.
    std::vector<Vec2> centres;

    int count() const { return static_cast<int>(squads.size()); }
    double way() const { return key == SideKey::a ? 1 : -1; }  ///< towards the enemy
    /// A squad that faces the enemy's squad of that number; those that are too many face the last one.
    Vec2 facing(int squad) const { return centres[static_cast<std::size_t>(std::min(squad, count() - 1))]; }
    // Heroes and squads are paired by number. Null for a squad beyond the last hero.
    const ArenaHero* hero(int squad) const {
        return squad < std::ssize(*heroes) ? &(*heroes)[static_cast<std::size_t>(squad)] : nullptr;
    }
    /// The squad of a hero, by his name; the first one when nobody is called so.
    int squad_of(std::string_view who) const {
        // May be a number without a squad when there are more heroes than squads, so callers
        // compare it with `count()` before they use it as a place. Of two heroes with one name the
        // last is found.
        int found = 0;
        for (int i = 0; i < std::ssize(*heroes); ++i)
            if ((*heroes)[static_cast<std::size_t>(i)].name == who) found = i;
        return found;
    }
};

class Arena {
  public:
    Arena(Item& item, Vec2 size, const ArenaReplay& rep, double sec, double rate, bool fx_low)
        : item_(item),
          size_(size),
          rep_(rep),
          sec_(sec),
          rate_(rate),
          fx_low_(fx_low),
          t_(ArenaFx::battle_t(rep, sec)) {
        // Done in the body, as `side_of` reads the members set above.
        sides_[0] = side_of(SideKey::a);
        sides_[1] = side_of(SideKey::b);
    }

    void draw() {
        draw_background();
        if (fights()) draw_struggle();
        std::vector<BattleFigure> figures = stand();
        const std::vector<SkillFx::Cast> casts = casts_now();
        // Has to come before the sorting and drawing, since it changes the figures themselves.
        SkillFx::recoil(figures, casts);
        // Figures lower on the screen are nearer and are drawn later, over those behind. Flying
        // ones count by the ground below them, not by their raised picture.
        std::ranges::stable_sort(figures, {}, [](const BattleFigure& figure) { return figure.ground.y; });
        // Part by part for the whole crowd, so that no shadow falls on the picture of a neighbour.
        for (const int part : {FIGURE_SHADOW, FIGURE_PICTURE, FIGURE_STROKES})
            for (const BattleFigure& figure : figures) draw_figure(item_, figure, sec_, fights(), part);
        for (const SkillFx::Cast& cast : casts) SkillFx::draw(item_, cast, fx_low_);
        if (fights()) draw_shots(item_, figures, sec_);
        for (const Side& side : sides_) draw_bars(side);
        // `draw_second` takes the last frame as its limit and can't do without one.
        if (fights() && !rep_.frames.empty())
            for (const Side& side : sides_) draw_second(side);
        for (const BattleEvent& event : rep_.events) draw_deed(event);
        draw_score();
    }

  private:
    Side side_of(SideKey key) const {
        const bool first = key == SideKey::a;
        Side side{.key = key,
                  .groups = first ? &rep_.groups_a : &rep_.groups_b,
                  .heroes = first ? &rep_.heroes_a : &rep_.heroes_b,
                  .race = first ? rep_.race_a : rep_.race_b,
                  .colour = first ? BattleFx::BLUE : BattleFx::RED};
        side.squads = ArenaFx::squads(*side.groups);
        // The place depends on how many squads there are, so `squads` must be complete by now.
        for (int i = 0; i < side.count(); ++i)
            side.centres.push_back(ArenaFx::squad_pos(key, i, side.count(), size_, sec_,
                                                      side.squads[static_cast<std::size_t>(i)].type));
        return side;
    }
    const Side& foe(const Side& side) const { return sides_[side.key == SideKey::a ? 1 : 0]; }
    // Neither during the approach nor after the last frame; dust, shots and losses are drawn only
    // in between.
    bool fights() const { return sec_ >= LEAD && sec_ <= last_second(rep_) + LEAD; }

    /// Soldiers of a group; without a later frame that tells them, those of the earlier one.
    double count(SideKey key, int group, double at) const {
        if (rep_.frames.empty()) return 0;
        const int last = static_cast<int>(rep_.frames.size()) - 1;
        // A moment before the start falls on frame 0. `draw_bars` relies on it when it asks for
        // second -1.
        const int i = math::clamp(math::to_int(std::floor(at)), 0, last);
        const auto of = [&](int frame) -> const std::vector<int>& {
            const BattleFrame& one = rep_.frames[static_cast<std::size_t>(frame)];
            return key == SideKey::a ? one.groups_a : one.groups_b;
        };
        const std::vector<int>&now = of(i), &next = of(std::min(i + 1, last));
        // A group the frame doesn't tell has no soldiers.
        if (group >= std::ssize(now)) return 0;
        const auto place = static_cast<std::size_t>(group);
        // Between two frames the count changes evenly: 100 in frame 3 and 80 in frame 4 give 95 at
        // 3.25.
        return math::lerp(now[place], group < std::ssize(next) ? next[place] : now[place], share(at - i));
    }
    double count(const Side& side, int squad, double at) const {
        double sum = 0;
        for (const int group : side.squads[static_cast<std::size_t>(squad)].idx)
            sum += count(side.key, group, at);
        return sum;
    }

    void draw_background() {
        const Texture picture = ground();
        // A plain sandy ground until the picture is there, which also avoids a division by 0
        // below.
        if (picture.width() == 0)
            return item_.draw_rect(Rect::sized(0, 0, size_.x, size_.y), Colour::hex("8a6a3a"));
        // The larger scale covers the whole area and lets the rest stick out. A picture of 1000 by
        // 1000 on 1200 by 600 is drawn at 1.2, with 300 hidden above and below.
        const double scale = std::max(size_.x / picture.width(), size_.y / picture.height());
        const Vec2 half = picture.size() * (scale / 2), middle = size_ / 2;
        item_.draw_texture_rect(picture, Rect::around(middle - half, middle + half));
    }

    void draw_struggle() {
        // `facing` needs at least one squad; with none its index would be -1.
        if (sides_[1].count() == 0) return;
        for (int j = 0; j < sides_[0].count(); ++j) {
            const Vec2 middle = sides_[0].facing(j).lerp(sides_[1].facing(j), 0.5);
            // The numbers differ by squad so that the clouds and sparks don't move in step.
            draw_dust(item_, middle, sec_, 13 * j + 3);
            draw_sparks(item_, middle, sec_, 7 * j + 1);
        }
    }

    std::vector<BattleFigure> stand() const {
        std::vector<BattleFigure> figures;
        for (const Side& side : sides_)
            for (int j = 0; j < side.count(); ++j) add_squad(figures, side, j);
        return figures;
    }

    void add_squad(std::vector<BattleFigure>& figures, const Side& side, int j) const {
        constexpr double FLIES = 46;
        const Squad& squad = side.squads[static_cast<std::size_t>(j)];
        const Vec2 fwd{side.way(), 0}, c = side.facing(j);
        // Without an enemy the figures look at a point 200 ahead.
        const Vec2 tgt = foe(side).count() > 0 ? foe(side).facing(j) : c + fwd * 200;
        // Counts through all groups of the squad, so that the next group continues the ranks of
        // the one before.
        int i = 0;
        for (const int group : squad.idx) {
            const auto& key = (*side.groups)[static_cast<std::size_t>(group)].key;
            const double n = count(side.key, group, t_);
            // A group's part of the 16 figures, measured by the squad's strength at the start.
            // With 300 left of a squad of 1000 that is 4.8, so 5 figures; rounding up keeps a
            // small group visible.
            const int wanted = n < 1 ? 0 : math::to_int(std::ceil(FIGS * n / std::max(1.0, squad.n0)));
            // Rounding up in several groups may add up to more than 16, hence the limit by what is
            // left. A group of unknown type gets no figures.
            for (int left = math::clamp(wanted, 0, FIGS - i); left > 0 && key; --left, ++i) {
                // Figure 5 stands in column 1 of rank 1: aside by -18 and forward by 4. Ranks go
                // from 34 in front to -56 at the back.
                const double aside = (i % COLS - 1.5) * 36, forward = 34 - 30.0 * (i / COLS);
                // Taken from the figure's number and not from the time, so that nobody trembles
                // from one picture to the next.
                const Vec2 jitter{scatter(31 * i + j) % 9 - 4.0, scatter(17 * i + j) % 7 - 3.0};
                // A rank runs mainly down the screen. It leans by 0.3 of `aside`, mirrored for the
                // other side.
                const Vec2 ground = c + fwd * forward + Vec2{-0.3 * aside * fwd.x, 0.55 * aside} + jitter;
                const bool flies = key->type == TroopType::flying;
                // `i` has to differ between figures: figure 3 of squad 2 on side `b` gets 3 + 40 +
                // 100 = 143. Steps of 20 leave room for 16 figures in each of five squads before
                // the sides meet.
                figures.push_back({.p = ground - Vec2{0, flies ? FLIES : 0},
                                   .ground = ground,
                                   .type = key->type,
                                   .i = i + 20 * j + (side.key == SideKey::a ? 0 : 100),
                                   .fwd = fwd,
                                   .lane = flies ? BattleFigure::Lane::fly : BattleFigure::Lane::melee,
                                   .race = side.race,
                                   .tgt = tgt});
            }
        }
    }

    const Side& actor(const BattleEvent& event) const { return sides_[event.side == SideKey::a ? 0 : 1]; }
    // Negative while the event is still to come; callers have to sort that out.
    double age_of(const BattleEvent& event) const { return sec_ - LEAD - ArenaFx::ev_t(event); }

    std::vector<SkillFx::Cast> casts_now() const {
        constexpr Vec2 FEET{0, 20};
        std::vector<SkillFx::Cast> casts;
        // No skill shows during the approach, whatever the events say.
        if (sec_ < LEAD) return casts;
        for (const BattleEvent& event : rep_.events) {
            const SkillEffect* const effect = SkillFx::effect(event);
            const double age = age_of(event);
            // An event without an effect of its own is left to `draw_deed`.
            if (!effect || age < 0 || age > SkillFx::life(*effect)) continue;
            const Side& side = actor(event);
            const int j = side.squad_of(event.who);
            // The hero may have no squad, and the skill needs an enemy to aim at.
            if (j >= side.count() || foe(side).count() == 0) continue;
            casts.push_back({.effect = effect,
                             .own = side.facing(j) + FEET,
                             .tgt = foe(side).facing(j) + FEET,
                             .age = age,
                             .sc = SC,
                             .seed = event.second});
        }
        return casts;
    }

    /// A hero's rage fills evenly until his next cast.
    std::optional<double> rage(const Side& side, int squad) const {
        const ArenaHero* const hero = side.hero(squad);
        if (!hero) return {};
        // Until the first cast the bar starts from the rage the hero brought along.
        double before = 0, filled = share(hero->rage / BattleSim::RAGE_COST);
        for (const BattleEvent& event : rep_.events) {
            // Matched by side as well as name, since both sides may have the same hero.
            if (!row_of(event.kind).is_cast || event.side != side.key || event.who != hero->name) continue;
            const double at = ArenaFx::ev_t(event);
            // The first cast still to come ends the search, so events must be in order of time.
            // Between casts at 4 and 14 the bar is half full at 9, and it is full just as the
            // skill goes off.
            if (at > t_) return at > before ? math::lerp(filled, 1, share((t_ - before) / (at - before))) : 1;
            before = at;
            filled = 0;
        }
        // No further cast is known, so rage grows at the usual rate from the last one.
        return share(filled + (t_ - before) * BattleSim::RAGE_PER_S / BattleSim::RAGE_COST);
    }

    void draw_bars(const Side& side) {
        constexpr double K = 1.35, NUMBER = 1.5;
        const double passed = fraction(t_);
        for (int j = 0; j < side.count(); ++j) {
            const Vec2 c = side.facing(j);
            BattleBar bar{.k = K,
                          .n = count(side, j, t_),
                          .n0 = side.squads[static_cast<std::size_t>(j)].n0,
                          .colour = side.colour,
                          .rage = rage(side, j),
                          .at = c + Vec2{-10, -118}};
            if (const ArenaHero* const hero = side.hero(j)) {
                if (!hero->id.empty()) bar.face = UI::face_tex(hero->id.text(), Texture::When::LATER);
                bar.level = hero->level;
                // Just the first word of the name, to save room; a name without a blank stays
                // whole.
                bar.name = bar_name(std::string_view(hero->name).substr(0, hero->name.find(' ')), hero->level,
                                    bar.width, bar.has_face());
            }
            draw_bar(item_, bar, sec_);
            // Bars are seen from the approach to the end, losses only during the fight.
            if (!fights()) continue;
            // Compares whole seconds, so the number stays the same while it rises. At 3.4 it tells
            // what was lost between frames 2 and 3. In the first second both counts are those of
            // frame 0 and nothing is drawn.
            const double second = std::floor(t_), lost = count(side, j, second - 1) - count(side, j, second);
            // Rises by 40 within the second and fades over its last fifth.
            draw_loss(side, c - Vec2{0, 40 + 40 * passed}, lost, share((1 - passed) / 0.2), NUMBER);
        }
    }

    /// Behind the squad, beside its bar.
    void draw_loss(const Side& side, Vec2 p, double lost, double a, double k) {
        constexpr double MANY = 200, BESIDE = 108;
        // Would be rounded to nothing.
        if (std::abs(lost) < 0.5) return;
        const bool many = lost >= MANY;
        // A negative loss is a gain by healing and is told with a plus, in green.
        const std::string text = (lost < 0 ? "+" : "−") + BattleSim::fmt(std::abs(lost));
        const double size = (many ? 30 : 26) * k;
        // Half the text's width is added so that a longer number grows away from the squad, not
        // into it.
        p.x -= side.way() * (BESIDE + TextSize(text, size).width / 2);
        const Colour colour = lost < 0 ? HEAL_GREEN : many ? Colour::hex("ffd23a") : WHITE;
        num_text(item_, p, text, size, colour.with_alpha(alpha(a)), k);
    }

    /// What a side did in this second besides its plain blows.
    void draw_second(const Side& side) {
        const auto place = static_cast<std::size_t>(math::to_int(std::floor(t_)));
        // The last frame stands for any moment after it.
        const BattleFrame& frame = rep_.frames[std::min(place, rep_.frames.size() - 1)];
        const BattleExtras& extras = side.key == SideKey::a ? frame.extras_a : frame.extras_b;
        const double age = fraction(t_), a = share((1 - age) / 0.2), dx = -100 * side.way();
        // The numbers jump in at 2.25 and shrink to 1.5 within 0.12 seconds.
        const double pop = 1.5 * (1 + 0.5 * share(1 - age / 0.12));
        if (extras.crit > 0 && side.count() > 0)
            draw_crit(side.facing(squad_with(side, extras.crit_group)) + Vec2{0.4 * dx, -168 - 30 * age}, a,
                      pop);
        // Shown at the squad whose hero holds the shield, as the frame tells only a sum for the
        // side.
        if (extras.absorbed > 0 && side.count() > 0)
            num_text(item_,
                     side.facing(still_acts(side, {SkillKind::shield, SkillKind::fortify})) +
                         Vec2{1.7 * dx, 44 - 30 * age},
                     "щит −" + BattleSim::fmt(extras.absorbed), 22 * pop, Colour::hex("7ad0ff", alpha(a)),
                     pop);
        // The side that set the fire counts the burnt, but the number belongs to the enemy facing
        // its caster. That is why `dx` is turned round.
        if (extras.burnt > 0 && foe(side).count() > 0)
            draw_burn(foe(side).facing(still_acts(side, {SkillKind::dot})) + Vec2{-1.7 * dx, 44 - 30 * age},
                      extras.burnt, a, pop);
    }

    /// Between the score and the bars of the uppermost squads.
    void draw_crit(Vec2 p, double a, double k) {
        constexpr double SCORE_ENDS = 78, LETTERS = 0.8;
        // A squad high on the screen would push the word into the score. At a `k` of 1.5 it stays
        // at 116.4 or lower.
        p.y = std::max(p.y, SCORE_ENDS + LETTERS * 32 * k);
        // The glow fades faster than the word: once `a` is down to 0.75 it is gone.
        if (!fx_low_)
            draw_soft(item_, Rect::sized(p.x - 70 * k, p.y - 46 * k, 140 * k, 60 * k),
                      {1, 0.5F, 0.1F, alpha(0.45 * a * share(1 - 4 * (1 - a)))});
        num_text(item_, p, "Крит!", 32 * k, Colour::hex("ff8a2a", alpha(a)), k);
    }

    void draw_burn(Vec2 p, double burnt, double a, double k) {
        const std::string text = "−" + BattleSim::fmt(burnt);
        // The flame stands to the left of the number, so its place depends on the width of the
        // text.
        const double half = TextSize(text, 20 * k).width / 2;
        draw_flame_sign(item_, p + Vec2{-half - 10 * k, -7 * k}, 16 * k, alpha(a));
        num_text(item_, p + Vec2{6 * k, 0}, text, 20 * k, Colour::hex("ff9a3a", alpha(a)), k);
    }

    int squad_with(const Side& side, std::optional<int> group) const {
        // Squad 0 needs no look, as it is the answer for an unknown group or none, too.
        for (int j = side.count() - 1; j > 0 && group; --j)
            if (std::ranges::count(side.squads[static_cast<std::size_t>(j)].idx, *group) > 0) return j;
        return 0;
    }

    /// The squad whose hero has cast the latest skill of these kinds that still acts.
    int still_acts(const Side& side, std::initializer_list<SkillKind> kinds) const {
        // Squad 0 also when nothing acts any more. The number may exceed the squads, which
        // `facing` puts right.
        int squad = 0;
        for (const BattleEvent& event : rep_.events) {
            const double since = t_ - ArenaFx::ev_t(event);
            // The small tolerance lets in a skill that begins with this very second.
            if (event.side != side.key || since < -0.05) continue;
            const SkillEffect* const effect = SkillFx::effect(event);
            // `squad_of` answers 0 for a stranger, which would displace a caster found before.
            const bool known = std::ranges::count(*side.heroes, event.who, &ArenaHero::name) > 0;
            // A skill counts for one second beyond its duration, and that is taken as at least 1:
            // one of 3 seconds holds until 4. Later events replace earlier ones.
            if (effect && known && std::ranges::count(kinds, effect->kind) > 0 &&
                since <= std::max(1, effect->dur) + 1)
                squad = side.squad_of(event.who);
        }
        return squad;
    }

    void draw_deed(const BattleEvent& event) {
        constexpr double SEEN = 1.8;
        // Full until 0.8 seconds, then fading until 1.8.
        const double age = age_of(event), a = share(SEEN - age);
        if (!row_of(event.kind).is_deed || age < 0 || age > SEEN) return;
        const Side& side = actor(event);
        const int j = side.squad_of(event.who);
        // A hero without a squad has no place for his callout.
        if (j >= side.count()) return;
        const Vec2 c = side.facing(j);
        // Skills with an effect are already drawn through `casts_now`.
        if (!SkillFx::effect(event)) draw_rings(side, j, age, a, SEEN);
        // Beyond the number of the fallen.
        const double beside = std::max(250.0, 190 + callout_area({}, event.name, 1.5).width() / 2);
        // Behind the squad, at least 250 away and further for a long name, and never above 150,
        // where it would meet the score.
        SkillCallout callout{.p = {c.x - beside * side.way(), std::max(c.y - 30, 150.0)},
                             .text = event.name,
                             .colour = Colour::hex("ffd23a"),
                             .age = age,
                             .alpha = alpha(a),
                             .sc = 1.5};
        if (const ArenaHero* const hero = side.hero(j); hero && !hero->id.empty())
            callout.face = UI::face_tex(hero->id.text(), Texture::When::LATER);
        draw_callout(item_, callout);
    }

    /// Of a deed that has no look of its own.
    void draw_rings(const Side& side, int j, double age, double a, double seen) {
        if (foe(side).count() > 0) {
            // Full size after a third of a second.
            const double grown = std::min(1.0, 3 * age);
            // Squeezed to less than half the height, so that the circles lie flat on the ground.
            item_.draw_set_transform(foe(side).facing(j) + Vec2{0, 30}, 0, {1, 0.45});
            item_.draw_circle({}, 110 * grown, {1, 0.55F, 0.1F, alpha(0.28 * a)});
            item_.draw_ring({}, 110 * grown, {1, 0.85F, 0.3F, alpha(0.9 * a)}, 6);
            item_.draw_ring({}, 70 * grown, {1, 0.95F, 0.6F, alpha(0.6 * a)}, 3);
            // Otherwise all that is drawn later would be shifted and squeezed too.
            item_.draw_set_transform({});
        }
        const Vec2 c = side.facing(j);
        // The ring spreads from 40 to 328 while the disc below shrinks from 70 to nothing, both
        // within `seen`.
        item_.draw_ring(c, 40 + 160 * age, {1, 0.85F, 0.35F, alpha(0.8 * (1 - age / seen))}, 8);
        item_.draw_circle(c, 70 * (1 - age / seen), {1, 0.9F, 0.5F, alpha(0.18 * a)});
    }

    void draw_score() {
        constexpr Colour TRACK{0.1F, 0.1F, 0.1F};
        const Rect panel = Rect::sized(0.12 * size_.x, 14, 0.76 * size_.x, 64);
        item_.draw_rect(panel, {0.03F, 0.05F, 0.12F, 0.82F});
        item_.draw_rect_outline(panel, Colour::hex("c9a050"), 2);
        const double width = 0.36 * panel.width(), y = panel.top + 36;
        const Rect a = Rect::sized(panel.left + 16, y, width, 14),
                   b = Rect::sized(panel.right - 16 - width, y, width, 14);
        // Without frames both bars are empty, and the 1 keeps the division below valid.
        double now_a = 0, now_b = 0, first_a = 1, first_b = 1;
        if (!rep_.frames.empty()) {
            // Whole seconds only: the score goes down in steps, while the bars of the squads
            // glide.
            const auto place = static_cast<std::size_t>(math::to_int(std::floor(t_)));
            const BattleFrame &now = rep_.frames[std::min(place, rep_.frames.size() - 1)],
                              &first = rep_.frames.front();
            now_a = now.troops_a, now_b = now.troops_b;
            // A side that began with nobody would otherwise divide by 0.
            first_a = std::max(1.0, first.troops_a), first_b = std::max(1.0, first.troops_b);
        }
        // Both drain from the outside towards the middle.
        item_.draw_rect(a, TRACK);
        // Filled from its right end: 300 left of 400 cover the three quarters nearest the middle.
        item_.draw_rect({a.right - width * share(now_a / first_a), a.top, a.right, a.bottom}, BattleFx::BLUE);
        item_.draw_rect(b, TRACK);
        item_.draw_rect({b.left, b.top, b.left + width * share(now_b / first_b), b.bottom}, BattleFx::RED);
        const auto told = [](const std::string& name, double n) {
            return text::filled("%s · %s", name, BattleSim::fmt(n));
        };
        bar_text(item_, {a.center().x, panel.top + 28}, told(rep_.name_a, now_a), 22, Colour::hex("cfe6ff"));
        bar_text(item_, {b.center().x, panel.top + 28}, told(rep_.name_b, now_b), 22, Colour::hex("ffd0c8"));
        if (ArenaFx::clock_shown(rep_, sec_, rate_))
            bar_text(item_, {panel.center().x, panel.top + 46}, ArenaFx::clock(rep_, sec_, rate_), 30,
                     Colour::hex("ffe7a8"));
    }

    Item& item_;
    const Vec2 size_;
    // References to the caller's objects, enough because an `Arena` lives for a single draw.
    const ArenaReplay& rep_;
    const double sec_, rate_;
    const bool fx_low_;
    const double t_;  ///< second of the battle
    std::array<Side, 2> sides_;
};

}  // namespace

// The pictures returned are dropped; the calls are made for the loading alone.
void ArenaFx::read_ahead() {
    ground();
    for (const TroopType type : TROOP_TYPES) UI::unit_tex(Race::orcs, type, Texture::When::LATER);
}

void ArenaFx::draw(Item& item, Vec2 size, const ArenaReplay& rep, double sec, double rate, bool fx_low) {
    Arena(item, size, rep, sec, rate, fx_low).draw();
}

double ArenaFx::battle_t(const ArenaReplay& rep, double sec) {
    // 0 during the approach, and the last second for as long as the end is shown. With 31 frames,
    // `LEAD` + 12.5 gives 12.5 and `LEAD` + 40 gives 30.
    return math::clamp(sec - LEAD, 0, last_second(rep));
}

// Events count their seconds from 1 and the battle from 0, so an event of second 5 happens at 4.
// One of second 0 isn't moved before the start.
double ArenaFx::ev_t(const BattleEvent& event) { return std::max(0, event.second - 1); }

std::string ArenaFx::clock(const ArenaReplay& rep, double sec, double rate) {
    // Told in the viewer's seconds: 20 left at a rate of 2 are 10. The lower limit keeps a rate of
    // 0 from dividing by 0.
    const double left = (last_second(rep) - battle_t(rep, sec)) / std::max(0.05, rate);
    // Rounded up, so that 0:00 appears only at the end. The 0.001 keeps a tiny error of
    // calculation from turning 10 into 11.
    const int seconds = math::to_int(std::ceil(std::max(0.0, left) - 0.001));
    return text::filled("%d:%02d", seconds / 60, seconds % 60);
}

bool ArenaFx::clock_shown(const ArenaReplay& rep, double sec, double rate) {
    // `sec` runs faster at a higher rate, so times the rate this is always 0.8 seconds for the
    // viewer.
    return sec <= last_second(rep) + LEAD + 0.8 * rate;
}

double ArenaFx::result_at(const ArenaReplay& rep, double rate) {
    // At the earliest when the clock disappears.
    double at = last_second(rep) + LEAD + 0.8 * rate;
    for (const BattleEvent& event : rep.events) {
        if (!row_of(event.kind).is_cast) continue;
        const SkillEffect* const effect = SkillFx::effect(event);
        // A cast without an effect lasts as long as its callout in `draw_deed`.
        const double life = effect ? SkillFx::life(*effect) : 1.8;
        // Late casts may finish first, within limits. With 30 as the last second and a rate of 1,
        // a cast at 30 that lives 2 seconds moves the result from 30.8 to 31.5, `LEAD` not
        // counted.
        at = std::max(at, ev_t(event) + LEAD + std::min(1.5 * rate, life));
    }
    // However long the skills last, the viewer waits 1.5 seconds at most.
    return std::min(at, last_second(rep) + LEAD + 1.5 * std::max(rate, 0.05));
}

std::vector<ArenaFx::Squad> ArenaFx::squads(const std::vector<ReplayGroup>& groups) {
    std::vector<Squad> all;
    for (std::size_t i = 0; i < groups.size(); ++i) {
        // A group of unknown type is taken for infantry.
        const TroopType type = groups[i].key ? groups[i].key->type : TroopType::infantry;
        // A replay from elsewhere may name any number; nobody brings that many squads.
        const auto place = static_cast<std::size_t>(math::clamp(groups[i].squad, 0, 99));
        while (all.size() <= place) all.push_back({.idx = {}, .type = type});
        // The group's number in the replay, by which frames and keys are looked up later.
        all[place].idx.push_back(static_cast<int>(i));
        all[place].n0 += groups[i].initial;
    }
    // Numbers without a group leave gaps, and closing them shifts the rest: squads 0 and 2 become
    // 0 and 1. Later code can thus rely on each squad having a group.
    std::erase_if(all, [](const Squad& squad) { return squad.idx.empty(); });
    return all;
}

Vec2 ArenaFx::squad_pos(SideKey side, int i, int n, Vec2 size, double sec, TroopType type) {
    constexpr double ROWS[3][3] = {{0.52, 0.52, 0.52}, {0.4, 0.66, 0.66}, {0.31, 0.53, 0.75}};
    // The line is chosen by the number of squads, the column by the squad: the second of two
    // stands at 0.66 of the height. Beyond three, squads share the last place.
    const double y = ROWS[math::clamp(n, 1, 3) - 1][math::clamp(i, 0, 2)];
    const bool melee = type == TroopType::infantry || type == TroopType::cavalry;
    // Fighters hand to hand stop nearest the middle, flying ones behind them and the rest last.
    const double near = melee ? 0.455 : type == TroopType::flying ? 0.43 : 0.4;
    // They walk up from 0.2 of the width during the first three seconds and then stand.
    const double x = math::lerp(0.2, near, math::smoothstep(0, 3, sec));
    // Side `b` is the mirror image: on a width of 1000 infantry ends at 455 and 545.
    return {size.x * (side == SideKey::a ? x : 1 - x), size.y * y};
}
