#include "staging/states/parts.h"

#include <stdexcept>

#include "base/format.h"
#include "content/world.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/tick.h"

const MapObject& staging::find(const GameState& game, ObjectKind kind, std::string_view what,
                               const std::function<bool(const MapObject&)>& fits) {
    const MapObject* const found = nearest(game, kind, fits);
    if (!found) throw std::runtime_error(text::filled("there is no %s on this map", what));
    return *found;
}

const MapObject& staging::live_camp(const GameState& game) {
    return find(game, ObjectKind::camp, "living camp",
                [](const MapObject& camp) { return !camp.is_waiting(); });
}

const MapObject& staging::camp_of_level(const GameState& game, int level) {
    return find(game, ObjectKind::camp, text::filled("camp of level %d", level),
                [level](const MapObject& camp) { return camp.level == level; });
}

const MapObject& staging::boss(const GameState& game, Id sub) {
    return find(game, ObjectKind::boss, sub.text(), [sub](const MapObject& boss) { return boss.sub == sub; });
}

void staging::wake(GameState& game, const MapObject& object) {
    game.kingdom->objects.change(object.id, [](MapObject& woken) {
        woken.alive = true;
        woken.respawn_at = 0;
        if (const Behemoth* const row = data().behemoth(woken.sub)) woken.hp_left = row->hp;
    });
}

HeroId staging::hero(const GameState& game, std::size_t place) {
    return (game.heroes.begin() + static_cast<std::ptrdiff_t>(place % game.heroes.size()))->first;
}

Id staging::send(GameState& game, const MarchTarget& target, MarchKind kind, const Army& army, HeroId leader,
                 OrderPoint to) {
    const ActionResult sent = action::send_march(game, target, army, OrNone<HeroId>(leader), kind, to);
    if (!sent) throw std::runtime_error("no army can go: " + sent.text);
    return game.marches.back().id;
}

Id staging::send_rally(GameState& game, const MapObject& boss, const std::vector<SquadOrder>& squads) {
    const ActionResult sent = action::send_rally(game, boss.id, squads);
    if (!sent) throw std::runtime_error("no rally can go: " + sent.text);
    return game.marches.back().id;
}

March& staging::march(GameState& game, Id id) {
    March* const found = rules::march_by_id(game, id);
    if (!found) throw std::runtime_error("an army has gone");
    return *found;
}

void staging::arrive(GameState& game, Id id) {
    March& march = staging::march(game, id);
    march.start += game.now() - march.arrive;
    march.arrive = game.now();
}

void staging::move_on(GameState& game, Id id, double share) {
    March& march = staging::march(game, id);
    const auto by = static_cast<std::int64_t>(static_cast<double>(march.arrive - march.start) * share);
    march.start -= by;
    march.arrive -= by;
}

void staging::stand(GameState& game, Id id, Vec2 at) {
    March& march = staging::march(game, id);
    march.phase = MarchPhase::idle;
    march.to = at;
    march.idle_since = game.now();
}

void staging::tick(GameState& game) {
    game.touch();
    rules::tick(game);
}
