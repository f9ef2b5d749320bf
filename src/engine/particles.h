#pragma once

#include <memory>

#include "engine/item.h"
#include "engine/pictures.h"

/// What comes out of a chimney, a fire or a spell: small pictures that are born, fly and fade.
struct ParticleLook {
    struct Range {
        double from = 0, to = 0;
    };

    Texture texture;
    int amount = 8;                          ///< alive at once
    double lifetime = 1;                     ///< in seconds
    double prewarm = 0;                      ///< seconds that seem to have passed when it begins
    Vec2 direction{0, -1};                   ///< in which they start
    double spread = 0;                       ///< by how far that differs to either side, in radians
    Range speed;                             ///< at birth
    Vec2 gravity;                            ///< is added to the speed in each second
    Range scale{1, 1};                       ///< of the texture, different for each of them
    Range growth{1, 1};                      ///< times that at birth and at death
    pictures::Gradient colours{{0, WHITE}};  ///< from birth to death
    int seed = 0;                            ///< others fly otherwise
};

/// Lets particles out without end. They move by themselves and are drawn all at once. Those that shine take
/// `Material::additive()` for their item.
class Particles {
  public:
    Particles() = default;
    Particles(Item& parent, ParticleLook look, Vec2 position = {});
    Particles(Particles&&) noexcept;
    Particles& operator=(Particles&&) noexcept;
    ~Particles();

    Item& item();

    /// Whether new ones come; those that are in the air fly on. At first they do.
    void set_emitting(bool emitting);
    bool emitting() const;

  private:
    struct State;
    std::unique_ptr<State> state_;
};
