#include <gtest/gtest.h>

#include "content/research.h"
#include "game/dispatch.h"
#include "guesses.h"
#include "meadow.h"

// What comes through the network may have been typed by anybody. So each action is called with all that its
// arguments can be, whether it makes sense or not.

namespace {

/// A player who has something of everything, in a land with something of every kind.
class Town : public Meadow {
  public:
    Town() {
        state.mode = GameState::Mode::deciding;
        for (auto& [key, level] : state.buildings) level = 6;
        state.gems = state.medals = 900;
        for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60})
            state.speedups[size] = 9;
        state.queues_max = 2;
        for (const ResearchItem& item : data().research.list) state.research[item.id] = 1;
        state.build_queue = {{{state.now(), state.now() + 50}, "farm", 7}};
        state.wounded = {{FOOT, 40}};
        state.wall_s = {.durability = 70, .at = state.now(), .burns_until = state.now() + 5000};
        state.shield_until = state.now() + 9000;
        state.hero_tokens = {{Rarity::epic, 9}, {Rarity::legendary, 9}};
        for (const Hero& hero : data().heroes) state.hero_shards[hero.id] = 50;
        for (auto& [id, hero] : state.heroes) hero = {.level = 25, .skill = 2, .stars = 2, .shards = 300};
        state.heroes.begin()->second.stars = 5;
        state.hero_shards.erase_if([&](const auto& entry) { return state.heroes.contains(entry.first); });
        for (const SkillCard& card : data().cards) state.skills[card.id] = {2, 90};
        for (const Artifact& artifact : data().artifacts) state.artifacts[artifact.id] = 1;
        state.daily.summon.books = 9;
        state.daily.summon.silver_keys = state.daily.summon.gold_keys = 9;
        state.daily.expedition = {.stars = {{"1", 2}}, .coins = 900};
        for (std::size_t kind = 0; kind < names_of<ObjectKind>.size(); ++kind)
            put(static_cast<ObjectKind>(kind), beside_home(14 + 3.0 * kind, kind % 2 ? 9 : -9),
                [](MapObject& object) {
                    object.sub = object.kind == ObjectKind::camp ? "goblin_1" : "wood";
                });
        const auto send_out = [&](std::size_t hero, const MarchTarget& target, MarchKind kind, Vec2 to) {
            const HeroId leader = (state.heroes.begin() + static_cast<std::ptrdiff_t>(hero))->first;
            EXPECT_TRUE(
                action::send_march(state, target, Army{{FOOT, 100}}, OrNone<HeroId>(leader), kind, to));
        };
        send_out(0, "x1", MarchKind::attack, {});
        send_out(1, {}, MarchKind::move, beside_home(-20, 0));
        begin_ = state;
    }

    /// As he was at first.
    void renew() {
        static_cast<SaveState&>(state) = begin_;
        state.touch();
    }

    std::string all() const { return state_text(state, Form::store) + json::text(state.kingdom->objects); }

    /// The smallest of all that the player can have.
    double least() const {
        double least = 0;
        const auto look = [&](const auto& counts) {
            for (const auto& [key, count] : counts) least = std::min(least, static_cast<double>(count));
        };
        look(state.resources), look(state.troops), look(state.wounded), look(state.speedups);
        look(state.hero_tokens), look(state.hero_shards), look(state.artifacts),
            look(state.heal_queue.troops);
        for (const March& march : state.marches) look(march.troops), look(march.cargo);
        for (const auto& [card, record] : state.skills) least = std::min<double>(least, record.shards);
        for (const auto& [id, hero] : state.heroes)
            least = std::min({least, hero.experience, static_cast<double>(hero.shards)});
        return std::min<double>({least, 1.0 * state.gems, 1.0 * state.medals});
    }

  private:
    SaveState begin_;
};

/// What the player has to do with, and values of every shape that a client could send.
Guesses guesses() {
    Guesses::Words words{"0",   "1",    "2",     "3",     "7",     "100",  "2147483647",
                         "0.5", "true", "false", R"({})", R"([])", R"("")"};
    Guesses::add_words(words, Town().all());
    words.insert(
        {R"({"infantry:1":5})", R"({"infantry:1":0.5,"archer:1":0})", R"({"infantry:1":1e15})",
         R"({"infantry:1":200,"siege:3":1})", R"({"v2":[-1,-1]})", R"({"v2":[205,70]})",
         R"({"v2":[1e300,-1e300]})", R"("pm:u1:m1")", R"({"id":"c1_th2"})", R"({"id":"nobody"})",
         R"(["edgar"])", R"(["edgar","edgar"])", R"(["greta","edgar","rowena","greta"])",
         R"([{"hero":"greta","troops":{"infantry:1":50}}])",
         R"([{"hero":"edgar","troops":{"infantry:1":50}},{"hero":"edgar","troops":{"infantry:1":1e9}}])",
         R"([{"hero":"","troops":{}}])"});
    Guesses::Words targets;  // most words name nothing on the map
    std::ranges::copy_if(words, std::inserter(targets, targets.end()),
                         [](const std::string& word) { return word[1] == 'x' || word[1] == 'p'; });
    return {words, targets};
}

template <const auto& ACTION>
void call_with_all(Town& town, Guesses& guesses, Random& random) {
    constexpr int TRIES = 400, AT_ONCE = 20;
    for (int i = 0; i < TRIES; ++i) {
        if (i % AT_ONCE == 0) town.renew();
        const std::string arguments =
            guesses.arguments<typename std::remove_cvref_t<decltype(ACTION)>::Arguments>(random);
        const std::string before = town.all();
        const auto result = dispatch(town.state, ACTION.name, arguments);
        const bool is_refused = !result || !result->ok;
        ASSERT_TRUE(!is_refused || town.all() == before) << ACTION.name << arguments;
        ASSERT_GE(town.least(), 0) << ACTION.name << arguments;
    }
}

}  // namespace

TEST(Strangers, get_nothing_by_what_they_type) {
    Random random(1);
    Town town;
    Guesses all = guesses();
#define ACTION(name, ...) call_with_all<action::name>(town, all, random);
#include "game/actions.def"
#undef ACTION
}
