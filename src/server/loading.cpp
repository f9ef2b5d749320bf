/*
 * Turns stored records into a running realm, or founds a new one when there are none. The storage
 * is read in more than one pass: first only until the world is whole, then once more from the
 * start for all the players. In between, the settings are checked against the stored core and, if
 * the map has to grow, a copy is made. The realm is then restored, given its players, grown, begun
 * and saved, in that order. Refusals are thrown, so a start that can't go on ends instead of
 * running with half a world.
 */
#include "base/digest.h"
#include "base/log.h"
#include "content/game.h"
#include "content/world.h"
#include "game/march/report_head.h"
#include "server/growth/backup.h"
#include "server/growth/planning.h"
#include "server/keeper.h"
#include "server/pages.h"
#include "server/stored_kingdom.h"

// How a kingdom comes out of its storage. Whatever is in doubt ends the start before anything is written.

namespace {

/// Older worlds are one record that holds everything, and the oldest don't tell what map they have.
struct OldWorld {
    // Its mere presence marks the old format: is_whole() then waits for no parts, and
    // put_together() takes the whole text as the world.
    std::optional<json::Raw> objects;
    // Read apart from the core, so that a missing value can be told from a stored one.
    std::optional<int> map_v;

    static constexpr Fields fields{field("objs", &OldWorld::objects), field("map_v", &OldWorld::map_v)};
};

/// What pages have told of a world.
struct Gathered {
    WorldCore core;
    OldWorld old;
    std::string text;                          ///< of the core; "" when there is none
    OrderedMap<std::string, json::Raw> parts;  ///< that it names, and others

    // Takes the parts and the world out of the page but leaves its players alone, since
    // load_world() counts them afterwards. A key that comes again replaces the former text.
    void add(Page& page) {
        for (auto& [key, part] : page.parts) parts[key] = std::move(part);
        if (!page.world) return;
        text = std::move(page.world->text);
        if (const auto fault = json::parse(text, core))
            throw Keeper::refused("dalvorn: мир не читается ({})", fault->text());
        // The fault is dropped: the core above has already decided whether the text can be read,
        // and this second reading only looks for two fields.
        static_cast<void>(json::parse(text, old));
    }
    // Without a text nobody knows which parts to wait for, so that is not whole. If the core names
    // three parts and two have come, load_world() reads on; if it names none, the world is whole
    // at once.
    bool is_whole() const {
        return !text.empty() && (old.objects || std::ranges::all_of(core.parts, [this](const auto& key) {
                                     return parts.contains(key);
                                 }));
    }
    /// What stands in the parts that the core names. They are gone then.
    Assembly assembled() {
        Assembly whole;
        for (const std::string& key : core.parts) {
            // The pages may have run out before each part came. The key then gets an empty text,
            // which is no JSON, and the check below refuses the start.
            const std::string stored = std::exchange(parts[key], {}).text;
            WorldPart part;
            // A part of generation 11 under a core of generation 12 comes from another save;
            // applying it would mix two states of the world.
            if (json::parse(stored, part) || part.generation != core.generation)
                throw Keeper::refused("dalvorn: часть мира {} (поколение {}) не найдена", key,
                                      core.generation);
            for (WorldPiece& piece : part.pieces) whole.apply(std::move(piece));
        }
        return whole;
    }
};

// Uses up what was gathered. An old record is the world text itself; a newer one is joined from
// its parts, and the players found there wait in `newer` until take_player() weighs them against
// their own records.
StoredKingdom put_together(Gathered found) {
    StoredKingdom stored{.core = found.core};
    WorldCore& core = stored.core;
    if (found.old.objects) {
        // take_players() knows the old format by this zero.
        core.generation = 0;
        stored.world = std::move(found.text);
    } else {
        Assembly whole = found.assembled();
        // With no such text the world is an empty object, so that read_world() still gets valid
        // JSON.
        stored.world = whole.text_of("d").value_or("{}");
        whole.take_members("players", [&stored](const std::string& uid, const std::string& text) {
            if (const auto fault = json::parse(text, stored.newer[Id(uid)]))
                throw Keeper::refused("dalvorn: игрок мира {} не читается ({})", uid, fault->text());
        });
    }
    // A map_v that is missing, zero or negative is worked out from the objects: 2 if a gate stands
    // among them, otherwise 1. The search goes by exact bytes, so it counts on a text written
    // without blanks after the colon.
    if (found.old.map_v.value_or(0) <= 0) {
        const bool has_gates = stored.world.find(R"("kind":"gate")") != std::string::npos;
        core.map_v = has_gates ? 2 : 1;
        logs::info("dalvorn: map_v {} восстановлен {}", core.map_v,
                   has_gates ? "по проходам" : "(проходов нет — карта 1)");
    }
    return stored;
}

}  // namespace

// On both ways the services are added before begin(), and the caller gets either a realm that has
// begun or an exception.
Task<std::unique_ptr<Realm>> Keeper::load(std::int64_t now, std::function<void(Realm&)> add_services) {
    std::optional<StoredKingdom> stored;
    if (co_await has_storage()) stored = co_await load_world();
    if (!stored) {
        std::unique_ptr<Realm> realm = found(now);
        add_services(*realm);
        realm->begin();
        co_return realm;
    }
    const std::optional<Growth> growth = check(stored->core, now);
    // Has to come before take_players(), which empties the players' parts in `stored` while the
    // copy still needs them.
    if (growth) co_await back_up_before(*growth, *stored);

    std::unique_ptr<Realm> realm = restore(*stored, growth, now, add_services);
    co_await take_players(*realm, *stored);
    // Must be set before save_grown(), which writes the name of the copy into `grown`.
    if (growth) grown = grow(*realm, *growth, now);
    realm->begin();
    if (growth) co_await save_grown(*realm, *growth);
    co_return realm;
}

/// A test stand can do without.
Task<bool> Keeper::has_storage() {
    if (!rules_.is_stand) co_return true;
    // Only a trial: the answer's body is not used, and load_world() asks for the first page again.
    const StoreAnswer answer = co_await store_.call("ks_load", Pages::FIRST);
    if (answer.ok()) co_return true;
    logs::warning("dalvorn: стенд без Nakama ({}) — новый мир в памяти", answer.error);
    is_detached_ = true;
    co_return false;
}

/// The world with those players who were saved together with it. Nothing when the storage is new.
Task<std::optional<StoredKingdom>> Keeper::load_world() {
    Pages pages(store_);
    Gathered found;
    std::size_t players = 0;
    // is_whole() is asked first, so no page is fetched beyond the one that completes the world.
    while (!found.is_whole() && co_await pages.next()) {
        found.add(pages.page);
        // The number matters only when no world turns up. The loop has then gone through all
        // pages, so the count is complete.
        players += pages.page.players.size();
    }
    if (!found.text.empty()) co_return put_together(std::move(found));
    // Answering with nothing here would make load() found a new kingdom beside these players.
    if (players > 0) throw refused("dalvorn: в базе игроков {}, но нет мира", players);
    co_return std::nullopt;
}

std::unique_ptr<Realm> Keeper::found(std::int64_t now) {
    const NewWorld wanted = rules_.is_stand ? NewWorld{} : data().world.rings.new_world;
    // Settings above zero win over the wanted values: with a size of 0 in the rules the wanted
    // size is taken. The seed comes from the game data in either case.
    const RealmRecord record{.seed = data().game.kingdom.seed,
                             .map_v = rules_.map_v > 0 ? rules_.map_v : wanted.map_v,
                             .size = rules_.size > 0 ? rules_.size : wanted.size,
                             .created = now,
                             .min_client = least_client(0)};
    auto realm = std::make_unique<Realm>(record, digest::random_bytes);
    realm->found();
    logs::info("dalvorn: новое королевство, зерно {}, карта map_v {}, размер {}", record.seed, record.map_v,
               realm->home.kingdom.size());
    return realm;
}

/// Whether this start is meant for the stored map, and whether it has to bring another one.
std::optional<Growth> Keeper::check(const WorldCore& core, std::int64_t now) const {
    const std::optional<Growth> growth = planned_growth(rules_, core, now);
    const int size = side_of(core);
    // A different size only earns a warning and the stored one stays, while a different map_v
    // below ends the start.
    if (rules_.size > 0 && rules_.size != size)
        logs::warning("dalvorn: DALVORN_SIZE {} не действует — у мира в базе размер {}", rules_.size, size);
    // restore() sets map_v to 2 for a growth, so the asked number may differ from the stored one
    // here. Stored 1 and asked 2 passes with such a growth and is refused without it.
    const bool leaves_old_map = growth && growth->from_old_map;
    if (rules_.map_v > 0 && rules_.map_v != core.map_v && !leaves_old_map)
        throw refused("dalvorn: мир map_v {}, DALVORN_MAPV {}", core.map_v, rules_.map_v);
    // Zero on a stand switches off the check below, as no size is less than that.
    const int wanted = rules_.is_stand ? 0 : data().world.rings.new_world.size;
    if (size < wanted && !growth && rules_.resize_to <= 0 && rules_.migrate_to != 2)
        throw Refused(
            fmt::format("dalvorn: в базе мир {}, а новый мир — {} (rings.new_world): старт отменён, "
                        "база не тронута. Выкладка 1.61 — чистый мир: pg_dump базы, очистка мира и "
                        "игроков, запуск снова",
                        size, wanted));
    return growth;
}

/// Without a copy the former kingdom would be gone for good.
Task<> Keeper::back_up_before(const Growth& growth, const StoredKingdom& stored) {
    Pages pages(store_);
    // Goes through all players before back_up() is called, so a refusal on the way comes before
    // any copy is begun.
    while (co_await pages.next())
        for (const StoredPlayer& player : pages.page.players)
            check_growth_mark(player.state.text, stored.core);
    if (co_await back_up(store_, growth.tag, stored)) co_return;
    const std::string what = growth.from_old_map ? "миграция на кольцевую карту отменена"
                                                 : fmt::format("перевод карты на {} отменён", growth.to);
    throw Refused(fmt::format("dalvorn: {} — копия базы не записана, база не тронута", what));
}

std::unique_ptr<Realm> Keeper::restore(const StoredKingdom& stored, const std::optional<Growth>& growth,
                                       std::int64_t now, const std::function<void(Realm&)>& add_services) {
    const WorldCore& core = stored.core;
    RealmRecord record = core;
    // The stored number is the floor, so a restart can't let in clients that were shut out before.
    record.min_client = least_client(core.min_client);
    // Set before the realm is built, so the old world is read into a map that already has its new
    // size.
    if (growth) record.map_v = 2, record.size = growth->to;
    const std::int64_t last_second = core.now > 0 ? core.now : now;
    if (record.created == 0) record.created = last_second;
    auto realm = std::make_unique<Realm>(record, digest::random_bytes);
    // While the world is read, the realm's time stands at the last saved second and not at the
    // present one.
    realm->clock.freeze(static_cast<double>(last_second));
    // Numbering goes on where the saved world stopped, or new objects could get ids that stored
    // ones already have.
    realm->spawn.next_id = core.next_id;
    realm->spawn.created = record.created;
    add_services(*realm);
    if (const auto fault = read_world(*realm, stored.world))
        throw refused("dalvorn: мир не читается ({})", fault->text());
    logs::info("dalvorn: карта мира map_v {}, размер карты {}", realm->home.kingdom.map_v(),
               realm->home.kingdom.size());
    return realm;
}

/// From now on the new kingdom counts, unless this fails.
Task<> Keeper::save_grown(Realm& realm, const Growth& growth) {
    grown->backup = "bk_world_" + growth.tag;
    // Stands for this one save only and is cleared right after it.
    mark_ = growth_mark(growth.tag);
    co_await store_.pause(rules_.growth_pause);
    co_await save(realm, true);
    mark_.clear();
    // save() hands nothing back here, so a failure is read from the counter.
    if (stat.world_fail > 0)
        throw Refused(fmt::format(
            "dalvorn: миграция — сохранение не прошло, выход (в базе мир v1 и копия {})", grown->backup));
    logs::info("dalvorn: миграция записана, мир поколение {}, map_v {}, размер {}", stat.generation,
               realm.record.map_v, realm.home.kingdom.size());
}

/// Older clients can't enter.
int Keeper::least_client(int stored) const {
    // Each source can only raise the number: stored 5, build 7 and setting 6 give 7, with one line
    // in the log. A stand leaves the build's number out.
    int least = stored;
    const auto raise = [&least](int to, std::string_view why) {
        if (to <= least) return;
        least = to;
        logs::info("dalvorn: min_client поднят до {} ({})", to, why);
    };
    if (!rules_.is_stand) raise(BUILD_MIN_CLIENT, "BUILD_MIN_CLIENT");
    raise(rules_.min_client, "DALVORN_MIN_CLIENT");
    return least;
}

/// Page by page, each as he was last.
Task<> Keeper::take_players(Realm& realm, StoredKingdom& kingdom) {
    const WorldCore& core = kingdom.core;
    Pages pages(store_);
    while (co_await pages.next()) {
        // Gathers the keys of all stored parts, also of those that the core doesn't name; they are
        // counted as orphans below.
        for (const auto& [key, part] : pages.page.parts) keys_.insert(key);
        for (StoredPlayer& player : pages.page.players) {
            check_growth_mark(player.state.text, core);
            PlayerPart* const part = kingdom.newer.find(player.uid);
            // The part is emptied but its uid stays in `newer`. The loop below passes over it
            // because the realm has the player by then.
            take_player(realm, std::move(player), part ? std::exchange(*part, {}) : PlayerPart());
        }
    }
    for (auto& [uid, part] : kingdom.newer)  // newcomers have no record yet
        if (!realm.player(uid)) take_player(realm, {.uid = uid}, std::exchange(part, {}));

    stat.generation = core.generation;
    // With 10 stored keys of which the core names 8, there are 2 orphans. An old world names none,
    // so all keys count as its own and no orphans are left.
    stat.core = core.generation > 0 ? core.parts.size() : keys_.size();
    stat.orphans = keys_.size() - stat.core;
    logs::info("dalvorn: мир загружен, {}, поколение {}, частей {}",
               core.generation > 0 ? "новый формат" : "старый формат (одной записью)", core.generation,
               keys_.size());
}

/// What stands in the parts may not have reached his own record.
void Keeper::take_player(Realm& realm, StoredPlayer stored, const PlayerPart& part) {
    // A state of null counts as none. `own` is kept unchanged to tell at the end whether the
    // record still holds what the realm has taken.
    const std::string own = stored.state.text == "null" ? "" : std::move(stored.state.text);
    std::string state = own;
    const std::string* salt = &stored.salt;
    if (!part.state.text.empty()) {
        const RecordGlimpse before = glimpse_of(own);
        // On equal times the part wins, since it was saved together with the world. The salt goes
        // with the state that is chosen.
        if (glimpse_of(part.state.text).last_seen >= before.last_seen) {
            state = part.whole(before);
            salt = &part.salt;
        }
    }
    if (const auto fault = realm.add(stored.uid, state, *salt))
        throw refused("dalvorn: игрок {} не читается ({})", stored.uid.text(), fault->text());
    // If the state came from a part, the player is marked unsaved so that his own record catches
    // up, and his reports are not noted as stored, because that record may lack them.
    const bool is_stored = state == own;
    for (Report& report : realm.player(stored.uid)->reports) {
        rules::keep_as_text(report);
        if (is_stored) reports_[stored.uid].push_back(report.text);
    }
    if (!is_stored) realm.unsaved.add(stored.uid);
}
