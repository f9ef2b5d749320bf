#include "server/season/live_events.h"

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "game/heroes/forces.h"
#include "game/march/battle_report.h"
#include "game/progress/rewards.h"
#include "kingdom/spawn.h"
#include "protocol/messages.h"
#include "server/answers.h"
#include "server/new_reports.h"
#include "server/season/event_camps.h"
#include "server/season/live_view.h"
#include "server/services/garrisons.h"

namespace {

constexpr std::int64_t SCOUT_PAUSE = 3600;

const std::array<Reward, 3>& prizes() {
    static const std::array<Reward, 3> PRIZES{Reward{{RewardKind::medal, 6}, {RewardKind::gold, 6000}},
                                              Reward{{RewardKind::medal, 4}, {RewardKind::gold, 4000}},
                                              Reward{{RewardKind::medal, 2}, {RewardKind::gold, 2000}}};
    return PRIZES;
}

/// The points of a camp or a band that was beaten.
std::int64_t camp_points(const EventPoints& points, const Report& report) {
    const int level = report.battle ? std::max(1, report.battle->enemy.level) : 1;
    const bool is_camp = report.kind == ReportKind::camp;
    if (is_undead(report.target) || (report.battle && report.battle->enemy.sub.text().starts_with("undead")))
        return is_camp ? points.undead * level : 0;
    return is_camp || report.kind == ReportKind::roam ? points.goblins * level : 0;
}

/// The points for a city that was taken or held.
std::int64_t city_points(const EventPoints& points, const Report& report) {
    if (report.kind == ReportKind::player && report.side == ReportSide::attack) return points.city;
    return report.kind == ReportKind::defense && report.title.starts_with("Оборона") ? points.defence : 0;
}

/// The points for those who fell on the other side. Where they make none, nothing is counted.
BloodPoints blood_of(const EventPoints& points, const Report& report) {
    const bool is_between_players = report.kind == ReportKind::player || report.kind == ReportKind::defense ||
                                    report.kind == ReportKind::field;
    if (!is_between_players || !report.battle) return {};
    const auto worth = [](int soldiers, int for_one) { return for_one > 0 ? soldiers / for_one : 0; };
    const int dead = report.battle->foe_dead, wounded = report.battle->foe_wounded;
    const int sum = worth(dead, points.killed) + worth(wounded, points.wounded);
    return sum > 0 ? BloodPoints{dead, wounded, 0, sum} : BloodPoints{};
}

void add_to(BloodPoints& sum, const BloodPoints& more) {
    sum.dead += more.dead;
    sum.wounded += more.wounded;
    sum.scout += more.scout;
    sum.pts += more.pts;
}

/// With all of his soldiers, also those who are lent to garrisons or being healed: it is no growth when they
/// come back.
int power_of(const Realm& realm, const GameState& player) {
    const double away =
        rules::army_power(garrisons::lent(realm, player)) + rules::army_power(player.heal_queue.troops);
    return rules::power(player) + math::to_int(away);
}

struct EventsStatus {
    std::string event;
    std::int64_t ends_in_s = 0;
    std::size_t participants = 0, undead_camps = 0;
    std::int64_t season = 0;
    std::size_t season_players = 0;

    static constexpr Fields fields{field("event", &EventsStatus::event),
                                   field("ends_in_s", &EventsStatus::ends_in_s),
                                   field("participants", &EventsStatus::participants),
                                   field("undead_camps", &EventsStatus::undead_camps),
                                   field("season", &EventsStatus::season),
                                   field("season_players", &EventsStatus::season_players)};
};

}  // namespace

/// What new reports have brought a player.
struct LiveEvents::Earned {
    std::int64_t of_season = 0, of_event = 0;
    BloodPoints blood;

    void add(const EventRun& event, const Report& report) {
        if (event.id.empty() || report.time < event.start) return;
        const EventPoints& points = live::row_of(event.kind).points;
        if (report.win) {
            of_season += pass::POINTS_PER_WIN;
            of_event += camp_points(points, report) + city_points(points, report);
        }
        if (live::is_bloody(event, report.time)) add_to(blood, blood_of(points, report));
    }
};

// From one event to the next.

std::optional<json::Fault> LiveEvents::take(std::string_view stored) {
    return json::parse(stored, record_, {.form = Form::store});
}

void LiveEvents::begin() {
    if (const PassSeason season = pass::season_at(realm_.now()); season.number == record_.pass.number)
        static_cast<PassSeason&>(record_.pass) = season;
    beaten_ = event_.camps;
    turn(realm_.now());
    record_.time_zone = "utc";
    if (row().points.power > 0) take_missing_bases();
}

/// Camps stay behind with the old land: everybody gets others where his city stands then.
void LiveEvents::break_off(const std::string& /*why*/) {
    event_.camps.clear();
    event_.camps_for.clear();
}

void LiveEvents::second(std::int64_t t) {
    turn(t);
    clear_camps();
    if (!row().camps.empty()) put_camps();
}

void LiveEvents::turn(std::int64_t t) {
    EventRun now = live::event_at(t);
    if (now.id == event_.id) {
        static_cast<EventRun&>(event_) = std::move(now);  // older kingdoms began their days at another hour
    } else if (now.start > event_.start) {
        if (!event_.id.empty()) finish();
        if (realm_.outage.covers(now.start, now.end))
            event_ = {};  // it doesn't take place
        else
            start(std::move(now));
    }
    pass_.turn(t);
}

void LiveEvents::begin_next() {
    finish();
    start(live::event_at(event_.end));
}

void LiveEvents::start(EventRun run) {
    event_ = {std::move(run)};
    camps_asked_ = 0;
    common_.reset();
    if (row().points.power > 0)
        for (GameState* const player : realm_.players()) measure(*player);
    logs::info("live: началось «{}», {}", row().name, event_.id);
}

void LiveEvents::finish() {
    const auto best = ranking();
    for (std::size_t place = 0; place < std::min(best.size(), prizes().size()); ++place) {
        GameState* const player = realm_.player(best[place].first);
        if (!player) continue;
        const std::string given = rules::give_reward(*player, prizes().at(place));
        player->touch();
        realm_.alert(player->uid, text::filled("%s: %d-е место — %s", row().name, place + 1, given));
    }
    for (const Id camp : event_.camps) remove_camp(camp);
    logs::info("live: закончилось {}, участников {}", event_.id, event_.points.size());
}

/// Everybody gets his own, and who comes later gets them then.
void LiveEvents::put_camps() {
    const auto players = realm_.players();
    for (; camps_asked_ < players.size(); ++camps_asked_) {
        const GameState& player = *players[camps_asked_];
        if (std::ranges::count(event_.camps_for, player.uid) > 0) continue;
        event_.camps_for.push_back(player.uid);
        const std::vector<Id> camps = put_event_camps(realm_, player, row().camps);
        event_.camps.insert(event_.camps.end(), camps.begin(), camps.end());
    }
}

/// A beaten camp of the event doesn't come back, but where nobody finds others of its sort before he has
/// taken a pass: there its points would not be enough for the event's prizes.
void LiveEvents::clear_camps() {
    const Kingdom& home = realm_.home.kingdom;
    const bool has_others = !home.terrain().is_ring() || spawn::on(home.terrain());
    for (const Id id : std::exchange(beaten_, {})) {
        const MapObject* const camp = realm_.object(id);
        if (camp && (!camp->event || camp->alive || (!has_others && home.objects.find(id)))) continue;
        remove_camp(id);
        std::erase(event_.camps, id);
    }
}

void LiveEvents::remove_camp(Id id) {
    realm_.home.kingdom.objects.remove(id);
    if (realm_.war) realm_.war->kingdom.objects.remove(id);
}

// Points.

void LiveEvents::changed(GameState& player, std::int64_t /*t*/) {
    Earned earned;
    look_at_new_reports(player, record_.seen, [&](const Report& report) {
        earned.add(event_, report);
        if (report.win && report.kind == ReportKind::camp) beaten_.push_back(report.target_id);
    });
    if (earned.of_season > 0) pass_.add(player.uid, earned.of_season);
    earn(player, earned.of_event);
    add_blood(player, earned.blood);
    if (row().points.power > 0) measure(player);
}

void LiveEvents::scouted(GameState& player, GameState& owner, std::int64_t t) {
    if (!live::is_bloody(event_, t) || &player == &owner) return;
    const std::string both = std::string(player.uid.text()) + '>' + std::string(owner.uid.text());
    if (const std::int64_t* const last = event_.scouted.find(both); last && t - *last < SCOUT_PAUSE) return;
    event_.scouted[both] = t;
    add_blood(player, {.scout = 1, .pts = row().points.scouted});
    player.touch();  // he gets his points when the second is over
}

void LiveEvents::add_blood(GameState& player, const BloodPoints& blood) {
    if (blood.pts <= 0) return;
    add_to(event_.blood[player.uid], blood);
    earn(player, blood.pts);
}

/// Where power gives points, too, others wait until it is measured: there a player's points never fall.
void LiveEvents::earn(GameState& player, std::int64_t points) {
    if (points <= 0) return;
    if (row().points.power > 0)
        event_.bonus[player.uid] += points;
    else
        add_points(player, points);
}

/// Older versions stored bases in which some soldiers were missing. What a player has grown so far counts on.
void LiveEvents::take_missing_bases() {
    for (const GameState* const player : realm_.players()) {
        if (event_.base.contains(player->uid)) continue;
        const std::int64_t earned = event_.points.get(player->uid) - event_.bonus.get(player->uid);
        const std::int64_t grown = std::max<std::int64_t>(0, earned) * row().points.power;
        event_.base[player->uid] = power_of(realm_, *player) - static_cast<int>(grown);
    }
}

/// Who has grown since the event began gets points for it. He keeps them when he loses power again.
void LiveEvents::measure(GameState& player) {
    const int power = power_of(realm_, player);
    const int* const base = event_.base.find(player.uid);
    if (!base) event_.base[player.uid] = power;
    const int grown = base ? std::max(0, power - *base) : 0;
    const std::int64_t earned = grown / row().points.power + event_.bonus.get(player.uid);
    if (const std::int64_t more = earned - event_.points.get(player.uid); more > 0) add_points(player, more);
}

void LiveEvents::add_points(GameState& player, std::int64_t points) {
    const std::int64_t sum = event_.points[player.uid] += points;
    pass_.add(player.uid, points);
    common_.reset();
    const LiveEvent& event = row();
    for (int place = 0; const EventMilestone& milestone : event.milestones) {
        std::vector<int>& got = event_.got[player.uid];
        if (sum >= milestone.points && std::ranges::count(got, place) == 0) {
            got.push_back(place);
            const std::string given = rules::give_reward(player, milestone.reward);
            player.touch();
            realm_.alert(player.uid, text::filled("%s: %d очков — %s", event.name, milestone.points, given));
        }
        ++place;
    }
}

bool LiveEvents::claim(GameState& player, int level) {
    if (!pass_.claim(player, level)) return false;
    tell(player);
    return true;
}

// What players and operators are told.

/// All who have points, the best first.
std::vector<std::pair<Id, std::int64_t>> LiveEvents::ranking() const {
    std::vector<std::pair<Id, std::int64_t>> rows(event_.points.begin(), event_.points.end());
    std::ranges::stable_sort(rows, std::greater(), &std::pair<Id, std::int64_t>::second);
    return rows;
}

const LiveEvents::Common& LiveEvents::common() const {
    constexpr std::size_t BEST = 10;
    const std::int64_t now = realm_.now();
    if (common_ && common_at_ == now) return *common_;
    common_at_ = now;
    const LiveEvent& event = row();
    std::vector<EventView::Milestone> milestones;
    for (const EventMilestone& each : event.milestones) milestones.push_back({each.points, each.reward});
    std::vector<EventView::Stage> stages;
    for (const EventStage& each : event.stages)
        stages.push_back({each.name, each.description, event_.start + each.from, event_.start + each.to});

    Common& common = common_.emplace();
    std::vector<TopRow> top;
    for (const auto& [uid, points] : ranking()) {
        common.ranks[uid] = static_cast<int>(common.ranks.size()) + 1;
        if (top.size() == BEST) continue;
        const GameState* const player = realm_.player(uid);
        top.push_back({player ? player->pname : "?", player ? player->alliance_tag : "", points});
    }
    common.event = {.kind = event_.kind,
                    .name = event.name,
                    .description = event.description,
                    .start = event_.start,
                    .end = event_.end,
                    .milestones = std::move(milestones),
                    .top = std::move(top),
                    .players = static_cast<int>(event_.points.size()),
                    .stages = std::move(stages),
                    .stage = live::stage_of(event_, now).value_or(-1),
                    .deeds = event.deeds()};
    const EventRun next = live::event_at(event_.end);
    common.next = {live::row_of(next.kind).name, next.start};
    return common;
}

void LiveEvents::show_season(const GameState& player, LiveView& view) const {
    const Common& common = this->common();
    view.next = common.next;
    view.season = pass_.view(player);
    EventView& event = view.event.emplace(common.event);
    event.pts = event_.points.get(player.uid);
    event.got = event_.got.get(player.uid);
    event.blood = event_.blood.get(player.uid);
    const auto rank = common.ranks.find(player.uid);
    if (rank == common.ranks.end()) return;
    event.rank = rank->second;
    if (const auto place = static_cast<std::size_t>(event.rank - 1); place < event.top.size()) {
        std::vector<TopRow> top = event.top;
        top[place].me = true;
        event.top = std::move(top);
    }
}

void LiveEvents::tell(const GameState& player) const {
    realm_.messaged(player.uid, message_text(live_view(realm_, player)));
}

void LiveEvents::offer(Answers& answers) {
    answers.offer(request::live,
                  [this](const GameState& player) { return LiveAnswer{.view = live_view(realm_, player)}; });
}

json::Raw LiveEvents::status() const {
    return {json::text(EventsStatus{.event = row().name,
                                    .ends_in_s = event_.end - realm_.now(),
                                    .participants = event_.points.size(),
                                    .undead_camps = event_.camps.size(),
                                    .season = record_.pass.number + 1,
                                    .season_players = record_.pass.points.size()})};
}
