/*
 * Checks who is hidden by a gate and how its door is drawn. GatePassage is made from the door and
 * the points on either side of it, and tells for a place whether it is covered and in which phase
 * of the passage it lies. PaintedGate picks the picture of the door and cuts the doorway out of
 * the gate's area. Up on the map, towards smaller y, is behind the wall.
 */
#include "mapview/gate_passage.h"

#include <gtest/gtest.h>

#include "mapview/painted_gate.h"

namespace {

using Phase = GatePassage::Phase;

struct Place {
    const char* what;
    Vec2 at;  ///< seen from the door
    bool is_covered;
    Phase phase;
};

}  // namespace

TEST(GatePassage, hides_who_is_behind_its_walls_or_in_its_door) {
    const Vec2 door{50, 50}, up{50, 48}, down{50, 52};
    // The door's phase begins about 0.6 behind its middle and ends about 0.7 before it. The last
    // place shows that the phase goes by depth alone, while cover also ends at the side of the
    // wall.
    const Place places[] = {
        {"far behind the wall", {0, -20}, true, Phase::behind},
        {"just behind the door", {0, -0.61}, true, Phase::behind},
        {"in the door", {0, -0.59}, true, Phase::door},
        {"on its sill", {0, 0.65}, true, Phase::door},
        {"before it", {0, 0.75}, false, Phase::before},
        {"beside the wall", {4.6, -3}, false, Phase::behind},
    };
    // Whoever comes out and whoever goes in must get the same answers.
    for (const auto& [a, b] : {std::pair{up, down}, std::pair{down, up}}) {
        const GatePassage gate(door, a, b);
        EXPECT_FALSE(gate.is_seen_from_side());
        for (const Place& place : places) {
            SCOPED_TRACE(place.what);
            EXPECT_EQ(gate.covers(door + place.at), place.is_covered);
            EXPECT_EQ(gate.phase(door + place.at), place.phase);
        }
    }
}

TEST(GatePassage, seen_from_the_side_hides_only_who_is_in_its_door) {
    const GatePassage gate({50, 50}, {52, 50}, {48, 50});
    EXPECT_EQ(gate.forward, (Vec2{1, 0}));
    EXPECT_TRUE(gate.is_seen_from_side());
    EXPECT_TRUE(gate.covers({49.5, 50}));
    EXPECT_FALSE(gate.covers({49, 50}));
    EXPECT_FALSE(gate.covers({51, 50}));
}

TEST(PaintedGate, shows_its_door_open_as_far_as_it_is) {
    using Frame = PaintedGate::Frame;
    // With five pictures the degree of opening picks one, drawn in full.
    EXPECT_EQ(PaintedGate::door_frame(5, 0), (Frame{0, 1}));
    EXPECT_EQ(PaintedGate::door_frame(5, 0.4), (Frame{2, 1}));
    EXPECT_EQ(PaintedGate::door_frame(5, 1), (Frame{4, 1}));
    // With a single picture the door can only fade. It doesn't do so evenly: at 0.9 it still has
    // 1/6 and not 0.1.
    EXPECT_DOUBLE_EQ(PaintedGate::door_frame(1, 0.5).alpha, 0.5);
    EXPECT_NEAR(PaintedGate::door_frame(1, 0.9).alpha, 1 / 6.0, 1e-9);
    EXPECT_DOUBLE_EQ(PaintedGate::door_frame(1, 1).alpha, 0);
}

TEST(PaintedGate, covers_all_but_its_doorway) {
    const Rect area{45, 46, 55, 51};
    const auto covered = [&](const GatePassage& gate) {
        double sum = 0;
        // The areas are signed, so the pieces must all run the same way round, or they would
        // cancel each other.
        for (const std::vector<Vec2>& piece : PaintedGate::around_door(area, gate))
            sum += geometry::signed_area(piece);
        return sum;
    };
    // The area is 10 by 5, and the doorway takes 2.5 by 1.6 of it, which leaves 46.
    EXPECT_NEAR(covered(GatePassage({50, 50}, {50, 48}, {50, 52})), 50 - 2.5 * 1.6, 0.01);
    EXPECT_NEAR(covered(GatePassage({50, 50}, {48, 50}, {52, 50})), 50, 0.01)
        << "from the side there is none";
}
