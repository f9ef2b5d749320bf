#pragma once

#include "content/bonuses.h"
#include "game/defence/threats.h"
#include "game/fog.h"
#include "game/heroes/hero_record.h"
#include "game/map_name.h"
#include "game/march/march.h"
#include "game/march/report.h"
#include "game/progress/daily.h"
#include "game/progress/profile.h"
#include "game/progress/stats.h"
#include "game/queues.h"

/// Land around a flag or a fort of the player's alliance.
struct OwnLand {
    double x = 0, y = 0, r = 5;

    static constexpr Fields fields{field("x", &OwnLand::x), field("y", &OwnLand::y), field("r", &OwnLand::r)};
};

/// All of a player that outlives the program: the offline game's file, what the server keeps, and the state
/// that it sends to the player's client.
struct SaveState {
    static constexpr int VERSION = 2;
    static constexpr int FOG_OLD_MAX = 900;  ///< chunks up to which older versions read the fog, too

    int version = VERSION;
    Race race = Race::none;  ///< none: no game yet

    Resources resources;
    OrderedMap<BuildingId, int> buildings;  ///< every building there is, at level 0 until it is built
    OrderedMap<BuildingId, std::int64_t> collected_at;
    std::vector<BuildEntry> build_queue;
    int queues_max = 1;
    Army troops;  ///< at home
    Army wounded;
    std::vector<TrainEntry> train_queue;  ///< one for each building at most
    HealEntry heal_queue;
    OrderedMap<Speedup, int> speedups;

    int medals = 0;
    OrderedMap<HeroId, HeroRecord> heroes;
    OrderedMap<ArtifactId, int> artifacts;
    std::vector<March> marches;
    Fog fog;
    std::vector<Report> reports;  ///< the newest first
    int reports_v = 0;
    PlayerStats stats;
    OrderedMap<Id, bool> quest_claimed;
    int chapter = 0;
    DailyState daily;
    OrderedMap<AiCityId, AiCityState> ai;
    std::vector<IncomingRaid> incoming;
    std::int64_t shield_until = 0;
    std::int64_t created_at = 0;
    std::int64_t world_seed = 0;
    int next_id = 1;  ///< number of the next march, report or raid
    OrderedMap<ResearchId, int> research;
    ResearchEntry research_queue;
    int terrain_v = 1;  ///< of the offline map: 2 has ridges
    Places<MarchPreset, 5> presets;
    int gems = 0;
    int gems_spent = 0;

    OrderedMap<CardId, CardRecord> skills;
    std::int64_t auth_min = 0;  ///< the server refuses sign-ins older than this
    OrderedMap<Rarity, int> hero_tokens;
    OrderedMap<HeroId, int> hero_shards;  ///< of heroes not yet owned
    RulerProfile profile;
    std::string pname;
    WallState wall_s;

    // Only in a kingdom.
    std::optional<Vec2> home_cell;
    Id uid;
    Id alliance;
    std::string alliance_tag;
    std::vector<OwnLand> flags;
    json::Raw season;  ///< the season's own notes, handed on as they are
    MapName map_id = MapName::home;
    Fog fog_back;  ///< of the home map, while the city stands on the other
    Bonuses war_buffs;
    Id war_camp = "k1";
    std::vector<Reinforcement> reinf_in;
    Bonuses al_buffs;
    Bonuses holy_buffs;

    /// The second up to which all this has been played. It stands last, beside `GameState::due`: every tick
    /// of thousands of players reads these two, and mostly nothing else.
    std::int64_t last_seen = 0;

    std::int64_t saved_at() const { return last_seen; }
    std::string fogb() const { return fog.pack(); }
    int fogn() const { return fog.size(); }
    int fogc() const { return fog.chunk(); }
    /// The fog for older versions, where they can read it.
    std::optional<Fog> small_fog() const {
        return fog.size() <= FOG_OLD_MAX ? std::optional(fog) : std::nullopt;
    }
    bool read_other(json::Reader& in, std::string_view key);

    /// Takes over what a form carries, and leaves the rest as it is.
    void take(SaveState from, Form form);

    static constexpr auto STORED = only(Form::file, Form::store);
    static constexpr auto IN_KINGDOM = only(Form::store, Form::wire);

    static constexpr Fields fields{field("version", &SaveState::version, required),
                                   field("saved_at", &SaveState::saved_at),
                                   field("race", &SaveState::race, required),
                                   field("resources", &SaveState::resources, required),
                                   field("buildings", &SaveState::buildings, required),
                                   field("collected_at", &SaveState::collected_at, required),
                                   field("build_queue", &SaveState::build_queue, required),
                                   field("queues_max", &SaveState::queues_max, required),
                                   field("troops", &SaveState::troops, required),
                                   field("wounded", &SaveState::wounded, required),
                                   field("train_queue", &SaveState::train_queue, required),
                                   field("heal_queue", &SaveState::heal_queue, required),
                                   field("speedups", &SaveState::speedups, required),
                                   field("medals", &SaveState::medals, required),
                                   field("heroes", &SaveState::heroes, required),
                                   field("artifacts", &SaveState::artifacts, required),
                                   field("marches", &SaveState::marches, required),
                                   field("fogb", &SaveState::fogb, STORED),
                                   field("fogn", &SaveState::fogn, STORED),
                                   field("fogc", &SaveState::fogc, STORED),
                                   field("reports", &SaveState::reports, STORED),
                                   field("stats", &SaveState::stats, required),
                                   field("quest_claimed", &SaveState::quest_claimed, required),
                                   field("chapter", &SaveState::chapter, required),
                                   field("daily", &SaveState::daily, required),
                                   field("ai", &SaveState::ai, required),
                                   field("incoming", &SaveState::incoming, required),
                                   field("shield_until", &SaveState::shield_until, required),
                                   field("last_seen", &SaveState::last_seen, required),
                                   field("created_at", &SaveState::created_at, required),
                                   field("world_seed", &SaveState::world_seed, required),
                                   field("next_id", &SaveState::next_id, required),
                                   field("research", &SaveState::research),
                                   field("research_queue", &SaveState::research_queue),
                                   field("terrain_v", &SaveState::terrain_v),
                                   field("presets", &SaveState::presets),
                                   field("gems", &SaveState::gems),
                                   field("gems_spent", &SaveState::gems_spent),

                                   field("fog", &SaveState::small_fog, STORED),
                                   field("skills", &SaveState::skills, omit_empty, lenient),
                                   field("auth_min", &SaveState::auth_min, omit_empty),
                                   field("hero_tokens", &SaveState::hero_tokens, omit_empty, lenient),
                                   field("hero_shards", &SaveState::hero_shards, omit_empty, lenient),
                                   field("profile", &SaveState::profile, omit_empty),
                                   field("pname", &SaveState::pname, omit_empty),
                                   field("wall_s", &SaveState::wall_s, omit_empty, lenient),
                                   field("rv", &SaveState::reports_v, only(Form::wire)),

                                   field("home", &SaveState::home_cell, IN_KINGDOM),
                                   field("uid", &SaveState::uid, IN_KINGDOM),
                                   field("alliance", &SaveState::alliance, IN_KINGDOM),
                                   field("alliance_tag", &SaveState::alliance_tag, IN_KINGDOM),
                                   field("flags", &SaveState::flags, IN_KINGDOM),
                                   field("season", &SaveState::season, IN_KINGDOM, omit_empty),
                                   field("map", &SaveState::map_id, IN_KINGDOM),
                                   field("fog_back", &SaveState::fog_back, IN_KINGDOM),
                                   field("war_buffs", &SaveState::war_buffs, IN_KINGDOM),
                                   field("war_camp", &SaveState::war_camp, IN_KINGDOM),
                                   field("reinf_in", &SaveState::reinf_in, IN_KINGDOM),
                                   field("al_buffs", &SaveState::al_buffs, IN_KINGDOM),
                                   field("holy_buffs", &SaveState::holy_buffs, IN_KINGDOM, lenient)};
    static constexpr auto keyless = std::tuple{&SaveState::fog};
};

extern template bool json::read(json::Reader&, SaveState&);
