#include "game/state.h"

#include <cassert>

#include "content/game.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"

GameState::GameState(const GameClock& clock, Mode mode) : clock(clock), mode(mode) {}
GameState::~GameState() = default;

Vec2 GameState::home_pos() const { return home_cell ? *home_cell : data().game.home; }

void GameState::settle_on(Kingdom& land, NavGrid& grid) {
    assert(&grid.kingdom() == &land);
    kingdom = &land;
    nav = &grid;
}

void GameState::settle_on(std::unique_ptr<Kingdom> land) {
    auto grid = std::make_unique<NavGrid>(*land);
    settle_on(*land, *grid);
    own_nav = std::move(grid);
    own_kingdom = std::move(land);
}

void GameState::write_other(json::Keys& keys) const {
    if (keys.form() == Form::file) keys("objs", kingdom->objects);
}

std::string GameState::bw(std::string_view text) const { return data().race_words(text, race); }
