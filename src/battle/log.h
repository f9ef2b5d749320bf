#pragma once

#include "base/geometry.h"
#include "content/effects.h"
#include "content/ids.h"

// The trace of a battle, from which reports are written and replays are drawn. The fight itself never reads
// it.

enum class SideKey : std::uint8_t { a, b };
template <>
inline constexpr auto names_of<SideKey> = std::array{"a", "b"};

constexpr SideKey other(SideKey side) { return side == SideKey::a ? SideKey::b : SideKey::a; }

enum class BattleEventKind : std::uint8_t { skill, art, boss, join, retreat };
template <>
inline constexpr auto names_of<BattleEventKind> = std::array{"skill", "art", "boss", "join", "retreat"};

/// Where a skill or card over an area landed.
struct BattleEventArea {
    AreaShape shape{};
    Vec2 centre;        ///< places are in cells, seen from the centre of the fight
    double radius = 0;  ///< a drawn circle adds `BattleSim::UNIT_R`
    int seconds = 1;    ///< seconds for which the effect lasts
    std::vector<std::array<int, 2>>
        targets;                  ///< units with the points or troops each received, 0 for a blessing
    std::optional<Vec2> towards;  ///< where a fan points

    static constexpr Fields fields{
        field("sh", &BattleEventArea::shape),   field("c", &BattleEventArea::centre),
        field("r", &BattleEventArea::radius),   field("dur", &BattleEventArea::seconds),
        field("tg", &BattleEventArea::targets), field("to", &BattleEventArea::towards)};
};

struct BattleEvent {
    int second = 0;
    SideKey side{};  ///< who acted, was reinforced or retreated
    BattleEventKind kind{};
    std::string who;   ///< the hero, the boss, the newcomer, or "Артефакт"
    std::string name;  ///< of the skill, card, artifact or ability
    double value = 0;  ///< points dealt, or troops restored or added; a whole number
    bool heal = false;
    std::string text;
    HeroId hero;
    Id skill;                   ///< the card, or "active" for the hero's own skill
    std::optional<int> killed;  ///< troops killed, where they were counted
    std::optional<BattleEventArea> area;

    static constexpr Fields fields{field("t", &BattleEvent::second),
                                   field("side", &BattleEvent::side),
                                   field("kind", &BattleEvent::kind),
                                   field("who", &BattleEvent::who, omit_empty),
                                   field("name", &BattleEvent::name, omit_empty),
                                   field("value", &BattleEvent::value, omit_empty),
                                   field("heal", &BattleEvent::heal, omit_empty),
                                   field("text", &BattleEvent::text, omit_empty),
                                   field("hid", &BattleEvent::hero, omit_empty),
                                   field("sid", &BattleEvent::skill, omit_empty),
                                   field("k", &BattleEvent::killed),
                                   field("area", &BattleEvent::area)};
};

/// All that follows from the kind of an event.
struct BattleEventRow {
    BattleEventKind kind;
    bool is_deed;          ///< somebody strikes or heals: others see it, too, not only who reads the report
    bool is_cast = false;  ///< a hero does it, with his rage; it looks like the skill of its name
    bool counts_killed;    ///< is told how many it has killed when its second is over

    std::string (*sign)(const BattleEvent&);  ///< seen above the fight; null: nothing is
    bool has_number = true;                   ///< beside that sign: the killed, else its value

    // For the report's key moment.
    double turns_from = 1;  ///< with this value it can have turned the battle
    double weight = 1;      ///< of its value, among the strongest
    std::string (*in_short)(const BattleEvent&);
};

const BattleEventRow& row_of(BattleEventKind kind);

/// What a side did in one second besides its plain blows.
struct BattleExtras {
    int crit = 0;                    ///< damage added by crits
    std::optional<int> crit_group;   ///< the group whose crit added most
    int crit_kills = 0;              ///< troops killed by it
    std::optional<int> crit_victim;  ///< the enemy unit that lost most
    int burnt = 0;                   ///< damage by burning
    int absorbed = 0;                ///< damage held off by shields
    int reflected = 0;               ///< damage thrown back

    static constexpr Fields fields{
        field("c", &BattleExtras::crit, omit_empty),        field("cg", &BattleExtras::crit_group),
        field("ck", &BattleExtras::crit_kills, omit_empty), field("cv", &BattleExtras::crit_victim),
        field("d", &BattleExtras::burnt, omit_empty),       field("s", &BattleExtras::absorbed, omit_empty),
        field("r", &BattleExtras::reflected, omit_empty)};
};

/// Both sides after a second; number 0 shows them before the first blow.
struct BattleFrame {
    int second = 0;
    double troops_a = 0, troops_b = 0;    ///< troops of each side
    std::vector<int> groups_a, groups_b;  ///< of each group
    std::vector<int> rage_a, rage_b;      ///< rage of each hero
    BattleExtras extras_a, extras_b;

    static constexpr Fields fields{field("t", &BattleFrame::second),
                                   field("a", &BattleFrame::troops_a),
                                   field("b", &BattleFrame::troops_b),
                                   field("ga", &BattleFrame::groups_a),
                                   field("gb", &BattleFrame::groups_b),
                                   field("ra", &BattleFrame::rage_a, omit_empty),
                                   field("rb", &BattleFrame::rage_b, omit_empty),
                                   field("xa", &BattleFrame::extras_a, omit_empty),
                                   field("xb", &BattleFrame::extras_b, omit_empty)};
};
