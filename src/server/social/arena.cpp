/*
 * Runs ranked duels between players' heroes: it builds the arena screen, stores a defence, settles
 * a fight and pays prizes when a week turns. Records, packed replays and the running week sit in
 * the shared `SocialState`. A fight changes both players' records there and stores one replay,
 * whose number goes into both histories. `begin()` has to run before `second()`, which reads the
 * week that `begin()` fills in. From then on `second()` drops replays that no history names and
 * closes a week once it is over.
 */
#include "server/social/arena.h"

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "content/heroes.h"
#include "game/heroes/forces.h"
#include "game/march/reports.h"
#include "game/progress/rewards.h"
#include "game/season/events.h"
#include "server/social/duel_tape.h"

namespace {

// The number counts from `live::EPOCH`: `view()` and `second()` turn it back into a time as EPOCH
// + week * CYCLE.
std::int64_t week_of(std::int64_t t) { return live::spans_at(t, live::CYCLE); }

/// Ratings are shown without their fractions.
int shown(double rating) { return math::to_int(rating); }

// The new row goes to the front and a ninth falls off the end. A dropped row may have been the
// last to name its duel, which lets `forget_replays()` delete that replay.
void remember(ArenaRecord& record, ArenaRecord::Row row) {
    constexpr std::size_t MOST = 8;
    record.history.insert(record.history.begin(), std::move(row));
    if (record.history.size() > MOST) record.history.resize(MOST);
}

}  // namespace

// Reading makes no record: a player without one gets a shared default with the starting rating and
// no fights. The answer may point into `state_.arena`, so do not hold it while a record is added
// there.
const ArenaRecord& Arena::record(Id uid) const {
    static const ArenaRecord NEW;
    const ArenaRecord* const known = state_.arena.find(uid);
    return known ? *known : NEW;
}

// Nothing resets the counter at midnight. A stored day other than today makes it read as 0: 4
// tries stored for day 100 are 0 on day 101.
int Arena::tries(const ArenaRecord& record) const {
    return record.day == realm_.now() / DAY_S ? record.tries : 0;
}

// What players see of it.

ArenaView Arena::view(const GameState& player) const {
    const std::int64_t now = realm_.now();
    const ArenaRecord& own = record(player.uid);
    // At the exact start of a day `reset_in` is a full DAY_S, not 0.
    ArenaView view{.rating = shown(own.rating),
                   .tries = arena::TRIES - tries(own),
                   .wins = own.wins,
                   .losses = own.losses,
                   .defence = arena::defenders(player, own.defence),
                   .opponents = opponents(player, own.rating),
                   .top = top(player.uid),
                   .reset_in = DAY_S - now % DAY_S,
                   .week_end = live::EPOCH + (week_of(now) + 1) * live::CYCLE};
    // A row whose replay cannot be found or read is still shown, with an empty replay in its
    // place.
    for (const ArenaRecord::Row& row : own.history)
        view.history.push_back({row.t, row.versus, row.win, row.delta, row.rating, row.attack,
                                Written<ArenaReplay>(replay(row.duel))});
    return view;
}

/// Those whose rating is nearest. Among equals it is who came to the kingdom at about the same time.
std::vector<ArenaView::Opponent> Arena::opponents(const GameState& player, double rating) const {
    constexpr std::size_t MOST = 3;
    const auto players = realm_.players();
    // The player is found by address, so the caller has to pass the realm's own object. A copy
    // would not be found, and the player could be offered himself.
    const std::ptrdiff_t own = std::ranges::find(players, &player) - players.begin();
    std::vector<std::tuple<double, std::ptrdiff_t, std::ptrdiff_t>> nearest;
    for (std::ptrdiff_t place = 0; place < std::ssize(players); ++place) {
        if (place == own) continue;
        const ArenaRecord& other = record(players[static_cast<std::size_t>(place)]->uid);
        // Tuples compare from left to right: the gap in rating, then the gap in the list, then the
        // place itself, so no two are equal. For a player at place 5 with 1000, rivals with 1010
        // at place 2 and 990 at place 7 are both 10 away; place 7 comes first, being 2 places off
        // and not 3.
        nearest.emplace_back(std::abs(other.rating - rating), std::abs(place - own), place);
    }
    const std::size_t count = std::min(MOST, nearest.size());
    std::ranges::partial_sort(nearest, nearest.begin() + static_cast<std::ptrdiff_t>(count));

    std::vector<ArenaView::Opponent> opponents;
    for (const auto& [distance, apart, place] : std::span(nearest).first(count)) {
        const GameState& other = *players[static_cast<std::size_t>(place)];
        const ArenaRecord& theirs = record(other.uid);
        std::vector<HeroCard> defence;
        for (const ArenaHero& hero : arena::leaders(other, arena::defenders(other, theirs.defence)))
            defence.push_back({hero.id, hero.name, hero.level});
        opponents.push_back({.uid = other.uid,
                             .name = other.pname,
                             .tag = other.alliance_tag,
                             .rating = shown(theirs.rating),
                             .power = rules::power(other),
                             .defence = std::move(defence),
                             .distance = distance});
    }
    return opponents;
}

std::vector<ArenaView::Top> Arena::top(Id uid) const {
    constexpr std::size_t MOST = 10;
    // `defend()` makes a record too, so having one does not prove a fight. Only those with a win
    // or a loss are listed, and only if the realm still finds the player.
    std::vector<std::pair<const GameState*, double>> best;
    for (const auto& [id, record] : state_.arena)
        if (const GameState* const player = realm_.player(id); player && record.wins + record.losses > 0)
            best.emplace_back(player, record.rating);
    // Equal ratings keep the order they have in `state_.arena`.
    std::ranges::stable_sort(best, std::greater(), &std::pair<const GameState*, double>::second);
    best.resize(std::min(MOST, best.size()));
    std::vector<ArenaView::Top> top;
    for (const auto& [player, rating] : best)
        top.push_back({player->uid, player->pname, shown(rating), player->uid == uid});
    return top;
}

// Fights.

Reply Arena::defend(const GameState& player, const std::vector<HeroId>& heroes) {
    // The count is checked on what `arena::owned()` answers, not on the raw request, and before
    // anything is stored. A refusal leaves the earlier defence as it was.
    const std::vector<HeroId> chosen = arena::owned(player, heroes);
    if (chosen.empty() || std::ssize(chosen) > arena::SQUADS)
        return Reply::refused("В обороне от одного до трёх героев");
    state_.arena[player.uid].defence = chosen;
    std::vector<std::string> names;
    for (const HeroId id : chosen) {
        const std::string& name = data().hero(id)->name;
        // Keeps the first word of the name. Without a space `find()` gives npos, and `substr()`
        // then takes the whole name.
        names.push_back(name.substr(0, name.find(' ')));
    }
    return Reply::done("Оборона арены: " + text::join(names, ", "));
}

DuelAnswer Arena::fight(const GameState& player, Id opponent, const std::vector<HeroId>& heroes) {
    const GameState* const other = realm_.player(opponent);
    // A duel with oneself would make `own` and `theirs` below the same record.
    if (!other || other == &player) return {.ok = false, .text = "Нет такого соперника"};
    if (tries(record(player.uid)) >= arena::TRIES)
        return {.ok = false,
                .text = text::filled("Боёв на сегодня больше нет (%d из %d) — новые после 00:00 UTC",
                                     arena::TRIES, arena::TRIES)};
    state_.arena[opponent];  // a new record moves the others
    // The opponent's record exists by now, so the second lookup adds nothing and `own` stays
    // valid.
    ArenaRecord &own = state_.arena[player.uid], &theirs = state_.arena[opponent];
    std::vector<HeroId> attackers = arena::fighters(player, heroes);
    // When `arena::fighters()` leaves nobody, the attacker fights with his defence instead.
    if (attackers.empty()) attackers = arena::defenders(player, own.defence);
    ArenaReplay seen = arena::duel(player, attackers, *other, arena::defenders(*other, theirs.defence));

    const bool win = seen.win;
    const std::int64_t now = realm_.now();
    // The change is seen from the attacker's side, and the defender gets its negative, so the sum
    // of both ratings stays the same. With +12, 1000 and 1040 become 1012 and 1028.
    const int delta = arena::rating_change(own.rating, theirs.rating, win);
    own.rating += delta;
    theirs.rating -= delta;
    // Has to come before `day` is set. With 5 tries stored for yesterday, `tries(own)` is 0 and 1
    // is stored; after the change of day it would be 5, and 6 would be stored.
    own.tries = tries(own) + 1;
    own.day = now / DAY_S;
    ++own.week_fights;
    ++theirs.week_fights;
    ++(win ? own.wins : own.losses);
    ++(win ? theirs.losses : theirs.wins);
    // Stores a copy, since `seen` itself still goes into the answer. Both rows need the number, so
    // this comes before them.
    const std::int64_t duel = keep(seen);
    remember(own, {now, other->pname, win, delta, shown(own.rating), true, duel});
    remember(theirs, {now, player.pname, !win, -delta, shown(theirs.rating), false, duel});

    realm_.alert({opponent,
                  text::filled("Арена: %s %s вашу оборону (рейтинг %+d)", player.pname,
                               win ? "прошёл" : "не прошёл", -delta),
                  now + DAY_S});
    return {
        .text = text::filled("%s! Рейтинг %d (%+d)", win ? "Победа" : "Поражение", shown(own.rating), delta),
        .win = win,
        .delta = delta,
        .rating = shown(own.rating),
        .opponent_rating = shown(theirs.rating),
        .replay = std::move(seen)};
}

// Their replays.

std::int64_t Arena::keep(ArenaReplay replay) {
    // Numbers rise from the last stored one, which keeps the list sorted for the binary search in
    // `replay()`. A number can come again once the last duels are forgotten, but by then no
    // history names it.
    const std::int64_t number = state_.duels.empty() ? 1 : state_.duels.back().number + 1;
    state_.duels.push_back({number, duel_tape::pack(std::move(replay))});
    return number;
}

ArenaReplay Arena::replay(std::int64_t duel) const {
    // Finds the first number that is not lower, which may belong to another duel: with 3, 5 and 9
    // stored, asking for 4 lands on 5. Hence the check for equality.
    const auto kept = std::ranges::lower_bound(state_.duels, duel, {}, &StoredDuel::number);
    const bool is_there = kept != state_.duels.end() && kept->number == duel;
    return is_there ? duel_tape::unpack(kept->replay) : ArenaReplay();
}

void Arena::forget_replays() {
    // Two histories can name the same duel, and it is kept until neither does.
    std::unordered_set<std::int64_t> told;
    for (const auto& [uid, record] : state_.arena)
        for (const ArenaRecord::Row& row : record.history) told.insert(row.duel);
    std::erase_if(state_.duels, [&](const StoredDuel& duel) { return !told.contains(duel.number); });
}

// Time.

void Arena::begin() {
    // Days of older kingdoms began some hours earlier.
    if (std::exchange(state_.time_zone, "utc") != "utc"_id)
        for (auto& [uid, record] : state_.arena) record.day = std::min(record.day, realm_.now() / DAY_S);
    // Set only if absent. A stored week that ended while the kingdom was down stays, so that
    // `second()` still closes it.
    if (!state_.week) state_.week = week_of(realm_.now());
    // Moves replays out of old rows into `state_.duels`. The exchange empties the row, so another
    // start finds nothing to move.
    for (auto& [uid, record] : state_.arena)
        for (ArenaRecord::Row& row : record.history)
            if (Boxed<ArenaReplay> replay = std::exchange(row.replay, {}))
                row.duel = keep(std::move(*replay));
}

void Arena::second(std::int64_t t) {
    constexpr std::int64_t HOUR = 3600;
    if (t % HOUR == 0) forget_replays();
    const std::int64_t week = week_of(t);
    // The same week, or an earlier one if the time goes back, changes nothing.
    if (week <= *state_.week) return;
    // The stored week moves on even if an outage covers the ended one; then no prizes are paid and
    // the ratings stay. After a gap only the stored week is closed: going from 10 to 13 ends just
    // 10.
    const std::int64_t ended = std::exchange(*state_.week, week), start = live::EPOCH + ended * live::CYCLE;
    if (!realm_.outage.covers(start, start + live::CYCLE)) end_week(ended);
}

/// Everybody who has fought gets a prize, and all ratings come half the way back to where they began.
void Arena::end_week(std::int64_t week) {
    // `week_fights` counts defences as well, so a player who was only attacked gets a prize too.
    // Ratings are copied here before they are cut below, and places go by these copies.
    std::vector<std::pair<GameState*, double>> fought;
    for (auto& [uid, record] : state_.arena)
        if (GameState* const player = realm_.player(uid); player && record.week_fights > 0)
            fought.emplace_back(player, record.rating);
    std::ranges::stable_sort(fought, std::greater(), &std::pair<GameState*, double>::second);
    for (auto& [uid, record] : state_.arena) {
        // A rating 200 above the starting one ends 100 above it, and one below it rises in the
        // same way. Players without a fight this week are included.
        record.rating = (record.rating + arena::RATING) / 2;
        record.week_fights = 0;
    }
    // Places are not shared: players with equal ratings get successive ones.
    for (int place = 1; const auto& [player, rating] : fought)
        give_prize(*player, week, place++, shown(rating));
    logs::info("social: неделя арены {} закончилась, наград {}", week, fought.size());
}

void Arena::give_prize(GameState& player, std::int64_t week, int place, int rating) {
    static const std::array<Reward, 3> FIRST{Reward{{RewardKind::medal, 8}, {RewardKind::gold, 8000}},
                                             Reward{{RewardKind::medal, 5}, {RewardKind::gold, 5000}},
                                             Reward{{RewardKind::medal, 3}, {RewardKind::gold, 3000}}};
    static const Reward OTHERS{{RewardKind::speedup_60, 1}, {RewardKind::food, 5000}};
    // Places count from 1: place 3 takes the last entry of `FIRST`, and place 4 is the first to
    // get `OTHERS`.
    const bool is_first = place <= std::ssize(FIRST);
    const std::string given =
        rules::give_reward(player, is_first ? FIRST.at(static_cast<std::size_t>(place - 1)) : OTHERS);
    // Players see week + 1, while the log and the gift's key use the raw number: week 4 is shown
    // as 5.
    rules::add_report(player, {.kind = ReportKind::arena,
                               .side = ReportSide::arena,
                               .title = text::filled("Арена, неделя %d: %d-е место", week + 1, place),
                               .time = realm_.now(),
                               .win = true,
                               .target = "Сумеречный круг",
                               .extra = {text::filled("Рейтинг %d. Награда: %s", rating, given)}});
    realm_.alert(player.uid, text::filled("Арена: неделя закончилась, %d-е место — %s", place, given));
    if (is_first && !player.alliance.empty())
        alliances_.add_gift(player.alliance, text::filled("%d-е место на арене", place), player.pname,
                            text::filled("arena:%d:%s", week, player.uid.text()));
}
