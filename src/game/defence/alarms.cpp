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

std::string how_strong(const GameState& state, const OtherMarch& march) {
    const int intel = rules::alert_intel(state);
    std::string text;
    if (march.kind != MarchKind::scout && intel >= COUNTS_FROM) {
        const bool exact = intel >= EXACT_FROM;
        const double count = rules::fuzz(static_cast<double>(march.count), exact ? 0 : BLURRED);
        text = text::filled(" · %s%s бойцов", exact ? "" : "около ", text::fmt(count));
    }
    if (intel >= HEROES_FROM && !march.hero.empty()) text += " · герой " + march.hero;
    return text;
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

std::string rules::threat_name(const GameState& state, const OtherMarch& march) {
    return who(state, march) + how_strong(state, march);
}

std::string rules::alarm_text(const GameState& state, const OtherMarch& march) {
    return text::filled("%s %s на ваш город%s — через %s", who(state, march),
                        march.kind == MarchKind::scout ? "идут" : "идёт", how_strong(state, march),
                        text::fmt_time(static_cast<double>(march.arrive) - state.sys_time()));
}

std::string rules::raid_text(const IncomingRaid& raid) {
    const AiCity* const city = data().ai_city(raid.ai);
    return text::filled("%s: %s · %s бойцов", raid.why, city ? city->name : raid.ai.text(),
                        text::fmt(static_cast<double>(troops_total(raid.army))));
}
