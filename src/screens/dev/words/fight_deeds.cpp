/*
 * Brings fights about quickly by writing into the game: arrivals are moved into the past, camps
 * are woken or moved, troops are refilled, and staging::tick() then lets the game go on. The
 * series and the three fights do this in rounds of half a second until their work or their time is
 * over. The arena duel is instead worked out at once and opened as a replay, and the rally is made
 * from the newest battle report. Heroes, troops, camps and reports of the player's own game are
 * changed for good.
 */
#include "content/heroes.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "game/new_game.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "screens/windows/season/arena_replay.h"
#include "staging/states/parts.h"

// Fights one after another, for which one would otherwise have to wait.

namespace {

using dev::Player;
using dev::tell;
using staging::BOW;
using staging::FOOT;

// Six attacks, which end in six reports.

struct Attack {
    ObjectKind kind;
    int level;  ///< 0: any
    int size;
};
constexpr Attack SERIES[] = {{ObjectKind::camp, 1, 100},  {ObjectKind::camp, 1, 600},
                             {ObjectKind::camp, 1, 1500}, {ObjectKind::camp, 3, 300},
                             {ObjectKind::roam, 0, 300},  {ObjectKind::mana, 1, 600}};

// Sends the attacks of SERIES in their order, as many at a time as there are free march slots, and
// follows each by its id until the game no longer has it. It keeps a reference to the game, which
// must outlive it.
class AttackSeries {
  public:
    explicit AttackSeries(GameState& game) : game_(game) {}

    // An attack that couldn't leave counts as tried, so one failure doesn't keep the series going
    // forever.
    bool is_over() const { return tried_ == std::size(SERIES) && sent_.empty(); }

    // The order matters: armies are hurried, the tick acts on their new times, those that are gone
    // are forgotten, and only then are free slots filled. A slot that this tick frees is thus used
    // in the same step.
    void step() {
        for (Sent& march : sent_) hurry(march);
        staging::tick(game_);
        std::erase_if(sent_, [&](const Sent& march) { return !rules::march_by_id(game_, march.id); });
        // The index moves on even when an attack fails, so this loop ends. It is also raised
        // before attack() runs, which is why the first attack is told as number 1.
        while (tried_ < std::size(SERIES) && rules::armies_out(game_) < rules::march_slots(game_))
            attack(SERIES[tried_++]);
    }

  private:
    struct Sent {
        Id id;
        // Set only once a recall has succeeded; a refused one is tried again in the next step.
        bool recalled = false;
    };

    void hurry(Sent& sent) {
        March* const march = rules::march_by_id(game_, sent.id);
        if (!march) return;
        const std::int64_t now = game_.now();
        // An idle army is called home, and one on the move should have arrived a second ago. A
        // fight is left to take its own time.
        if (march->phase == MarchPhase::idle && !sent.recalled)
            sent.recalled = action::recall(game_, sent.id).ok;
        else if (march->phase == MarchPhase::out)
            march->arrive = now - 1;
        else if (march->phase == MarchPhase::back)
            march->back_end = now - 1;
    }

    void attack(const Attack& next) {
        const MapObject* const target = staging::nearest(game_, next.kind, [&](const MapObject& object) {
            // Each target is used once, so the three attacks on camps of level 1 need three
            // different camps. Those without defenders are passed over.
            return (next.level == 0 || object.level == next.level) && !object.is_waiting() &&
                   std::ranges::count(used_, object.id) == 0 && !rules::obj_army(game_, object).empty();
        });
        const HeroId hero = dev::free_hero(game_);
        // Half on foot and half archers. The sizes in SERIES are all even, so the whole-number
        // division loses nobody: 1500 gives 750 and 750.
        const double half = next.size / 2;
        const std::string_view kind = name_of(next.kind);
        // The target is tested first because the order reads its id; without a target or a free
        // hero nothing is sent.
        if (!target || hero.empty() ||
            !action::send_march(game_, target->id, Army{{FOOT, half}, {BOW, half}}, OrNone<HeroId>(hero),
                                MarchKind::attack)) {
            tell("z305: атака %d (%s %d, отряд %d) не ушла", tried_, kind, next.level, next.size);
            return;
        }
        used_.push_back(target->id);
        // The new march is taken to be the last one, so its id has to be read before another is
        // added.
        sent_.push_back({game_.marches.back().id});
        tell("z305: атака %d — %s %d отрядом %d", tried_, kind, next.level, next.size);
    }

    GameState& game_;
    std::size_t tried_ = 0;
    std::vector<Id> used_;
    std::vector<Sent> sent_;
};

// Three fights at once.

struct Fighters {
    // Where the pair's camp is put, counted from the player's city; the march stays empty until
    // the pair is first sent.
    Vec2 from_home;
    const char *leader, *second;
    Id march = {};
};

// Raises the town hall to at least 10, takes the roaming bands off the map and adds the ids of up
// to three camps, nearest first.
void prepare_camps(GameState& game, std::vector<Id>& camps) {
    game.buildings["town_hall"] = std::max(game.buildings["town_hall"], 10);
    std::vector<Id> bands;
    // Ids are gathered before anything is changed, so the list of objects isn't walked while its
    // members are altered.
    for (const MapObject* const band : game.kingdom->objects.of(ObjectKind::roam)) bands.push_back(band->id);
    // In seconds, almost 28 hours, far longer than the fights are watched.
    constexpr int LONG_GONE = 99'999;
    for (const Id band : bands)
        game.kingdom->objects.change(band, [&](MapObject& gone) {
            gone.alive = false;
            gone.respawn_at = game.now() + LONG_GONE;
        });
    std::vector<const MapObject*> all = game.kingdom->objects.of(ObjectKind::camp);
    std::ranges::stable_sort(all, {},
                             [&](const MapObject* camp) { return camp->at().distance(game.home_pos()); });
    for (const MapObject* const camp : std::span(all).first(std::min<std::size_t>(3, all.size())))
        camps.push_back(camp->id);
}

/// Sends a pair of heroes again as soon as they don't fight.
bool fight_again(GameState& game, Fighters& pair, Id camp) {
    // Only a running fight is left alone. In any other phase the old march is dropped, even on its
    // way home, so that the same two heroes can be sent anew.
    const March* const march = rules::march_by_id(game, pair.march);
    if (march && march->phase == MarchPhase::fight) return false;
    std::erase_if(game.marches, [&](const March& old) { return old.id == pair.march; });
    // The last fight may have destroyed the camp; it has to stand again before it is made a
    // target.
    game.kingdom->objects.change(camp, [](MapObject& woken) {
        woken.alive = true;
        woken.respawn_at = 0;
    });
    const Army army{{{TroopType::infantry, 2}, 2200}, {{TroopType::archer, 2}, 1400}};
    // Refilled for each march, so that losses never add up to a shortage.
    for (const auto& [troop, count] : army) game.troops[troop] = 99'999;
    const ActionResult sent =
        action::send_march(game, camp, army, OrNone<HeroId>(HeroId(pair.leader)), MarchKind::attack,
                           OrderPoint(), OrNone<HeroId>(HeroId(pair.second)));
    if (!sent) {
        tell("FX3 марш не ушёл: %s", sent.text);
        return false;
    }
    pair.march = game.marches.back().id;
    // Already past, so the tick that the caller makes in the same round finds the army at its
    // camp.
    game.marches.back().arrive = game.now() - 1;
    return true;
}

// Counts events with an area in the logs of fights that still run. The sum can fall, since a fight
// that ends takes its events with it.
int count_areas(const GameState& game) {
    int areas = 0;
    for (const March& march : game.marches)
        if (march.phase == MarchPhase::fight && march.fight)
            areas += static_cast<int>(std::ranges::count_if(
                march.fight->state.log, [](const BattleEvent& event) { return event.area.has_value(); }));
    return areas;
}

/// All heroes of their people, at level 12.
void lead_all(GameState& game) {
    for (const Hero* const hero : data().race_heroes(game.race)) {
        rules::unlock_hero(game, hero->id);
        game.heroes[hero->id].level = 12;
    }
}

std::vector<HeroId> first_heroes(const GameState& game) {
    std::vector<HeroId> first;
    for (int i = 0; i < arena::SQUADS; ++i) first.push_back(staging::hero(game, static_cast<std::size_t>(i)));
    return first;
}

}  // namespace

void dev::fight_in_arena(Player& player, const Said& said) {
    GameState& game = player.game();
    lead_all(game);
    if (game.pname.empty()) game.pname = "Правитель";
    // The rival is a whole second game on the same clock and seed, of orcs, or of elves if the
    // player has orcs. It is needed only until the duel is worked out.
    GameState other(game.clock);
    new_game(other, game.race == Race::orcs ? Race::elves : Race::orcs, game.world_seed);
    other.pname = "Ураг Кровавый";
    lead_all(other);
    ArenaReplay replay = arena::duel(game, first_heroes(game), other, first_heroes(other));
    const ArenaOutcome::Duel change =
        replay.win ? ArenaOutcome::Duel{1014, 14} : ArenaOutcome::Duel{988, -12};
    // Read before the replay is moved away in the call below.
    const bool win = replay.win;
    arena::open_replay(player.screen.parts(), player.app.controls, std::move(replay),
                       {.win = win, .fought = change}, said.real("at", 0));
}

Task<> dev::play_series(Player& player) {
    AttackSeries series(player.game());
    for (; !series.is_over(); co_await frames::after(0.5)) series.step();
}

Task<> dev::report_rally(Player& player) {
    // With half a second between them, two minutes in all; after that it gives up without a line.
    constexpr int TRIES = 240;
    GameState& game = player.game();
    const auto is_told = [&] {
        return !game.reports.empty() && game.reports.front().battle &&
               !game.reports.front().battle->replay.empty();
    };
    for (int i = 0; i < TRIES && !is_told(); ++i) co_await frames::after(0.5);
    if (!is_told()) co_return;
    BattleReport& battle = *game.reports.front().battle;
    int soldiers = 0;
    // The rally's table is made from the soldiers who began the replayed fight on side A, so that
    // both agree.
    for (const ReplayGroup& group : battle.replay.groups_a) soldiers += static_cast<int>(group.initial);
    battle.slots.resize(std::min<std::size_t>(1, battle.slots.size()));
    battle.rally_table = rally_rows(soldiers);
    battle.rally_me = 0;
    game.touch();
    tell("DEVRALLY report ready");
    player.screen.parts().map.play_replay(game.reports.front().id);
}

std::vector<RallyRow> dev::rally_rows(int soldiers) {
    // The shares make 100, but each part is rounded down: 101 soldiers give 45, 33 and 22, one
    // fewer than came.
    const auto part = [soldiers](int share) { return soldiers * share / 100; };
    return {{"Эдгар ★", part(45), 45, 812, 1350, 1120, 2},
            {"Ураг", part(33), 33, 604, 990, 820, 1},
            {"Бруни", part(22), 22, 410, 900, 550, 1}};
}

Task<> dev::fight_three_times(Player& player, double seconds) {
    constexpr double FIRST = 2, USUAL = 120, TOLD_EVERY = 5;
    co_await frames::after(FIRST);
    GameState& game = player.game();
    Fighters pairs[] = {
        {{7, -3}, "illariel", "eldara"}, {{7, 4}, "greta", "olgrim"}, {{1, 7}, "aldren", "bruni"}};
    std::vector<Id> camps;
    prepare_camps(game, camps);
    // Camp i belongs to pair i. There are never more than three camps, so the index stays within
    // the pairs; with fewer, the last pairs stay at home.
    for (std::size_t i = 0; i < camps.size(); ++i) {
        const Vec2 place = game.home_pos() + pairs[i].from_home;
        game.kingdom->objects.change(camps[i], [&](MapObject& camp) {
            camp.put_at(place);
            camp.sub = "undead_4";
            camp.level = 5;
        });
        rules::reveal(game, place, 5);
        for (const char* const hero : {pairs[i].leader, pairs[i].second})
            rules::unlock_hero(game, HeroId(hero));
    }
    look(player, {.cell = game.home_pos() + Vec2{5, 2.7}, .level = {}, .zoom = 0.8});

    const double begin = frames::now(), end = begin + (seconds > 0 ? seconds : USUAL);
    // Set back by one interval, so that the first round tells a line at once.
    double told = begin - TOLD_EVERY;
    int sent = 0;
    for (; frames::now() < end; co_await frames::after(0.5)) {
        // Adds 1 for each army that really left, and 0 while a pair fights or when its order is
        // refused.
        for (std::size_t i = 0; i < camps.size(); ++i) sent += fight_again(game, pairs[i], camps[i]);
        staging::tick(game);
        if (frames::now() < told + TOLD_EVERY) continue;
        told = frames::now();
        const auto fighting = std::ranges::count(game.marches, MarchPhase::fight, &March::phase);
        tell("FX3 t=%.1f боёв=%d маршей=%d площадных в идущих боях=%d", frames::now(), fighting, sent,
             count_areas(game));
    }
    tell("FX3 конец: маршей %d", sent);
}
