/*
 * Makes fresh objects by filling in kind, sub and level and then what the kind needs besides, with
 * amounts and hit points read from the content tables. Cells are left at 0, and ids empty except
 * for a player's city.
 */
#include "kingdom/new_object.h"

#include "content/data.h"
#include "content/game.h"
#include "content/resources.h"
#include "content/world.h"

namespace new_object {

namespace {

MapObject make(ObjectKind kind, Id sub, int level) {
    MapObject object;
    object.kind = kind;
    object.sub = sub;
    object.level = level;
    return object;
}

}  // namespace

MapObject camp(Id sub, int level) { return make(ObjectKind::camp, sub, level); }

// Draws radius, period and phase in this order; another order would give other bands from the same
// seed.
MapObject band(Random& random, int level) {
    MapObject band = make(ObjectKind::roam, Id("goblin_" + std::to_string(level)), level);
    band.radius = random.real(2, 3.2);
    band.period = random.whole(240, 360);
    band.phase = random.real() * math::TAU;
    return band;
}

MapObject mana(int level) {
    MapObject spring = make(ObjectKind::mana, "mana"_id, level);
    spring.left = data().resources.mana_points.nearest(level).capacity;
    spring.guard = true;
    return spring;
}

MapObject node(Resource resource, int level) {
    const NodeRules& rules = data().game.resource_node;
    MapObject node = make(ObjectKind::node, name_of(resource), level);
    node.left = rules.levels.nearest(level).capacity * (resource == Resource::gold ? rules.gold_factor : 1);
    return node;
}

MapObject ruins(int level) { return make(ObjectKind::ruins, "ruins"_id, level); }

MapObject boss(Id sub, int level) {
    MapObject boss = make(ObjectKind::boss, sub, level);
    boss.hp_left = data().world.behemoths.at(sub).hp;
    return boss;
}

// A uid of 7 gives the id p_7, so putting a player's city on the map again replaces the one he has
// there.
MapObject city(Id uid, Race race) {
    MapObject city{.id = Id("p_" + std::string(uid.text())), .kind = ObjectKind::player, .race = race};
    city.uid = uid;
    return city;
}

// The place must lie within the table. Place 0 gets level 1 and the race at index 1; the remainder
// starts the races over when the places run past them.
MapObject ai(std::size_t place) {
    MapObject city = make(ObjectKind::ai, data().world.ai_cities[place].id, static_cast<int>(place) + 1);
    city.race = RACE_KEYS[(place + 1) % RACE_KEYS.size()];
    return city;
}

}  // namespace new_object
