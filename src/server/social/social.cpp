/*
 * Passes the calls of the service on to the arena and the alliances, and ties each player request
 * to the method that answers it. In `begin()` and in each second the arena goes first. The
 * handlers capture `this`, so the object has to stay in place for as long as they can be called.
 */
#include "server/social/social.h"

#include "server/answers.h"

void Social::begin() {
    arena_.begin();
    alliances_.begin();
}

void Social::second(std::int64_t t) {
    arena_.second(t);
    alliances_.second(t);
}

// Only the alliances follow changes of a player; the arena reads his state when a request or a
// fight needs it.
void Social::changed(GameState& player, std::int64_t /*t*/) { alliances_.changed(player); }

void Social::show(const GameState& player, AllianceView& view) const {
    view.gifts = alliances_.unopened(player);
}

void Social::offer(Answers& answers) {
    // Handlers that take a const player cannot change him; donating, buying and opening a gift
    // take him as mutable.
    answers.offer(request::arena, [this](const GameState& player) { return arena_.view(player); });
    answers.offer(request::arena_def, [this](const GameState& player, const std::vector<HeroId>& heroes) {
        return arena_.defend(player, heroes);
    });
    answers.offer(request::arena_fight,
                  [this](const GameState& player, Id opponent, const std::vector<HeroId>& heroes) {
                      return arena_.fight(player, opponent, heroes);
                  });
    answers.offer(request::alliance_life,
                  [this](const GameState& player) { return alliances_.view(player); });
    answers.offer(request::donate,
                  [this](GameState& player, Id technology) { return alliances_.donate(player, technology); });
    answers.offer(request::recommend, [this](const GameState& player, Id technology) {
        return alliances_.recommend(player, technology);
    });
    answers.offer(request::alliance_buy,
                  [this](GameState& player, Id item) { return alliances_.buy(player, item); });
    answers.offer(request::open_gift, [this](GameState& player, const std::string& gift) {
        return alliances_.open(player, gift);
    });
}
