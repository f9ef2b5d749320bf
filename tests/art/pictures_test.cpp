#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "base/files.h"
#include "base/picture.h"

// The program pins, taps, burns and smokes pictures at fixed places. Here stands what it relies on.
// Places are fractions of a picture's width and height, from its left upper corner.

namespace {

constexpr int CLEAR_MARGIN = 2;
constexpr int OPAQUE = 128;

struct Place {
    double column, row;
};

/// The smallest rectangle that holds all that is not clear.
struct Bounds {
    int left, top, right, bottom;
};

bool solid(const Picture& picture, Place place) {
    return picture
               .at(static_cast<int>(place.column * picture.width()),
                   static_cast<int>(place.row * picture.height()))
               .a >= OPAQUE;
}

Bounds bounds(const Picture& picture) {
    Bounds found{picture.width(), picture.height(), -1, -1};
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (picture.at(x, y).a > 0) {
                found = {std::min(found.left, x), std::min(found.top, y), std::max(found.right, x), y};
            }
        }
    }
    return found;
}

/// Says what is wrong with a picture; empty when nothing is.
using Check = std::function<std::string(const Picture&)>;

std::string near(const char* what, double value, double wanted, double tolerance) {
    return std::abs(value - wanted) <= tolerance
               ? ""
               : fmt::format("{} is at {:.3f}, not {:.3f}", what, value, wanted);
}

Check solid_at(std::vector<Place> places) {
    return [places](const Picture& picture) {
        for (const Place place : places) {
            if (!solid(picture, place))
                return fmt::format("not solid at ({:.2f}, {:.2f})", place.column, place.row);
        }
        return std::string();
    };
}

Check clear_at(std::vector<Place> places) {
    return [places](const Picture& picture) {
        for (const Place place : places) {
            if (solid(picture, place))
                return fmt::format("not clear at ({:.2f}, {:.2f})", place.column, place.row);
        }
        return std::string();
    };
}

std::vector<Place> line(Place from, Place to) {
    std::vector<Place> places;
    for (int i = 0; i <= 20; ++i) {
        places.push_back(
            {std::lerp(from.column, to.column, i / 20.0), std::lerp(from.row, to.row, i / 20.0)});
    }
    return places;
}

/// Fire on a building finds a place when one of these lines is solid.
std::string can_burn(const Picture& picture) {
    const std::pair<Place, Place> lines[] = {{{0.38, 0.42}, {0.62, 0.42}},
                                             {{0.38, 0.60}, {0.62, 0.60}},
                                             {{0.29, 0.50}, {0.51, 0.50}},
                                             {{0.49, 0.50}, {0.71, 0.50}}};
    const bool found = std::any_of(std::begin(lines), std::end(lines), [&](const auto& ends) {
        return solid_at(line(ends.first, ends.second))(picture).empty();
    });
    return found ? "" : "no solid line to burn on";
}

/// A burning town on the map has up to three fires, each on a solid line.
std::string can_burn_as_a_town(const Picture& picture) {
    const std::pair<Place, double> fires[] = {{{0.30, 0.62}, 0.24}, {{0.64, 0.58}, 0.20},
                                              {{0.50, 0.42}, 0.16}, {{0.40, 0.72}, 0.18},
                                              {{0.60, 0.70}, 0.18}, {{0.50, 0.60}, 0.20}};
    for (const auto& [place, width] : fires) {
        const Place left{place.column - 0.4 * width, place.row}, right{place.column + 0.4 * width, place.row};
        if (std::string problem = solid_at(line(left, right))(picture); !problem.empty()) return problem;
    }
    return "";
}

/// A building fills its ground diamond, whose front corner lies on row 0.94, and reaches up to row 0.05.
/// Taps beside the diamond belong to what stands behind.
std::string stands_on_plot(const Picture& picture) {
    const Bounds edge = bounds(picture);
    const double height = picture.height();
    const double front = 0.94 * height;
    const double slack = picture.width() / 170.0;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const double ground = front - std::abs(x + 0.5 - picture.width() / 2.0) / 2;
            if (y > ground + slack && picture.at(x, y).a >= OPAQUE)
                return fmt::format("({}, {}) lies outside the plot", x, y);
        }
    }
    for (const std::string& problem :
         {near("the top", edge.top / height, 0.05, 0.012),
          near("the front corner", edge.bottom / height, 0.94, 0.01),
          near("the left corner", edge.left, CLEAR_MARGIN, slack),
          near("the right corner", picture.width() - 1 - edge.right, CLEAR_MARGIN, slack)}) {
        if (!problem.empty()) return problem;
    }
    return "";
}

/// The pole of the flag starts 20 pixels below the top edge.
std::string pointed_top(const Picture& picture) {
    const Bounds edge = bounds(picture);
    int left = picture.width(), right = 0;
    for (int x = 0; x < picture.width(); ++x) {
        if (picture.at(x, edge.top + 2).a >= OPAQUE) {
            left = std::min(left, x);
            right = x;
        }
    }
    const std::string problem = near("the tip", edge.top, 20, 4);
    return problem.empty() ? near("the tip's column", (left + right) / 2.0 / picture.width(), 0.5, 0.02)
                           : problem;
}

std::string stands(const Picture& picture) {
    return near("the sole", bounds(picture).bottom / double(picture.height()), 0.945, 0.025);
}

std::string upright(const Picture& picture) {
    return near("the head", bounds(picture).top / double(picture.height()), 0.08, 0.06);
}

/// A thing on the map stands on row 0.86; its front edge ends above row 0.96.
std::string stands_on_map(const Picture& picture) {
    const Bounds edge = bounds(picture);
    const double bottom = edge.bottom / double(picture.height());
    if (bottom > 0.96) return fmt::format("its front edge is at {:.3f}", bottom);
    return solid_at({{0.50, 0.86}})(picture);
}

const Check on_both_feet = solid_at({{0.33, 0.88}, {0.65, 0.88}});

struct Rule {
    std::string name;   // "<race>" stands for each people; only the humans' pictures must exist
    int width, height;  // 0: free
    std::vector<Check> checks;
};

const std::vector<Rule> RULES = {
    {"buildings/b_<race>_town_hall",
     1024,
     1024,
     {stands_on_plot, can_burn_as_a_town, solid_at({{0.46, 0.13}, {0.02, 0.67}, {0.98, 0.67}})}},
    {"buildings/b_<race>_farm", 512, 0, {stands_on_plot, can_burn, solid_at({{0.68, 0.225}})}},
    {"buildings/b_<race>_sawmill", 512, 0, {stands_on_plot, solid_at({{0.40, 0.185}})}},
    {"buildings/b_<race>_quarry", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_mine", 512, 0, {stands_on_plot, solid_at({{0.62, 0.205}})}},
    {"buildings/b_<race>_market", 512, 0, {stands_on_plot, can_burn}},
    {"buildings/b_<race>_academy", 512, 0, {stands_on_plot, can_burn}},
    {"buildings/b_<race>_barracks", 512, 0, {stands_on_plot, can_burn, solid_at({{0.70, 0.255}})}},
    {"buildings/b_<race>_stable", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_archery", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_hospital", 512, 0, {stands_on_plot, solid_at({{0.35, 0.255}})}},
    {"buildings/b_<race>_embassy", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_mage_tower", 512, 0, {stands_on_plot, can_burn, solid_at({{0.50, 0.06}})}},
    {"buildings/b_<race>_aerie", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_watchtower", 512, 0, {stands_on_plot}},
    {"buildings/b_<race>_wall", 512, 0, {stands_on_plot}},
    // Guards stand on the walkway, in the middle of a piece.
    {"city/wall_<race>_a",
     256,
     320,
     {solid_at({{0.50, 0.30}, {0.50, 0.78}}), clear_at({{0.15, 0.30}, {0.85, 0.90}})}},
    {"city/wall_<race>_b",
     256,
     320,
     {solid_at({{0.50, 0.30}, {0.50, 0.78}}), clear_at({{0.85, 0.30}, {0.15, 0.90}})}},
    {"city/tower_<race>", 0, 0, {pointed_top, solid_at({{0.50, 0.50}})}},
    // The road leads through the opening; the walls reach the towers on both sides.
    {"city/gate_<race>",
     400,
     360,
     {clear_at(line({0.38, 0.92}, {0.62, 0.92})), solid_at({{0.14, 0.60}, {0.86, 0.60}})}},
    {"city/plaza", 1024, 523, {solid_at({{0.02, 0.50}, {0.98, 0.50}, {0.50, 0.03}, {0.50, 0.97}})}},
    {"city/tree_oak", 0, 0, {solid_at({{0.50, 0.95}})}},
    {"city/tree_pine", 0, 0, {solid_at({{0.50, 0.95}})}},
    {"city/tree_autumn", 0, 0, {solid_at({{0.50, 0.95}})}},
    {"city/bush", 200, 160, {solid_at({{0.50, 0.80}})}},
    {"city/rock", 0, 0, {solid_at({{0.50, 0.90}})}},
    {"city/d_<race>_fence", 0, 0, {}},
    {"city/d_<race>_store", 0, 0, {}},
    {"city/d_<race>_bed", 0, 0, {}},
    {"city/d_<race>_cart", 200, 190, {}},
    {"city/d_<race>_tent", 0, 0, {}},
    {"city/d_<race>_fire", 0, 0, {}},
    {"city/d_<race>_pile", 0, 0, {}},
    {"city/d_<race>_banner", 0, 0, {}},
    {"units/u_<race>_infantry", 128, 128, {stands, upright}},
    {"units/u_<race>_cavalry", 128, 128, {stands, upright}},
    {"units/u_<race>_archer", 128, 128, {stands, upright}},
    {"units/u_<race>_mage", 128, 128, {stands, upright}},
    {"units/u_<race>_flying", 128, 128, {stands}},
    {"units/u_<race>_siege", 128, 128, {stands}},
    {"map/m_goblin_camp1", 320, 320, {stands_on_map}},
    {"map/m_goblin_camp2", 320, 320, {stands_on_map}},
    {"map/m_undead_crypt", 320, 320, {stands_on_map}},
    {"map/m_mana_spring", 320, 320, {stands_on_map}},
    {"map/m_node_food", 320, 320, {stands_on_map}},
    {"map/m_node_wood", 320, 320, {stands_on_map}},
    {"map/m_node_stone", 320, 320, {stands_on_map}},
    {"map/m_node_gold", 320, 320, {stands_on_map}},
    {"map/m_ruins", 320, 320, {stands_on_map}},
    {"map/m_forest", 320, 320, {stands_on_map}},
    {"map/m_mountain", 384, 384, {stands_on_map}},
    {"map/m_outcrop", 0, 192, {}},
    // An army walks over the sill, and the holder's flag stands on the roof.
    {"map/m_gate_pass", 640, 344, {solid_at({{0.50, 0.80}, {0.50, 0.22}})}},
    {"map/m_gate_throne", 640, 344, {solid_at({{0.50, 0.80}, {0.50, 0.22}})}},
    {"map/m_ai_raider", 512, 512, {stands_on_map}},
    {"map/m_ai_forge", 512, 512, {stands_on_map}},
    {"map/m_ai_capital", 512, 512, {stands_on_map}},
    {"map/m_dragon_lair", 512, 512, {stands_on_map}},
    {"map/m_goblin_band", 176, 171, {}},
    {"map/m_army_<race>", 192, 192, {}},
    // Dust rises where the feet stand, in every pose.
    {"map/m_troll_0", 512, 512, {on_both_feet}},
    {"map/m_troll_1", 512, 512, {on_both_feet}},
    {"map/m_troll_2", 512, 512, {on_both_feet}},
    {"map/m_golem_0", 512, 512, {on_both_feet}},
    {"map/m_golem_1", 512, 512, {on_both_feet}},
    {"map/m_golem_2", 512, 512, {on_both_feet}},
    // The flame starts at the dragon's mouth.
    {"map/m_dragon_0", 512, 512, {solid_at({{0.50, 0.57}})}},
    {"map/m_dragon_1", 512, 512, {solid_at({{0.50, 0.57}})}},
    {"map/m_dragon_2", 512, 512, {solid_at({{0.50, 0.57}})}},
};

bool is_opaque(const Picture& picture) {
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.at(x, y).a < 255) return false;
    return true;
}

/// What is cut out touches no side: there it would look chopped off.
std::string stays_inside(const Picture& picture) {
    if (is_opaque(picture)) return "";
    const Bounds edge = bounds(picture);
    const int margin =
        std::min({edge.left, edge.top, picture.width() - 1 - edge.right, picture.height() - 1 - edge.bottom});
    return margin >= CLEAR_MARGIN ? "" : fmt::format("only {} clear pixels at a side", margin);
}

/// Its colours stand in a palette, which makes the file three times smaller.
bool is_packed(const std::string& path) {
    constexpr std::size_t COLOUR_TYPE = 25;
    constexpr char PALETTE = 3;
    return files::read(path).at(COLOUR_TYPE) == PALETTE;
}

std::string problem(const Picture& picture, const Rule& rule) {
    if (rule.width != 0 && picture.width() != rule.width) return fmt::format("{} wide", picture.width());
    if (rule.height != 0 && picture.height() != rule.height) return fmt::format("{} high", picture.height());
    for (const Check& check : rule.checks) {
        if (const std::string found = check(picture); !found.empty()) return found;
    }
    return "";
}

TEST(Pictures, are_what_the_program_relies_on) {
    for (const Rule& rule : RULES) {
        for (const char* race : {"humans", "elves", "dwarves", "orcs"}) {
            std::string name = rule.name;
            const std::size_t place = name.find("<race>");
            if (place != std::string::npos) name.replace(place, 6, race);
            const std::string path = "assets/sprites/" + name + ".png";
            if (race != std::string("humans") &&
                (place == std::string::npos || !std::filesystem::exists(path)))
                continue;
            EXPECT_EQ(problem(Picture::load_png(path), rule), "") << name;
        }
    }
}

TEST(Pictures, are_whole_and_packed) {
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets/sprites")) {
        const std::string path = file.path().string();
        if (file.path().extension() != ".png") continue;
        EXPECT_EQ(stays_inside(Picture::load_png(path)), "") << path;
        EXPECT_TRUE(is_packed(path)) << path << " was not written by art/make";
    }
}

}  // namespace
