/*
 * Shows the objects on the map and overwrites their fields with JSON given by the tester. The
 * commands that write fields go through one helper, which merges the new fields into the object's
 * own text and puts the result back under the same id. Opening all gates is a flag of the kingdom
 * instead and leaves the objects alone.
 */
#include "kingdom/gates.h"
#include "server/stand/command.h"

// What stands on the kingdom's map.

namespace {

using namespace stand;

struct ObjectsAnswer {
    bool ok = true;
    std::int64_t seed = 0;
    json::Raw objects;
    static constexpr Fields fields{field("ok", &ObjectsAnswer::ok), field("seed", &ObjectsAnswer::seed),
                                   field("objs", &ObjectsAnswer::objects)};
};
ObjectsAnswer all_objects(Server& server, GameState&) {
    const ::Kingdom& land = server.realm.home.kingdom;
    // The list is turned into wire text here and embedded as it is.
    return {.seed = land.seed(), .objects = {json::text(land.objects, Form::wire)}};
}

/// Writes some fields of an object over those it has. False when they make no sense.
bool change(MapObjects& objects, Id id, const json::Raw& fields) {
    const MapObject* const object = objects.find(id);
    if (!object) return false;
    std::string text = json::text(*object);
    text.pop_back();
    MapObject changed;
    if (json::parse(text + ',' + fields.text.substr(1), changed) || changed.id != id) return false;
    objects.put(std::move(changed));
    return true;
}

struct GateAnswer {
    bool ok = true;
    std::string text;
    std::optional<MapObject> gate;
    static constexpr Fields fields{field("ok", &GateAnswer::ok), field("text", &GateAnswer::text, omit_empty),
                                   field("gate", &GateAnswer::gate)};
};
GateAnswer gate(Server& server, GameState&, Id id, const json::Raw& fields) {
    MapObjects& objects = server.realm.home.kingdom.objects;
    const MapObject* const site = objects.find(id);
    if (!site || (site->kind != ObjectKind::gate && site->kind != ObjectKind::holy))
        return {.ok = false, .text = "Прохода нет"};
    // An empty text, "{}" and "null" only ask for the gate and change nothing.
    if (fields.text.size() > 2 && fields.text != "null" && !change(objects, id, fields)) return {.ok = false};
    // Looked up again, because the change puts a new object in place of the one `site` was found
    // as.
    return {.gate = *objects.find(id)};
}
Count all_gates(Server& server, GameState&, const json::Raw& fields) {
    MapObjects& objects = server.realm.home.kingdom.objects;
    std::vector<Id> ids;
    // Ids are gathered first because each change replaces an object. Holy sites, which "gate"
    // accepts, are not included.
    for (const MapObject* const each : objects.of(ObjectKind::gate)) ids.push_back(each->id);
    Count changed;
    for (const Id id : ids) changed.n += change(objects, id, fields);
    return changed;
}
Reply set_object(Server& server, GameState&, Id id, const std::string& key, const json::Raw& value) {
    // Builds an object of one field: the key "level" and the value 3 give {"level":3}.
    const json::Raw fields{'{' + json::text(key) + ':' + value.text + '}'};
    return {.ok = change(server.realm.home.kingdom.objects, id, fields)};
}
Done open_gates(Server& server, GameState&, bool open) {
    server.realm.home.kingdom.test_open = open;
    return {};
}

constexpr Command MAP_COMMANDS[] = {
    {"objs_all", 0, run<&all_objects>},  {"gate", 1, run<&gate>},         {"gates_all", 1, run<&all_gates>},
    {"gates_open", 1, run<&open_gates>}, {"objset", 3, run<&set_object>},
};

}  // namespace

std::span<const Command> stand::of_map() { return MAP_COMMANDS; }
