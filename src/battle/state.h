#pragma once

#include "base/json_reader.h"
#include "battle/forces.h"
#include "battle/log.h"
#include "content/battle_caps.h"

// A running battle. It is a record: stored after any second and loaded again, it goes on as if nothing had
// happened, on the server as on the client.

constexpr std::size_t place_of(TroopType type) { return static_cast<std::size_t>(type); }
constexpr std::size_t place_of(SideKey side) { return static_cast<std::size_t>(side); }

/// A number for each troop type.
using PerTroop = std::array<double, TROOP_TYPES.size()>;
/// A number for each troop type against each other: `[attacker][target]`.
using PerTroopPair = std::array<PerTroop, TROOP_TYPES.size()>;

constexpr PerTroop alike(double v) { return {v, v, v, v, v, v}; }

/// What the tables say about battles. A battle ends by the rules with which it began.
struct FightRules {
    PerTroopPair counter{alike(1), alike(1), alike(1), alike(1), alike(1), alike(1)};
    double crit_chance = 0;  ///< of each group in each second
    double crit_mult = 1;
    BattleCaps caps;
    double falloff_floor = 0.5;

    static constexpr Fields fields{
        field("counter", &FightRules::counter), field("crit_chance", &FightRules::crit_chance),
        field("crit_mult", &FightRules::crit_mult), field("caps", &FightRules::caps),
        field("falloff_floor", &FightRules::falloff_floor)};
};

/// Those of the tables in use.
FightRules fight_rules();

enum class AbilityKind : std::uint8_t { breath, slam, heal_self };
template <>
inline constexpr auto names_of<AbilityKind> = std::array{"breath", "slam", "heal_self"};

struct BossAbility {
    AbilityKind kind{};
    int every = 0;
    std::string name;
    double k = 0;
    std::vector<TroopType> vs;
    int stun = 0;
    double share = 0;  ///< of its full health

    static constexpr Fields fields{field("kind", &BossAbility::kind),
                                   field("every", &BossAbility::every),
                                   field("name", &BossAbility::name),
                                   field("k", &BossAbility::k, omit_empty),
                                   field("vs", &BossAbility::vs, omit_empty),
                                   field("stun", &BossAbility::stun, omit_empty),
                                   field("share", &BossAbility::share, omit_empty)};
};

/// The behemoth that is side "b", all by itself.
struct BattleBoss {
    BehemothId sub;
    std::string name;
    double atk = 0;
    double mult = 1.5;
    PerTroop counter = alike(1);  ///< on what each troop type does to it
    double taken_mult = 1;
    std::vector<BossAbility> abilities;
    double hp_max = 0;

    static constexpr Fields fields{field("sub", &BattleBoss::sub),
                                   field("name", &BattleBoss::name),
                                   field("atk", &BattleBoss::atk),
                                   field("mult", &BattleBoss::mult),
                                   field("counter", &BattleBoss::counter),
                                   field("taken_mult", &BattleBoss::taken_mult),
                                   field("abilities", &BattleBoss::abilities),
                                   field("hp_max", &BattleBoss::hp_max)};
};

enum class BuffKind : std::uint8_t { atk, def, reduce, enemy_atk, vuln, reflect };
template <>
inline constexpr auto names_of<BuffKind> = std::array{"atk", "def", "reduce", "enemy_atk", "vuln", "reflect"};

struct Buff {
    BuffKind kind{};
    double value = 0;
    int until = 0;  ///< the last second in which it counts

    static constexpr Fields fields{field("kind", &Buff::kind), field("value", &Buff::value),
                                   field("until", &Buff::until)};
};

/// Units of a battle, a bit for each place.
using UnitSet = std::uint32_t;

/// A hero's volley or fire that strikes again every second.
struct SkillPulse {
    int until = 0;  ///< the last second in which it strikes
    double k = 0;
    int hero = 0;  ///< place of the caster on the side
    bool burns = false;
    int unit = -1;      ///< the unit it strikes; -1 for the whole side
    UnitSet units = 0;  ///< the units, if it was cast over an area

    static constexpr Fields fields{
        field("until", &SkillPulse::until), field("k", &SkillPulse::k),
        field("hero", &SkillPulse::hero),   field("burns", &SkillPulse::burns),
        field("u", &SkillPulse::unit),      field("units", &SkillPulse::units, omit_empty)};
};

/// A figure on the battlefield. Callers give the first five values.
struct BattleUnit {
    Id id;
    SideKey side{};
    std::string name;
    Vec2 pos;
    std::vector<int> squads;  ///< the squads in it; the side's main unit names none and takes the others
    int stun_until = 0;
    std::vector<Buff> buffs;
    int target = -1;
    double mass = 1;  ///< strength of each of its soldiers in this second

    static constexpr Fields fields{field("id", &BattleUnit::id),
                                   field("side", &BattleUnit::side),
                                   field("name", &BattleUnit::name),
                                   field("pos", &BattleUnit::pos),
                                   field("sq", &BattleUnit::squads),
                                   field("stun_until", &BattleUnit::stun_until, omit_empty),
                                   field("buffs", &BattleUnit::buffs, omit_empty),
                                   field("tgt", &BattleUnit::target)};
    static constexpr auto keyless = std::tuple{&BattleUnit::mass};
};

/// A reinforcement that arrived during the battle.
struct BattleJoin {
    int second = 0;
    std::string who;
    double count = 0;

    static constexpr Fields fields{field("t", &BattleJoin::second), field("who", &BattleJoin::who),
                                   field("n", &BattleJoin::count)};
};

/// What happens to a side within one second. It means nothing afterwards, so it is never stored.
struct SideSecond {
    double raw = 0;                      ///< what the side's plain blows deal before crits
    std::vector<double> regular, skill;  ///< points that each group receives from blows and from skills
    std::vector<double> defence;         ///< of each group, with all that raises it
    std::vector<double> crit;            ///< damage that each group's crit adds
    std::vector<double> lost_by_group;
    double k = 1;                 ///< part of the blows that the loss cap lets through
    double lost = 0, points = 0;  ///< troops lost and points received
    double crits = 0, burnt = 0, absorbed = 0, reflected = 0;
    std::optional<int> crit_group, crit_unit;
    int crit_kills = 0;

    void begin(std::size_t groups);
};

struct BattleSide {
    std::vector<BattleGroup> groups;
    std::vector<BattleHero> heroes;
    std::vector<BattleArtifact> arts;
    std::vector<Buff> buffs;
    std::vector<SkillPulse> pulses;
    int stun_until = 0;
    double initial = 0;  ///< troops at the start and from all reinforcements
    double comp = 0;     ///< more rage for the weaker side
    double dealt = 0, taken = 0;
    PerTroopPair counters{};  ///< damage added by fighting the right type
    double skill_dmg = 0, healed = 0;
    int crits = 0;
    double crit_dmg = 0, dot_dmg = 0, absorbed = 0, reflected = 0;
    std::vector<BattleJoin> joined;
    SideSecond now;

    static constexpr Fields fields{field("groups", &BattleSide::groups, all_or_nothing),
                                   field("heroes", &BattleSide::heroes, omit_empty, all_or_nothing),
                                   field("arts", &BattleSide::arts, omit_empty),
                                   field("buffs", &BattleSide::buffs, omit_empty),
                                   field("pulses", &BattleSide::pulses, omit_empty),
                                   field("stun_until", &BattleSide::stun_until, omit_empty),
                                   field("n0", &BattleSide::initial),
                                   field("comp", &BattleSide::comp, omit_empty),
                                   field("dealt", &BattleSide::dealt),
                                   field("taken", &BattleSide::taken),
                                   field("counters", &BattleSide::counters),
                                   field("skill_dmg", &BattleSide::skill_dmg, omit_empty),
                                   field("healed", &BattleSide::healed, omit_empty),
                                   field("crits", &BattleSide::crits, omit_empty),
                                   field("crit_dmg", &BattleSide::crit_dmg, omit_empty),
                                   field("dot_dmg", &BattleSide::dot_dmg, omit_empty),
                                   field("absorbed", &BattleSide::absorbed, omit_empty),
                                   field("reflected", &BattleSide::reflected, omit_empty),
                                   field("joined", &BattleSide::joined, omit_empty)};
    static constexpr auto keyless = std::tuple{&BattleSide::now};
};

/// Why a battle ended. "empty" is for those who report a battle that nobody defended.
enum class BattleEnd : std::uint8_t { none, rout, time, retreat_a, retreat_b, empty };
template <>
inline constexpr auto names_of<BattleEnd> = std::array{"", "rout", "time", "retreat_a", "retreat_b", "empty"};

struct BattleState {
    int t = 0;
    int max_t = 0;
    std::uint32_t seed = 0;
    FightRules rules;
    std::optional<BattleBoss> boss;
    bool over = false;
    std::optional<SideKey> winner;
    BattleEnd why = BattleEnd::none;
    std::array<BattleSide, 2> sides;
    std::vector<BattleUnit> units;  ///< none in a battle without a battlefield
    bool garrison_b = false;
    bool quick = false;
    bool even = false;
    std::vector<BattleEvent> log;
    std::vector<BattleFrame> frames;

    BattleSide& side(SideKey key) { return sides[place_of(key)]; }
    const BattleSide& side(SideKey key) const { return sides[place_of(key)]; }
    BattleUnit& unit(int place) { return units[static_cast<std::size_t>(place)]; }
    const BattleUnit& unit(int place) const { return units[static_cast<std::size_t>(place)]; }

    /// Refuses a battle that names units, heroes or troops which it lacks: a step looks them up unchecked.
    bool read_json(json::Reader& in);

    static constexpr Fields fields{field("t", &BattleState::t),
                                   field("max_t", &BattleState::max_t),
                                   field("seed", &BattleState::seed),
                                   field("rules", &BattleState::rules),
                                   field("boss", &BattleState::boss),
                                   field("over", &BattleState::over, omit_empty),
                                   field("winner", &BattleState::winner),
                                   field("why", &BattleState::why, omit_empty),
                                   field("sides", &BattleState::sides),
                                   field("units", &BattleState::units, omit_empty, all_or_nothing),
                                   field("garrison_b", &BattleState::garrison_b, omit_empty),
                                   field("quick", &BattleState::quick, omit_empty),
                                   field("even", &BattleState::even, omit_empty),
                                   field("log", &BattleState::log, omit_empty),
                                   field("frames", &BattleState::frames, omit_empty)};
};

/// Exchanges the sides of a battle without a boss or walls. It can only go on as it was: whoever looks at it
/// from side "b" turns it back before the next step.
void mirror(BattleState& st);
