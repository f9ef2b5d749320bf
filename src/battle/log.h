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
    AreaShape sh{};
    Vec2 c;                              ///< places are in cells, seen from the centre of the fight
    double r = 0;                        ///< a drawn circle adds `BattleSim::UNIT_R`
    int dur = 1;                         ///< seconds for which the effect lasts
    std::vector<std::array<int, 2>> tg;  ///< units with the points or troops each received, 0 for a blessing
    std::optional<Vec2> to;              ///< where a fan points

    static constexpr Fields fields{field("sh", &BattleEventArea::sh), field("c", &BattleEventArea::c),
                                   field("r", &BattleEventArea::r),   field("dur", &BattleEventArea::dur),
                                   field("tg", &BattleEventArea::tg), field("to", &BattleEventArea::to)};
};

struct BattleEvent {
    int t = 0;
    SideKey side{};  ///< who acted, was reinforced or retreated
    BattleEventKind kind{};
    std::string who;   ///< the hero, the boss, the newcomer, or "Артефакт"
    std::string name;  ///< of the skill, card, artifact or ability
    double value = 0;  ///< points dealt, or troops restored or added; a whole number
    bool heal = false;
    std::string text;
    HeroId hid;
    Id sid;                ///< the card, or "active" for the hero's own skill
    std::optional<int> k;  ///< troops killed, where they were counted
    std::optional<BattleEventArea> area;

    static constexpr Fields fields{field("t", &BattleEvent::t),
                                   field("side", &BattleEvent::side),
                                   field("kind", &BattleEvent::kind),
                                   field("who", &BattleEvent::who, omit_empty),
                                   field("name", &BattleEvent::name, omit_empty),
                                   field("value", &BattleEvent::value, omit_empty),
                                   field("heal", &BattleEvent::heal, omit_empty),
                                   field("text", &BattleEvent::text, omit_empty),
                                   field("hid", &BattleEvent::hid, omit_empty),
                                   field("sid", &BattleEvent::sid, omit_empty),
                                   field("k", &BattleEvent::k),
                                   field("area", &BattleEvent::area)};
};

/// What a side did in one second besides its plain blows.
struct BattleExtras {
    int c = 0;              ///< damage added by crits
    std::optional<int> cg;  ///< the group whose crit added most
    int ck = 0;             ///< troops killed by it
    std::optional<int> cv;  ///< the enemy unit that lost most
    int d = 0;              ///< damage by burning
    int s = 0;              ///< damage held off by shields
    int r = 0;              ///< damage thrown back

    static constexpr Fields fields{
        field("c", &BattleExtras::c, omit_empty),   field("cg", &BattleExtras::cg),
        field("ck", &BattleExtras::ck, omit_empty), field("cv", &BattleExtras::cv),
        field("d", &BattleExtras::d, omit_empty),   field("s", &BattleExtras::s, omit_empty),
        field("r", &BattleExtras::r, omit_empty)};
};

/// Both sides after a second; number 0 shows them before the first blow.
struct BattleFrame {
    int t = 0;
    double a = 0, b = 0;      ///< troops of each side
    std::vector<int> ga, gb;  ///< of each group
    std::vector<int> ra, rb;  ///< rage of each hero
    BattleExtras xa, xb;

    static constexpr Fields fields{field("t", &BattleFrame::t),
                                   field("a", &BattleFrame::a),
                                   field("b", &BattleFrame::b),
                                   field("ga", &BattleFrame::ga),
                                   field("gb", &BattleFrame::gb),
                                   field("ra", &BattleFrame::ra, omit_empty),
                                   field("rb", &BattleFrame::rb, omit_empty),
                                   field("xa", &BattleFrame::xa, omit_empty),
                                   field("xb", &BattleFrame::xb, omit_empty)};
};
