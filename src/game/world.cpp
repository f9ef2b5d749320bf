#include "game/world.h"

#include "game/march/others.h"

std::optional<FieldMarch> World::field_obj(const GameState&, const MarchTarget&) const {
    return std::nullopt;
}
