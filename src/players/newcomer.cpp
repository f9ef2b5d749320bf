/*
 * Plays one simulated player's game over a frozen clock and measures how he gets on. `live` lays
 * out the visits, `visit` cuts them into steps of five seconds, and a step lets time pass, tries
 * one wish and then looks for new milestones. Time and wishes both go through `noting`, which
 * compares the stores before and after and credits a gain to its source. Raids are counted apart
 * from that, by a listener on the game's reports.
 */
#include "players/newcomer.h"

#include <fmt/format.h>

#include "game/city/buildings.h"
#include "game/city/speedups.h"
#include "game/new_game.h"
#include "game/progress/rookie.h"
#include "kingdom/kingdom.h"
#include "staging/time.h"

namespace {

constexpr double TAP = 5, HOUR = 3600;   ///< seconds
constexpr std::int64_t EARLY = 20 * 60;  ///< until then nobody may get bored

int highest_hero(const GameState& state) {
    int highest = 0;
    for (const auto& [id, record] : state.heroes) highest = std::max(highest, record.level);
    return highest;
}

int path_days(const GameState& state) {
    int days = 0;
    for (int day = 1; day <= rules::ROOKIE_DAYS; ++day) days += rules::rookie_claimed(state, day);
    return days;
}

}  // namespace

// `unwanted` holds views, so the texts behind them must outlive the player. The listener is
// connected after `new_game`, so a report from the setup would not count as a raid.
Newcomer::Newcomer(Race race, std::int64_t seed, std::vector<std::string_view> unwanted)
    : unwanted_(std::move(unwanted)) {
    clock_.freeze(GAMES_BEGIN);
    state_ = std::make_unique<GameState>(clock_);
    new_game(*state_, race, seed);
    fighting_ = state_->report_added.connect([this](const Report& report) {
        if (report.kind == ReportKind::defense) ++(report.win ? raids_held : raids_lost);
    });
}
Newcomer::~Newcomer() = default;

std::int64_t Newcomer::age() const { return state_->now() - GAMES_BEGIN; }

// The text has to match in full, as `note_milestones` writes it: "hero 5".
std::optional<std::int64_t> Newcomer::age_of(std::string_view milestone) const {
    const auto found = std::ranges::find(milestones, milestone, &Milestone::what);
    return found == milestones.end() ? std::nullopt : std::optional(found->age);
}

// Books only net rises, each resource for itself: 100 before and 130 after credit 30 to the
// source. A deed that spends 50 and brings 20 of the same kind books nothing.
template <class Deed>
bool Newcomer::noting(std::string_view source, Deed deed) {
    const Resources before = state_->resources;
    const int minutes = rules::speedup_minutes(*state_);
    const bool done = deed();
    for (const auto& [res, amount] : state_->resources)
        if (const double more = amount - before.get(res); more > 0) paid[Id(source)][res] += more;
    if (const int more = rules::speedup_minutes(*state_) - minutes; more > 0)
        speedup_minutes[Id(source)] += more;
    return done;
}

bool Newcomer::visit(double seconds) {
    bool is_rewarded = false;
    double idle = 0;
    for (double played = 0; played < seconds; played += TAP) {
        wait(TAP);
        const Wish* const done = tap();
        is_rewarded |= done && done->is_reward;
        idle = done ? 0 : idle + TAP;
        if (age() <= EARLY) longest_idle = std::max(longest_idle, idle);
        note_milestones();
    }
    return is_rewarded;
}

void Newcomer::live(int days, int visits_a_day, double later) {
    constexpr double AWAKE = 15 * HOUR, VISIT = HOUR / 6;
    constexpr int WEEK = 7;
    visit(HOUR);
    for (int day = 0; day < days; ++day)
        for (int i = day == 0 ? 1 : 0; i < visits_a_day; ++i) {
            // With five visits a day they lie 15 / 5 = 3 hours apart: visit 2 of day 1 begins 24 +
            // 6 = 30 hours after the start, plus `later`. Day 0 skips its visit 0, whose place the
            // first hour has taken.
            const double begin = static_cast<double>(day * DAY_S) + later * HOUR + i * AWAKE / visits_a_day;
            wait(begin - static_cast<double>(age()));
            const bool is_rewarded = visit(VISIT);
            if (day >= WEEK) continue;
            ++visits;
            rewarded += is_rewarded;
        }
}

void Newcomer::wait(double seconds) {
    noting("returning armies", [&] {
        play_until(*state_, clock_, clock_.now() + seconds);
        return true;
    });
}

const Wish* Newcomer::tap() {
    for (const Wish& wish : wishes()) {
        const bool is_wanted = std::ranges::find(unwanted_, wish.name) == unwanted_.end();
        // The first wish that succeeds ends the tap, so the order of the list is the order of
        // priority.
        if (is_wanted && noting(wish.name, [&] { return wish.come_true(*state_); })) return &wish;
    }
    return nullptr;
}

void Newcomer::note_milestones() {
    const std::array levels{std::pair{"town hall", rules::building_level(*state_, rules::TOWN_HALL)},
                            std::pair{"chapter", state_->chapter}, std::pair{"hero", highest_hero(*state_)},
                            std::pair{"path day", path_days(*state_)}};
    // A level that jumps from 2 to 4 is caught up step by step, so 3 and 4 are both noted, at the
    // same age.
    for (std::size_t i = 0; i < levels.size(); ++i)
        while (reached_.at(i) < levels.at(i).second)
            milestones.push_back({fmt::format("{} {}", levels.at(i).first, ++reached_.at(i)), age()});
    const BuildEntry* const hall = rules::building_queue_entry(*state_, rules::TOWN_HALL);
    if (hall && hall->level > begun_) {
        begun_ = hall->level;
        milestones.push_back({fmt::format("begun: hall {}", begun_), age()});
    }
    if (state_->quest_claimed.size() > claimed_)
        milestones.push_back(
            {fmt::format("task {}", (state_->quest_claimed.end() - 1)->first.text()), age()});
    // Taken over even when the map has shrunk, so that the next claim is noticed again.
    claimed_ = state_->quest_claimed.size();
}
