#pragma once

#include <algorithm>
#include <utility>

#include "base/json_reader.h"
#include "content/bonuses.h"
#include "content/kinds.h"
#include "game/map_name.h"
#include "game/world.h"
#include "protocol/reply.h"

inline constexpr int LONGEST_ALLIANCE_NAME = 24, LONGEST_ALLIANCE_TAG = 4;  ///< characters

/// An entry of an alliance's log.
struct AllianceNews {
    enum class Kind : std::uint8_t { info, held, fail, lost, attacked, win };

    std::int64_t t = 0;
    std::string text;
    Kind kind = Kind::info;
    Id by;  ///< whose doing it was, where the log is kept

    static constexpr Fields fields{field("t", &AllianceNews::t), field("text", &AllianceNews::text),
                                   field("kind", &AllianceNews::kind),
                                   field("by", &AllianceNews::by, only(Form::store), omit_empty)};
};
template <>
inline constexpr auto names_of<AllianceNews::Kind> =
    std::array{"info", "held", "fail", "lost", "attacked", "win"};

/// A line of news.
struct NewsLine {
    std::int64_t t = 0;
    std::string text;

    static constexpr Fields fields{field("t", &NewsLine::t), field("text", &NewsLine::text)};
};

/// Somebody whose troops stand in a garrison.
struct DonorView {
    std::string name;
    std::int64_t n = 0;

    static constexpr Fields fields{field("name", &DonorView::name), field("n", &DonorView::n)};
};

/// What the kingdom tells a player of his alliance; empty for one who has none.
struct AllianceView {
    struct Member {
        Id uid;
        std::string name;
        std::int64_t power = 0;
        int level = 0;  ///< of the town hall
        Race race = Race::none;
        MapName map = MapName::home;  ///< on which his city stands, at that cell
        double x = 0, y = 0;
        bool online = false;
        std::int64_t room = 0, cap = 0;  ///< for reinforcements: free places, and all of them

        static constexpr Fields fields{
            field("uid", &Member::uid),       field("name", &Member::name),
            field("power", &Member::power),   field("level", &Member::level),
            field("race", &Member::race),     field("map", &Member::map, omit_empty),
            field("x", &Member::x),           field("y", &Member::y),
            field("online", &Member::online), field("room", &Member::room),
            field("cap", &Member::cap)};
    };

    /// An army that gathers before it leaves.
    struct Rally {
        Id id;
        Id boss;  ///< the target, whatever it is
        std::string boss_name;
        Id leader;
        std::string leader_name;
        std::int64_t launch_at = 0;  ///< second of the game
        int members = 0;
        bool joined = false;  ///< the player takes part

        static constexpr Fields fields{field("id", &Rally::id),
                                       field("boss", &Rally::boss),
                                       field("boss_name", &Rally::boss_name),
                                       field("leader", &Rally::leader),
                                       field("leader_name", &Rally::leader_name),
                                       field("launch_at", &Rally::launch_at),
                                       field("members", &Rally::members),
                                       field("joined", &Rally::joined)};
    };

    struct Fort {
        Id id;
        double x = 0, y = 0;
        std::int64_t durability = 0, durability_max = 0, built_at = 0;
        std::int64_t garrison = 0, guard = 0;  ///< members' troops, and those of the fort itself
        std::vector<DonorView> donors;
        std::int64_t mine = 0;

        static constexpr Fields fields{field("id", &Fort::id),
                                       field("x", &Fort::x),
                                       field("y", &Fort::y),
                                       field("dur", &Fort::durability),
                                       field("dur_max", &Fort::durability_max),
                                       field("built_at", &Fort::built_at),
                                       field("garrison", &Fort::garrison),
                                       field("guard", &Fort::guard),
                                       field("donors", &Fort::donors),
                                       field("mine", &Fort::mine)};
    };

    struct DamagedFlag {
        double x = 0, y = 0;
        std::int64_t durability = 0, durability_max = 0;

        static constexpr Fields fields{field("x", &DamagedFlag::x), field("y", &DamagedFlag::y),
                                       field("dur", &DamagedFlag::durability),
                                       field("dur_max", &DamagedFlag::durability_max)};
    };

    /// Only news of the alliance that the client knows: the members who have changed, and no log when that is
    /// as before.
    bool is_part = false;
    Id id;
    std::string tag;
    std::vector<Member> members;  ///< the player, too
    int help = 0;                 ///< allies whom he could help to build
    std::vector<Rally> rallies;
    int gifts = 0;  ///< that he has not opened
    std::optional<Fort> fort;
    std::vector<DamagedFlag> flags_hit;
    std::vector<AllianceNews> war_log;  ///< the newest first

    /// As the rules know it.
    std::optional<World::Rally> rally(Id id) const {
        const auto found = std::ranges::find(rallies, id, &Rally::id);
        if (found == rallies.end()) return {};
        return World::Rally{found->leader_name, found->launch_at};
    }
    /// Takes in a later view.
    void follow(AllianceView later) {
        if (std::exchange(later.is_part, false)) {
            for (Member& member : later.members)
                if (const auto known = std::ranges::find(members, member.uid, &Member::uid);
                    known != members.end())
                    *known = std::move(member);
            later.members = std::move(members);
            if (later.war_log.empty()) later.war_log = std::move(war_log);
        }
        *this = std::move(later);
    }

    static constexpr Fields fields{field("part", &AllianceView::is_part, omit_empty),
                                   field("id", &AllianceView::id, omit_empty),
                                   field("tag", &AllianceView::tag, omit_empty),
                                   field("members", &AllianceView::members, omit_empty),
                                   field("help", &AllianceView::help, omit_empty),
                                   field("rallies", &AllianceView::rallies, omit_empty),
                                   field("gifts", &AllianceView::gifts, omit_empty),
                                   field("fort", &AllianceView::fort, lenient),
                                   field("flags_hit", &AllianceView::flags_hit, omit_empty),
                                   field("war_log", &AllianceView::war_log, omit_empty)};
};

/// An alliance in the list of all.
struct AllianceRow {
    Id id;
    std::string name, tag;
    int count = 0, max = 50;  ///< its members, and how many there can be
};

/// The player's alliance as the backend keeps it; empty when he is in none.
struct AllianceGroup {
    std::string id, name, tag;
    int count = 0;  ///< its members

    bool empty() const { return id.empty(); }
    friend bool operator==(const AllianceGroup&, const AllianceGroup&) = default;
};

struct RallyAnswer : Reply {
    Id id;  ///< of the new rally

    static constexpr Fields fields{
        field("ok", &RallyAnswer::ok), field("text", &RallyAnswer::text, omit_empty),
        field("err", &RallyAnswer::err, omit_empty), field("id", &RallyAnswer::id, omit_empty)};
};

struct HelpAnswer {
    bool ok = true;
    std::string text;
    int n = 0;  ///< buildings that were helped

    static constexpr Fields fields{field("ok", &HelpAnswer::ok), field("text", &HelpAnswer::text, omit_empty),
                                   field("n", &HelpAnswer::n)};
};
