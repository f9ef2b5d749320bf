/*
 * Holds the looks of the races' cities as constants and hands one out by race. A look keeps its
 * colours and sizes by value, but its lists of pictures are spans into the arrays above it, so
 * these arrays have to live as long as the looks do; as constants of the file, both last for the
 * whole run. For the same reason a caller may keep the reference that it gets.
 */
#include "screens/city/race_look.h"

#include <array>

namespace city {

namespace {

constexpr const char* HUMAN_INNER[] = {"tree_oak", "tree_autumn", "bush"};
// Repeats are weights: in an even draw from these seven, tree_oak and tree_pine come up 2 times in
// 7 each and the others once.
constexpr const char* HUMAN_OUTER[] = {"tree_oak", "tree_pine", "tree_oak", "tree_autumn",
                                       "bush",     "tree_pine", "rock"};
constexpr const char* ELF_INNER[] = {"c_elves_tree1", "c_elves_tree2", "c_elves_bush"};
constexpr const char* ELF_OUTER[] = {"tree_oak", "c_elves_tree1", "tree_pine", "c_elves_tree2",
                                     "bush",     "tree_oak",      "rock"};
// Crystal and fir stand on both sides of the wall, while c_dwarves_ore is kept for the inside.
constexpr const char* DWARF_INNER[] = {"c_dwarves_fir", "c_dwarves_crystal", "c_dwarves_ore"};
constexpr const char* DWARF_OUTER[] = {"tree_pine",         "rock",     "c_dwarves_fir", "tree_pine", "rock",
                                       "c_dwarves_crystal", "tree_pine"};
constexpr const char* ORC_INNER[] = {"c_orcs_deadtree", "c_orcs_thorn", "c_orcs_bones"};
constexpr const char* ORC_OUTER[] = {"tree_pine",    "c_orcs_deadtree", "rock", "tree_pine",
                                     "c_orcs_thorn", "tree_autumn",     "rock"};

constexpr RaceLook HUMANS{.ground = "t_city_grass",
                          .plaza_tint = WHITE,
                          .light = {0.95F, 1.0F, 0.7F, 0.1F},
                          .dark = {0.1F, 0.25F, 0.05F, 0.12F},
                          .flag = Colour::hex("2f63d8"),
                          .tower_scale = 0.62,
                          .inner = HUMAN_INNER,
                          .outer = HUMAN_OUTER};
constexpr RaceLook ELVES{.ground = "t_city_elves",
                         .plaza_tint = {0.92F, 1.05F, 0.95F},
                         .light = {0.7F, 1.0F, 0.75F, 0.12F},
                         .dark = {0.0F, 0.2F, 0.1F, 0.16F},
                         .flag = Colour::hex("3fae5a"),
                         .tower_scale = 0.62,
                         .inner = ELF_INNER,
                         .outer = ELF_OUTER};
// The tower scale works on the picture's own pixels: 100 of them stand 48 high here and 62 for the
// other races.
constexpr RaceLook DWARVES{.ground = "t_city_dwarves",
                           .plaza_tint = {0.78F, 0.74F, 0.7F},
                           .light = {1.0F, 0.82F, 0.5F, 0.12F},
                           .dark = {0.1F, 0.1F, 0.12F, 0.18F},
                           .flag = Colour::hex("d9822b"),
                           .tower_scale = 0.48,
                           .inner = DWARF_INNER,
                           .outer = DWARF_OUTER};
constexpr RaceLook ORCS{.ground = "t_city_orcs",
                        .plaza_tint = {0.82F, 0.62F, 0.5F},
                        .light = {1.0F, 0.6F, 0.25F, 0.14F},
                        .dark = {0.15F, 0.05F, 0.02F, 0.2F},
                        .flag = Colour::hex("c8322a"),
                        .tower_scale = 0.62,
                        .inner = ORC_INNER,
                        .outer = ORC_OUTER};

}  // namespace

// Humans double as the default, so a race without a case here still gets a complete look.
const RaceLook& look_of(Race race) {
    switch (race) {
        case Race::elves:
            return ELVES;
        case Race::dwarves:
            return DWARVES;
        case Race::orcs:
            return ORCS;
        default:
            return HUMANS;
    }
}

}  // namespace city
