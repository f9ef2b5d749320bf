#include <gtest/gtest.h>

#include <set>

#include "base/files.h"
#include "base/random.h"
#include "base/text.h"
#include "content/research.h"
#include "game/dispatch.h"
#include "meadow.h"

// What comes through the network may have been typed by anybody. So each action is called with all that its
// arguments can be, whether it makes sense or not.

namespace {

/// All words between quotes.
void add_words(std::set<std::string>& words, std::string_view text) {
    constexpr std::size_t LONG = 24;
    const std::vector<std::string> parts = text::split(text, "\"");
    for (std::size_t i = 1; i < parts.size(); i += 2)
        if (parts[i].size() < LONG) words.insert('"' + parts[i] + '"');
}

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
const std::vector<std::string>& values() {
    static const std::vector<std::string> all = [] {
        std::set<std::string> words{"0",   "1",    "2",     "3",     "7",     "100",  "2147483647",
                                    "0.5", "true", "false", R"({})", R"([])", R"("")"};
        add_words(words, Town().all());
        words.insert(
            {R"({"infantry:1":5})", R"({"infantry:1":0.5,"archer:1":0})", R"({"infantry:1":1e15})",
             R"({"infantry:1":200,"siege:3":1})", R"({"v2":[-1,-1]})", R"({"v2":[205,70]})",
             R"({"v2":[1e300,-1e300]})", R"("pm:u1:m1")", R"({"id":"c1_th2"})", R"({"id":"nobody"})",
             R"(["edgar"])", R"(["edgar","edgar"])", R"(["greta","edgar","rowena","greta"])",
             R"([{"hero":"greta","troops":{"infantry:1":50}}])",
             R"([{"hero":"edgar","troops":{"infantry:1":50}},{"hero":"edgar","troops":{"infantry:1":1e9}}])",
             R"([{"hero":"","troops":{}}])"});
        return std::vector(words.begin(), words.end());
    }();
    return all;
}

/// What the tables name besides.
const std::vector<std::string>& table_words() {
    static const std::vector<std::string> all = [] {
        std::set<std::string> words;
        for (const std::string& name : files::list("data"))
            if (name.ends_with(".json") && !name.starts_with("paint"))
                add_words(words, files::read("data/" + name));
        return std::vector(words.begin(), words.end());
    }();
    return all;
}

/// Those that can be read as an argument of that type.
template <class T>
const std::vector<std::string>& values_for() {
    static const std::vector<std::string> fitting = [] {
        std::vector<std::string> some;
        const auto look = [&](const std::vector<std::string>& all) {
            for (const std::string& value : all)
                if (T read{}; !json::parse(value, read, {.form = Form::wire, .foreign = true}))
                    some.push_back(value);
        };
        look(values());
        if (some.size() < 3) look(table_words());
        if constexpr (NamedEnum<T>)
            for (const std::string_view name : names_of<T>) some.push_back('"' + std::string(name) + '"');
        if constexpr (std::is_same_v<T, MarchTarget>)  // most words name nothing on the map
            std::erase_if(some, [](const std::string& value) { return value[1] != 'x' && value[1] != 'p'; });
        return some;
    }();
    return fitting;
}

template <const auto& ACTION>
void call_with_all(Town& town, Random& random) {
    constexpr int TRIES = 400, AT_ONCE = 20;
    using Arguments = typename std::remove_cvref_t<decltype(ACTION)>::Arguments;
    for (int i = 0; i < TRIES; ++i) {
        if (i % AT_ONCE == 0) town.renew();
        std::string arguments;
        const auto add = [&]<class T>(std::type_identity<T>) {
            const auto& fitting = random.chance(0.02) ? values() : values_for<T>();
            ASSERT_FALSE(fitting.empty())
                << ACTION.name << " has arguments of which the test knows no example";
            arguments += (arguments.empty() ? "" : ",") + fitting[random.bits() % fitting.size()];
        };
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (add(std::type_identity<std::tuple_element_t<I, Arguments>>()), ...);
        }
        (std::make_index_sequence<std::tuple_size_v<Arguments>>());
        const std::string before = town.all();
        const auto result = dispatch(town.state, ACTION.name, '[' + arguments + ']');
        const bool is_refused = !result || !result->ok;
        ASSERT_TRUE(!is_refused || town.all() == before) << ACTION.name << '[' << arguments << ']';
        ASSERT_GE(town.least(), 0) << ACTION.name << '[' << arguments << ']';
    }
}

}  // namespace

TEST(Strangers, get_nothing_by_what_they_type) {
    Random random(1);
    Town town;
#define ACTION(name, ...) call_with_all<action::name>(town, random);
#include "game/actions.def"
#undef ACTION
}
