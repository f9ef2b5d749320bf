#include "base/digest.h"
#include "base/log.h"
#include "content/game.h"
#include "content/world.h"
#include "game/march/report_head.h"
#include "server/growth/backup.h"
#include "server/growth/planning.h"
#include "server/keeper.h"
#include "server/stored_kingdom.h"

// How a kingdom comes out of its storage. Whatever is in doubt ends the start before anything is written.

namespace {

constexpr const char* UNTOUCHED = "старт отменён, база не тронута";

template <class... Args>
Keeper::Refused refused(fmt::format_string<Args...> reason, const Args&... args) {
    return Keeper::Refused(fmt::vformat(reason, fmt::make_format_args(args...)) + " — " + UNTOUCHED);
}

struct Page {
    std::vector<StoredPlayer> items;
    std::optional<json::Raw> world;
    OrderedMap<std::string, json::Raw> wparts;
    std::string cursor;

    static constexpr Fields fields{field("items", &Page::items), field("world", &Page::world),
                                   field("wparts", &Page::wparts), field("cursor", &Page::cursor)};
};

struct LoadCall {
    std::string cursor;
    static constexpr Fields fields{field("cursor", &LoadCall::cursor)};
};

/// Older worlds are one record that holds everything, and the oldest don't tell what map they have.
struct OldWorld {
    std::optional<json::Raw> objects;
    std::optional<int> map_v;

    static constexpr Fields fields{field("objs", &OldWorld::objects), field("map_v", &OldWorld::map_v)};
};

/// What stands in the parts that the core names.
Assembly assembled(const WorldCore& core, const OrderedMap<std::string, json::Raw>& parts) {
    Assembly whole;
    for (const std::string& key : core.parts) {
        const json::Raw* const found = parts.find(key);
        WorldPart part;
        if (!found || json::parse(found->text, part) || part.generation != core.generation)
            throw refused("dalvorn: часть мира {} (поколение {}) не найдена", key, core.generation);
        for (WorldPiece& piece : part.pieces) whole.apply(std::move(piece));
    }
    return whole;
}

struct Seen {
    std::int64_t at = 0;
    static constexpr Fields fields{field("last_seen", &Seen::at)};
};

/// When a player's record was written, in seconds of the kingdom; -1: there is none.
std::int64_t time_of(std::string_view state) {
    Seen seen;
    return state.empty() || json::parse(state, seen) ? -1 : seen.at;
}

}  // namespace

/// All that the storage has.
struct Keeper::Loaded {
    OrderedMap<Id, StoredPlayer> players;
    std::optional<json::Raw> world;
    OrderedMap<std::string, json::Raw> parts;
};

Task<std::unique_ptr<Realm>> Keeper::load(std::int64_t now, std::function<void(Realm&)> add_services) {
    Loaded loaded = co_await load_pages();
    if (!loaded.world) {
        if (!loaded.players.empty())
            throw refused("dalvorn: в базе игроков {}, но нет мира", loaded.players.size());
        std::unique_ptr<Realm> realm = found(now);
        add_services(*realm);
        realm->begin();
        co_return realm;
    }
    StoredKingdom stored = put_together(std::move(loaded));
    const std::optional<Growth> growth = check(stored, now);
    if (growth) co_await back_up_before(*growth, stored);

    std::unique_ptr<Realm> realm = restore(stored, growth, now, add_services);
    take_players(*realm, std::move(stored));
    if (growth) grown = grow(*realm, *growth, now);
    realm->begin();
    if (growth) co_await save_grown(*realm, *growth);
    co_return realm;
}

Task<Keeper::Loaded> Keeper::load_pages() {
    constexpr int MOST_PAGES = 1000, TRIES = 3;
    constexpr double PAUSE = 2;
    Loaded loaded;
    std::string cursor;
    for (int number = 1;; ++number) {
        if (number > MOST_PAGES) throw refused("dalvorn: в базе больше {} страниц", MOST_PAGES);
        const std::string call = json::text(LoadCall{cursor});
        StoreAnswer answer = co_await store_.call("ks_load", call);
        if (!answer.ok() && number == 1 && rules_.is_stand) {
            logs::warning("dalvorn: стенд без Nakama ({}) — новый мир в памяти", answer.error);
            is_detached_ = true;
            co_return loaded;
        }
        for (int attempt = 1; !answer.ok() && attempt <= TRIES; ++attempt) {
            logs::warning("dalvorn: страница загрузки {} не пришла ({}), повтор {}", number, answer.error,
                          attempt);
            co_await store_.pause(PAUSE);
            answer = co_await store_.call("ks_load", call);
        }
        if (!answer.ok()) throw refused("dalvorn: загрузка не удалась: {}", answer.error);
        Page page;
        if (const auto fault = json::parse(answer.body, page, {.form = Form::store}))
            throw refused("dalvorn: страница {} не читается ({})", number, fault->text());
        answer.body.clear();
        for (StoredPlayer& player : page.items) {
            const Id uid = player.uid;
            loaded.players[uid] = std::move(player);
        }
        if (page.world && page.world->text != "null") loaded.world = std::move(page.world);
        for (auto& [key, part] : page.wparts) loaded.parts[key] = std::move(part);
        cursor = std::move(page.cursor);
        if (cursor.empty()) co_return loaded;
    }
}

std::unique_ptr<Realm> Keeper::found(std::int64_t now) {
    const NewWorld wanted = rules_.is_stand ? NewWorld{} : data().world.rings.new_world;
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

StoredKingdom Keeper::put_together(Loaded loaded) {
    StoredKingdom stored{.players = std::move(loaded.players)};
    WorldCore& core = stored.core;
    OldWorld old;
    if (const auto fault = json::parse(loaded.world->text, core))
        throw refused("dalvorn: мир не читается ({})", fault->text());
    static_cast<void>(json::parse(loaded.world->text, old));
    if (old.objects) {
        core.generation = 0;
        stored.world = std::move(loaded.world->text);
    } else {
        const Assembly whole = assembled(core, loaded.parts);
        stored.world = whole.text_of("d").value_or("{}");
        stored.newer = whole.text_of("players").value_or("{}");
    }
    for (const auto& [key, part] : loaded.parts) keys_.insert(key);
    stat.generation = core.generation;
    stat.core = core.parts.size();
    stat.orphans = keys_.size() - stat.core;
    const bool has_gates = stored.world.find(R"("kind":"gate")") != std::string::npos;
    if (old.map_v.value_or(0) <= 0) core.map_v = has_gates ? 2 : 1;
    return stored;
}

/// Whether this start is meant for the stored map, and whether it has to bring another one.
std::optional<Growth> Keeper::check(const StoredKingdom& stored, std::int64_t now) const {
    const WorldCore& core = stored.core;
    for (const auto& [uid, player] : stored.players) check_growth_mark(player.state.text, core);
    const std::optional<Growth> growth = planned_growth(rules_, core, now);
    const int size = side_of(core);
    if (rules_.size > 0 && rules_.size != size)
        logs::warning("dalvorn: DALVORN_SIZE {} не действует — у мира в базе размер {}", rules_.size, size);
    const bool leaves_old_map = growth && growth->from_old_map;
    if (rules_.map_v > 0 && rules_.map_v != core.map_v && !leaves_old_map)
        throw refused("dalvorn: мир map_v {}, DALVORN_MAPV {}", core.map_v, rules_.map_v);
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
    if (co_await back_up(store_, growth.tag, stored)) co_return;
    const std::string what = growth.from_old_map ? "миграция на кольцевую карту отменена"
                                                 : fmt::format("перевод карты на {} отменён", growth.to);
    throw Refused(fmt::format("dalvorn: {} — копия базы не записана, база не тронута", what));
}

std::unique_ptr<Realm> Keeper::restore(const StoredKingdom& stored, const std::optional<Growth>& growth,
                                       std::int64_t now, const std::function<void(Realm&)>& add_services) {
    const WorldCore& core = stored.core;
    RealmRecord record = core;
    record.min_client = least_client(core.min_client);
    if (growth) record.map_v = 2, record.size = growth->to;
    auto realm = std::make_unique<Realm>(record, digest::random_bytes);
    realm->clock.freeze(static_cast<double>(core.now > 0 ? core.now : now));
    realm->spawn.next_id = core.next_id;
    realm->spawn.created = core.created;
    add_services(*realm);
    if (const auto fault = read_world(*realm, stored.world))
        throw refused("dalvorn: мир не читается ({})", fault->text());
    logs::info("dalvorn: мир загружен, {}, поколение {}, частей {}",
               core.generation > 0 ? "новый формат" : "старый формат (одной записью)", core.generation,
               keys_.size());
    return realm;
}

/// From now on the new kingdom counts, unless this fails.
Task<> Keeper::save_grown(Realm& realm, const Growth& growth) {
    grown->backup = "bk_world_" + growth.tag;
    mark_ = growth_mark(growth.tag);
    co_await store_.pause(rules_.growth_pause);
    co_await save(realm, true);
    mark_.clear();
    if (stat.world_fail > 0)
        throw Refused(fmt::format(
            "dalvorn: миграция — сохранение не прошло, выход (в базе мир v1 и копия {})", grown->backup));
    logs::info("dalvorn: миграция записана, мир поколение {}, map_v {}, размер {}", stat.generation,
               realm.record.map_v, realm.home.kingdom.size());
}

/// Older clients can't enter.
int Keeper::least_client(int stored) const {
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

/// Each as he was last. What stands in the parts may not have reached his own record.
void Keeper::take_players(Realm& realm, StoredKingdom kingdom) {
    OrderedMap<Id, PlayerPart> newer;
    // After a busy day of a full kingdom they are longer than what is usually read.
    if (const auto fault = json::parse(kingdom.newer, newer, {.size = kingdom.newer.size()}))
        throw refused("dalvorn: игроки мира не читаются ({})", fault->text());
    kingdom.newer = {};
    for (const auto& [uid, part] : newer) kingdom.players[uid];  // newcomers have no record yet
    for (auto& [uid, stored] : kingdom.players) {
        const PlayerPart* const part = newer.find(uid);
        std::string own = std::move(stored.state.text);
        if (own == "null") own.clear();
        const bool is_newer = part && time_of(part->state.text) >= time_of(own);
        const std::string state = is_newer ? part->whole(own) : std::move(own);
        const std::string& salt = is_newer ? part->salt : stored.salt;
        if (const auto fault = realm.add(uid, state, salt))
            throw refused("dalvorn: игрок {} не читается ({})", uid.text(), fault->text());
        for (Report& report : realm.player(uid)->reports) {
            rules::keep_as_text(report);
            if (!is_newer) reports_[uid].push_back(report.text);
        }
        if (is_newer) realm.unsaved.add(uid);
    }
}
