/*
 * Works out what is to be shown over a battle at one moment, without drawing it: bars, losses,
 * critical hits, skills and the result. signs_of serves squads around a target, field_signs_of two
 * armies in the open. Both hang the bars first, then, unless the battle is over, read the last
 * seconds from the frames and the deeds from the events. The other signs name their bar by its
 * index, so the order of the bars is fixed: squads before the target, side a before side b.
 * Lengths times `px` keep their size on the screen at any zoom.
 */
#include "effects/signs.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "battle/battle_sim.h"
#include "effects/areas.h"
#include "effects/battle_fx.h"
#include "effects/steps.h"
#include "kit/sprites.h"

namespace {

constexpr double FIG = BattleFigure::FIG;
// In pixels of the screen; it is multiplied by `px` where it is used.
constexpr double SKILL_UP = 100;  ///< from a bar to what its hero does

using Leader = BattleView::Leader;

double n0_of(const std::vector<BattleView::Group>& groups) {
    double n0 = 0;
    for (const BattleView::Group& group : groups) n0 += group.n0;
    return n0;
}

std::string_view first_word(std::string_view name) { return name.substr(0, name.find(' ')); }

// Someone without an id gets an empty texture, which is_there tells apart from a face.
Texture face_of(Id hero) {
    return hero.empty() ? Texture() : UI::face_tex(hero.text(), Texture::When::LATER);
}

bool is_there(const Texture& face) { return face.state() != Texture::State::ABSENT; }

/// The place of the hero who leads a squad.
std::optional<int> leader_of(const std::vector<Leader>& heroes, int squad) {
    // Gives an index rather than the hero, since the rage of a moment is asked for by that index
    // as well. A negative squad finds nobody, and second heroes do not count as leaders.
    for (std::size_t i = 0; i < heroes.size(); ++i)
        if (heroes[i].squad == squad && squad >= 0 && !heroes[i].second) return static_cast<int>(i);
    return {};
}

/// The face of who acts: by his id, else by his name.
Texture actor_face(const BattleEvent& event, const std::vector<Leader>& heroes) {
    if (Texture face = face_of(event.hero); is_there(face)) return face;
    // From the back, so of two heroes with the same name the later one is taken. The first match
    // ends the search even if he has no face.
    for (std::size_t i = heroes.size(); i > 0; --i)
        if (heroes[i - 1].name == event.who) return face_of(heroes[i - 1].id);
    return {};
}

/// Soldiers killed by the skills and artifacts of a side in one second.
double skill_kills(const BattleView& view, SideKey side, int t) {
    double kills = 0;
    // Heals and events without a count of the fallen add nothing.
    for (const BattleEvent& event : view.events)
        if (event.second == t && event.killed && !event.heal && side_of(view, event) == side)
            kills += *event.killed;
    return kills;
}

/// What a second has cost, without those whose number is told elsewhere. Below 0 soldiers came back.
double without(double lost, double told) { return lost > 0 ? std::max(0.0, lost - told) : lost; }

/// The seconds whose losses are still seen.
template <class Visit>
void each_second(const BattleView& view, const BattleMoment& moment, Visit visit) {
    constexpr double SEEN = 1.5;
    // Looks at the current second and the one before it. It starts at 1 since a loss is the
    // difference to the frame before, and there is none before frame 0. At 7.6 on the clock,
    // second 7 is 0.6 old and shown, while second 6 is 1.6 old and left out.
    for (int second = std::max(1, moment.second() - 1); second <= moment.second(); ++second) {
        const double age = view.sec - second;
        if (age < 0 || age > SEEN) continue;
        const auto place = static_cast<std::size_t>(second);
        visit(second, age, view.frames[place - 1], view.frames[place]);
    }
}

/// The fallen where they were counted, else what the blow was worth.
std::string number_of(const BattleEvent& event) {
    // A heal tells its value even if a count is there. Nothing is written for kinds without a
    // number or for less than one soldier.
    const double number = event.killed && !event.heal ? *event.killed : event.value;
    if (event.value <= 0 || !row_of(event.kind).has_number || number < 1) return {};
    return (event.heal ? "+" : "−") + BattleSim::fmt(number);
}

/// The newest deeds at one place stand above the older ones.
void add_skill(BattleSigns& signs, const BattleEvent& event, double age, BattleSigns::Anchor from,
               Texture face, bool own, std::string number) {
    // Each deed already standing at the same anchor lifts the new one by 40, and all rise by 14 a
    // second: the third, one second old, is at 80 + 14 = 94. The places are compared exactly,
    // which works for deeds whose anchor comes from the same calculation.
    const auto others = std::ranges::count_if(signs.skills, [&](const BattleSigns::Skill& other) {
        return other.from.bar == from.bar && other.from.p == from.p;
    });
    signs.skills.push_back({.from = from,
                            .up = 40.0 * static_cast<double>(others) + 14 * age,
                            .face = std::move(face),
                            .text = row_of(event.kind).sign(event),
                            .number = std::move(number),
                            .colour = deed_colour(event, own),
                            .heals = event.heal,
                            .age = age});
}

/// The events whose callouts are seen.
template <class Visit>
void each_deed(const BattleView& view, Visit visit) {
    for (const BattleEvent& event : view.events)
        if (const double age = view.sec - event.second; age >= -0.05 && age <= 2 && row_of(event.kind).sign)
            visit(event, age);
}

// `way` is the side to which the column lies from its bar: -1 left, 1 right. With nothing absorbed
// and nothing burnt there is no column.
void add_column(BattleSigns& signs, BattleSigns::Anchor from, double way, int shield, int burn, double age) {
    if (shield > 0 || burn > 0)
        signs.columns.push_back({from, way, static_cast<double>(shield), static_cast<double>(burn), age});
}

// Around a target.

/// At a wall the attacker's bar and the city's hang side by side.
struct WallPair {
    // The index of the squad at the wall, whose bar hangs at `out`; the target's hangs at `in`.
    std::size_t squad;
    Vec2 out, in;
};

std::optional<WallPair> wall_pair(std::span<const BattleSquad> squads, double px) {
    // The first squad at a wall decides. Its bar goes to the side its `dir` points to and the
    // city's to the other, 2 * 118 = 236 pixels of the screen from middle to middle.
    for (std::size_t i = 0; i < squads.size(); ++i) {
        if (!squads[i].at_wall) continue;
        const double half = (squads[i].dir.x < 0 ? -118 : 118) * px;
        // The height of a figure counts in map pixels, since it grows with the zoom; the 30 above
        // it are pixels of the screen.
        const Vec2 middle = *squads[i].at_wall - Vec2{0, 1.15 * FIG + 30 * px};
        return WallPair{i, middle + Vec2{half, 0}, middle - Vec2{half, 0}};
    }
    return {};
}

class TargetSigns {
  public:
    TargetSigns(const BattleView& view, const BattleMoment& moment, Vec2 T,
                std::span<const BattleSquad> squads, double px)
        : view_(view),
          moment_(moment),
          T_(T),
          squads_(squads),
          px_(px),
          pair_(wall_pair(squads, px)),
          target_(static_cast<int>(squads.size())) {}

    // To be called once, since it moves the result out. The squads' bars must go in before the
    // target's: the other signs count on bar `i` being squad `i`, and on `target_` being the one
    // after them.
    BattleSigns tell() {
        for (std::size_t i = 0; i < squads_.size(); ++i) add_squad(i);
        add_target();
        if (!view_.over) {
            each_second(view_, moment_,
                        [this](int second, double age, const BattleFrame& before, const BattleFrame& now) {
                            // Without squads there is no one to take losses from, and add_second
                            // reads the first squad and the largest loss without asking.
                            if (!squads_.empty()) add_second(second, age, before, now);
                        });
            each_deed(view_, [this](const BattleEvent& event, double age) { add_deed(event, age); });
            signs_.hits = area_hits(T_, view_);
        }
        if (view_.over && !squads_.empty()) add_plate();
        return std::move(signs_);
    }

  private:
    void add_squad(std::size_t place) {
        const BattleSquad& squad = squads_[place];
        BattleBar bar{.home = home_of(place), .k = px_, .colour = outer_colour(view_)};
        for (const int group : squad.groups) {
            bar.n += moment_.count(SideKey::a, group);
            bar.n0 += view_.ga[static_cast<std::size_t>(group)].n0;
        }
        // The name of the side goes first, then the first word of its leader's name, and at a
        // wall, for a foreign attacker, the name of the enemy.
        std::string_view name = view_.name_a;
        if (const auto hero = leader_of(view_.heroes_a, squad.sq)) {
            const Leader& leader = view_.heroes_a[static_cast<std::size_t>(*hero)];
            bar.face = face_of(leader.id);
            bar.level = leader.level;
            bar.rage = moment_.rage(SideKey::a, *hero);
            if (name.empty()) name = first_word(leader.name);
        }
        // A foreign squad in the open whose leader has no face borrows the one given for side b.
        if (!bar.has_face() && !view_.mine_outer && !squad.at_wall) bar.face = view_.face_b;
        if (name.empty() && !view_.mine_outer && pair_ && pair_->squad == place) name = view_.enemy.name;
        // Comes after level and face, since both go into the fitting of the name to the bar.
        bar.name = bar_name(name, bar.level, bar.width, bar.has_face());
        signs_.bars.push_back(std::move(bar));
    }

    /// Below a squad that stands so near under the target that its bar would cover it. A few soldiers are
    /// hidden sooner than a picture.
    Vec2 home_of(std::size_t place) const {
        const BattleSquad& squad = squads_[place];
        if (pair_ && pair_->squad == place) return pair_->out;
        const Vec2 top = squad.top(px_);
        // Against a foe shown as figures the target has a bar of its own in the way, so half its
        // width and a margin count too.
        const double beside = foe_figs(view_.enemy.kind) ? BattleBar::BAR_W / 2 * px_ + 20 : 0;
        // All must hold: the squad stands below the target's middle, its bar would hang above the
        // target's lower edge, and it is near sideways. For a target of size 100 at (0, 0) that
        // has no figures, a bar at (50, 40) is moved, as 40 < 50 and 50 < 60; one at (70, 40)
        // stays.
        if (!squad.at_wall && squad.place.y > T_.y && top.y < T_.y + view_.size / 2 &&
            std::abs(top.x - T_.x) < std::max(0.6 * view_.size, beside))
            return squad.place + Vec2{0, 1.25 * FIG + 44 * px_};
        if (!pair_) return top;
        // The two bars at the wall have their place already, so those of the other squads give way
        // to them.
        const Vec2 points[] = {pair_->out, pair_->in};
        return top_clear(top, points, px_, 0);
    }

    void add_target() {
        const bool is_boss = view_.enemy.kind == ObjectKind::boss;
        BattleBar bar{.home = T_ - Vec2{0, view_.size / 2 + 8},
                      .k = is_boss ? 1.15 * px_ : px_,
                      .n = moment_.total(SideKey::b),
                      .n0 = n0_of(view_.gb),
                      .colour = centre_colour(view_),
                      .face = view_.face_b,
                      .level = view_.lv_b,
                      .rage = moment_.rage(SideKey::b, 0)};
        bar.name = bar_name(view_.name_b, bar.level, bar.width, bar.has_face());
        // At a wall the bar hangs beside the attacker's. A foe of figures has it above their
        // heads, and anything else above the upper edge of its picture, as set at the start.
        if (pair_)
            bar.home = pair_->in;
        else if (foe_figs(view_.enemy.kind))
            bar.home = T_ - Vec2{0, 1.15 * FIG + 30 * px_};
        // Left unset at a wall and for a march.
        if (!pair_ && view_.enemy.kind != ObjectKind::march) signs_.target_size = view_.size;
        signs_.bars.push_back(std::move(bar));
    }

    // Tells what one second has cost both sides. Soldiers who fell to critical hits or skills are
    // taken out of the plain losses, as their number stands with the hit or the skill and would be
    // told twice.
    void add_second(int second, double age, const BattleFrame& before, const BattleFrame& now) {
        // The outer side counts as the player's own only while it also wears his green; a colour
        // set in the view can take that away.
        const bool own_out = view_.mine_outer && outer_colour(view_) == BattleFx::GREEN;
        const bool own_in = !view_.mine_outer;
        // Even seconds drift right and odd ones left, somewhat slower, so the two seconds seen
        // together part: after one second they are at 16 and -11.2.
        const double drift = 16 * age * (second % 2 == 0 ? 1 : -0.7);
        const BattleExtras &outer = extras_of(view_, now, SideKey::a),
                           &centre = extras_of(view_, now, SideKey::b);

        const std::vector<double> lost = squad_losses(before, now);
        // The squad that lost the most is taken for the one the centre's critical hit struck, and
        // its loss is lowered by those kills.
        const int hit = static_cast<int>(std::ranges::max_element(lost) - lost.begin());
        for (int i = 0; i < target_; ++i) {
            const double by_crits = i == hit && centre.crit > 0 ? centre.crit_kills : 0;
            signs_.losses.push_back(
                {i, drift / 2 + 40, without(lost[static_cast<std::size_t>(i)], by_crits), age, own_out});
        }
        const double fallen =
            without(total_of(view_, before, SideKey::b) - total_of(view_, now, SideKey::b),
                    skill_kills(view_, SideKey::a, now.second) + (outer.crit > 0 ? outer.crit_kills : 0));
        // The last part puts the numbers of three seconds in a row at -12, 0 and 12, on top of the
        // drift.
        signs_.losses.push_back({target_, -drift / 2 + 40 + 12 * (second % 3 - 1), fallen, age, own_in});

        // A hit that killed is told over the target. One that killed nobody is told over the squad
        // that struck it.
        if (outer.crit > 0)
            signs_.crits.push_back({outer.crit_kills > 0 ? target_ : squad_with(outer.crit_group),
                                    outer.crit_kills, age, own_out});
        // The mirror of the case above: with kills over the squad that was hit, without them over
        // the target itself.
        if (centre.crit > 0)
            signs_.crits.push_back({centre.crit_kills > 0 ? hit : target_, centre.crit_kills, age, own_in});

        const Vec2 beside = squads_.front().place + squads_.front().bar_shift - Vec2{0, 1.15 * FIG};
        // An anchor with bar -1 gives a point on the map; with a bar, `p` is the way from that
        // bar. Each column pairs what a side's shields absorbed with what the other side burnt,
        // and climbs 24 pixels a second.
        add_column(signs_, {-1, beside + Vec2{-100, -34 - 24 * age} * px_}, -1, outer.absorbed, centre.burnt,
                   age);
        add_column(signs_, {target_, Vec2{90, -60 - 24 * age} * px_}, 1, centre.absorbed, outer.burnt, age);
    }

    /// Of each squad, without those whom skills have killed: their number is told with the skill.
    std::vector<double> squad_losses(const BattleFrame& before, const BattleFrame& now) const {
        std::vector<double> lost;
        double all = 0;
        for (const BattleSquad& squad : squads_) {
            // Below 0 when more soldiers came back than fell; such squads do not lower the sum of
            // the fallen.
            double fallen = 0;
            for (const int group : squad.groups)
                fallen +=
                    count_of(view_, before, SideKey::a, group) - count_of(view_, now, SideKey::a, group);
            lost.push_back(fallen);
            all += std::max(0.0, fallen);
        }
        if (all <= 0) return lost;
        // The events name no squad for the killed, so they are taken from all squads in
        // proportion: losses of 60 and 40 with 25 killed by skills are multiplied by 0.75 and
        // become 45 and 30. Gains stay as they are.
        const double left = share(1 - skill_kills(view_, SideKey::b, now.second) / all);
        for (double& fallen : lost)
            if (fallen > 0) fallen *= left;
        return lost;
    }

    int squad_with(std::optional<int> group) const {
        // Squad 0 is not looked at, as it is the answer anyway when the group is missing or found
        // nowhere else.
        for (int i = target_ - 1; i > 0 && group; --i)
            if (std::ranges::count(squads_[static_cast<std::size_t>(i)].groups, *group) > 0) return i;
        return 0;
    }

    void add_deed(const BattleEvent& event, double age) {
        const bool outer = side_of(view_, event) == SideKey::a;
        // A deed of the centre stands over the target's bar. One of the outer side stands at a
        // point over the squad of whoever did it, and falls back to the target if there are no
        // squads.
        BattleSigns::Anchor from{target_, Vec2{0, -SKILL_UP * px_}};
        if (outer && !squads_.empty())
            from = {-1, squad_of(squads_, view_.heroes_a, event.who, event.hero)->top(px_) -
                            Vec2{0, SKILL_UP * px_}};
        Texture face = actor_face(event, outer ? view_.heroes_a : view_.heroes_b);
        // A defender without a picture of his own acts under the face of the target's bar.
        if (!outer && !is_there(face)) face = view_.face_b;
        // The deed is the player's own when the side that did it is the one he is on, outside or
        // inside.
        add_skill(signs_, event, age, from, std::move(face), outer == view_.mine_outer, number_of(event));
    }

    void add_plate() {
        // The soldiers the player's opponent had left in the last frame, for the texts about time
        // running out.
        const double enemy = total_of(view_, view_.frames.back(), view_.mine_outer ? SideKey::b : SideKey::a);
        std::string text = view_.win                           ? "Победа"
                           : view_.why == BattleEnd::retreat_a ? "Отступление"
                                                               : "Поражение";
        // Running out of time replaces the text chosen above, for victory and defeat alike.
        if (view_.why == BattleEnd::time)
            text = view_.win ? text::filled("Время вышло · враг отступил: %s", BattleSim::fmt(enemy))
                             : text::filled("Время вышло · поражение: у врага %s", BattleSim::fmt(enemy));
        // Hangs over the first squad, 80 pixels of the screen higher than a bar over its figures,
        // which is why tell asks for squads first.
        signs_.plate = {
            {-1, squads_.front().place + squads_.front().bar_shift - Vec2{0, 1.15 * FIG + 110 * px_}},
            std::move(text),
            view_.win};
    }

    const BattleView& view_;
    const BattleMoment& moment_;
    // Middle of the target on the map.
    const Vec2 T_;
    const std::span<const BattleSquad> squads_;
    const double px_;
    const std::optional<WallPair> pair_;
    const int target_;  ///< its bar comes after those of the squads
    BattleSigns signs_;
};

// In the field.

/// The bars of two armies as they hang beside each other.
std::array<Vec2, 2> field_homes(const std::array<Vec2, 2>& centres, double px) {
    constexpr double APART = 236, ABOVE = 64;
    std::array<Vec2, 2> homes = centres;
    for (Vec2& home : homes) home.y -= 1.15 * FIG + 30 * px;
    Vec2 &a = homes[0], &b = homes[1];
    // Far enough apart sideways, the bars cannot cover each other, whatever their heights.
    if (std::abs(a.x - b.x) >= APART * px) return homes;
    // Armies more than about 20 degrees off a vertical line are pushed apart sideways around their
    // middle, left staying left. With `px` 1, bars at x 100 and 200 move to 32 and 268.
    if (std::abs((centres[1] - centres[0]).normalised().x) > 0.35) {
        const double middle = (a.x + b.x) / 2, half = (a.x <= b.x ? APART : -APART) * px / 2;
        a.x = middle - half;
        // Armies nearly above each other keep their x; the upper bar is raised instead. With `px`
        // 1, bars at y 100 and 130 end at 66 and 130.
        b.x = middle + half;
    } else if (std::abs(a.y - b.y) < ABOVE * px) {
        (a.y <= b.y ? a.y : b.y) = std::max(a.y, b.y) - ABOVE * px;
    }
    return homes;
}

BattleBar field_bar(const BattleView& view, const BattleMoment& moment, SideKey side, Vec2 home, double px) {
    constexpr double WIDTH = 120;
    const bool first = side == SideKey::a;
    const std::vector<Leader>& heroes = first ? view.heroes_a : view.heroes_b;
    BattleBar bar{.home = home,
                  .k = px,
                  .width = WIDTH,
                  .n = moment.total(side),
                  .n0 = n0_of(first ? view.ga : view.gb),
                  .colour = field_colour(view, side)};
    // The first hero who is not a second one leads the army; his index also finds his rage.
    const auto leader = std::ranges::find(heroes, false, &Leader::second);
    if (leader != heroes.end()) {
        bar.face = face_of(leader->id);
        bar.level = leader->level;
        bar.rage = moment.rage(side, static_cast<int>(leader - heroes.begin()));
    }
    bar.name = bar_name(first ? view.name_a : view.name_b, bar.level, bar.width, bar.has_face());
    return bar;
}

void add_field_second(BattleSigns& signs, const BattleView& view, double age, const BattleFrame& before,
                      const BattleFrame& now, double px) {
    // Side a counts as the player's own while it is green, which it also is when the view sets no
    // colour.
    const bool own = view.col_a.value_or(BattleFx::GREEN) == BattleFx::GREEN;
    for (const SideKey side : {SideKey::a, SideKey::b}) {
        const int bar = side == SideKey::a ? 0 : 1;
        const double way = side == SideKey::a ? -1 : 1;
        const bool mine = own && side == SideKey::a;
        // `self` holds what this side did and `foe` what was done to it, so both sides go through
        // the same lines with the roles exchanged.
        const BattleExtras &self = extras_of(view, now, side), &foe = extras_of(view, now, other(side));
        const double lost = total_of(view, before, side) - total_of(view, now, side);
        signs.losses.push_back({bar, 40, without(lost, foe.crit > 0 ? foe.crit_kills : 0), age, mine});
        // A hit that killed stands with those it struck, and so at the bar of this side although
        // the foe dealt it. `own && !mine` is true at side b when side a is the player's.
        if (foe.crit > 0 && foe.crit_kills > 0)
            signs.crits.push_back({bar, foe.crit_kills, age, own && !mine});
        // A hit without kills has no victims to stand with and is shown at the bar of whoever
        // struck.
        if (self.crit > 0 && self.crit_kills == 0) signs.crits.push_back({bar, 0, age, mine});
        add_column(signs, {bar, Vec2{120 * way, -70 - 24 * age} * px}, way, self.absorbed, foe.burnt, age);
    }
}

}  // namespace

// A colour set in the view goes first; without one, green marks the player's side and red the
// other. centre_colour mirrors this.
Colour outer_colour(const BattleView& view) {
    return view.col_out.value_or(view.mine_outer ? BattleFx::GREEN : BattleFx::RED);
}

Colour centre_colour(const BattleView& view) {
    return view.col_in.value_or(view.mine_outer ? BattleFx::RED : BattleFx::GREEN);
}

Colour field_colour(const BattleView& view, SideKey side) {
    return side == SideKey::a ? view.col_a.value_or(BattleFx::GREEN) : view.col_b.value_or(BattleFx::RED);
}

// Healing looks the same on both sides; the side decides the colour of other deeds alone.
Colour deed_colour(const BattleEvent& event, bool own) {
    constexpr Colour OWN = Colour::hex("ffe27a"), FOE = Colour::hex("ff9a7a");
    return event.heal ? HEAL_GREEN : own ? OWN : FOE;
}

BattleSigns signs_of(const BattleView& view, const BattleMoment& moment, Vec2 T,
                     std::span<const BattleSquad> squads, double px) {
    return TargetSigns(view, moment, T, squads, px).tell();
}

BattleSigns field_signs_of(const BattleView& view, const BattleMoment& moment, std::array<Vec2, 2> centres,
                           double px) {
    const std::array<Vec2, 2> homes = field_homes(centres, px);
    BattleSigns signs{.in_field = true};
    // Side a must be first: losses, skills and columns name its bar as 0 and that of side b as 1.
    signs.bars.push_back(field_bar(view, moment, SideKey::a, homes[0], px));
    signs.bars.push_back(field_bar(view, moment, SideKey::b, homes[1], px));
    if (view.over) return signs;
    each_second(view, moment, [&](int, double age, const BattleFrame& before, const BattleFrame& now) {
        add_field_second(signs, view, age, before, now, px);
    });
    each_deed(view, [&](const BattleEvent& event, double age) {
        const bool first = side_of(view, event) == SideKey::a;
        // What a skill is worth is told by the fallen alone.
        const bool counted = event.heal || event.killed;
        // Side a's deeds take the own colour here, and a negative y lifts them above the bar.
        add_skill(signs, event, age, {first ? 0 : 1, Vec2{0, -SKILL_UP * px}},
                  actor_face(event, first ? view.heroes_a : view.heroes_b), first,
                  counted ? number_of(event) : std::string());
    });
    return signs;
}
