/*
 * Plays five marches one after another for somebody who watches the map: three attacks from
 * different sides, a rally and a gathering. `scenes` picks the targets; each scene's `send` uses
 * the real actions, then changes the times so that the arrival is a few seconds away. The march
 * has to be the last in `game.marches`, where the helpers and the demo look for it. Troops,
 * marches and reports of the game are overwritten and not restored.
 */
#include "screens/dev/words/approach_demo.h"

#include <algorithm>
#include <functional>

#include "base/format.h"
#include "base/log.h"
#include "content/world.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "kingdom/kingdom.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/dev/words/lines.h"
#include "screens/shell/guide.h"
#include "staging/land.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, BOW{TroopType::archer, 1}, STAFF{TroopType::mage, 1},
    HORSE{TroopType::cavalry, 1};
constexpr double ATTACK_S = 6, RALLY_S = 7, GATHER_S = 6, AFTER_S = 6;

// Shortens the wait, not the path: the march is treated as having started earlier. The action must
// have put it last.
void squeeze_last(GameState& game, double seconds) {
    March& march = game.marches.back();
    const dev::Squeezed times = dev::squeeze(geometry::length(march.path), seconds, game.now());
    march.start = times.start;
    march.arrive = times.arrive;
}

// The object may be dead and waiting to come back; alive again, it can be a target. `fill` sets
// what its kind needs besides.
void wake(
    GameState& game, Id object, const std::function<void(MapObject&)>& fill = [](MapObject&) {}) {
    game.kingdom->objects.change(object, [&](MapObject& woken) {
        woken.alive = true;
        woken.respawn_at = 0;
        fill(woken);
    });
}

// Lets the army come from a chosen side. It is sent to a place beside the camp, put there as if it
// had arrived, and redirected to attack, so the path starts at `from_camp`: {7, 0.3} is seven
// cells along x.
bool attack(GameState& game, const MapObject& camp, Vec2 from_camp) {
    const Army army{{FOOT, 900}, {BOW, 700}, {STAFF, 400}, {HORSE, 400}};
    const Vec2 stand = camp.at() + from_camp;
    wake(game, camp.id);
    const HeroId hero = game.heroes.begin()->first;
    if (!action::send_march(game, MarchTarget(), army, OrNone<HeroId>(hero), MarchKind::move, stand))
        return false;
    March& waiting = game.marches.back();
    const Id id = waiting.id;
    waiting.phase = MarchPhase::idle;
    waiting.to = stand;
    waiting.idle_since = game.now();
    if (!action::redirect(game, id, camp.id, MarchKind::attack)) return false;
    // Taken anew, since `redirect` may have changed the list and `waiting` need not hold any more.
    March& march = game.marches.back();
    march.start = game.now();
    march.arrive = march.start + static_cast<std::int64_t>(ATTACK_S);
    return true;
}

bool rally(GameState& game, const MapObject& boss) {
    wake(game, boss.id, [](MapObject& woken) { woken.hp_left = data().behemoth(woken.sub)->hp; });
    // Each squad takes this much of two kinds, which fills one march: a capacity of 5000 gives
    // 2500 and 2500.
    const auto half = static_cast<double>(rules::march_capacity(game) / 2);
    // Each squad needs a hero of its own.
    if (game.heroes.size() < 2) return false;
    const std::vector<SquadOrder> squads{
        {.hero = OrNone<HeroId>(game.heroes.begin()->first), .troops = {{FOOT, half}, {BOW, half}}},
        {.hero = OrNone<HeroId>(std::next(game.heroes.begin())->first),
         .troops = {{STAFF, half}, {HORSE, half}}}};
    if (!action::send_rally(game, boss.id, squads)) return false;
    squeeze_last(game, RALLY_S);
    return true;
}

bool gather(GameState& game, const MapObject& node) {
    // Raises the node to at least 50,000; a fuller one keeps what it has.
    wake(game, node.id, [](MapObject& woken) { woken.left = std::max(woken.left.value_or(0), 50'000.0); });
    const HeroId hero = game.heroes.begin()->first;
    if (!action::send_march(game, node.id, Army{{HORSE, 600}}, OrNone<HeroId>(hero), MarchKind::gather))
        return false;
    squeeze_last(game, GATHER_S);
    return true;
}

struct Scene {
    const char* title;
    const MapObject* target;
    std::function<bool(GameState&, const MapObject&)> send;
};

// A target is null where the land has none that fits; the demo then passes over that scene.
std::vector<Scene> scenes(const GameState& game) {
    const MapObject* const camp =
        staging::nearest(game, ObjectKind::camp, [](const MapObject& object) { return object.level == 3; });
    const MapObject* const node = staging::nearest(game, ObjectKind::node);
    const MapObject* const boss = staging::nearest(
        game, ObjectKind::boss, [](const MapObject& object) { return object.sub == "troll"_id; });
    const auto attack_from = [](Vec2 side) {
        return [side](GameState& state, const MapObject& target) { return attack(state, target, side); };
    };
    return {{"Атака справа", camp, attack_from({7, 0.3})},
            {"Атака слева", camp, attack_from({-7, -0.3})},
            {"Атака сверху", camp, attack_from({0.3, -7})},
            {"Сбор на тролля", boss, &rally},
            {"Сбор ресурсов", node, &gather}};
}

void look_at(Shell& shell, const MapObject& target, const March& march) {
    constexpr Vec2 HIGHER{0, -0.3};
    rules::reveal(shell.game, target.at(), 9);
    // Halfway between the target and the march's end, and a little higher.
    shell.guide.focus_map(target.at().lerp(rules::march_end(march), 0.5) + HIGHER);
    shell.map.set_zoom_level(0);
    shell.map.select({march.id});
    shell.game.touch();
}

}  // namespace

// Finds times at which only the end of a path is left to see. For 70 cells and 6 s the share is 7
// / 70 = 0.1, so the whole march takes 60 s, started 54 s ago and covers its last 7 cells in the 6
// s that remain.
dev::Squeezed dev::squeeze(double path, double seconds, std::int64_t now) {
    constexpr double CELLS = 7;
    // Up to 7 cells the share is 1 and the march starts now. It never falls below 0.05, so of 200
    // cells the last 10 are seen. The 0.1 keeps an empty path from dividing by zero.
    const double share = math::clamp(CELLS / std::max(path, 0.1), 0.05, 1);
    const std::int64_t arrive = now + static_cast<std::int64_t>(seconds);
    return {static_cast<std::int64_t>(static_cast<double>(arrive) - seconds / share), arrive};
}

// Works over many frames, so `shell` and `layer` must live until it has ended.
Task<> dev::approach_demo(Shell& shell, Control& layer) {
    GameState& game = shell.game;
    Label& caption = layer.add(UI::label("", 34, Colour::hex("ffe7a8")));
    caption.set_outline(BLACK.with_alpha(0.9F), 8);
    caption.set_position({620, 96});
    for (const Scene& scene : scenes(game)) {
        // Leaves the scene's own march as the one that `back()` finds, and removes what a failed
        // `send` may have left.
        game.marches.clear();
        game.reports.clear();
        for (const Troop troop : {FOOT, BOW, STAFF, HORSE}) game.troops[troop] = 9000;
        if (!scene.target || !scene.send(game, *scene.target)) {
            logs::warning("TRACE scene={} cannot be played here", scene.title);
            continue;
        }
        const March& march = game.marches.back();
        // Until the arrival and 6 s more: an attack just sent is watched for about 12 s.
        const double wait = static_cast<double>(march.arrive) - game.sys_time() + AFTER_S;
        caption.set_text("1.6 · " + std::string(scene.title));
        tell("TRACE scene=%s id=%s", scene.title, march.id.text());
        look_at(shell, *scene.target, march);
        co_await frames::after(wait);
    }
    game.marches.clear();
    game.touch();
    caption.set_text("1.6 · проверка подхода окончена");
    tell("TRACE scene=end");
}
