#pragma once

#include "city.h"
#include "game/actions.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "kingdom/kingdom.h"

/// The city with a thousand soldiers, in an open land that is empty but for what a test puts there.
class Meadow : public City {
  public:
    const HeroId hero = state.heroes.begin()->first;

    Meadow() {
        state.settle_on(std::make_unique<Kingdom>(7, 600, 2));
        state.home_cell = {200, 60};  // no water, nor any ridge, for 50 cells around
        state.buildings["town_hall"] = 8;
        state.troops = {{FOOT, 1000}};
        for (const Hero* const other : data().race_heroes(state.race)) state.heroes[other->id];
        state.touch();
        rules::tick(state);
    }

    Vec2 beside_home(double x, double y) const { return state.home_pos() + Vec2{x, y}; }

    Id put(
        ObjectKind kind, Vec2 at, std::function<void(MapObject&)> shape = [](MapObject&) {}) {
        MapObject object{.id = Id("x" + std::to_string(++objects_)), .kind = kind, .x = at.x, .y = at.y};
        shape(object);
        const Id id = object.id;
        state.kingdom->objects.put(std::move(object));
        return id;
    }
    const MapObject& object(Id id) const { return *state.kingdom->objects.find(id); }

    /// Sends some foot soldiers, and answers their march.
    Id send(const MarchTarget& target, MarchKind kind, double soldiers = 300, OrderPoint to = {}) {
        const ActionResult sent =
            action::send_march(state, target, Army{{FOOT, soldiers}}, OrNone<HeroId>(hero), kind, to);
        EXPECT_TRUE(sent) << sent.text;
        return sent ? state.marches.back().id : Id();
    }
    March& march(Id id) { return *rules::march_by_id(state, id); }

    /// Plays on until just after a march has arrived.
    void arrive(Id id) { play(static_cast<double>(march(id).arrive - state.now())); }

    static constexpr Troop FOOT{TroopType::infantry, 1};

  private:
    int objects_ = 0;
};
