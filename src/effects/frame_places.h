#pragma once

#include <array>
#include <span>
#include <vector>

#include "base/geometry.h"

/// What already stands somewhere in a frame of the map, so that badges, plates, bars and texts keep clear of
/// each other. Whoever draws such a thing asks for room first, and then takes it. All areas lie in the world.
class FramePlaces {
  public:
    enum Kind : std::uint16_t {
        hud = 1,        ///< controls above the map
        badge = 2,      ///< levels
        icon = 4,       ///< what stands for an object of the whole kingdom
        land = 8,       ///< the names of lands
        label = 16,     ///< the names of objects
        plate = 32,     ///< names and sizes of armies
        bar = 64,       ///< the strength of those who fight
        number = 128,   ///< losses that rise from a fight
        crit = 256,     ///< critical hits in it
        skill = 512,    ///< what its heroes do, with their faces
        result = 1024,  ///< who has won
        aside = 2048,   ///< numbers that rise one after the other beside a bar
        head = 4096,    ///< of somebody who passes by: only the bars of fights keep clear
        ALL = 0x00ff    ///< of which labels keep clear; the rest comes and goes too fast for them
    };
    /// These move in every frame.
    static constexpr int FIGHTS = bar | number | crit | skill | result | aside;

    /// A new frame: nothing is taken. `view` is what is seen.
    void begin(const Rect& view);
    /// Fights are drawn anew in every frame, also while all else keeps its place: theirs are free again.
    void begin_fights() { of_fights_.clear(); }
    void take(const Rect& area, Kind kind);
    /// Areas that only share an edge leave each other free.
    bool is_free(const Rect& area, int kinds = ALL) const;

    struct Taken {
        Rect area;
        Kind kind;
        bool operator==(const Taken&) const = default;
    };
    /// In the order in which they were taken; those of fights apart.
    std::span<const Taken> taken() const { return all_; }
    std::span<const Taken> fights() const { return of_fights_; }
    /// The names of objects and armies as they were last placed: a new frame finds places for them at its
    /// end.
    std::span<const Rect> names() const { return of_names_; }
    /// What is seen; empty on a surface that is no map.
    const Rect& seen() const { return view_; }

    Rect selected_plate;  ///< that of the selected army; empty without one
    Rect faded;           ///< texts are faint here, since the player's orders lie above them

  private:
    static constexpr int COLUMNS = 16, ROWS = 9;
    struct Fields {
        int left, top, right, bottom;
    };
    Fields fields_of(const Rect& area) const;

    Rect view_;
    std::vector<Taken> all_, of_fights_;
    std::vector<Rect> of_names_;
    bool has_names_ = false;                                         ///< of this frame
    std::array<std::vector<std::uint32_t>, COLUMNS * ROWS> fields_;  ///< who reaches into them
};
