/*
 * Measures how a player's device takes in what the server sends: a pushed state, a first entry
 * with the whole forest, and a return without it. letters() builds a kingdom of 1600 players once,
 * writes its messages as text and lets the realm go, so the benchmarks work on strings alone. A
 * Device parses such a text and gives the message to its mirror, which updates the game; on
 * entering, the world comes before the state.
 */
#include <benchmark/benchmark.h>

#include "base/log.h"
#include "content/data.h"
#include "content/heroes.h"
#include "game/march/reports.h"
#include "game/save.h"
#include "net/mirror.h"
#include "server/realm.h"

namespace {

constexpr std::int64_t START = 1'800'000'000;
constexpr int PLAYERS = 1600, OTHER_OBJECTS = 2000;

/// What a large kingdom sends to one of its players.
struct Letters {
    std::string world_with_forest, world, state, pushed;

    Letters() {
        use_data(Data::load("data"));
        logs::set_level(logs::Level::error);
        Realm realm({.seed = 4217, .map_v = 2, .size = 1200, .created = START},
                    [](std::size_t size) { return std::string(size, 's'); });
        realm.found();
        // This reference is still used after 1599 others have joined, so the realm must not move
        // its players' states.
        GameState& anna = *realm.join("u_anna", Race::humans, "Анна");
        for (int i = 1; i < PLAYERS; ++i)
            if (!realm.join(Id("u" + std::to_string(i)), RACE_KEYS[static_cast<std::size_t>(i) % 4],
                            "Правитель"))
                throw std::runtime_error("the kingdom is full");

        const Kingdom& land = realm.home.kingdom;
        std::vector<MapObject> seen;
        int others = 0;
        // Takes all cities of players but only the first 2000 other objects. The count goes up for
        // those others alone, because || stops at a player.
        for (const MapObject& object : land.objects)
            if (object.kind == ObjectKind::player || others++ < OTHER_OBJECTS) seen.push_back(object);
        WorldMessage message{.seed = land.seed(), .size = land.size(), .map_v = land.map_v(), .now = START};
        message.objects = Written<std::vector<MapObject>>(seen);
        message.forest = land.forest()->digest;
        // Written before the forest is added, so one message gives both texts: this one has only
        // the digest.
        world = message_text(message);
        message.forest_data = Written<FieldMaskPack>(land.forest()->pack());
        world_with_forest = message_text(message);

        // Written before Anna grows below, so that the pushed state brings a change to a device
        // that has entered with this one.
        state = message_text(StateMessage{START, 0, Written<SaveState>(anna)});
        constexpr std::size_t SIZE = 6000;
        for (const Hero* const hero : data().race_heroes(anna.race)) anna.heroes[hero->id].level = 20;
        for (const TroopType type : {TroopType::infantry, TroopType::archer, TroopType::cavalry})
            for (int tier = 1; tier <= 3; ++tier) anna.troops[{type, tier}] = 500;
        BuildEntry& entry = anna.build_queue.emplace_back();
        entry.key = "farm";
        entry.end = START + 600;
        // Adds one helper at a time until the text has 6000 bytes. The text is written before the
        // check, so what is kept is what was measured; it stays shorter if the players run out.
        for (const GameState* const ally : realm.players()) {
            pushed = message_text(StateMessage{START, 0, Written<SaveState>(anna)});

            if (pushed.size() >= SIZE) break;
            entry.helpers.push_back(ally->uid);
        }
    }
};
const Letters& letters() {
    static const Letters ALL;
    return ALL;
}

/// A player's device as far as it takes in what comes.
struct Device {
    // The order matters: the game is built with the clock, and the mirror, attached to both, is
    // destroyed first.
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;

    Device() { mirror.attach(game, clock); }

    template <class Message>
    static Message read(const std::string& text) {
        Message message;
        // The kind is checked first, so a text of another kind is not parsed at all. A result of
        // parse() that counts as true means failure.
        if (message_kind(text) != Message::KIND || json::parse(text, message, {.form = Form::wire}))
            throw std::runtime_error("a message that makes no sense");
        return message;
    }
    void enter(const std::string& world) {
        bool has_entered = false;
        // The handler writes to a local variable, so the connection must not outlast this call.
        const Connection heard = mirror.entered.connect([&] { has_entered = true; });
        mirror.restart();
        mirror.take(read<WorldMessage>(world));
        mirror.take_state(read<StateMessage>(letters().state));
        if (!has_entered) throw std::runtime_error("not entered");
    }
};

void pushed_state(benchmark::State& state) {
    Device device;
    device.enter(letters().world_with_forest);
    int changes = 0;
    const Connection heard = device.game.changed.connect([&] { ++changes; });
    for (auto _ : state) device.mirror.take_state(Device::read<StateMessage>(letters().pushed));
    // Without this check, a mirror that ignored the state would pass for a fast one.
    if (changes == 0) state.SkipWithError("nothing has changed");
    state.counters["bytes"] = static_cast<double>(letters().pushed.size());
    state.SetLabel("<=40us");
}
BENCHMARK(pushed_state)->Unit(benchmark::kMicrosecond);

void entered(benchmark::State& state) {
    // Builds the letters ahead of the loop, or the first round would pay for the whole kingdom.
    letters();
    for (auto _ : state) {
        auto device = std::make_unique<Device>();
        device->enter(letters().world_with_forest);
        // Taking the device apart is not timed, which is why it is on the heap and can be reset at
        // this point.
        state.PauseTiming();
        device.reset();
        state.ResumeTiming();
    }
    state.SetLabel("<=25ms");
}
BENCHMARK(entered)->Unit(benchmark::kMillisecond);

void came_back(benchmark::State& state) {
    Device device;
    device.enter(letters().world_with_forest);
    // The device has had the forest since it first entered, so this world comes with the digest
    // alone.
    for (auto _ : state) device.enter(letters().world);
    state.SetLabel("<=8ms");
}
BENCHMARK(came_back)->Unit(benchmark::kMillisecond);

}  // namespace
