#pragma once

#include "battle/result.h"

struct Behemoth;
struct GameTable;

/// The settings of one battle.
struct BattleOptions {
    FightRules rules = fight_rules();
    int max_t = 180;  ///< seconds until it is over
    std::uint32_t seed = 12345;
    std::optional<BattleBoss> boss;
    bool garrison_b = false;   ///< side "b" defends walls
    bool quick = false;        ///< only the outcome counts: no log, no frames after the first
    bool even_skills = false;  ///< the arena: neither side gains from casting first
    std::vector<BattleUnit> units;
};

/// Two sides fight, second by second, to a result: side "a" attacks, side "b" defends. The same sides,
/// options and seed always give the same battle, on the client as on the server.
///
/// `start` once, `step` as often as wanted, `reinforce` and `retreat` between steps, `result` when the state
/// is over; or all of it at once with `fight`.
class BattleSim {
  public:
    static constexpr double CONTACT = 0.05;  ///< part of a group's strength that lands in one second
    static constexpr double LOSS_CAP = 0.2;  ///< most of a side that plain blows kill in one second
    static constexpr double LUCK = 0.15;
    static constexpr double UNIT_R = 0.6;  ///< radius of a unit, added to the reach of a skill
    static constexpr double RAGE_COST = 1000;
    static constexpr double RAGE_PER_S = 86;  ///< for a hero whose side strikes

    static BattleState start(BattleForce att, BattleForce dfn, BattleOptions opts);
    static void step(BattleState& st);
    static BattleResult result(BattleState st);
    static BattleResult fight(BattleForce att, BattleForce dfn, BattleOptions opts);

    /// Joins a side between two seconds. `unit` is the newcomer's figure, in battles with a battlefield.
    static void reinforce(BattleState& st, SideKey side, BattleForce force, std::string who,
                          std::optional<BattleUnit> unit = {});
    /// The other side wins.
    static void retreat(BattleState& st, SideKey side);

    /// The result of an attack that met nobody: everybody stands, and there are no statistics.
    static BattleResult unopposed(BattleForce att);

    /// A behemoth with the health that earlier attacks left it: the defenders, and the option `boss`.
    static std::pair<BattleForce, BattleBoss> boss_setup(const Behemoth& behemoth, double hp_left,
                                                         const GameTable& game);

    /// The strength of one soldier in a body of `n`: small bodies strike above their number.
    static double mass_k(double n);
    /// What `n` soldiers deal in one second to a target with that defence.
    static double round_damage(double n, double atk, double mult, double bonus, double def,
                               double pierce = 0);

    static std::vector<BriefUnit> units_brief(const BattleState& st);
    /// The turning point in a few sentences, told to side "a".
    static std::string key_moment(const BattleState& st);
    /// Copies what the sides did besides plain blows, exchanged for a reader who fought on side "b".
    static BattleFrame& copy_x(BattleFrame& dst, const BattleFrame& src, bool swap = false);

    /// "999", "12 345", "2.5 млн".
    static std::string fmt(double v);
    /// "1 отряд", "3 отряда", "11 отрядов".
    static std::string units_word(int n);

    // By troop type: who strikes, and whom.
    static constexpr std::array TYPE_NAMES{"пехота", "кавалерия", "лучники", "маги", "летуны", "осадные"};
    static constexpr std::array TYPE_ACC{"пехоту", "кавалерию", "лучников", "магов", "летунов", "осадных"};
};
