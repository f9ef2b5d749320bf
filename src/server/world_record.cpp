/*
 * Writes the world of a realm as one JSON text per key and reads such keys back from a single
 * object. Map objects pass through a cache of texts, so a save encodes again only what the map's
 * changes name. Services bring their own keys and make and take their own texts. Writer and reader
 * have to agree on the keys: one that the reader knows neither by name nor from a service is
 * skipped on loading.
 */
#include "server/world_record.h"

json::Raw StoredObjects::text(const MapObjects& objects) {
    const MapObjects::Changes changes = objects.changes_since(place_);
    if (changes.all) texts_.clear();
    // An erased id that is still on the map is encoded again in the loop below; one that is gone
    // from it gets no new entry.
    for (const Id id : changes.ids) texts_.erase(id);
    std::string list = "[";
    for (const MapObject& object : objects) {
        std::string& text = texts_[object.id];
        // Empty means not encoded yet: `texts_[...]` has just made the entry, or it was erased
        // above. The JSON text of an object is at least its braces, so no finished text is
        // mistaken for a missing one.
        if (text.empty()) text = json::text(object, Form::store);
        // A size of 1 is the opening bracket alone, so the first object gets no comma and an empty
        // map gives "[]".
        if (list.size() > 1) list += ',';
        list += text;
    }
    return {list + ']'};
}

OrderedMap<std::string, json::Raw> world_texts(const Realm& realm) {
    // The cache starts empty here, so each object is encoded and nothing is kept for a next save.
    StoredObjects objects;
    return world_texts(realm, objects);
}

OrderedMap<std::string, json::Raw> world_texts(const Realm& realm, StoredObjects& objects) {
    OrderedMap<std::string, json::Raw> texts;
    const auto add = [&texts](const char* key, const auto& value) {
        texts[key] = {json::text(value, Form::store)};
    };
    texts["objs"] = objects.text(realm.home.kingdom.objects);
    for (const auto& service : realm.services())
        if (!service->key().empty()) texts[std::string(service->key())] = service->stored();
    add("alog", realm.alliance_log);
    add("spawn_q", realm.spawn.spawn_q);
    add("spawn_n", realm.spawn.spawn_n);
    add("spawn_trail", realm.spawn.spawn_trail);
    add("home_q", realm.spawn.home_q);
    return texts;
}

std::optional<json::Fault> read_world(Realm& realm, std::string_view text) {
    const auto read_service = [&](json::Reader& in, std::string_view key) {
        for (const auto& service : realm.services()) {
            if (service->key() != key) continue;
            json::Raw stored;
            if (!json::read(in, stored)) return false;
            // A service's fault goes to the outer reader through `refuse`, whose answer stands for
            // the result of this member.
            const auto fault = service->take(stored.text);
            return !fault || in.refuse(fault->text());
        }
        return in.skip();
    };
    json::Reader in(text, {.form = Form::store});
    // Members are read straight into the realm, so when one of them fails those before it are
    // already in place.
    in.object([&](std::string_view key) {
        if (key == "objs") return json::read(in, realm.home.kingdom.objects);
        if (key == "alog") return json::read(in, realm.alliance_log);
        if (key == "spawn_q") return json::read(in, realm.spawn.spawn_q);
        if (key == "spawn_n") return json::read(in, realm.spawn.spawn_n);
        if (key == "spawn_trail") return json::read(in, realm.spawn.spawn_trail);
        if (key == "home_q") return json::read(in, realm.spawn.home_q);
        return read_service(in, key);
    });
    return in.finish();
}
