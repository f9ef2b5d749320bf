/*
 * Sends a client a whole map once and after that only what differs. follow() has to run before
 * tell(): it raises the number of the news and prepares, for each map, the messages that many
 * clients can share. tell() compares that number with the client's own and sends a shared message,
 * or a special one if his open chunks add something. Long texts are shared pointers put into
 * messages at marked places, so they needn't be copied for each client. After a failed send the
 * client counts as lost, and tell() gives it nothing until show() has reached it again.
 */
#include "server/map_news.h"

#include "base/clock.h"
#include "base/log.h"
#include "server/add_item.h"

namespace {

/// Stands in a message for a text that it shares with others; JSON never has such signs.
constexpr char OBJECTS = '\1', FOREST = '\2';

SharedText shared(std::string text) { return std::make_shared<const std::string>(std::move(text)); }

/// A message with the shared texts in their places.
SharedTexts filled(const std::string& message, const SharedTexts& objects, const SharedText& forest) {
    // With objects x and y, a message a[OBJECTS]b becomes the pieces "a[", x, y and "]b". Nothing
    // is put between the objects, so their texts must bring their own commas. The forest may be
    // null only if the message has no sign for it.
    SharedTexts pieces;
    std::size_t start = 0;
    for (std::size_t at = 0; at < message.size(); ++at) {
        if (message[at] != OBJECTS && message[at] != FOREST) continue;
        pieces.push_back(shared(message.substr(start, at - start)));
        if (message[at] == OBJECTS)
            pieces.insert(pieces.end(), objects.begin(), objects.end());
        else
            pieces.push_back(forest);
        start = at + 1;
    }
    pieces.push_back(shared(message.substr(start)));
    return pieces;
}

// Objects are single items and need the brackets of an array around them; the forest's text is a
// complete JSON value.
json::Raw place_for(char what) { return {what == OBJECTS ? std::string{'[', what, ']'} : std::string{what}}; }

}  // namespace

MapNews::MapNews(Realm& realm, Clients& clients, PaintRules paint)
    : realm_(realm), clients_(clients), paint_(std::move(paint)), home_(realm.home) {}

/// The war's map comes and goes.
void MapNews::follow_war() {
    // Shown holds a reference to the land, so it must not outlive the war. Another land means a
    // new Shown, with fresh texts and news.
    if (!realm_.war)
        war_.reset();
    else if (!war_ || &war_->land != realm_.war.get())
        war_ = std::make_unique<Shown>(*realm_.war);
}

MapNews::Shown& MapNews::shown_to(const GameState& player) {
    // A player still marked as being at war sees the home map once the war's map is gone.
    return player.map_id == MapName::war && war_ ? *war_ : home_;
}

SharedText MapNews::forest_of(Shown& map) const {
    // Packed when first needed and shared from then on. The land must have a forest, which show()
    // checks before it calls.
    if (map.forest) return map.forest;
    const double start = clocks::steady();
    const FieldMask& mask = *map.land.kingdom.forest();
    map.forest = shared(json::text(mask.pack(), Form::wire));
    logs::info("dalvorn: маска леса {}, {:.0f} мс, в world {} Б", mask.digest,
               (clocks::steady() - start) * 1000, map.forest->size());
    return map.forest;
}

void MapNews::show(Client& client, bool moved) {
    // A war may have begun or ended since the last follow().
    follow_war();
    const GameState& player = *client.player;
    Shown& map = shown_to(player);
    const Kingdom& land = map.land.kingdom;
    const bool is_home = &map == &home_;
    WorldMessage world{.map = is_home ? MapName::home : MapName::war,
                       .seed = land.seed(),
                       .size = land.size(),
                       .map_v = land.map_v(),
                       .objects = Written<std::vector<MapObject>>(place_for(OBJECTS)),
                       .now = realm_.now(),
                       .moved = moved};
    SharedText forest;
    if (const FieldMask* const mask = is_home ? land.forest() : nullptr) {
        world.forest = mask->digest;
        // The digest goes out each time, the mask itself only to a client that holds another one
        // and hasn't just moved.
        if (!moved && client.forest != mask->sig()) {
            forest = forest_of(map);
            world.forest_data = Written<FieldMaskPack>(place_for(FOREST));
            client.forest = mask->sig();
        }
    }
    if (is_home) world.paint = paint_.of(land, realm_.now());
    SharedTexts pieces = filled(message_text(world), map.objects.seen(player.fog), forest);
    std::size_t size = 0;
    for (const SharedText& piece : pieces) size += piece->size();
    largest = std::max(largest, size);
    // This clears an earlier loss. send_fog() comes later and can only set it again.
    client.is_lost = !clients_.send_text(client, std::move(pieces));
    // The client now counts as up to date; has_new_map makes tell() send whole records next time
    // instead of changes.
    client.map_news = number_;
    client.has_new_map = true;
    send_fog(client, true);
}

void MapNews::follow() {
    ++number_;
    follow_war();
    follow(home_);
    if (war_) follow(*war_);
}

void MapNews::follow(Shown& map) {
    map.news = map.objects.news();
    // Removed objects concern everybody too. With neither kind of news both messages stay null,
    // and tell() has nothing to share.
    const bool is_for_all = !map.news.for_all.empty() || !map.news.removed.empty();
    map.for_all = is_for_all ? message(map, map.news.for_all) : nullptr;
    map.changes_for_all = is_for_all ? message(map, map.news.added, map.news.changed) : nullptr;
}

SharedText MapNews::message(const Shown& map, std::string updated, const std::string& changed) const {
    // Callers pass bare items joined by commas; the brackets and braces are added here.
    return shared(message_text(ObjectsMessage{
        .updated = Written<std::vector<MapObject>>(json::Raw{'[' + std::move(updated) + ']'}),
        .changed = changed.empty() ? RecordChanges() : RecordChanges(json::Raw{'{' + changed + '}'}),
        .removed = map.news.removed,
        .now = realm_.now()}));
}

void MapNews::tell(Client& client) {
    // Noted even if the client is lost or gets nothing, so a second call between two follow()
    // calls does nothing.
    const std::uint64_t before = std::exchange(client.map_news, number_);
    if (before == number_) return;
    const Shown& map = shown_to(*client.player);
    if (map.news.all) client.is_lost = true;
    if (client.is_lost) return;
    // A new map shows some of these news, but not what was so for a moment between the last ones and it.
    const bool knows_last = !std::exchange(client.has_new_map, false) && before + 1 == number_,
               takes_changes = client.takes_changes && knows_last;
    // Changes make sense only to a client who had the news just before: with number 7 it can take
    // the changes of 8, with 6 it gets whole records.
    std::string seen = takes_changes ? map.news.added : map.news.for_all;
    const std::size_t by_all = seen.size();
    // Goes by the fog that the client was last sent. Chunks opened since then are left to
    // tell_explored().
    for (const auto& [chunk, text] : map.news.explored)
        if (chunk < client.fog.size() && client.fog.is_open(chunk)) add_item(seen, text);
    if (seen.size() > by_all)
        send(client, message(map, std::move(seen), takes_changes ? map.news.changed : ""));
    else if (map.for_all)
        send(client, takes_changes ? map.changes_for_all : map.for_all);
    // Has to come last, because send_fog() replaces the fog that the choice above goes by.
    tell_explored(client);
}

/// What stands where the player has just been for the first time.
void MapNews::tell_explored(Client& client) {
    if (client.player->fog_v == client.fog_v) return;
    const std::vector<int> opened = send_fog(client, false);
    const SharedTexts objects = shown_to(*client.player).objects.in_chunks(opened);
    if (objects.empty()) return;
    const ObjectsMessage message{.updated = Written<std::vector<MapObject>>(place_for(OBJECTS)),
                                 .now = realm_.now()};
    if (!clients_.send_text(client, filled(message_text(message), objects, nullptr))) client.is_lost = true;
}

/// Sends the player's fog, whole or what is new, and answers which chunks that are.
std::vector<int> MapNews::send_fog(Client& client, bool whole) {
    constexpr std::size_t MOST = 256;  ///< for more of them the whole fog is shorter
    const GameState& player = *client.player;
    const Fog before = std::exchange(client.fog, player.fog);
    client.fog_v = player.fog_v;
    // Chunk numbers of a fog of another size can't be compared one by one, so all of it is sent.
    whole |= before.size() != player.fog.size();
    std::vector<int> opened;
    for (int chunk = 0; chunk < player.fog.size(); ++chunk) {
        const bool was_open = chunk < before.size() && before.is_open(chunk);
        if (player.fog.is_open(chunk) == was_open) continue;
        // A message of opened chunks can't say that one has closed again.
        whole |= was_open;
        if (!was_open) opened.push_back(chunk);
    }
    // 256 opened chunks still go as a list, 257 as the whole fog.
    whole |= opened.size() > MOST;
    // Clients below protocol 4 get no fog message, but the opened chunks are still answered, so
    // that tell_explored() can send what stands there.
    if (client.protocol < 4 || (!whole && opened.empty())) return opened;

    FogMessage fog;
    fog.version = player.fog_v;
    fog.size = player.fog.size();
    fog.chunk = player.fog.chunk();
    if (whole)
        fog.packed = player.fog.pack();
    else
        fog.opened = opened;
    if (!clients_.send(client, fog)) client.is_lost = true;
    return opened;
}

void MapNews::send(Client& client, SharedText text) {
    if (!clients_.send_text(client, std::move(text))) client.is_lost = true;
}
