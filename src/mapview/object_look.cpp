#include "mapview/object_look.h"

#include "base/format.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/city/sight.h"
#include "game/march/targets.h"
#include "kit/sprites.h"
#include "mapview/colours.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"

namespace {

Colour tint_of(const MapObject& object, double now) {
    Colour tint = rules::obj_alive(object) ? WHITE : Colour{0.5F, 0.5F, 0.5F, 0.55F};
    if (city_burns(object, now)) tint = {FIRE_DARK, FIRE_DARK, FIRE_DARK, tint.a};
    if (object.kind == ObjectKind::flag && now < static_cast<double>(object.built_at))
        tint = WHITE.with_alpha(0.55F);
    return tint;
}

}  // namespace

std::optional<ObjectLook> object_look(const GameState& game, const MapObject& object, double now) {
    const bool is_seen = rules::is_revealed(game, object.at());
    if (!is_seen && traits_of(object.kind).in_fog != InFog::shown) return {};
    ObjectLook look{.picture = object_picture(object, now),
                    .size = object_size(object.kind) * (object.sub == "goblin_0"_id ? 0.68 : 1)};
    if (!is_seen) {
        look.tint = {0.85F, 0.85F, 0.9F, 0.95F};
        look.is_above_fog = true;
        return look;
    }
    look.tint = tint_of(object, now);
    if (object.kind == ObjectKind::player)
        look.ground = object.alliance.empty()
                          ? Colour{0.9F, 0.9F, 0.9F, 0.25F}
                          : alliance_colour(object.alliance, game.alliance).with_alpha(0.25F);
    return look;
}

Texture object_picture(const MapObject& object, double now) {
    switch (object.kind) {
        case ObjectKind::camp:
            if (object.sub == "goblin_0"_id || object.sub == "goblin_1"_id)
                return map_picture("goblin_camp1");
            return map_picture(object.sub == "goblin_2"_id ? "goblin_camp2" : "undead_crypt");
        case ObjectKind::mana:
            return map_picture("mana_spring");
        case ObjectKind::node:
            return map_picture("node_" + std::string(object.sub.text()));
        case ObjectKind::ruins:
            return map_picture("ruins");
        case ObjectKind::roam:
            return map_picture("goblin_band");
        case ObjectKind::ai:
            return map_picture("ai_" + std::string(object.sub.text()));
        case ObjectKind::boss:
            return object.sub == "dragon"_id ? map_picture("dragon_lair") : map_picture(object.sub.text());
        case ObjectKind::flag:
            return map_picture("flag");
        case ObjectKind::holy:
        case ObjectKind::shrine:
            return map_picture(object.sub == "altar"_id ? "altar" : "shrine");
        case ObjectKind::fort:
            return map_picture("ai_capital");
        case ObjectKind::afort:
            return map_picture(fort_burns(object, now) ? "afort_burn" : "afort");
        case ObjectKind::player:
            return town_picture(object.race == Race::none ? Race::humans : object.race);
        case ObjectKind::gate:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return {};
}

std::string object_label(const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::ai: {
            const AiCity* const city = data().ai_city(object.sub);
            return city ? city->name : "";
        }
        case ObjectKind::boss:
        case ObjectKind::player:
            return rules::obj_name(object);
        case ObjectKind::flag:
            return text::filled("Флаг [%s]", object.tag);
        case ObjectKind::shrine:
            return text::filled("%s · %d", object.name, object.level);
        case ObjectKind::fort:
            return text::filled("Крепость «%s»", object.name);
        case ObjectKind::afort:
            return text::filled("[%s] Крепость альянса", object.tag);
        case ObjectKind::camp:
        case ObjectKind::roam:
        case ObjectKind::mana:
        case ObjectKind::node:
        case ObjectKind::ruins:
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return "";
}

bool city_burns(const MapObject& city, double now) {
    return city.kind == ObjectKind::player && city.wall_max > 0 && now >= static_cast<double>(city.wall_at) &&
           now < static_cast<double>(city.burns_until);
}

bool fort_burns(const MapObject& fort, double now) {
    constexpr double AFTER_HIT = 600;
    return fort.durability_max > 0 &&
           (now - static_cast<double>(fort.hit_at) < AFTER_HIT || fort.durability < fort.durability_max / 2);
}
