#pragma once

#include <memory>
#include <optional>

#include "game/state.h"

// How a player's game is kept and comes back.

/// The state as text, in one of its forms. The offline game's file also holds what stands on its map.
std::string state_text(const GameState& state, Form form);

/// Gives the player a saved or received state. Answers the fault when it is none; the player is then as
/// before. Nobody hears of it yet: where the city may now stand on another map, the caller first sets
/// `kingdom` and fits the fog to it; then he calls `touch`.
std::optional<json::Fault> apply_state(GameState& state, std::string_view text, Form form);

/// The offline game's file and its backup.
class SaveFile {
  public:
    explicit SaveFile(std::string path);

    /// Writes the game, if this is one that is saved. The backup holds the save before.
    void save(GameState& state) const;
    /// The same, but a thread of its own waits for the disk.
    void start_saving(GameState& state) const;
    bool is_saving() const;
    /// Loads the game, or its backup, and plays what has happened since. False when there is none.
    bool load(GameState& state) const;

  private:
    struct Disk;
    std::shared_ptr<Disk> disk_;
};
