#include <gtest/gtest.h>

#include "base/files.h"
#include "base/random.h"
#include "city.h"
#include "game/defence/raids.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "kingdom/kingdom.h"

namespace {

/// Where the values of a text begin and end: numbers, words, flags.
std::vector<std::pair<std::size_t, std::size_t>> values_in(const std::string& text) {
    std::vector<std::pair<std::size_t, std::size_t>> values;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '"') {
            const std::size_t end = text.find('"', at + 1);
            if (text[end + 1] != ':') values.emplace_back(at, end + 1);
            at = end;
        } else if (text[at] == '-' || (text[at] >= '0' && text[at] <= '9')) {
            const std::size_t end = text.find_first_of(",]}", at);
            values.emplace_back(at, end);
            at = end;
        }
    }
    return values;
}

/// A game in which armies fight, gather, walk and stand.
std::string busy_game() {
    City city;
    GameState& state = city.state;
    state.buildings["town_hall"] = 9;
    state.troops = {{{TroopType::infantry, 1}, 4000}};
    for (const Hero* const hero : data().race_heroes(state.race)) state.heroes[hero->id];
    auto hero = state.heroes.begin();
    const auto send = [&](ObjectKind kind, MarchKind deed) {
        const std::vector<const MapObject*>& all = state.kingdom->objects.of(kind);
        const auto near = std::ranges::min_element(
            all, {}, [&](const MapObject* object) { return object->at().distance(state.home_pos()); });
        const Army army{{{TroopType::infantry, 1}, 200}};
        EXPECT_TRUE(
            action::send_march(state, MarchTarget((*near)->id), army, OrNone<HeroId>((hero++)->first), deed));
        return state.marches.back().arrive;
    };
    send(ObjectKind::node, MarchKind::gather);
    const std::int64_t arrives = send(ObjectKind::camp, MarchKind::attack);
    city.play(static_cast<double>(arrives - state.now()) + 3);
    send(ObjectKind::ruins, MarchKind::ruins);
    rules::launch_ai_attack(state, state.ai.begin()->first, state.now(), "Набег");
    city.play(2);
    EXPECT_TRUE(state.marches[1].fight);
    return state_text(state, Form::file);
}

}  // namespace

/// One value of a saved game is wrong. The game loads, or its backup does, and goes on.
TEST(Damage, hurts_no_more_than_itself) {
    constexpr const char* NUMBERS[] = {"0", "-1", "1", "5e9", "-5e9", "2147483647", "99", "0.5", "1e18"};
    constexpr const char* WORDS[] = {"\"\"", "\"k1\"", "\"nobody\"", "\"edgar\"", "\"m1\""};
    constexpr int SEEDS = 60;
    std::vector<std::string> saves;
    for (const std::string& name : files::list("tests/game/saves"))
        if (!name.ends_with(".store.json")) saves.push_back(files::read("tests/game/saves/" + name));
    for (int i = 0; i < 4; ++i) saves.push_back(busy_game());
    int loaded = 0;
    for (int seed = 0; seed < SEEDS; ++seed) {
        Random random(seed);
        std::string text = saves[random.bits() % saves.size()];
        const auto values = values_in(text);
        const auto [begin, end] = values[random.bits() % values.size()];
        const std::string was = text.substr(begin, end - begin);
        const std::string into = was[0] == '"' ? WORDS[random.bits() % std::size(WORDS)]
                                               : NUMBERS[random.bits() % std::size(NUMBERS)];
        text.replace(begin, end - begin, into);
        City city;
        const std::string path = testing::TempDir() + "damaged.json";
        files::replace(path, text);
        const double start = clocks::steady();
        GameState state(city.clock);
        city.clock.freeze(static_cast<double>(city.state.created_at));
        if (!SaveFile(path).load(state)) continue;
        ++loaded;
        for (int hour = 0; hour < 30; ++hour) {
            city.wait(3600);
            rules::tick(state);
        }
        EXPECT_LT(clocks::steady() - start, 5) << seed;
    }
    EXPECT_GT(2 * loaded, SEEDS);
}
