/*
 * Gathers the game's settings into one tree of plain structs that is read from JSON. Each struct
 * pairs its members with a static `fields` list that ties a JSON key to a member, and GameTable
 * nests the smaller structs, so reading it fills them all. The structs hold numbers and no
 * formulas; the code that uses them applies those. Many numbers start at 0 and are marked
 * required, while several optional ones start at a neutral value instead.
 */
#pragma once

#include "content/counters.h"
#include "content/hero_rules.h"
#include "content/ids.h"
#include "content/kingdom_rules.h"
#include "content/quests.h"
#include "content/resources.h"
#include "content/rewards.h"
#include "content/summon.h"
#include "content/table.h"

// The numbers that tune the game: what a new player owns, how troops, marches, fights and AI cities behave,
// and what each day brings.

struct StartTable {
    Resources resources;
    OrderedMap<BuildingId, int> buildings;
    Army troops;
    EachKind<Speedup, int> speedups;

    // This list has to stay below the members: the initializer of a static member sees only what
    // the class has declared so far. Of the four keys, only the speedups are marked required.
    static constexpr Fields fields{
        field("resources", &StartTable::resources), field("buildings", &StartTable::buildings),
        field("troops", &StartTable::troops), field("speedups", &StartTable::speedups, required)};
};

/// Newcomers' wounded without a bed go home instead of dying.
struct RookieRules {
    int th_max = 5;
    double hours = 72;

    static constexpr Fields fields{field("th_max", &RookieRules::th_max),
                                   field("hours", &RookieRules::hours)};
};

struct LossRules {
    // The two shares apply one after the other. With 0.1 and 1000 losses, 100 stay in the ranks; a
    // kill share of 0.5 then takes 450 of the remaining 900, not 500 of the whole.
    double light_share = 0.1;             ///< losses that stay in the ranks
    ByKind<LossKind, double> kill_share;  ///< of the others, those that die

    static constexpr Fields fields{field("light_share", &LossRules::light_share),
                                   field("kill_share", &LossRules::kill_share)};
};

// The initial values are neutral: a chance of 0 never triggers and a multiplier of 1 changes
// nothing, so GameTable can leave this section optional.
struct BattleRules {
    double crit_chance = 0;
    double crit_mult = 1;

    static constexpr Fields fields{field("crit_chance", &BattleRules::crit_chance),
                                   field("crit_mult", &BattleRules::crit_mult)};
};

/// Rallies against a behemoth: how many squads one player sends (1 without an entry), which hero is advised.
struct RallyRules {
    // A behemoth that is missing here still gets one squad, so a lookup must tell a missing entry
    // from a stored 0.
    OrderedMap<BehemothId, int> squads;
    OrderedMap<BehemothId, int> hero_level;

    static constexpr Fields fields{field("squads", &RallyRules::squads),
                                   field("hero_level", &RallyRules::hero_level)};
};

struct ArenaRules {
    double rage_start = 0;
    bool even_skills = true;

    static constexpr Fields fields{field("rage_start", &ArenaRules::rage_start),
                                   field("even_skills", &ArenaRules::even_skills)};
};

struct NodeRules {
    std::vector<Resource> kinds;
    ByLevel<Source> levels;
    // The initial 0 would empty the gold nodes, so the key is required. A factor of 0.1 turns an
    // amount of 5000 into 500.
    double gold_factor = 0;  ///< on the amount in gold nodes

    static constexpr Fields fields{field("kinds", &NodeRules::kinds, required),
                                   field("levels", &NodeRules::levels, required),
                                   field("gold_factor", &NodeRules::gold_factor, required)};
};

struct AiRules {
    double growth_per_day = 0;
    double garrison_per_power = 0, resources_per_power = 0;
    // Uses the Army type for fractions, not head counts: shares of 0.5, 0.3 and 0.2 split a
    // garrison of 1000 into 500, 300 and 200. If they don't add up to 1, the parts no longer make
    // up the garrison.
    Army army_mix;  ///< shares of a garrison
    // The one optional key of this struct, so code that looks up a city must cope with finding no
    // bonus.
    OrderedMap<AiCityId, double> wall_def_bonus;
    double ai_shield_h = 0;
    int raider_start_town_hall = 0;
    double raider_period_h = 0;
    double attack_share = 0;  ///< of the garrison that raids
    std::vector<double> warning_min;
    double protected_per_town_hall = 0;
    double player_shield_h = 0;

    static constexpr Fields fields{
        field("growth_per_day", &AiRules::growth_per_day, required),
        field("garrison_per_power", &AiRules::garrison_per_power, required),
        field("resources_per_power", &AiRules::resources_per_power, required),
        field("army_mix", &AiRules::army_mix, required),
        field("wall_def_bonus", &AiRules::wall_def_bonus),
        field("ai_shield_h", &AiRules::ai_shield_h, required),
        field("raider_start_town_hall", &AiRules::raider_start_town_hall, required),
        field("raider_period_h", &AiRules::raider_period_h, required),
        field("attack_share", &AiRules::attack_share, required),
        field("warning_min", &AiRules::warning_min, required),
        field("protected_per_town_hall", &AiRules::protected_per_town_hall, required),
        field("player_shield_h", &AiRules::player_shield_h, required)};
};

struct PvpRules {
    double newbie_shield_h = 0;
    // Separate from the member of the same name in AiRules: changing one leaves the other as it
    // was.
    double protected_per_town_hall = 0;
    double loot_share = 0;
    double loser_shield_h = 0;
    double win_exp = 0;

    static constexpr Fields fields{
        field("newbie_shield_h", &PvpRules::newbie_shield_h, required),
        field("protected_per_town_hall", &PvpRules::protected_per_town_hall, required),
        field("loot_share", &PvpRules::loot_share, required),
        field("loser_shield_h", &PvpRules::loser_shield_h, required),
        field("win_exp", &PvpRules::win_exp, required)};
};

struct WallRules {
    // Durations here come in two units, seconds for names ending in _s and hours for those ending
    // in _h, so convert by 3600 before comparing them.
    double burn_s = 0;
    // With a minimum of 50, a share that comes to 30 points still burns 50, and one that comes to
    // 80 burns 80.
    double burn_min_abs = 0, burn_share = 0;  ///< lost in a minute of fire: the larger of the two
    double regen_after_s = 0, regen_share = 0;
    // The two limits differ in unit. With 20 and 0.3, a wall of 1000 points loses between 20 and
    // 300. On a wall of 50 points the cap is 15, below the minimum, so the order in which the
    // limits are applied decides the result.
    double hit_min = 0, hit_cap = 0;  ///< what a lost defence costs: at least points, at most a share
    int extinguish_gems = 0;
    double relocate_far = 0;
    double relocate_shield_h = 0;

    static constexpr Fields fields{field("burn_s", &WallRules::burn_s, required),
                                   field("burn_min_abs", &WallRules::burn_min_abs, required),
                                   field("burn_share", &WallRules::burn_share, required),
                                   field("regen_after_s", &WallRules::regen_after_s, required),
                                   field("regen_share", &WallRules::regen_share, required),
                                   field("hit_min", &WallRules::hit_min, required),
                                   field("hit_cap", &WallRules::hit_cap, required),
                                   field("extinguish_gems", &WallRules::extinguish_gems, required),
                                   field("relocate_far", &WallRules::relocate_far, required),
                                   field("relocate_shield_h", &WallRules::relocate_shield_h, required)};
};

struct ActivityTask {
    Id id;
    Counter stat{};
    double need = 0;
    int pts = 0;
    std::string text;

    static constexpr Fields fields{
        field("id", &ActivityTask::id, required), field("stat", &ActivityTask::stat, required),
        field("need", &ActivityTask::need, required), field("pts", &ActivityTask::pts, required),
        field("text", &ActivityTask::text, required)};
};

struct ActivityChest {
    // A chest has no id, so this value and its place in the list are what tell it apart from the
    // others.
    int at = 0;
    Reward reward;

    static constexpr Fields fields{field("at", &ActivityChest::at, required),
                                   field("reward", &ActivityChest::reward, required)};
};

struct ActivityRules {
    Table<ActivityTask> tasks;
    std::vector<ActivityChest> chests;
    double streak_bonus = 0;
    int streak_max = 0;

    static constexpr Fields fields{field("tasks", &ActivityRules::tasks, required),
                                   field("chests", &ActivityRules::chests, required),
                                   field("streak_bonus", &ActivityRules::streak_bonus, required),
                                   field("streak_max", &ActivityRules::streak_max, required)};
};

struct ShopItem {
    ShopItemId id;
    std::string name;
    int cost = 0;  ///< in gems
    Reward reward;

    static constexpr Fields fields{
        field("id", &ShopItem::id, required), field("name", &ShopItem::name, required),
        field("cost", &ShopItem::cost, required), field("reward", &ShopItem::reward, required)};
};

struct ShopRules {
    Table<ShopItem> items;
    int offers = 0;  ///< a day
    std::vector<double> vip;
    std::vector<std::string> vip_bonus;

    static constexpr Fields fields{
        field("items", &ShopRules::items, required), field("offers", &ShopRules::offers, required),
        field("vip", &ShopRules::vip, required), field("vip_bonus", &ShopRules::vip_bonus, required)};
};

struct RookieDay {
    std::vector<QuestTask> tasks;
    Reward reward;

    static constexpr Fields fields{field("tasks", &RookieDay::tasks, required),
                                   field("reward", &RookieDay::reward, required)};
};

struct RookiePath {
    // A day doesn't store its number; its place in the list is the only one it has. Inserting a
    // day in the middle therefore shifts all the later ones.
    std::vector<RookieDay> days;

    static constexpr Fields fields{field("days", &RookiePath::days, required)};
};

struct GameTable {
    StartTable start;
    Vec2 home;  ///< of the offline game
    double home_reveal = 0;
    double territory_radius = 0;
    double tile_px = 0;
    ByKind<Resource, double> prod_mult;
    double free_finish_s = 0;

    ByLevel<int> tier_unlock_level;
    int siege_unlock_town_hall = 0;
    double troop_cost_mult = 0, train_time_factor = 0;
    // These pairs, like the hospital's below, split a capacity into a fixed part and a part that
    // grows with level. Raising the base lifts all levels alike; raising the other changes high
    // levels most.
    int train_batch_base = 0, train_batch_per_level = 0;
    int hospital_base = 0, hospital_per_level = 0;
    double heal_cost_share = 0, heal_s_per_unit = 0;
    RookieRules rookie;
    LossRules loss;
    double wall_def_per_level = 0;

    double hero_exp_mult = 0;
    double hero_profile_bonus_per_level = 0;
    double skill_level_bonus = 0;
    // The unread first entry is a filler that keeps index and skill level equal: in {0, 10, 25},
    // level 1 reads 10 and level 2 reads 25. Removing it would shift all costs by one level.
    std::vector<int> medal_cost;  ///< by skill level; the first one is never read
    HeroRules heroes;
    CardRules skills;
    SummonTable summon;

    BattleRules battle;
    // The initial values differ on purpose of use: 0 would wipe out the damage, so that key is
    // required, while 1 leaves the damage taken unchanged and its key may be absent.
    double boss_damage_mult = 0, boss_taken_mult = 1;
    int boss_max_rounds = 0;
    RallyRules rally;
    ArenaRules arena;

    double march_cap_base = 0, march_cap_per_town_hall = 0;
    double scout_speed = 0;
    // Turns a speed into tiles per minute. At 0.5, a march of speed 10 covers 5 tiles a minute and
    // needs 6 minutes for 30 tiles.
    double tiles_per_min_per_speed = 0;
    int gather_speed_mult = 0;
    NodeRules resource_node;
    ByLevel<Army> mana_guards;
    double ruins_stay_s = 0;

    AiRules ai;
    PvpRules pvp;
    WallRules wall;

    std::vector<Reward> daily;
    ActivityRules activity;
    ShopRules shop;
    RookiePath rookie_path;

    NavRules nav;
    KingdomRules kingdom;

    // A new setting needs both a member and an entry here, since the key is tied to the member
    // only by this list. The entries follow the order of the members, which makes a forgotten one
    // easy to spot. Optional are loss, skills, battle, boss_taken_mult, arena and nav.
    static constexpr Fields fields{
        field("start", &GameTable::start, required),
        field("home", &GameTable::home, required),
        field("home_reveal", &GameTable::home_reveal, required),
        field("territory_radius", &GameTable::territory_radius, required),
        field("tile_px", &GameTable::tile_px, required),
        field("prod_mult", &GameTable::prod_mult, required),
        field("free_finish_s", &GameTable::free_finish_s, required),
        field("tier_unlock_level", &GameTable::tier_unlock_level, required),
        field("siege_unlock_town_hall", &GameTable::siege_unlock_town_hall, required),
        field("troop_cost_mult", &GameTable::troop_cost_mult, required),
        field("train_time_factor", &GameTable::train_time_factor, required),
        field("train_batch_base", &GameTable::train_batch_base, required),
        field("train_batch_per_level", &GameTable::train_batch_per_level, required),
        field("hospital_base", &GameTable::hospital_base, required),
        field("hospital_per_level", &GameTable::hospital_per_level, required),
        field("heal_cost_share", &GameTable::heal_cost_share, required),
        field("heal_s_per_unit", &GameTable::heal_s_per_unit, required),
        field("rookie", &GameTable::rookie, required),
        field("loss", &GameTable::loss),
        field("wall_def_per_level", &GameTable::wall_def_per_level, required),
        field("hero_exp_mult", &GameTable::hero_exp_mult, required),
        field("hero_profile_bonus_per_level", &GameTable::hero_profile_bonus_per_level, required),
        field("skill_level_bonus", &GameTable::skill_level_bonus, required),
        field("medal_cost", &GameTable::medal_cost, required),
        field("heroes", &GameTable::heroes, required),
        field("skills", &GameTable::skills),
        field("summon", &GameTable::summon, required),
        field("battle", &GameTable::battle),
        field("boss_damage_mult", &GameTable::boss_damage_mult, required),
        field("boss_taken_mult", &GameTable::boss_taken_mult),
        field("boss_max_rounds", &GameTable::boss_max_rounds, required),
        field("rally", &GameTable::rally, required),
        field("arena", &GameTable::arena),
        field("march_cap_base", &GameTable::march_cap_base, required),
        field("march_cap_per_town_hall", &GameTable::march_cap_per_town_hall, required),
        field("scout_speed", &GameTable::scout_speed, required),
        field("tiles_per_min_per_speed", &GameTable::tiles_per_min_per_speed, required),
        field("gather_speed_mult", &GameTable::gather_speed_mult, required),
        field("resource_node", &GameTable::resource_node, required),
        field("mana_guards", &GameTable::mana_guards, required),
        field("ruins_stay_s", &GameTable::ruins_stay_s, required),
        field("ai", &GameTable::ai, required),
        field("pvp", &GameTable::pvp, required),
        field("wall", &GameTable::wall, required),
        field("daily", &GameTable::daily, required),
        field("activity", &GameTable::activity, required),
        field("shop", &GameTable::shop, required),
        field("rookie_path", &GameTable::rookie_path, required),
        field("nav", &GameTable::nav),
        field("kingdom", &GameTable::kingdom, required)};
};

// Keeps the files that include this header from instantiating the reader themselves. They link
// against the single definition in game.cpp, so without that one the build ends in an unresolved
// symbol.
extern template bool json::read(json::Reader&, GameTable&);
