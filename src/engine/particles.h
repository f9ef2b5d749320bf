#pragma once

#include <memory>
#include <vector>

#include "engine/item.h"

/// What comes out of a chimney, a fire or a spell: small pictures that are born, fly and fade.
struct ParticleLook {
    struct Range {
        double from = 0, to = 0;
    };
    struct Stop {
        double at;  ///< share of a particle's life
        Colour colour;
    };

    Texture texture;
    int amount = 8;         ///< alive at once
    double lifetime = 1;    ///< in seconds
    double prewarm = 0;     ///< seconds that seem to have passed when it starts
    Vec2 direction{0, -1};  ///< in which they start
    double spread = 0;      ///< by how far that differs to either side, in radians
    Range speed;            ///< at birth
    Vec2 gravity;           ///< what is added to the speed in each second
    Range scale{1, 1};      ///< of the texture, different for each
    Range growth{1, 1};     ///< times that: at birth and at death
    std::vector<Stop> colours{{0, WHITE}};
    int seed = 0;
};

/// An emitter: it moves by itself as long as it is shown, and draws all its particles at once. Light takes
/// the item's material `Material::additive()`.
class Particles {
  public:
    Particles() = default;
    Particles(Item& parent, ParticleLook look, Vec2 position = {});
    Particles(Particles&&) noexcept;
    Particles& operator=(Particles&&) noexcept;
    ~Particles();

    Item& item();

    /// What was already born when it ends lives on. An emitter begins emitting.
    void set_emitting(bool emitting);
    bool emitting() const;

  private:
    struct State;
    std::unique_ptr<State> state;
};
