#include "game/defence/alarms.h"

#include "base/format.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/defence/scouting.h"
#include "game/defence/wall.h"

namespace {

/// What the watchtower tells from which level of insight on (`alert_intel`).
constexpr int NAMES_FROM = 1, COUNTS_FROM = 2, HEROES_FROM = 3, EXACT_FROM = 4;
constexpr double BLURRED = 0.05;

bool comes_for(const GameState& state, const OtherMarch& march) {
    const bool attacks = march.kind == MarchKind::attack || march.kind == MarchKind::scout ||
                         march.kind == MarchKind::rally_go;
    return attacks && march.phase == MarchPhase::out && !state.uid.empty() &&
           march.target.object.text() == "p_" + std::string(state.uid.text()) &&
           static_cast<double>(march.arrive) - state.sys_time() <= rules::alert_s(state);
}

std::string_view kind_name(const OtherMarch& march) {
    if (march.kind == MarchKind::scout) return "Разведчики";
    return march.kind == MarchKind::rally_go ? "Сбор" : "Отряд";
}

std::string who(const GameState& state, const OtherMarch& march) {
    std::string text(kind_name(march));
    if (rules::alert_intel(state) < NAMES_FROM) return text;
    if (!march.tag.empty()) text += " [" + march.tag + "]";
    return text + " " + march.name;
}

}  // namespace

std::vector<const OtherMarch*> rules::hostile_marches(const GameState& state,
                                                      std::span<const OtherMarch> others) {
    std::vector<const OtherMarch*> hostile;
    if (state.is_offline()) return hostile;
    for (const OtherMarch& march : others)
        if (comes_for(state, march)) hostile.push_back(&march);
    return hostile;
}

rules::Threat rules::threat(const GameState& state, const OtherMarch& march) {
    const int intel = alert_intel(state);
    Threat threat{.who = who(state, march)};
    if (march.kind != MarchKind::scout && intel >= COUNTS_FROM) {
        const bool exact = intel >= EXACT_FROM;
        const double count = fuzz(static_cast<double>(march.count), exact ? 0 : BLURRED);
        threat.count = text::filled(" · %s%s бойцов", exact ? "" : "около ", text::fmt(count));
    }
    if (intel >= HEROES_FROM && !march.hero.empty()) threat.hero = " · герой " + march.hero;
    return threat;
}

rules::Threat rules::threat(const IncomingRaid& raid) {
    const AiCity* const city = data().ai_city(raid.ai);
    return {.who = text::filled("%s: %s", raid.why, city ? city->name : raid.ai.text()),
            .count = text::filled(" · %s бойцов", text::fmt(static_cast<double>(troops_total(raid.army))))};
}

std::string rules::alarm_text(const GameState& state, const OtherMarch& march) {
    const Threat seen = threat(state, march);
    return text::filled("%s %s на ваш город%s — через %s", seen.who,
                        march.kind == MarchKind::scout ? "идут" : "идёт", seen.count + seen.hero,
                        text::fmt_time(static_cast<double>(march.arrive) - state.sys_time()));
}
