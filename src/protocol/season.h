/*
 * Carries the state of event, season pass and war to one player as plain data, without behaviour
 * of its own. Nearly every struct pairs its members with keys in a constexpr `fields` table, and
 * those keys, not the member names, are what the other side knows. `LiveView` gathers the four
 * main views as optionals beside one clock value. A new member travels with the rest once it has
 * its own entry in the table.
 */
#pragma once

#include "content/rewards.h"
#include "game/save_state.h"
#include "game/season/events.h"
#include "game/season/war.h"
#include "protocol/alliance.h"

// What the kingdom tells of the weekly event, the season's pass and the war of kingdoms.

/// A place in a list of the best.
struct TopRow {
    std::string name, tag;
    std::int64_t pts = 0;
    bool me = false;

    // The table has to stand below the members, because the initialiser of a static member sees
    // nothing that is declared further down. `omit_empty` suits `tag` and `me`: a missing key then
    // means the same as their defaults, an empty string and false.
    static constexpr Fields fields{field("name", &TopRow::name), field("tag", &TopRow::tag, omit_empty),
                                   field("pts", &TopRow::pts), field("me", &TopRow::me, omit_empty)};
};

/// The points of a player in fights with others, and what they came from.
struct BloodPoints {
    std::int64_t dead = 0, wounded = 0, scout = 0, pts = 0;

    static constexpr Fields fields{field("dead", &BloodPoints::dead), field("wnd", &BloodPoints::wounded),
                                   field("scout", &BloodPoints::scout), field("pts", &BloodPoints::pts)};
};

// One event as one player sees it: what is the same for everybody, such as name, times and stages,
// stands beside his own points and rank. The nested types come first because the lists below name
// them.
struct EventView {
    struct Milestone {
        std::int64_t points = 0;
        Reward reward;
        // There are no keys here, just the members in order, points first and reward second. That
        // order is part of the format: swapping the two, or putting a member between them, changes
        // what each position means.
        static constexpr auto row = std::tuple{&Milestone::points, &Milestone::reward};
    };
    struct Stage {
        std::string name, description;
        std::int64_t start = 0, end = 0;

        static constexpr Fields fields{field("name", &Stage::name), field("desc", &Stage::description),
                                       field("start", &Stage::start), field("end", &Stage::end)};
    };

    // A default view already names a real kind of event, so `kind` can't tell that nothing is on.
    // The optional in `LiveView` does that.
    EventKind kind = EventKind::goblins;
    std::string name, description;
    std::int64_t start = 0, end = 0;
    std::int64_t pts = 0;
    SharedList<Milestone> milestones;
    std::vector<int> got;  ///< places of the milestones that the player has reached
    SharedList<TopRow> top;
    int players = 0;
    int rank = 0;  ///< 0: none yet
    SharedList<Stage> stages;
    // -1 is no place in a list, while 0 would be the first of `stages`, so "no stage" and "first
    // stage" stay apart.
    int stage = -1;
    BloodPoints blood;
    SharedList<EventDeed> deeds;

    // `rank` and `stage` are not marked `omit_empty`, so the 0 and the -1 that stand for "none"
    // are written out. Some keys differ from the members: "ms" is `milestones` and "acts" is
    // `deeds`.
    static constexpr Fields fields{
        field("kind", &EventView::kind),        field("name", &EventView::name),
        field("desc", &EventView::description), field("start", &EventView::start),
        field("end", &EventView::end),          field("pts", &EventView::pts),
        field("ms", &EventView::milestones),    field("got", &EventView::got),
        field("top", &EventView::top),          field("players", &EventView::players),
        field("rank", &EventView::rank),        field("stages", &EventView::stages),
        field("stage", &EventView::stage),      field("blood", &EventView::blood),
        field("acts", &EventView::deeds)};
};

// Apart from `EventView`, so that the coming event can be told while another still runs;
// `LiveView` has room for both at once.
struct NextEventView {
    std::string name;
    std::int64_t start = 0;

    static constexpr Fields fields{field("name", &NextEventView::name),
                                   field("start", &NextEventView::start)};
};

struct PassView {
    struct Level {
        int level = 0;
        std::int64_t need = 0;
        Reward reward;

        static constexpr Fields fields{field("lv", &Level::level), field("need", &Level::need),
                                       field("r", &Level::reward)};
    };

    int number = 0;  ///< of the season, from 1
    std::int64_t end = 0;
    std::int64_t points = 0;
    std::int64_t per_level = 100;
    SharedList<Level> levels;
    std::vector<int> claimed;

    static constexpr Fields fields{field("n", &PassView::number),      field("end", &PassView::end),
                                   field("sp", &PassView::points),     field("per", &PassView::per_level),
                                   field("levels", &PassView::levels), field("claimed", &PassView::claimed)};
};

/// How a season of the war has ended.
struct WarResult {
    struct Camp {
        Id id;
        std::string name;
        std::int64_t score = 0;
        std::vector<std::string> alliances;  ///< tags

        static constexpr Fields fields{field("id", &Camp::id), field("name", &Camp::name),
                                       field("score", &Camp::score), field("alliances", &Camp::alliances)};
    };
    // Gives its camp by id alone, where `WarView::Alliance` also carries `camp_name` and `me`. The
    // two types share a name but not a format.
    struct Alliance {
        std::string tag;
        std::int64_t pts = 0;
        Id camp;

        static constexpr Fields fields{field("tag", &Alliance::tag), field("pts", &Alliance::pts),
                                       field("camp", &Alliance::camp)};
    };

    int season = 0;  ///< 0: none has ended yet
    SharedList<Camp> kingdoms;
    SharedList<Alliance> alliances;
    SharedList<TopRow> players;

    // Each key here may be left out. Before a first season has ended, with `season` 0 and three
    // empty lists, the result shrinks to an object without keys, so a reader has to take a missing
    // key as the default.
    static constexpr Fields fields{field("season", &WarResult::season, omit_empty),
                                   field("kingdoms", &WarResult::kingdoms, omit_empty),
                                   field("alliances", &WarResult::alliances, omit_empty),
                                   field("players", &WarResult::players, omit_empty)};
};

/// The war of kingdoms as one player sees it; also the answer to `request::war`.
struct WarView {
    struct Alliance {
        std::string tag;
        std::int64_t pts = 0;
        Id camp;
        std::string camp_name;
        bool me = false;

        static constexpr Fields fields{
            field("tag", &Alliance::tag), field("pts", &Alliance::pts), field("camp", &Alliance::camp),
            field("camp_name", &Alliance::camp_name), field("me", &Alliance::me, omit_empty)};
    };
    struct Camp {
        Id id;
        std::string name, tag;
        Race race = Race::none;
        std::int64_t score = 0;
        int shrines = 0;
        bool me = false;
        std::vector<std::string> alliances;  ///< tags

        static constexpr Fields fields{field("id", &Camp::id),
                                       field("name", &Camp::name),
                                       field("tag", &Camp::tag),
                                       field("race", &Camp::race),
                                       field("score", &Camp::score),
                                       field("shrines", &Camp::shrines),
                                       field("me", &Camp::me, omit_empty),
                                       field("alliances", &Camp::alliances)};
    };
    // `owner` and `alliance` are separate ids, each with a text beside it. "atag" and "aid" may be
    // left out when no alliance holds the shrine, while "owner" and "owner_name" are written even
    // when empty.
    struct Shrine {
        Id id;
        std::string name;
        int level = 1;
        Id owner;
        std::string owner_name, holder_tag;
        Id alliance;
        std::string bonus_text;
        std::int64_t garrison = 0;
        std::int64_t mine = 0;
        std::int64_t threat = 0;  ///< when an army arrives that will attack it; 0: none
        double x = 0, y = 0;
        SharedList<DonorView> donors;

        static constexpr Fields fields{field("id", &Shrine::id),
                                       field("name", &Shrine::name),
                                       field("level", &Shrine::level),
                                       field("owner", &Shrine::owner),
                                       field("owner_name", &Shrine::owner_name),
                                       field("atag", &Shrine::holder_tag, omit_empty),
                                       field("aid", &Shrine::alliance, omit_empty),
                                       field("btext", &Shrine::bonus_text),
                                       field("garrison", &Shrine::garrison),
                                       field("mine", &Shrine::mine),
                                       field("threat", &Shrine::threat),
                                       field("x", &Shrine::x),
                                       field("y", &Shrine::y),
                                       field("donors", &Shrine::donors)};
    };
    // Starts true, and its key is not marked `omit_empty`. If a false were left out, a reader that
    // starts from these defaults would take a refusal for a success.
    bool ok = true;
    std::string text;
    bool open = false;
    WarPhase phase = WarPhase::prep;
    int season = 0;
    std::int64_t war_start = 0, war_end = 0;
    Id camp;
    std::string camp_name;
    bool sworn = false;
    SharedList<Alliance> alliances;
    std::int64_t alliance_points = 0;
    // Held by value and not as an optional, since its own `season` of 0 already says that there is
    // nothing to tell.
    WarResult last;
    SharedList<Camp> kingdoms;
    SharedList<Shrine> shrines;
    Bonuses buffs;
    std::int64_t pts = 0;
    SharedList<TopRow> top;
    SharedList<NewsLine> log;
    bool on_map = false;
    int min_town_hall = 3, town_hall = 0;
    SharedList<Reward> rewards;

    static constexpr Fields fields{field("ok", &WarView::ok),
                                   field("text", &WarView::text, omit_empty),
                                   field("open", &WarView::open),
                                   field("phase", &WarView::phase),
                                   field("season", &WarView::season),
                                   field("war_start", &WarView::war_start),
                                   field("war_end", &WarView::war_end),
                                   field("camp", &WarView::camp),
                                   field("camp_name", &WarView::camp_name),
                                   field("sworn", &WarView::sworn),
                                   field("alliances", &WarView::alliances),
                                   field("apts", &WarView::alliance_points),
                                   field("last", &WarView::last),
                                   field("kingdoms", &WarView::kingdoms),
                                   field("shrines", &WarView::shrines),
                                   field("buffs", &WarView::buffs),
                                   field("pts", &WarView::pts),
                                   field("top", &WarView::top),
                                   field("log", &WarView::log),
                                   field("on_map", &WarView::on_map),
                                   field("min_th", &WarView::min_town_hall),
                                   field("th", &WarView::town_hall),
                                   field("rewards", &WarView::rewards)};
};

/// All of it, as it comes every few seconds; also the answer to `request::live`.
struct LiveView {
    // A static that is not in the table below: it names the kind of message and does not become a
    // key inside it.
    static constexpr std::string_view KIND = "live";

    std::int64_t now = 0;
    // An empty optional says that there is none, which a default view could not: a default
    // `EventView` reads as a goblin event with 0 points, and a default `WarView` as a war in its
    // `prep` phase.
    std::optional<EventView> event;
    std::optional<NextEventView> next;
    std::optional<PassView> season;
    std::optional<WarView> war;

    // Keys have a meaning within their own object and no further: "season" here is the whole
    // `PassView`, while in `WarView` and `WarResult` it is a number.
    static constexpr Fields fields{field("now", &LiveView::now), field("ev", &LiveView::event),
                                   field("next", &LiveView::next), field("season", &LiveView::season),
                                   field("war", &LiveView::war)};
};
