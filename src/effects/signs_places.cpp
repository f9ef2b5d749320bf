/*
 * Turns the signs of all battles in a frame into rectangles and baselines that share one room. In
 * a first pass the bars of every battle are hung; in a second, a writer for each battle places its
 * texts, callouts and plate relative to those bars. Each written thing asks the room for a clear
 * rectangle and mostly takes it at once, so the order of calls decides who gets the nearer place.
 * The lists of placed things grow along the way, and drawing later follows them.
 */
#include <algorithm>

#include "base/format.h"
#include "battle/battle_sim.h"
#include "effects/signs.h"
#include "effects/steps.h"
#include "kit/sprites.h"

namespace {

// Text sizes before scaling; they are multiplied by the room's px where they are used.
constexpr double NUM = 26, NUM_MAX = 40, CRIT_NUM = 44, CRIT_LBL = 20;
constexpr Colour YELLOW = Colour::hex("ffd23a");

/// Numbers of one second fade within the next.
double fading(double age) { return share((1 - age) / 0.3); }

Rect joined(const Rect& a, const Rect& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

/// Places what is written over one battle, whose bars hang already.
class Writer {
  public:
    Writer(const BattleSigns& signs, std::span<const BattleBar> bars, FightRoom& room, PlacedSigns& placed,
           bool fx_low)
        : signs_(signs), bars_(bars), room_(room), placed_(placed), px_(room.px), fx_low_(fx_low) {}

    // What comes earlier takes its room first, so the plate, coming last, has to give way to
    // everything else of its battle.
    void write() {
        for (const BattleSigns::Loss& loss : signs_.losses) add(loss);
        for (const BattleSigns::Crit& crit : signs_.crits) add(crit);
        for (const BattleSigns::Column& column : signs_.columns) add(column);
        for (const BattleSigns::Hit& hit : signs_.hits) add(hit);
        for (const BattleSigns::Skill& skill : signs_.skills) add(skill);
        if (signs_.plate) add(*signs_.plate);
    }

  private:
    // The index counts within this battle and is not checked here; only point() accepts -1, for a
    // place on the map.
    const BattleBar& bar(int place) const { return bars_[static_cast<std::size_t>(place)]; }
    Vec2 point(const BattleSigns::Anchor& anchor) const {
        return anchor.bar < 0 ? anchor.p : bar(anchor.bar).at + anchor.p;
    }

    void add_text(std::string text, const Rect& area, double size, const Colour& colour) {
        // The bottom of the area serves as the baseline, so the area must come from a single line
        // of text.
        placed_.texts.push_back({std::move(text), {area.center().x, area.bottom}, size, colour, px_});
    }

    /// The larger a part of the side has fallen at once, the larger the number.
    void add(const BattleSigns::Loss& loss) {
        constexpr Colour OWN = Colour::hex("ff4a3a");
        const double amount = std::abs(loss.v), seen = fading(loss.age);
        if (amount < 0.5 || seen <= 0) return;
        const BattleBar& over = bar(loss.bar);
        // At least 1 in the divisor keeps a side without soldiers from dividing by zero. A part of
        // 0.5 gives size 33, halfway between 26 and 40.
        const double part = share(amount / std::max(1.0, over.n0 * BattleSim::LOSS_CAP));
        const double size = (NUM + (NUM_MAX - NUM) * part) * px_;
        std::string text = (loss.v < 0 ? "+" : "−") + BattleSim::fmt(amount);
        // The number rises with age, from 22 px above the bar's point to 40 px at one second.
        const Vec2 p = over.at + Vec2{loss.dx, -(22 + 18 * loss.age)} * px_;
        const Rect area = room_.clear_text(TextSize(text, size).at(p), over.at.y);
        room_.take(area.grown(3 * px_), FramePlaces::number);
        add_text(std::move(text), area, size,
                 (loss.v < 0 ? HEAL_GREEN
                  : loss.own ? OWN
                             : WHITE)
                     .with_alpha(alpha(seen)));
    }

    void add(const BattleSigns::Crit& crit) {
        constexpr Colour OWN = Colour::hex("ff8a2a"), FOE = Colour::hex("ff3b30");
        const double seen = fading(crit.age);
        if (seen <= 0) return;
        const Colour colour = (crit.own ? OWN : FOE).with_alpha(alpha(seen));
        const BattleBar& over = bar(crit.bar);
        const bool kills = crit.kills >= 1;
        std::string text = kills ? "−" + BattleSim::fmt(crit.kills) : "Крит!";
        const double size = (kills ? CRIT_NUM : 32) * px_;
        const Vec2 p = over.at + Vec2{-50, -((kills ? 22 : 24) + 10 * crit.age)} * px_;
        const TextSize number(text, size), label("КРИТ!", CRIT_LBL * px_);
        Rect area = number.at(p);
        constexpr double LABEL_UP = 1.15;  ///< from one baseline to the other, in heights of the number
        // Label and number are joined so that they move as one; the label lies above, so the
        // bottom of the area remains the number's baseline.
        if (kills) area = joined(area, label.at(p - Vec2{0, LABEL_UP * number.height}));
        // Beside what the same second has cost, if there is room.
        const Rect aside = room_.clear_column(area, -1, over.at.y);
        // A column to the left is accepted only if it lies less than 60 px away: at a px of 1, a
        // move of 45 is taken, while one of 75 falls back to the search for a single text.
        area = area.left - aside.left < 60 * px_ ? aside : room_.clear_text(area, over.at.y);
        room_.take(area.grown(3 * px_), FramePlaces::crit);
        const Vec2 base{area.center().x, area.bottom};
        // The glow goes out sooner than the text: its factor is 0.4 while seen is 1, 0.2 at 0.875
        // and 0 from 0.75 down, which is age 0.775.
        if (!fx_low_)
            placed_.glows.push_back(
                {area.grown(16 * px_), colour.faded(alpha(0.4 * share(1 - 4 * (1 - seen))))});
        placed_.texts.push_back({std::move(text), base, size, colour, px_});
        if (kills)
            placed_.texts.push_back(
                {"КРИТ!", base - Vec2{0, LABEL_UP * number.height}, CRIT_LBL * px_, colour, px_});
    }

    /// They appear larger than they stay, and have room for that.
    void add(const BattleSigns::Column& column) {
        constexpr Colour SHIELD = Colour::hex("7ad0ff"), FIRE = Colour::hex("ff9a3a");
        constexpr double SHIELD_SIZE = 22, FIRE_SIZE = 20, LINE = 26, POP = 1.4, FLAME = 20;
        // Full until age 1, then gone by 1.5, so a column outlasts the numbers of its second.
        const double seen = share((1.5 - column.age) / 0.5);
        if (seen <= 0.02) return;
        const std::string shield = column.shield < 0.5 ? "" : "щит −" + BattleSim::fmt(column.shield);
        const std::string burn = column.burn < 0.5 ? "" : "−" + BattleSim::fmt(column.burn);
        // Room is measured at the largest size, 1.4 times the final one, so the reserved area does
        // not change while the text shrinks.
        const double most = POP * px_;
        const double width =
            std::max(shield.empty() ? 0 : TextSize(shield, SHIELD_SIZE * most).width,
                     burn.empty() ? 0 : TextSize(burn, FIRE_SIZE * most).width + FLAME * most);
        const int lines = (shield.empty() ? 0 : 1) + (burn.empty() ? 0 : 1);
        const Vec2 c = point(column.from);
        const Rect area = room_.clear_column(
            Rect::sized(c.x - width / 2, c.y - 18 * most, width, 18 * most + LINE * px_ * (lines - 1)),
            column.way, c.y + 70 * px_);
        room_.take(area, FramePlaces::aside);

        // The scale falls from 1.4 at age 0 through 1.2 at 0.09 to 1 at 0.18.
        const double k = px_ * (1 + (POP - 1) * share(1 - column.age / 0.18));
        const double x = area.center().x;
        // Undoes the 18 * most taken off above, so an unmoved column has its first baseline at the
        // anchor's height.
        double y = area.top + 18 * most;
        if (!shield.empty()) {
            placed_.texts.push_back({shield, {x, y}, SHIELD_SIZE * k, SHIELD.with_alpha(alpha(seen)), k});
            y += LINE * px_;
        }
        if (burn.empty()) return;
        // The flame's middle sits at x - half and the text is shifted right by half a flame's
        // width, which keeps flame and text together centred on x.
        const double half = TextSize(burn, FIRE_SIZE * k).width / 2;
        placed_.flames.push_back({{x - half, y - 7 * k}, 16 * k, alpha(seen)});
        placed_.texts.push_back(
            {burn, {x + FLAME / 2 * k, y}, FIRE_SIZE * k, FIRE.with_alpha(alpha(seen)), k});
    }

    void add(const BattleSigns::Hit& hit) {
        const double size = 24 * px_;
        // Unlike the other numbers, a hit is neither dropped nor faded by age here; its colour is
        // passed on as it came.
        const Rect area = room_.clear_text(
            TextSize(hit.number, size).at(hit.p - Vec2{0, 50 + 20 * hit.age} * px_), hit.p.y);
        room_.take(area.grown(3 * px_), FramePlaces::number);
        add_text(hit.number, area, size, hit.colour);
    }

    void add(const BattleSigns::Skill& skill) {
        constexpr double NUMBER = 34;
        constexpr Vec2 NUMBER_AT{-78, 12};
        // Full until age 1.3, half at 1.65 and gone at 2.
        const double seen = share(1 - (skill.age - 1.3) / 0.7);
        if (seen <= 0) return;
        const double sc = 1.1 * px_;
        const Vec2 p = point(skill.from) - Vec2{0, skill.up * px_};
        const Rect own = callout_area(p, skill.text, sc);
        Rect area = own;
        // The number is joined to the callout before the search, so that both shift by the same
        // amount.
        if (!skill.number.empty())
            area = joined(area, TextSize(skill.number, NUMBER * px_).at(p + NUMBER_AT * px_));
        const Rect free = room_.clear_skill(area, 6 * sc, p.y);
        const Vec2 by{free.left - area.left, free.top - area.top};
        // Once almost faded it is still drawn but no longer holds room against what is placed
        // after it.
        if (seen > 0.05) room_.take(free, FramePlaces::skill);
        placed_.callouts.push_back(
            {p + by, skill.face, skill.text, skill.colour, skill.age, alpha(seen), sc});
        if (!skill.number.empty())
            placed_.texts.push_back({skill.number, p + by + NUMBER_AT * px_, NUMBER * px_,
                                     (skill.heals ? HEAL_GREEN : YELLOW).with_alpha(alpha(seen)), px_});
    }

    /// Above whatever else is written there.
    void add(const BattleSigns::Plate& plate) {
        constexpr double TEXT = 30, HEIGHT = 72, WIDTH = 320;
        const double size = std::floor(TEXT * px_);
        UI::fonts();
        const double width = std::max(WIDTH * px_, UI::font_title.width(plate.text, size) + 56 * px_);
        // The plate's middle lies 0.35 of the text size above the anchor; drawing adds the same
        // amount again, so the baseline of an unmoved plate meets the anchor.
        const Vec2 c = point(plate.from) - Vec2{0, 0.35 * size};
        Rect area = Rect::sized(c.x - width / 2, c.y - HEIGHT / 2 * px_, width, HEIGHT * px_);
        const Rect tails{area.left - 30 * px_, area.top, area.right + 30 * px_, area.bottom + 8 * px_};
        const Rect free = room_.clear_plate(tails);
        // Only the vertical shift is carried over, which keeps the plate centred over its anchor.
        area = area.moved({0, free.top - tails.top});
        room_.take(free, FramePlaces::result);
        placed_.plates.push_back({area, plate.text, size, plate.won});
    }

    const BattleSigns& signs_;
    const std::span<const BattleBar> bars_;
    FightRoom& room_;
    PlacedSigns& placed_;
    const double px_;
    const bool fx_low_;
};

/// That of a target finds its home beside those of the squads.
void place_bars(const BattleSigns& signs, FightRoom& room, std::vector<BattleBar>& placed) {
    const std::size_t first = placed.size();
    placed.insert(placed.end(), signs.bars.begin(), signs.bars.end());
    // Taken after the insertion, since growing the vector may move its elements; it must not be
    // used once more bars are added.
    const std::span<BattleBar> bars = std::span(placed).subspan(first);
    if (signs.in_field) room.lower(bars[0], bars[1]);
    std::vector<Vec2> hanging;
    for (BattleBar& bar : bars) {
        // The target's bar has to be the last one: by then hanging holds the final points of all
        // the others, from which its home is chosen.
        if (signs.target_size && &bar == &bars.back())
            bar.home = top_clear(bar.home, hanging, room.px, *signs.target_size);
        room.place(bar);
        hanging.push_back(bar.at);
    }
}

}  // namespace

PlacedSigns place_signs(std::span<const BattleSigns> battles, FightRoom& room, bool fx_low) {
    PlacedSigns placed;
    // All bars hang before anything is written, so texts of the first battle already meet the bars
    // of the last.
    for (const BattleSigns& signs : battles) place_bars(signs, room, placed.bars);
    std::size_t first = 0;
    for (const BattleSigns& signs : battles) {
        // Bars of all battles lie in one list, in battle order. With 3 and 2 bars, the second
        // battle gets the span starting at 3, and its own index 0 means the fourth bar. The writer
        // adds no bars, so the span stays valid.
        const auto bars = std::span<const BattleBar>(placed.bars).subspan(first, signs.bars.size());
        Writer(signs, bars, room, placed, fx_low).write();
        first += signs.bars.size();
    }
    return placed;
}
