#pragma once

#include "content/tables.h"
#include "game/new_game.h"
#include "game/save.h"
#include "game/tick.h"

/// An offline game, some minutes old, always on the same land, whose time and tables the test sets. It stands
/// on the game's own tables, but the numbers that the tests count with are round ones.
class City {
    std::unique_ptr<Tables> loaded_ = Tables::read("data");

  public:
    static constexpr double START = 1'800'000'000;  ///< 2027-01-15, 08:00 UTC

    Tables& tables = *loaded_;
    GameClock clock;
    GameState state{clock};
    std::vector<std::string> heard;  ///< toasts, and sounds in brackets

    explicit City(Race race = Race::humans) {
        clock.freeze(START);
        tables.races[race].bonus.clear();
        Building& farm = building("farm");
        for (BuildingLevel& level : farm.levels) {
            level.per_hour = 100;
            level.capacity = 800;
        }
        tables.game.prod_mult[Resource::food] = 1;
        use_data(std::make_unique<Data>(std::move(loaded_)));
        new_game(state, race, 4711);
        for (const Resource res : RES_KEYS) state.resources[res] = 1e6;
        toasts_ = state.toast.connect([this](const std::string& text) { heard.push_back(text); });
        sounds_ = state.sound.connect(
            [this](std::string_view name) { heard.push_back('[' + std::string(name) + ']'); });
    }

    Building& building(BuildingId id) { return *std::ranges::find(tables.buildings, id, &Building::id); }
    ResearchItem& research(ResearchId id) {
        return *std::ranges::find(tables.research.list, id, &ResearchItem::id);
    }

    void wait(double seconds) { clock.freeze(clock.now() + seconds); }
    void play(double seconds) {
        wait(seconds);
        rules::tick(state);
    }

    /// What was heard since the last time.
    std::vector<std::string> news() { return std::exchange(heard, {}); }

  private:
    Connection toasts_, sounds_;
};
