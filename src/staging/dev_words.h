#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/ordered_map.h"

/// Words after the program's name with which a developer steers it: "key=value", or a bare key. They make a
/// game that is not saved:
///
///     ./run fresh race=elves blv=town_hall:5,farm:3 build=farm shot=town.png
///
/// - `offline=1` goes on with the game that is saved on this device; nothing else may be said then.
/// - `local=7400 kingdom=elves name=Анна` comes to a kingdom on this machine that needs no accounts.
/// - `race` starts a new game when there is none, `fresh` in any case; else it is the player's own.
/// - `stand` plays in a kingdom that lives within the program, from the account on.
/// - `setup=wall_burn` stages a scene; `setup=approach` lets armies come to their targets (`trace=1`).
/// - `resv=3000,3000` sets resources, `queues=2` the builders, `blv` levels; `build` starts upgrades.
/// - `mapv=2 razmer=1200` plays in a kingdom of that version and side; `kseed` is its seed.
/// - `reveal` opens the fog; `screen=map` begins on the map.
/// - `citycut=shadows+marks` leaves out parts of the city's drawing (`CityView::apply_cut`).
/// - `soundlog=1` writes to the log which effects are played.
/// - `shot=town.png` writes a picture and ends, after `wait` seconds if need be; `shot=town shots=1,5`
///   writes several. Neither needs a display.
class DevWords {
  public:
    DevWords() = default;
    explicit DevWords(std::span<char* const> words);
    explicit DevWords(const std::vector<std::string>& words);

    bool empty() const { return words.empty(); }
    /// Whether they ask for a game without others. Those that say how to come to a kingdom don't.
    bool play_alone() const;
    bool has(const std::string& key) const { return words.contains(key); }
    /// "" for a bare or absent key.
    std::string text(const std::string& key) const { return words.get(key); }
    double real(const std::string& key) const;
    /// The pieces between commas; none for an absent key.
    std::vector<std::string> list(const std::string& key) const;

  private:
    void add(std::string_view word);

    OrderedMap<std::string, std::string> words;
};
