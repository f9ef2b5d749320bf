/*
 * Stages armies that walk, gather, stand or return. A state sends them with the helpers of
 * parts.h, sets their arrival or moves them along, and then says what the view shows and which
 * army is selected. Marches are passed on by id and looked up again where they are changed. The
 * table at the end gives the states their names.
 */
#include <stdexcept>

#include "base/format.h"
#include "content/game.h"
#include "content/quests.h"
#include "content/races.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/progress/rewards.h"
#include "staging/states/parts.h"

// Armies on their ways, and orders for them.

using namespace staging;

namespace {

constexpr int LONG_WAY_S = 600;

HeroId start_hero(const GameState& game) { return data().races[game.race].start_hero; }

/// An army that is on its way for ten minutes.
Id walk(GameState& game, Vec2 from_home, double soldiers) {
    const Id id = send(game, {}, MarchKind::move, {{FOOT, soldiers}}, start_hero(game),
                       (game.home_pos() + from_home).rounded());
    // Replaces the arrival that came with the order, so the walk lasts equally long whether the
    // goal is 5 or 12 cells away.
    march(game, id).arrive = game.now() + LONG_WAY_S;
    return id;
}

void landsel(Staged& staged) {
    const Id id = walk(staged.game, {12, 3}, 300);
    // The army has only just left, so the view is centred 2 cells beside the home and not near the
    // goal.
    staged.sight = Sight{.cell = staged.game.home_pos() + Vec2{2, 0}, .selected = {id}};
}

void landorder(Staged& staged) {
    // Has to run first: it fills `sight`, which the next line dereferences.
    landsel(staged);
    staged.sight->order = staged.game.home_pos() + Vec2{-4, 3};
}

void ordercamp(Staged& staged) {
    GameState& game = staged.game;
    const Vec2 camp = live_camp(game).at();
    // The camp has to be out of the fog, as the order drawn below ends on it.
    rules::reveal(game, camp, 4);
    const Id id = walk(game, {5, 3}, 3000);
    // The centre is halfway: a home at (100, 100) and a camp at (110, 104) give (105, 102). The
    // empty `level` replaces the default of 0, the nearest zoom.
    staged.sight =
        Sight{.cell = game.home_pos().lerp(camp, 0.5), .level = {}, .selected = {id}, .order = camp};
}

/// One walks, one gathers, one stands, and one has turned back.
std::vector<Id> four_armies(GameState& game) {
    game.buildings["town_hall"] = 8;
    // The armies below are led by heroes 0 to 3. Unlocking goes on only while there are fewer than
    // four, so a game that has them gets no more.
    for (const HeroId more : {HeroId("rowena"), HeroId("aldren"), HeroId("bruni")})
        if (game.heroes.size() < 4) rules::unlock_hero(game, more);
    const MapObject& node = find(game, ObjectKind::node, "node");
    const Vec2 home = game.home_pos();
    const Id walks = send(game, {}, MarchKind::move, {{FOOT, 1000}}, hero(game, 0), home + Vec2{14, 4});
    // Without the later arrival this army might reach its goal while the others are being staged.
    march(game, walks).arrive = game.now() + LONG_WAY_S;
    const Id gathers = send(game, node.id, MarchKind::gather, {{HORSE, 800}}, hero(game, 1));
    arrive(game, gathers);
    const Id stands = send(game, {}, MarchKind::move, {{BOW, 1000}}, hero(game, 2), home + Vec2{-6, 8});
    arrive(game, stands);
    const Id returns = send(game, {}, MarchKind::move, {{STAFF, 800}}, hero(game, 3), home + Vec2{10, -9});
    tick(game);
    // It was sent with 800, so an initial strength of 1200 makes it an army that lacks 400, a
    // third of its soldiers.
    march(game, returns).initial = 1200;
    // It is moved on before the recall, so that it turns back on its way and not at the city's
    // gate.
    move_on(game, returns, 0.6);
    action::recall(game, returns);
    // Callers rely on this order: `column` selects the first id and `colidle` the one at index 2.
    return {walks, gathers, stands, returns};
}

void column(Staged& staged) {
    const std::vector<Id> armies = four_armies(staged.game);
    staged.sight =
        Sight{.cell = staged.game.home_pos() + Vec2{3, 0}, .level = {}, .selected = {armies.front()}};
}

void colidle(Staged& staged) {
    const Id stands = four_armies(staged.game)[2];
    staged.sight = Sight{
        .cell = rules::march_pos(staged.game, march(staged.game, stands)), .level = {}, .selected = {stands}};
}

void marches(Staged& staged) {
    GameState& game = staged.game;
    const Id first =
        send(game, camp_of_level(game, 1).id, MarchKind::attack, {{FOOT, 1500}, {BOW, 1000}}, hero(game, 0));
    arrive(game, first);
    tick(game);
    const Id second = send(game, find(game, ObjectKind::node, "node").id, MarchKind::gather, {{HORSE, 1200}},
                           hero(game, 1));
    move_on(game, second, 0.4);
    // The first army went to the camp before, so its new way begins there. An empty target with a
    // place makes it a plain move.
    action::redirect(game, first, MarchTarget(), MarchKind::move, game.home_pos() + Vec2{9, -4});
    move_on(game, first, 0.45);
    staged.sight = Sight{
        .cell = rules::march_pos(game, march(game, first)) + Vec2{2, 0}, .level = {}, .selected = {first}};
}

/// The first fight of a newcomer.
void dozor(Staged& staged) {
    GameState& game = staged.game;
    const MapObject& camp = find(game, ObjectKind::camp, "living camp of goblins", [](const MapObject& one) {
        return !one.is_waiting() && one.sub == "goblin_0";
    });
    // A town hall above 2 keeps its level.
    game.buildings["town_hall"] = std::max(game.buildings["town_hall"], 2);
    // The stock is set anew: the troops of a new game, 100 foot more, and then the reward of the
    // one task on top.
    game.troops = data().game.start.troops;
    game.troops[FOOT] += 100;
    for (const QuestTask& task : data().quests.chapters.front().tasks)
        if (task.id == "c1_train"_id) rules::give_reward(game, task.reward);
    const Vec2 place = camp.at();
    rules::reveal(game, place, 4);
    // A copy of the whole stock, so that the check and the order below speak of the same army
    // whatever sending does to `game.troops`.
    const Army army = game.troops;
    // Asked beforehand, so that a refusal can be thrown together with its reason.
    const std::string refusal = rules::march_block(game, camp.id, army, hero(game, 0), MarchKind::attack);
    if (!refusal.empty())
        throw std::runtime_error(text::filled("поход на %s не ушёл — %s", camp.id.text(), refusal));
    arrive(game, send(game, camp.id, MarchKind::attack, army, hero(game, 0)));
    tick(game);
    staged.sight = Sight{.cell = place - Vec2{0.5, 0}};
}

// A state is offered only through its row here; a function without one can't be reached by name.
constexpr State ARMY_STATES[] = {
    {"landsel", &landsel}, {"landorder", &landorder}, {"ordercamp", &ordercamp}, {"column", &column},
    {"colidle", &colidle}, {"marches", &marches},     {"dozor", &dozor},
};

}  // namespace

std::span<const State> staging::army_states() { return ARMY_STATES; }
