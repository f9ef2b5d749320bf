/*
 * Turns map objects into what the player sees and what an army meets: a name, a yes or no to
 * whether there is a fight, and the defending troops. Most answers come from a switch over the
 * object's kind, with its `sub` as the key into the content tables. AI cities are the exception,
 * as their strength comes from the player's own record and the clock: `ai_power` gives the size,
 * and `ai_garrison` and `ai_resources` scale it. Nothing here changes the state, so garrisons heal
 * and cities grow merely by being asked about later.
 */
#include "game/march/targets.h"

#include "base/format.h"
#include "base/tagged.h"
#include "base/text.h"
#include "content/game.h"
#include "content/races.h"
#include "content/resources.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "kingdom/kingdom.h"

namespace {

constexpr double DAY = 86400;
constexpr double HEALED_IN = 36000;  ///< seconds in which a whole garrison comes back

std::string named(const MapObject& object, const char* otherwise) {
    return object.name.empty() ? otherwise : object.name;
}

template <class Row>
std::string table_name(const Row* row) {
    return row ? row->name : "?";
}

// The race on the map object wins over the one in the table, which serves only when the object has
// `Race::none`. A city that is missing from the table becomes "?" without any race.
std::string ai_name(const MapObject& object) {
    const AiCity* const city = data().ai_city(object.sub);
    if (!city) return "?";
    const Race race = object.race == Race::none ? city->race : object.race;
    return text::filled("%s (%s)", city->name, text::lower(data().races[race].name));
}

// `sub` holds the resource's name as text. If it matches no resource, the name turns into "?" but
// the level is still shown.
std::string node_name(const MapObject& object) {
    const auto res = kind_named<Resource>(object.sub.text());
    return text::filled("%s, точка %d ур.", res ? data().resources.resources[*res].name : "?", object.level);
}

Army army_of(const Army* army) { return army ? *army : Army{}; }

}  // namespace

const MapObject* rules::obj(const GameState& state, const MarchTarget& target) {
    return state.kingdom->objects.find(target.object);
}

std::string rules::obj_name(const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::camp:
            return table_name(data().camp(object.sub));
        case ObjectKind::roam:
            // Only level 1 has goblins; every other level is named as raiders.
            return object.level == 1 ? "Бродячие гоблины" : "Бродячие налётчики";
        case ObjectKind::mana:
            return text::filled("Источник маны %d ур.", object.level);
        case ObjectKind::node:
            return node_name(object);
        case ObjectKind::ruins:
            return "Древние руины";
        case ObjectKind::ai:
            return ai_name(object);
        case ObjectKind::boss:
            // The dragon is told apart by its id before the behemoth table is asked.
            return object.sub == "dragon"_id ? "Логово дракона" : table_name(data().behemoth(object.sub));
        case ObjectKind::player:
            return text::tagged(object.tag, named(object, "Город"));
        case ObjectKind::flag:
            return text::filled("Флаг альянса [%s]", object.tag);
        case ObjectKind::afort:
            return text::filled("Крепость альянса [%s]", object.tag);
        case ObjectKind::gate:
            return named(object, "Проход");
        case ObjectKind::holy:
        case ObjectKind::shrine:
            return named(object, "Святилище");
        case ObjectKind::fort:
            return text::filled("Крепость королевства «%s»", object.name);
        // These kinds have no name here and end at the "?" below. With every kind spelt out and no
        // `default`, a compiler that warns of unhandled enumerators can point here when one is
        // added.
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return "?";
}

std::string rules::obj_name(const FieldMarch& march) {
    return text::tagged(march.tag, "отряд " + march.name);
}

// Each kind that answers true here needs a branch of its own in `obj_army`, or the army would
// fight nobody. Mana counts only while `guard` is set, and `obj_army` tests the same flag.
bool rules::fight_target(const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam:
        case ObjectKind::ai:
        case ObjectKind::shrine:
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::flag:
        case ObjectKind::afort:
            return true;
        case ObjectKind::mana:
            return object.guard;
        case ObjectKind::node:
        case ObjectKind::ruins:
        case ObjectKind::boss:
        case ObjectKind::player:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return false;
}

// An empty army is the answer both for kinds without defenders here and for a camp whose `sub` is
// not in the table, so callers can't tell these apart by the result.
Army rules::obj_army(const GameState& state, const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam: {
            const Camp* const camp = data().camp(object.sub);
            return army_of(camp ? &camp->army : nullptr);
        }
        case ObjectKind::mana:
            return object.guard ? data().game.mana_guards.nearest(object.level) : Army{};
        case ObjectKind::ai:
            return ai_garrison(state, AiCityId(object.sub));
        case ObjectKind::flag:
            return data().game.kingdom.flag_guard;
        case ObjectKind::afort: {
            // A copy, because the object's own garrison is added on top of the table's guard,
            // which must stay as it is.
            Army army = data().game.kingdom.fort_guard;
            add_to(army, object.garrison);
            return army;
        }
        case ObjectKind::shrine:
        case ObjectKind::gate:
        case ObjectKind::holy:
            return object.garrison;
        case ObjectKind::node:
        case ObjectKind::ruins:
        case ObjectKind::boss:
        case ObjectKind::player:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return {};
}

// Growth is linear in fractional days since this player's game was created, not compounded. With a
// `growth_per_day` of 0.05, a city of base power 1000 has 1500 after ten days. A city the player
// has no record of gives 0.
double rules::ai_power(const GameState& state, AiCityId city) {
    const AiCityState* const known = state.ai.find(city);
    const double days = static_cast<double>(state.now() - state.created_at) / DAY;
    return known ? known->base_power * (1 + data().game.ai.growth_per_day * days) : 0;
}

Army rules::ai_garrison(const GameState& state, AiCityId city) {
    const AiCityState* const known = state.ai.find(city);
    if (!known) return {};
    // A share of the whole garrison, like `loss`: each hour brings back a tenth. After a loss of
    // 0.6, three hours heal 0.3, so 0.7 of the garrison stands.
    const double healed = static_cast<double>(state.now() - known->loss_at) / HEALED_IN;
    const double whole = ai_power(state, city) * data().game.ai.garrison_per_power;
    // Once more has healed than was lost, the difference is negative; the lower bound of 0 keeps
    // the garrison from outgrowing `whole`.
    const double left = whole * (1 - std::max(0.0, known->loss - healed));
    Army army;
    // Each troop is rounded by itself, so the sum can differ a little from the unrounded total.
    for (const auto& [troop, share] : data().game.ai.army_mix) army[troop] = math::round(left * share);
    return army;
}

// Follows power alone: losses of the garrison don't lower it, and an unknown city has 0.
double rules::ai_resources(const GameState& state, AiCityId city) {
    return ai_power(state, city) * data().game.ai.resources_per_power;
}

// `has_lost_loot` matters only when the defence failed. The views point to string literals, so
// they stay valid for good.
std::string_view rules::defense_title(bool held, bool has_lost_loot) {
    if (held) return "Оборона удержана: ";
    return has_lost_loot ? "Город ограблен: " : "Оборона проиграна: ";
}

// Lack of room is told first, whatever the race; `race` is used only for the other sentence.
std::string rules::loot_none(Race race, bool no_room) {
    if (no_room) return "Ничего не унесли: отряду нападавших некуда грузить добычу";
    return data().race_words("Ничего не унесли: все запасы под защитой ратуши", race);
}
