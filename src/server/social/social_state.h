#pragma once

#include "base/boxed.h"
#include "game/season/arena.h"
#include "protocol/alliance.h"

// What the kingdom keeps of its arena, and of the life of its alliances.

/// A fight in the arena. Both who fought it remember it, and its replay is stored once.
struct StoredDuel {
    std::int64_t number = 0;
    Written<std::string> replay;  ///< by `duel_tape`; each save takes it as it is

    static constexpr Fields fields{field("n", &StoredDuel::number, required),
                                   field("replay", &StoredDuel::replay, required)};
};

struct ArenaRecord {
    struct Row {
        std::int64_t t = 0;
        std::string versus;
        bool win = false;
        int delta = 0, rating = 0;
        bool attack = false;
        std::int64_t duel = 0;
        Boxed<ArenaReplay> replay;  ///< older kingdoms kept it here

        static constexpr Fields fields{field("t", &Row::t),           field("vs", &Row::versus),
                                       field("win", &Row::win),       field("delta", &Row::delta),
                                       field("rating", &Row::rating), field("attack", &Row::attack),
                                       field("duel", &Row::duel),     field("replay", &Row::replay)};
    };

    double rating = arena::RATING;
    std::vector<HeroId> defence;  ///< chosen by the player
    std::int64_t day = 0;
    int tries = 0;  ///< attacks on that day
    int wins = 0, losses = 0;
    int week_fights = 0;
    std::vector<Row> history;  ///< the newest first

    static constexpr Fields fields{field("rating", &ArenaRecord::rating),
                                   field("def", &ArenaRecord::defence),
                                   field("day", &ArenaRecord::day),
                                   field("tries", &ArenaRecord::tries),
                                   field("w", &ArenaRecord::wins),
                                   field("l", &ArenaRecord::losses),
                                   field("week_fights", &ArenaRecord::week_fights),
                                   field("hist", &ArenaRecord::history)};
};

struct AllianceRecord {
    struct Progress {
        int level = 0;
        std::int64_t points = 0;  ///< towards the next

        static constexpr Fields fields{field("lv", &Progress::level), field("pts", &Progress::points)};
    };
    /// How often a member may donate at once, and since when he waits for one time more.
    struct Tokens {
        int count = 0;
        std::int64_t since = 0;

        static constexpr Fields fields{field("n", &Tokens::count), field("t", &Tokens::since)};
    };
    /// A chest for each member.
    struct Gift {
        std::int64_t number = 0;
        std::string why, who;
        std::int64_t t = 0, until = 0;
        int level = 1;
        std::vector<Id> openers;  ///< as older kingdoms kept them

        std::string id() const { return "g" + std::to_string(number); }

        static constexpr Fields fields{field("n", &Gift::number),
                                       field("why", &Gift::why),
                                       field("who", &Gift::who),
                                       field("t", &Gift::t),
                                       field("until", &Gift::until),
                                       field("lv", &Gift::level),
                                       field("opened", &Gift::openers, omit_empty)};
    };

    OrderedMap<Id, Progress> technologies;
    Id recommended;
    OrderedMap<Id, Tokens> tokens;
    OrderedMap<Id, std::int64_t> points;               ///< that members have earned here and not spent yet
    std::vector<Gift> gifts;                           ///< the oldest first
    OrderedMap<Id, std::vector<std::int64_t>> opened;  ///< gifts, by who has opened them
    int gift_level = 1;
    std::int64_t gift_exp = 0;
    std::vector<NewsLine> feed;  ///< the newest first
    Bonuses buffs;               ///< what the technologies give

    static constexpr Fields fields{
        field("tech", &AllianceRecord::technologies),  field("rec", &AllianceRecord::recommended),
        field("tokens", &AllianceRecord::tokens),      field("pts", &AllianceRecord::points),
        field("gifts", &AllianceRecord::gifts),        field("opened", &AllianceRecord::opened),
        field("gift_lv", &AllianceRecord::gift_level), field("gift_exp", &AllianceRecord::gift_exp),
        field("feed", &AllianceRecord::feed)};
    static constexpr auto keyless = std::tuple{&AllianceRecord::buffs};
};

struct SocialState {
    OrderedMap<Id, ArenaRecord> arena;  ///< by player
    std::vector<StoredDuel> duels;      ///< by their numbers
    std::optional<std::int64_t> week;   ///< the arena's week that runs

    OrderedMap<Id, AllianceRecord> alliances;
    OrderedMap<Id, int> reports_seen;                 ///< for gifts: each player's last report, by its number
    OrderedMap<std::string, std::int64_t> gift_keys;  ///< deeds of the last day that have made a gift
    Id time_zone;                                     ///< "utc" once its days are those of UTC

    static constexpr Fields fields{
        field("arena", &SocialState::arena),       field("duels", &SocialState::duels),
        field("week", &SocialState::week),         field("al", &SocialState::alliances),
        field("seen", &SocialState::reports_seen), field("gift_keys", &SocialState::gift_keys),
        field("tz", &SocialState::time_zone)};
};
