/*
 * Puts the replay and the totals of a battle into Russian text for the report, as plain data with
 * colours and without making controls. Side a is addressed as the player and side b as the enemy
 * throughout. The extras, the course and the events come from the replay alone; the skills and
 * counters come from the battle's totals, and the skills then look up their casts among the
 * replay's events. Event texts and cast lines pass through unbroken, so that a number isn't split
 * at the end of a line.
 */
#include "base/format.h"
#include "base/text.h"
#include "battle/battle_sim.h"
#include "screens/windows/army/report_text.h"

namespace {

// Two bytes in UTF-8, so it can't be a char; unbroken appends it as a string.
constexpr std::string_view HARD_SPACE = "\u00a0";

/// What a side did besides its plain blows.
std::string side_extras(const std::vector<BattleFrame>& frames, BattleExtras BattleFrame::*side) {
    // The member pointer chooses extras_a or extras_b, so one loop serves both sides. crits counts
    // the frames with critical damage, so a frame adds at most one, whatever its sum.
    int crits = 0;
    double crit = 0, burning = 0, held = 0;
    for (const BattleFrame& frame : frames) {
        const BattleExtras& extras = frame.*side;
        crits += extras.crit > 0;
        crit += extras.crit;
        burning += extras.burnt;
        held += extras.absorbed;
    }
    // Only what happened gets a part. With no parts the text is empty, and extras then leaves out
    // that side's line.
    std::vector<std::string> parts;
    if (crits > 0)
        parts.push_back(text::filled("критических ударов: %d, урон от них %s", crits, text::fmt(crit)));
    if (burning > 0) parts.push_back("горение " + text::fmt(burning));
    if (held > 0) parts.push_back("щит поглотил " + text::fmt(held));
    return text::join(parts, ", ");
}

/// "812  −14"
std::string with_change(double now, double before) {
    // Rounded before the comparison, so a change of 0.3 shows the bare count and not "+0". The
    // sign is written by hand, which is why a loss is negated before formatting: 812 after 826
    // gives "812  −14".
    const double change = math::round(now - before);
    const std::string count = text::fmt(now);
    if (change == 0) return count;
    return count + (change < 0 ? "  −" + text::fmt(-change) : "  +" + text::fmt(change));
}

std::string event_name(const BattleEvent& event) {
    // The event's own name wins; the general name of its kind only fills in for an empty one.
    return event.name.empty() ? std::string(name_of(event.kind)) : event.name;
}

std::string marks_of(const BattleFrame& frame, const std::vector<BattleEvent>& events) {
    std::vector<std::string> marks;
    if (frame.extras_a.crit > 0) marks.push_back("ваш крит −" + text::fmt(frame.extras_a.crit));
    if (frame.extras_b.crit > 0) marks.push_back("крит врага −" + text::fmt(frame.extras_b.crit));
    // Searches from the end, so of several events in the frame's second only the one latest in the
    // list is named.
    const auto last = std::find_if(events.rbegin(), events.rend(),
                                   [&](const BattleEvent& event) { return event.second == frame.second; });
    if (last != events.rend()) marks.push_back(event_name(*last));
    return text::join(marks, ", ");
}

/// Whom a cast met, and what each of them lost or got back.
std::string area_names(const BattleEvent& event, const std::vector<BriefUnit>& units) {
    // event.area must be set, as it is dereferenced without a check; skill_of tests it before
    // calling.
    std::vector<std::string> names;
    for (const auto& [unit, value] : event.area->targets) {
        // The unit number comes from the event and may be negative or past the end of the list, so
        // it is checked before use. An unknown or nameless unit 2 is told as "отряд 3", counting
        // from one.
        const bool is_known = unit >= 0 && unit < std::ssize(units);
        std::string name = is_known ? units[static_cast<std::size_t>(unit)].name : "";
        if (name.empty()) name = text::filled("отряд %d", unit + 1);
        // A target that lost or regained less than 1 is still named, but without a number.
        if (value >= 1) name += (event.heal ? " +" : " −") + text::fmt(value);
        names.push_back(std::move(name));
    }
    return text::join(names, ", ");
}

/// ", задело до 3 отряда"
std::string widest(const SkillStats& skill) {
    // Reaching a single unit isn't worth telling. For more, "до" calls for the genitive, so a text
    // ending in " отряд" gets its final "а" here.
    if (skill.best < 2) return "";
    std::string units = BattleSim::units_word(skill.best);
    if (units.ends_with(" отряд")) units += "а";
    return ", задело до " + units;
}

report_text::Skill skill_of(const SkillStats& skill, SideKey side, const BattleReport& battle) {
    // Healing goes before damage: a skill with both is told by what it healed, and one with
    // neither counts as protection.
    const std::string done = skill.heal > 0     ? "вернули в строй " + text::fmt(skill.heal)
                             : skill.damage > 0 ? "урон " + text::fmt(skill.damage)
                                                : "защита отряда";
    report_text::Skill told{
        .line = {text::filled("%s%s — «%s»: %d раз, %s%s", side == SideKey::a ? "" : "Враг: ", skill.hero,
                              skill.skill, skill.casts, done, widest(skill)),
                 side == SideKey::a ? UI::CREAM : UI::RED}};
    // Casts are found by side, hero name and skill name together, so the same hero on the other
    // side isn't mixed in. Each cast with known targets adds a line with its second; the others
    // count only in the total above.
    for (const BattleEvent& event : battle.replay.events)
        if (event.side == side && event.who == skill.hero && event.name == skill.skill && event.area &&
            !event.area->targets.empty())
            told.seconds.push_back(report_text::unbroken(
                text::filled("   %d с — %s", event.second, area_names(event, battle.units))));
    return told;
}

}  // namespace

namespace report_text {

std::vector<ReportLine> extras(const Replay& replay) {
    std::vector<ReportLine> lines;
    if (std::string own = side_extras(replay.frames, &BattleFrame::extras_a); !own.empty())
        lines.push_back({"Вы — " + own, UI::GREEN});
    if (std::string enemy = side_extras(replay.frames, &BattleFrame::extras_b); !enemy.empty())
        lines.push_back({"Враг — " + enemy, UI::RED});
    return lines;
}

std::vector<Second> course(const Replay& replay) {
    std::vector<Second> seconds;
    // Each row compares a frame with the one before it, so the first frame gets no row of its own:
    // 10 frames make 9 rows, and one frame makes none.
    for (std::size_t i = 1; i < replay.frames.size(); ++i) {
        const BattleFrame &before = replay.frames[i - 1], &now = replay.frames[i];
        // has_gained compares the unrounded numbers, so a gain of 0.3 sets it although the text
        // beside it shows no change.
        seconds.push_back({.t = now.second,
                           .own = with_change(now.troops_a, before.troops_a),
                           .enemy = with_change(now.troops_b, before.troops_b),
                           .marks = marks_of(now, replay.events),
                           .has_gained = now.troops_a > before.troops_a});
    }
    return seconds;
}

std::vector<Event> events(const Replay& replay) {
    std::vector<Event> told;
    for (const BattleEvent& event : replay.events) {
        const bool is_own = event.side == SideKey::a;
        // The text up to the first ": " is cut off, because who already tells the actor: "Лучники:
        // залп" becomes "залп". A text without it stays whole.
        const std::size_t actor = event.text.find(": ");
        // The side decides the colour first: an enemy's healing is red like its blows, and only
        // own healing has a colour apart.
        told.push_back(
            {.t = event.second,
             .who = (is_own ? "Вы · " : "Враг · ") + (event.who.empty() ? "Отряд" : event.who),
             .what = unbroken(actor == std::string::npos ? event.text : event.text.substr(actor + 2)),
             .colour = !is_own      ? UI::RED
                       : event.heal ? Colour::hex("b8f0a8")
                                    : UI::CREAM});
    }
    return told;
}

std::vector<Skill> skills(const BattleReport& battle) {
    std::vector<Skill> told;
    // Own skills come before the enemy's, each side in its stored order; a skill that was never
    // cast is skipped.
    for (const SideKey side : {SideKey::a, SideKey::b})
        for (const SkillStats& skill : side == SideKey::a ? battle.skills_me : battle.skills_enemy)
            if (skill.casts > 0) told.push_back(skill_of(skill, side, battle));
    return told;
}

std::vector<ReportLine> counters(const BattleReport& battle) {
    constexpr std::size_t MOST = 4;
    std::vector<ReportLine> lines;
    // Takes the first four in stored order, without sorting. The min is needed because first()
    // must not ask for more than the span holds. The span only refers to the battle's list and
    // copies nothing.
    const auto top = [=](const std::vector<CounterStats>& all) {
        return std::span(all).first(std::min(all.size(), MOST));
    };
    for (const CounterStats& one : top(battle.counters_me))
        lines.push_back({text::filled("✔ Ваши %s били %s с перевесом: +%s урона",
                                      BattleSim::TYPE_NAMES[place_of(one.pair.attacker)],
                                      BattleSim::TYPE_ACC[place_of(one.pair.target)], text::fmt(one.bonus)),
                         UI::GREEN});
    for (const CounterStats& one : top(battle.counters_enemy)) {
        const TroopType target = one.pair.target;
        // These two take the singular "вашу", the other types the plural "ваших".
        const bool is_one_word = target == TroopType::infantry || target == TroopType::cavalry;
        lines.push_back(
            {text::filled("✘ Вражеские %s били %s %s с перевесом: +%s урона",
                          BattleSim::TYPE_NAMES[place_of(one.pair.attacker)], is_one_word ? "вашу" : "ваших",
                          BattleSim::TYPE_ACC[place_of(target)], text::fmt(one.bonus)),
             UI::RED});
    }
    return lines;
}

std::string unbroken(std::string_view text) {
    const auto is_digit = [&](std::size_t at) {
        return at < text.size() && text[at] >= '0' && text[at] <= '9';
    };
    std::string joined;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Only a space between a digit and a group of exactly three digits is replaced: "1 200" is
        // joined, "5 12" and "3 1500" are not. In "1 200 300" both spaces qualify. Checking bytes
        // is enough, since no byte of a Cyrillic letter in UTF-8 equals a digit or a space.
        const bool in_number = text[i] == ' ' && i > 0 && is_digit(i - 1) && is_digit(i + 1) &&
                               is_digit(i + 2) && is_digit(i + 3) && !is_digit(i + 4);
        if (in_number)
            joined += HARD_SPACE;
        else
            joined += text[i];
    }
    return joined;
}

}  // namespace report_text
