/*
 * Builds a populated ring map from a seed. Gates come first, then cities and camps at random
 * places that keep clear of water and of what already stands, and the forest last, because it is
 * cut back around everything placed before. Places and forest both derive from the seed, so the
 * order of the random draws is part of the result.
 */
#pragma once

#include <string>

#include "base/noise.h"
#include "base/random.h"
#include "kingdom/gates.h"
#include "kingdom/obstacles.h"

/// A ring map on which players have settled: forest, gates, cities, and camps wherever there is room.
class Settled {
  public:
    Settled(std::int64_t seed, int size, int cities, int camps) : kingdom(seed, size, 2), random_(seed) {
        for (MapObject& gate : gates::make(kingdom.terrain())) kingdom.objects.put(std::move(gate));
        for (int i = 0; i < cities; ++i) add(ObjectKind::player, Id("p_" + std::to_string(i)), 20);
        for (int i = 0; i < camps; ++i) add(ObjectKind::camp, Id("k" + std::to_string(i)), 4.5);
        grow_forest(seed);
    }

    Kingdom kingdom;

  private:
    void add(ObjectKind kind, Id id, double room) {
        const Water& water = kingdom.terrain().water();
        const double radius = obstacles::r_of(kind), dry = radius + 2.5;
        // After 60 failed attempts the object is left out without notice, so a crowded map may
        // hold fewer cities or camps than were asked for.
        for (int attempt = 0; attempt < 60; ++attempt) {
            const int x = random_.whole(8, kingdom.size() - 9);
            const int y = random_.whole(8, kingdom.size() - 9);
            const Vec2 p{1.0 * x, 1.0 * y};
            const auto is_near = [=](const MapObject& other) {
                // The full room of 20 counts between two cities. From a gate a new city needs only
                // 4.5.
                return other.at().distance(p) <
                       (other.kind == ObjectKind::player ? std::max(room, 7.0) : 4.5);
            };
            if (water.river_dist(p, dry) < dry || !water.bridge_ok(p, radius) ||
                kingdom.objects.visit(Rect::around(p, p).grown(room), is_near))
                continue;
            MapObject object;
            object.id = id, object.kind = kind, object.x = x, object.y = y;
            kingdom.objects.put(std::move(object));
            return;
        }
    }

    void grow_forest(std::int64_t seed) {
        // One more than the size, so that coordinates from 0 up to the size itself have an entry.
        const int w = kingdom.size() + 1;
        const auto place = [w](int x, int y) { return static_cast<std::size_t>(y * w + x); };
        FieldMask forest;
        forest.w = w;
        // Row w is the first beyond the mask, so place(0, w) is w * w, the number of entries.
        forest.decor.resize(place(0, w)), forest.reach.resize(place(0, w), 1);
        const Noise noise{.seed = seed, .frequency = 0.025, .octaves = 4};
        for (int y = 0; y < w; ++y)
            for (int x = 0; x < w; ++x)
                if (noise.at(x, y) > 0.25) forest.decor[place(x, y)] = FieldMask::FOREST;
        // Clears a square of 2 * reach + 1 places a side, cut off at the border of the mask: 15
        // for a city, 7 for other objects, 11 for a bridge. It has to run after the noise, which
        // would otherwise plant trees there again.
        const auto clear = [&](Vec2 p, int reach) {
            for (int y = -reach; y <= reach; ++y)
                for (int x = -reach; x <= reach; ++x)
                    if (const Vec2 q = p.rounded() + Vec2{1.0 * x, 1.0 * y};
                        q.x >= 0 && q.y >= 0 && q.x < w && q.y < w)
                        forest.decor[place(math::to_int(q.x), math::to_int(q.y))] = FieldMask::FIELD;
        };
        for (const MapObject& object : kingdom.objects)
            clear(object.at(), object.kind == ObjectKind::player ? 7 : 3);
        for (const WaterLine& line : kingdom.terrain().lines())
            for (const Bridge& bridge : line.bridges) clear(bridge.p, 5);
        kingdom.adopt_forest(std::move(forest));
    }

    Random random_;
};
