#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/march/march.h"
#include "game/state.h"
#include "kit/containers.h"
#include "kit/labels.h"

// What the windows of armies, targets and reports have in common.

/// Soldiers of one kind, as lists name them.
struct TroopLine {
    TroopType type{};
    std::string name;
    double count = 0;
};
/// Where there are better soldiers than the simplest ones, names tell their tier. Monsters have no race.
std::vector<TroopLine> troop_lines(const Army& army, Race race = Race::none);

namespace UI {

/// Side by side, as many as fit.
std::unique_ptr<Control> army_lines(const Army& army, Race race = Race::none, double size = 22);

std::unique_ptr<Label> text_line(std::string text, const Colour& color = CREAM, double size = 22);

/// What is told of an army that is out, asked anew twice a second: to count soldiers in the middle of a fight
/// takes a while.
std::unique_ptr<Label> march_line(const GameState& game, Id march,
                                  std::string (*tell)(const GameState&, const March&), double size,
                                  const Colour& colour);

}  // namespace UI

/// The name of a building in the middle of a sentence. Without a race, as humans call it.
std::string building_word(BuildingId key, Race race);

/// What it means for who fights on.
std::string full_hospital_text(const GameState& game);

/// "Эдгар", or what stands for a march without a hero.
std::string hero_word(HeroId hero, std::string_view otherwise);

/// "клетка 120, 64"
std::string cell_text(Vec2 cell);
