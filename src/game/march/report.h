#pragma once

#include <algorithm>
#include <memory>

#include "base/boxed.h"
#include "base/geometry.h"
#include "base/json_reader.h"
#include "content/ids.h"
#include "content/kinds.h"

struct BattleReport;  // game/march/battle_report.h
struct ReportHeader;  // game/march/report_head.h

/// What a report is about: first the kinds of what stands on the map.
enum class ReportKind : std::uint8_t {
    none,
    camp,
    roam,
    mana,
    node,
    ruins,
    ai,
    boss,
    player,
    flag,
    afort,
    gate,
    holy,
    shrine,
    fort,
    field,       ///< a battle between marches
    defense,     ///< of the player's own city
    reinforce,   ///< of an ally's city, with the player's help
    garrison,    ///< of a gate, a fort or a holy site
    scout,       ///< the player's scouts are back
    scouted,     ///< others' scouts were here
    scout_fail,  ///< a shield kept the scouts out
    relocate,
    market,
    arena,
};
template <>
inline constexpr auto names_of<ReportKind> = std::array{
    "",         "camp",  "roam",    "mana",       "node",     "ruins",  "ai",    "boss",    "player",
    "flag",     "afort", "gate",    "holy",       "shrine",   "fort",   "field", "defense", "reinforce",
    "garrison", "scout", "scouted", "scout_fail", "relocate", "market", "arena"};

constexpr ReportKind report_kind(ObjectKind kind) {
    if (kind == ObjectKind::march) return ReportKind::field;
    return kind_named<ReportKind>(name_of(kind)).value_or(ReportKind::none);
}
static_assert(std::ranges::count(names_of<ObjectKind>, ReportKind::none,
                                 [](std::string_view name) {
                                     return report_kind(*kind_named<ObjectKind>(name));
                                 }) == 1,
              "Each kind of map object but `plot` is a kind of report, too.");

enum class ReportSide : std::uint8_t { none, attack, defense, scout, scouted, market, arena };
template <>
inline constexpr auto names_of<ReportSide> =
    std::array{"", "attack", "defense", "scout", "scouted", "market", "arena"};

/// What the player's march was in a battle between marches.
enum class FieldRole : std::uint8_t { att, def, help_att, help_def };
template <>
inline constexpr auto names_of<FieldRole> = std::array{"att", "def", "help_att", "help_def"};

/// A city as scouts saw it. Amounts can be rounded.
struct ScoutView {
    struct HeroRow {
        HeroId id;
        std::string name;
        int level = 0;

        static constexpr Fields fields{field("id", &HeroRow::id, omit_empty), field("name", &HeroRow::name),
                                       field("level", &HeroRow::level)};
    };
    struct Ally {
        std::string name;
        double count = 0;

        static constexpr Fields fields{field("name", &Ally::name), field("n", &Ally::count)};
    };

    std::string name;
    Race race = Race::none;
    int town_hall = 0, wall = 0;
    double wall_now = 0, wall_max = 0;  ///< its durability
    bool burning = false;
    Resources resources;  ///< that could be taken
    Army troops;
    std::vector<HeroRow> heroes;
    std::vector<Ally> garrison;
    double accuracy = 0;  ///< 0: exact

    static constexpr Fields fields{field("name", &ScoutView::name),
                                   field("race", &ScoutView::race),
                                   field("town_hall", &ScoutView::town_hall),
                                   field("wall", &ScoutView::wall),
                                   field("wd", &ScoutView::wall_now),
                                   field("wm", &ScoutView::wall_max),
                                   field("burn", &ScoutView::burning, omit_empty),
                                   field("res", &ScoutView::resources),
                                   field("troops", &ScoutView::troops),
                                   field("heroes", &ScoutView::heroes, omit_empty),
                                   field("garrison", &ScoutView::garrison, omit_empty),
                                   field("acc", &ScoutView::accuracy, omit_empty)};
};

/// What happened, told to the player. "Own" and "enemy" are always seen from him.
struct Report {
    Id id;  ///< "r" and a number
    ReportKind kind = ReportKind::none;
    ReportSide side = ReportSide::none;
    std::string title;
    std::int64_t time = 0;
    bool read = false;
    bool win = false;
    std::int64_t hold_until = 0;  ///< the player does not see it before

    std::string target;  ///< the other party's name
    Id target_id;        ///< the object or city that it is about
    Id sub;              ///< of the gate or holy site that was held
    HeroId hero;         ///< the player's leading one
    std::optional<Vec2> pos;
    std::optional<Vec2> from;        ///< where a city stood before it moved
    std::vector<std::string> extra;  ///< lines of outcome in words
    Resources loot;                  ///< taken by the player, or from him when he defended
    double exp = 0;                  ///< for his first hero

    // What became of the player's losses. Reports of fights name a kind of loss.
    std::optional<LossKind> loss_kind;
    Army lost;         ///< all but the lightly wounded
    Army wounded;      ///< without those who died by rule
    Army dead_no_bed;  ///< wounded who died for want of a bed
    Army back_city;    ///< wounded without a bed who went back to the city
    Army light;        ///< back in the ranks at once
    Army dead_rule;    ///< died by the rule for this kind of fight

    Boxed<BattleReport> battle;
    Boxed<ScoutView> scout;

    /// All that is known of a report that the kingdom has not sent yet, or that is kept as text.
    Boxed<ReportHeader> head;

    /// The whole report, where thousands are kept and hardly anybody looks: see `rules::keep_as_text`.
    struct Text {
        explicit Text(const Report& report);
        std::string whole() const;

        Id id;
        std::string packed;
        std::size_t size;  ///< of the whole text
        bool read;
        std::int64_t hold_until;
    };
    std::shared_ptr<const Text> text;

    void write_json(json::Writer& out) const;

    static constexpr Fields fields{field("id", &Report::id, required),
                                   field("kind", &Report::kind),
                                   field("side", &Report::side),
                                   field("title", &Report::title),
                                   field("t", &Report::time),
                                   field("read", &Report::read),
                                   field("win", &Report::win),
                                   field("hold_until", &Report::hold_until, omit_empty),
                                   field("target", &Report::target, omit_empty),
                                   field("target_id", &Report::target_id, omit_empty),
                                   field("sub", &Report::sub, omit_empty),
                                   field("hero", &Report::hero, omit_empty),
                                   field("pos", &Report::pos),
                                   field("from", &Report::from),
                                   field("extra", &Report::extra, omit_empty),
                                   field("loot", &Report::loot, omit_empty),
                                   field("exp", &Report::exp, omit_empty),
                                   field("loss_kind", &Report::loss_kind),
                                   field("lost", &Report::lost, omit_empty),
                                   field("wounded", &Report::wounded, omit_empty),
                                   field("dead_no_bed", &Report::dead_no_bed, omit_empty),
                                   field("back_city", &Report::back_city, omit_empty),
                                   field("light", &Report::light, omit_empty),
                                   field("dead_rule", &Report::dead_rule, omit_empty),
                                   field("battle", &Report::battle),
                                   field("scout", &Report::scout)};
    static constexpr auto keyless = std::tuple{&Report::head, &Report::text};
};

extern template bool json::read(json::Reader&, Report&);
extern template void json::write(json::Writer&, const Report&);
