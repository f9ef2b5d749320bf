#include "mapview/pictures.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>
#include <vector>

#include "base/clock.h"
#include "engine/graphics_memory.h"
#include "kit/picture_detail.h"
#include "kit/sprites.h"

namespace {

constexpr std::string_view NAMES[] = {
    // What most maps show comes first.
    "forest_a", "forest_b", "forest_c", "mountain_a", "mountain_b", "mountain_c", "mountain", "goblin_camp1",
    "goblin_camp2", "undead_crypt", "mana_spring", "node_food", "node_wood", "node_stone", "node_gold",
    "ruins", "goblin_band", "ai_raider", "ai_forge", "ai_capital", "troll_0", "golem_0", "dragon_lair",
    "rock_ochre", "dry_shrub", "dry_tuft", "outcrop", "dead_tree", "reeds", "wet_stones", "bridge_tower",
    "gate_pass", "gate_throne", "flag", "afort", "afort_burn", "shrine", "altar", "troll", "golem",
    "army_humans", "army_elves", "army_dwarves", "army_orcs",
    // Behemoths in a fight.
    "troll_1", "troll_2", "golem_1", "golem_2", "dragon_0", "dragon_1", "dragon_2"};

std::string path_of(std::string_view name) { return fmt::format("assets/sprites/map/m_{}.png", name); }

std::vector<Texture> all() {
    std::vector<Texture> pictures;
    for (const std::string_view name : NAMES)
        pictures.push_back(UI::tex(path_of(name), Texture::When::LATER));
    for (const Race race : RACE_KEYS) pictures.push_back(town_picture(race));
    std::ranges::reverse(pictures);
    return pictures;
}

}  // namespace

bool map_pictures::ready() {
    constexpr double WORK = 0.0005;  // seconds; most of them are there already
    static std::vector<Texture>& waiting = *new std::vector<Texture>(all());
    for (const double end = clocks::steady() + WORK; !waiting.empty() && clocks::steady() < end;) {
        if (waiting.back().state() == Texture::State::LOADING) return false;
        waiting.back().prepare();
        waiting.pop_back();
    }
    return waiting.empty();
}

Texture town_picture(Race race) {
    constexpr double SHARE = 0.5;
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static auto& known = *new std::map<Race, Texture>;
    const auto [town, is_new] = known.try_emplace(race);
    if (is_new) {
        const std::string path = fmt::format("assets/sprites/buildings/b_{}_town_hall.png", name_of(race));
        town->second = graphics_memory::load(path, Texture::When::LATER, SHARE * picture_detail::of(path));
    }
    return town->second;
}

Texture map_picture(std::string_view name) {
    return map_pictures::hidden ? Texture() : UI::tex(path_of(name), Texture::When::LATER);
}
