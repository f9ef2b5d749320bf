/*
 * Checks what happens to a march when the gate on its way passes to another alliance. A small
 * kingdom is built with one march that leads straight through a gate; the gate changes hands while
 * time is played, and the march has to halt before it and say so once. A second test asks the
 * geometry directly whether a way crosses the ridge at a gate or merely comes near it.
 */
#include "game/march/gate_stops.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/march/marches.h"
#include "kingdom/gates.h"
#include "nav/nav_grid.h"

namespace {

/// A march of the alliance "a" on its way through the gate of its land.
class Passage : public City {
  public:
    // The grid is built from the kingdom, and members are made in the order of their declaration,
    // so the kingdom has to stay above it.
    Kingdom kingdom{7, 600, 2};
    NavGrid grid{kingdom};
    Id gate;

    Passage() {
        for (MapObject& each : gates::make(kingdom.terrain())) {
            // The id must be read before the object is moved away in the next line. If several
            // gates are of this kind, the last one is kept.
            if (gates::kind_of(each) == GateKind::pass1) gate = each.id;
            kingdom.objects.put(std::move(each));
        }
        state.mode = GameState::Mode::deciding;
        state.settle_on(kingdom, grid);
        state.alliance = "a";
        hold("a");
        const Vec2 at = kingdom.objects.find(gate)->at();
        const Vec2 inwards = (kingdom.center() - at).normalised();
        // The way runs from 30 cells outside the gate to 30 inside, 60 cells for the 600 seconds
        // given below.
        const std::vector<Vec2> way{at - inwards * 30, at + inwards * 30};
        state.home_cell = way.front();
        state.marches = {{.id = "m1",
                          .kind = MarchKind::move,
                          .troops = {{{TroopType::infantry, 1}, 100}},
                          .from = way.front(),
                          .to = way.back(),
                          .path = way,
                          .start = state.now(),
                          .arrive = state.now() + 600}};
        state.touch();
        play(1);
    }

    void hold(Id alliance) {
        kingdom.objects.change(gate, [=](MapObject& object) { object.alliance = alliance; });
        state.due = 0;
    }
};

}  // namespace

TEST(GateStops, a_march_stops_before_a_gate_that_has_shut) {
    struct Case {
        double waited;
        double from_gate;  ///< where it ends up
        const char* text;
    };
    // The first march is still far off and gets a new end 3.5 cells before the gate. The second is
    // already nearer than that and halts at once, which is why its text speaks of the past.
    const Case cases[] = {{50, 3.5, "Врата Предела закрыты для вас · отряд встанет у прохода"},
                          {268, 2.6, "Врата Предела закрыты для вас · отряд встал у прохода"}};
    for (const Case& it : cases) {
        Passage passage;
        passage.play(it.waited);
        EXPECT_EQ(passage.news().size(), 0U);
        passage.hold("b");
        passage.play(1);
        EXPECT_EQ(passage.news(), std::vector<std::string>{it.text});
        // 900 seconds exceed the 600 of the whole way, so the march has certainly come to rest.
        passage.play(900);
        const March& march = passage.state.marches.at(0);
        EXPECT_EQ(march.phase, MarchPhase::idle);
        EXPECT_NEAR(march.to.distance(passage.kingdom.objects.find(passage.gate)->at()), it.from_gate, 0.1);
    }
}

TEST(GateStops, who_only_passes_by_goes_on) {
    Zones zones;
    zones.center = {100, 100};
    std::vector<Vec2> corners;
    for (int i = 0; i < 8; ++i) corners.push_back(Vec2::at_angle(i * math::TAU / 8) * 50);
    zones.ridge = Ring(corners);
    const Vec2 gate{150, 100};
    // The gate is at x = 150 on the ridge. The first way goes inside and meets the circle of 2.5
    // around the gate at 152.5; the second comes within 2 cells of it but turns back outside.
    const std::vector<Vec2> through{{180, 100}, {130, 100}}, past{{155, 80}, {152, 100}, {155, 120}};
    const auto cross = rules::gate_cross(through, gate, 2.5, zones);
    ASSERT_TRUE(cross);
    EXPECT_NEAR(cross->at.x, 152.5, 1e-9);
    EXPECT_FALSE(rules::gate_cross(past, gate, 2.5, zones));
}
