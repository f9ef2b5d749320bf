#pragma once

#include "content/tables.h"
#include "kingdom/settled_kingdom.h"
#include "tests/kingdom/tables.h"

/// The tables, changed so that a map of 360 cells lives as a large one does.
class SmallWorld : public testing::Test {
  protected:
    static constexpr int SIDE = 360;

    SmallWorld() {
        auto tables = Tables::read("data");
        RingTable& rings = tables->world.rings;
        rings.field.on_size = rings.spawn.min_size = SIDE;
        rings.spawn.cell = 60;
        int camps = 30;
        for (SpawnZone& zone : rings.spawn.zones) {
            zone.camp = camps, zone.node = camps / 2, zone.mana = zone.ruins = zone.rally = 1;
            camps /= 3;
        }
        use_data(std::make_unique<Data>(std::move(tables)));
    }
    ~SmallWorld() override { use_data(Data::load("data")); }
};
