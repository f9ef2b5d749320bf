/*
 * Checks where holy sites stand, what they give their alliance and what a player sees of them. The
 * fixture makes the sites for one kingdom and puts them into its objects; hold then gives a site
 * to alliance "a" with a known garrison, so that the sums can be checked.
 */
#include "kingdom/holy.h"

#include <gtest/gtest.h>

#include "tests/kingdom/tables.h"

namespace {

class HolySites : public testing::Test {
  protected:
    HolySites() {
        for (MapObject& site : holy::make(kingdom.terrain(), 7, kingdom.objects, nullptr))
            kingdom.objects.put(std::move(site));
    }
    MapObject& hold(const char* site, Bonuses bonus) {
        // One object serves all calls: the reference shows the site held last, so a test that
        // needs it for longer copies it.
        static MapObject held;
        kingdom.objects.change(site, [&](MapObject& object) {
            object.alliance = "a", object.tag = "AAA", object.bonus = std::move(bonus);
            object.garrison = {{{TroopType::mage, 2}, 100}, {{TroopType::archer, 1}, 20.5}};
            object.donors["me"] = {{{TroopType::mage, 2}, 100}};
            held = object;
        });
        return held;
    }

    Kingdom kingdom{7, 600, 2};
};

TEST_F(HolySites, stand_in_each_land) {
    const Zones& zones = kingdom.terrain().zones;
    const auto& sites = kingdom.objects.of(ObjectKind::holy);
    ASSERT_EQ(sites.size(), 8u);
    for (const MapObject* site : sites) {
        EXPECT_EQ(zones.zone_of(site->at()), site->zone);
        // Only the sites of the lands carry the race of their sector; the others must stand where
        // no race rules.
        EXPECT_EQ(zones.sector_of(site->at()), site->sub == "land" ? site->race : Race::none);
        EXPECT_GT(army_size(site->garrison), 1000);
        EXPECT_FALSE(site->bonus.empty());
    }
    EXPECT_EQ(kingdom.objects.find("holy_land_elves")->name, "Святилище «Серебряный бор»");
    EXPECT_EQ(kingdom.objects.find("holy_altar_orcs")->name, "Алтарь Костра");
}

TEST_F(HolySites, help_their_alliance) {
    hold("holy_land_elves", {{Bonus::gather, 0.05}, {Bonus::loot, 0.02}});
    const MapObject site = hold("holy_altar_elves", {{Bonus::gather, 0.075}});
    // Equal bonuses do not add up, the larger one counts: 0.05 and 0.075 for gathering give 0.075.
    EXPECT_EQ(holy::buffs_for(kingdom, "a"), (Bonuses{{Bonus::gather, 0.075}, {Bonus::loot, 0.02}}));
    EXPECT_TRUE(holy::buffs_for(kingdom, "b").empty());
    EXPECT_TRUE(holy::buffs_for(kingdom, {}).empty()) << "the others belong to nobody";

    const HolyStatus status = holy::view(site, "a", "me");
    EXPECT_TRUE(status.own);
    // 100 and 20.5 make 120.5, shown as 120.
    EXPECT_EQ(status.garrison_n, 120);
    EXPECT_EQ(status.mine, 100);
    EXPECT_EQ(status.btext, "скорость сбора +7.5 %");
    EXPECT_EQ(holy::btext({{Bonus::all_atk, 0.05}, {Bonus::loot, 0.021}}),
              "атака всех войск +5 %, добыча в боях +2.1 %");
    EXPECT_FALSE(holy::view(site, {}, "me").own);
}

}  // namespace
