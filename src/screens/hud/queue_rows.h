#pragma once

#include <string>
#include <vector>

#include "engine/colour.h"
#include "engine/texture.h"
#include "game/march/fight_counts.h"
#include "game/queues.h"
#include "game/state.h"

// What is under way, in the words of the HUD's lists.

/// Some work of the city.
struct QueueRow {
    QueueKind kind = QueueKind::build;
    BuildingId building;  ///< that is built, or that trains
    TroopType troop = TroopType::infantry;
    std::string text;
    double left = 0;   ///< seconds
    double share = 0;  ///< that is done

    /// With the time that is left, until that has passed.
    std::string line() const;
    std::string key() const { return std::string(name_of(kind)) + ":" + std::string(building.text()); }
};
/// In the order building, training, healing, research. The city's buildings show themselves what is built.
std::vector<QueueRow> queue_rows(const GameState& game, bool with_builds);
Texture queue_icon(const GameState& game, const QueueRow& row);

/// What an army does, on two lines: "Сбор", "12:05 · 300 бойцов".
struct MarchLines {
    std::string head, detail;
};
MarchLines march_lines(const GameState& game, const March& march, FightCounts& counts);

Colour phase_colour(MarchPhase phase);

/// "Отряды 2 / 3"; "" while the player can send only one and has none out.
std::string armies_text(const GameState& game);
