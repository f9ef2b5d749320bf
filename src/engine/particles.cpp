#include "engine/particles.h"

#include <limits>

#include "base/random.h"
#include "engine/frames.h"

namespace {

constexpr double NEVER = std::numeric_limits<double>::infinity();

double between(const ParticleLook::Range& range, double share) {
    return math::lerp(range.from, range.to, share);
}

/// One particle at an age from 0 to 1. The same seed always gives the same one.
void draw_particle(Item& item, const ParticleLook& look, std::uint32_t seed, double age) {
    Random random(seed);
    const double angle = random.real(-look.spread, look.spread);
    const double speed = between(look.speed, random.real());
    const double scale = between(look.scale, random.real()) * between(look.growth, age);

    const double seconds = age * look.lifetime;
    const Vec2 start = look.direction.normalised().rotated(angle) * speed;
    const Vec2 at = start * seconds + look.gravity * (seconds * seconds / 2);
    const Vec2 half = look.texture.size() * (scale / 2);
    item.draw_texture_rect(look.texture, Rect::around(at - half, at + half), false,
                           pictures::colour_at(look.colours, age));
}

}  // namespace

/// Where a particle is follows from its number and the time: nothing has to be moved from frame to frame.
struct Particles::State {
    State(Item& parent, ParticleLook own) : look(std::move(own)), item(&parent) {
        item.set_painter([this](Item&) { draw(frames::now()); });
        begin();
    }

    void begin() {
        since = frames::now() - look.prewarm;
        until = NEVER;
        time = frames::passed().connect([this](double) {
            item.repaint();
            if (frames::now() > until + look.lifetime) time.disconnect();
        });
    }

    void draw(double now) {
        for (int i = 0; i < look.amount; ++i) {
            // Each has its place in the round, and is born again when its life ends.
            const double lives = now / look.lifetime + static_cast<double>(i) / look.amount;
            const double life = std::floor(lives), age = lives - life;
            const double born = now - age * look.lifetime;
            if (born >= since && born <= until) draw_particle(item, look, hash_of(look.seed, i, life), age);
        }
    }

    const ParticleLook look;
    Item item;
    double since = 0, until = NEVER;  ///< when those were born that are seen
    Connection time;
};

Particles::Particles(Item& parent, ParticleLook look, Vec2 position)
    : state_(std::make_unique<State>(parent, std::move(look))) {
    state_->item.set_position(position);
}
Particles::Particles(Particles&&) noexcept = default;
Particles& Particles::operator=(Particles&&) noexcept = default;
Particles::~Particles() = default;

Item& Particles::item() { return state_->item; }

void Particles::set_emitting(bool emitting) {
    if (emitting == this->emitting()) return;
    if (emitting)
        state_->begin();
    else
        state_->until = frames::now();
}
bool Particles::emitting() const { return state_->until == NEVER; }
