#pragma once

#include <span>
#include <vector>

#include "kingdom/objects.h"

class MapHost;
struct GameState;

/// What stands on the map, as it is shown. The kingdom decides many fights as soon as an army arrives: until
/// the player has seen one, its target stays as it was before.
class ShownObjects {
  public:
    explicit ShownObjects(const MapObjects& real) : real_(real) {}

    /// To be called in each frame, with what the player's own fights are about. Answers whether other things
    /// than before are held back.
    bool look(const GameState& game, const MapHost& host, std::span<const Id> undecided);

    /// As `MapObjects` answers. Pointers hold for this frame.
    const MapObject* find(Id id) const;
    std::vector<const MapObject*> of(ObjectKind kind) const;
    std::vector<const MapObject*> in(const Rect& cells) const;

  private:
    struct Held {
        MapObject object;
        double until = 0;  ///< game time
    };
    template <class Army>
    void await(const Army& army, double now);
    void hold(Id object, double until, bool fights);
    template <class Fits>
    std::vector<const MapObject*> as_shown(std::vector<const MapObject*> real, Fits fits) const;

    const MapObjects& real_;
    std::vector<Held> held_;
    bool is_changed_ = false;
};
