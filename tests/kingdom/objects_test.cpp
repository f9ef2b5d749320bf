/*
 * Exercises the list of map objects: searching by place and kind, following changes, learning when
 * time changes an object, and saving. Objects are put in, altered through change and removed by
 * id, and the tests check that what the list derives from them keeps up, such as answers by place,
 * the next due second and the version of the obstacles. Searches by place or kind answer in the
 * order of the list, the question of what is due in the order of time.
 */
#include "kingdom/objects.h"

#include <gtest/gtest.h>

namespace {

MapObject object(const char* id, ObjectKind kind, double x, double y) {
    MapObject made;
    made.id = id;
    made.kind = kind;
    made.x = x;
    made.y = y;
    return made;
}

// Takes ids, pointers or whole objects; the branch is chosen while compiling, since item.id would
// not compile for a pointer. A space follows each id, the last one too.
std::string ids(const auto& list) {
    std::string text;
    for (const auto& item : list) {
        if constexpr (std::is_same_v<std::decay_t<decltype(item)>, Id>)
            text += std::string(item.text()) + " ";
        else if constexpr (std::is_pointer_v<std::decay_t<decltype(item)>>)
            text += std::string(item->id.text()) + " ";
        else
            text += std::string(item.id.text()) + " ";
    }
    return text;
}

TEST(MapObjects, finds_what_is_near_in_the_order_of_the_list) {
    MapObjects objects;
    objects.put(object("k1", ObjectKind::camp, 40, 10));
    objects.put(object("k2", ObjectKind::mana, 10, 10));
    objects.put(object("k3", ObjectKind::camp, 13, 14));
    objects.put(object("k4", ObjectKind::camp, -20, 10));
    // k3 lies 3 cells across and 4 down, so exactly 5 away; the edge of the circle counts.
    EXPECT_EQ(ids(objects.near({10, 10}, 5)), "k2 k3 ");
    EXPECT_EQ(ids(objects.near({10, 10}, 4.99)), "k2 ");
    EXPECT_EQ(ids(objects.near({10, 10}, 30)), "k1 k2 k3 k4 ");
    EXPECT_EQ(ids(objects.near({10, 10}, 1e300)), "k1 k2 k3 k4 ");
    for (int i = 0; i < 99; ++i)
        objects.put(object(("f" + std::to_string(i)).c_str(), ObjectKind::flag, 900, i));
    EXPECT_EQ(ids(objects.near({10, 10}, 30)), "k1 k2 k3 k4 ");
    EXPECT_EQ(ids(objects.of(ObjectKind::camp)), "k1 k3 k4 ");

    // Moving k1 onto the point asked for shows that the search follows a change of place.
    objects.change("k1", [](MapObject& camp) { camp.x = 10; });
    EXPECT_TRUE(objects.remove("k2"));
    EXPECT_FALSE(objects.remove("k2"));
    EXPECT_EQ(ids(objects.near({10, 10}, 5)), "k1 k3 ");
    EXPECT_EQ(ids(objects).substr(0, 9), "k1 k3 k4 ");
    EXPECT_EQ(objects.find("k2"), nullptr);
}

TEST(MapObjects, visits_the_same_as_looking_at_all) {
    MapObjects objects;
    std::uint32_t draw = 1;
    const auto any = [&draw](int from, int to) {
        // The shift leaves 24 bits, so the number stays positive as an int and the remainder
        // cannot be negative; from can come up, to cannot.
        return from + static_cast<int>((draw = draw * 1664525 + 1013904223) >> 8) % (to - from);
    };
    for (int i = 0; i < 2000; ++i)
        objects.put(
            object(("v" + std::to_string(i)).c_str(), ObjectKind::camp, any(-50, 1500), any(0, 1300)));
    for (int i = 0; i < 300; ++i) {
        const Vec2 a{1.0 * any(-99, 1500), 1.0 * any(-99, 1400)},
            b{1.0 * any(-99, 1500), 1.0 * any(-99, 1400)};
        const double reach = any(0, 60);
        int in_box = 0, on_line = 0;
        for (const MapObject& o : objects) {
            const Rect box = Rect::around(a, b);
            in_box += o.x >= box.left && o.x <= box.right && o.y >= box.top && o.y <= box.bottom;
            on_line += geometry::segment_distance(o.at(), a, b) <= reach;
        }
        // The visits count down what the full scan counted up: an object missed leaves a number
        // above 0, one visited twice pushes it below.
        objects.visit(Rect::around(a, b), [&](const MapObject&) { --in_box; });
        objects.visit(a, b, reach, [&](const MapObject&) { --on_line; });
        EXPECT_EQ(in_box, 0);
        EXPECT_EQ(on_line, 0);
    }
    int seen = 0;
    // A callback that returns true ends the visit, here at the third object, and visit then
    // returns true as well.
    EXPECT_TRUE(objects.visit({0, 0, 1200, 1200}, [&](const MapObject&) { return ++seen == 3; }));
    EXPECT_EQ(seen, 3);
}

TEST(MapObjects, every_reader_follows_from_its_own_place) {
    MapObjects objects;
    objects.put(object("k1", ObjectKind::camp, 1, 1));
    // Each reader keeps its own number, which changes_since moves on; 0 means that nothing has
    // been read yet.
    std::uint64_t early = 0, late = 0;
    EXPECT_TRUE(objects.changes_since(early).all);
    objects.put(object("k2", ObjectKind::camp, 1, 1));
    objects.change("k1", [](MapObject& camp) { camp.level = 2; });
    objects.remove("k2");
    EXPECT_TRUE(objects.changes_since(late).all);
    // k2 was put and removed in between, and is still named, once.
    EXPECT_EQ(ids(objects.changes_since(early).ids), "k1 k2 ");
    EXPECT_EQ(ids(objects.changes_since(late).ids), "");

    // These are more changes than the list keeps, and a reader that far behind is told to take all
    // anew.
    for (int i = 0; i < 20000; ++i) objects.change("k1", [](MapObject& camp) { ++camp.level; });
    EXPECT_TRUE(objects.changes_since(early).all);
    objects.clear();
    EXPECT_TRUE(objects.changes_since(late).all);
    EXPECT_FALSE(objects.changes_since(early).ids.size());
}

TEST(MapObjects, tells_when_time_changes_an_object) {
    MapObjects objects;
    objects.put(object("k1", ObjectKind::camp, 1, 1));
    objects.put(object("k2", ObjectKind::node, 9, 1));
    EXPECT_EQ(objects.next_due(0), NEVER);
    objects.change("k1", [](MapObject& camp) { camp.alive = false, camp.respawn_at = 500; });
    objects.change("k2", [](MapObject& node) { node.left = 0.4, node.respawn_at = 300; });
    EXPECT_EQ(objects.next_due(0), 300);
    // The second asked about is itself left out, so 300 is followed by 500. In the same way due
    // leaves out the start of its span but takes in the end.
    EXPECT_EQ(objects.next_due(300), 500);
    EXPECT_EQ(ids(objects.due(299, 500)), "k2 k1 ");
    EXPECT_EQ(ids(objects.due(300, 499)), "");
    // k2 still has respawn_at = 300, but a node with plenty left waits for nothing.
    objects.change("k2", [](MapObject& node) { node.left = 8000; });
    objects.remove("k1");
    EXPECT_EQ(objects.next_due(0), NEVER);
}

TEST(MapObjects, counts_changes_of_obstacles_alone) {
    MapObjects objects;
    objects.put(object("k1", ObjectKind::camp, 1, 1));
    objects.put(object("k2", ObjectKind::roam, 9, 1));
    auto version = objects.obstacles_version();
    // Compares with the version seen at the last call and stores the new one, so each call speaks
    // only of the changes since then.
    const auto grew = [&] {
        return objects.obstacles_version() != std::exchange(version, objects.obstacles_version());
    };
    objects.change("k1", [](MapObject& camp) { camp.level = 3; });
    objects.change("k2", [](MapObject& band) { band.x = 20; });
    objects.remove("k2");
    EXPECT_FALSE(grew());
    objects.change("k1", [](MapObject& camp) { camp.alive = false; });
    EXPECT_TRUE(grew());
    // The camp is down, yet its move and its removal count too.
    objects.change("k1", [](MapObject& camp) { camp.x = 3; });
    EXPECT_TRUE(grew());
    objects.remove("k1");
    EXPECT_TRUE(grew());
}

TEST(MapObjects, read_what_they_wrote) {
    MapObjects objects, read;
    MapObject gate = object("pass1_0", ObjectKind::gate, 12.25, 7);
    gate.sub = "pass1";
    gate.garrison = {{{TroopType::mage, 2}, 1500}};
    gate.donors["u1"] = gate.garrison;
    gate.zone_inside = 0;
    objects.put(gate);
    MapObject node = object("k7", ObjectKind::node, 3, 4);
    node.sub = "food";
    node.left = 0;
    objects.put(node);
    const std::string text = json::text(objects);
    // A left of 0 and a zone_inside of 0 are written, since 0 differs from unset; the gate has no
    // left and the node no zin.
    EXPECT_EQ(
        text,
        R"([{"id":"pass1_0","kind":"gate","sub":"pass1","level":1,"x":12.25,"y":7,"alive":true,)"
        R"("respawn_at":0,"zin":0,"garrison":{"mage:2":1500},"donors":{"u1":{"mage:2":1500}}},)"
        R"({"id":"k7","kind":"node","sub":"food","level":1,"x":3,"y":4,"alive":true,"respawn_at":0,"left":0}])");
    EXPECT_FALSE(json::parse(text, read));
    EXPECT_EQ(*read.find("pass1_0"), gate);
    EXPECT_EQ(json::text(read), text);
}

}  // namespace
