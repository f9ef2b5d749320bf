#include "game/save.h"

#include <cerrno>
#include <random>

#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "game/city/resources.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/tick.h"

namespace {

constexpr int WORLD_SEEDS = 1'000'000;

/// Takes over what a form carries, and leaves the rest of the player as it is.
void adopt(SaveState& state, SaveState& from, Form form) {
    const auto take = [&](const auto& f) {
        if constexpr (std::is_member_object_pointer_v<decltype(f.member)>)
            if (f.traits.in(form)) state.*f.member = std::move(from.*f.member);
    };
    with_fields<SaveState>([&](const auto&... f) { (take(f), ...); });
    if (form != Form::wire) state.fog = std::move(from.fog);  // it has no field, but several keys
}

/// The land of an offline game.
std::unique_ptr<Kingdom> own_land(const SaveState& state) {
    return std::make_unique<Kingdom>(state.world_seed, data().world.map_size[0], 1);
}

void settle_on(GameState& state, std::unique_ptr<Kingdom> land) {
    state.kingdom = land.get();
    state.own_kingdom = std::move(land);
}

std::int64_t random_seed() { return std::random_device{}() % WORLD_SEEDS; }

/// The tables may have gained and lost rows since the state was stored.
void fit_to_tables(SaveState& state) {
    const auto levels = std::exchange(state.buildings, {});
    for (const Building& building : data().buildings) state.buildings[building.id] = levels.get(building.id);
    std::erase_if(state.build_queue, [](const BuildEntry& entry) { return !data().building(entry.key); });
    if (!data().research_item(state.research_queue.id)) state.research_queue = {};
}

/// How the AI cities of the player's map stand towards somebody they don't know yet.
OrderedMap<AiCityId, AiCityState> new_neighbours(const GameState& state, std::int64_t now) {
    OrderedMap<AiCityId, AiCityState> cities;
    for (const MapObject* const city : state.kingdom->objects.of(ObjectKind::ai)) {
        const AiCityId id(city->sub);
        AiCityState& known = cities[id];
        known.base_power = data().world.ai_cities.at(id).power;
        known.loss_at = now;
        if (id == "raider"_id)
            known.next_raid = now + math::to_int<std::int64_t>(data().game.ai.raider_period_h * 3600);
        known.race = city->race;
        known.obj = city->id;
    }
    return cities;
}

/// Reads what stands on the map out of a saved game.
bool read_objects(std::string_view text, MapObjects& objects) {
    json::Reader in(text);
    in.object([&](std::string_view key) { return key == "objs" ? objects.read_json(in) : in.skip(); });
    return !in.finish();
}

std::optional<json::Fault> read_state(std::string_view text, Form form, SaveState& state) {
    if (auto fault = json::parse(text, state, {.form = form})) return fault;
    if (state.version != SaveState::VERSION) return json::Fault{"version", "чужая версия"};
    if (state.race == Race::none) return json::Fault{"race", "игра не начата"};
    return std::nullopt;
}

void take_state(GameState& state, SaveState& received, Form form) {
    fit_to_tables(received);
    received.daily.repair(state.today());
    adopt(state, received, form);
    rules::migrate_heroes(state);
    state.due = 0;
}

bool load_from(GameState& state, const std::string& text) {
    SaveState saved;
    if (const auto fault = read_state(text, Form::file, saved)) {
        logs::warning("сохранение: {}", fault->text());
        return false;
    }
    auto land = own_land(saved);
    if (!read_objects(text, land->objects)) return false;
    take_state(state, saved, Form::file);
    settle_on(state, std::move(land));
    rules::fog_fit(state);
    return true;
}

/// The file as text, or nothing when it is missing or cannot be read.
std::optional<std::string> text_of(const std::string& path) {
    try {
        return files::read_if_exists(path);
    } catch (const files::Error& error) {
        logs::warning("сохранение: {}", error.what());
        return std::nullopt;
    }
}

/// The last save becomes the backup, unless it is broken: then the backup may be all there is.
void back_up(const std::string& path) {
    SaveState last;
    const auto text = text_of(path);
    if (!text || read_state(*text, Form::file, last)) return;
    try {
        files::replace(path + ".bak", *text);
    } catch (const files::Error&) {
        // The game itself is still saved; only the older backup stays.
    }
}

bool is_full_or_broken(int code) { return code == ENOSPC || code == EDQUOT || code == EFBIG || code == EIO; }

}  // namespace

void new_game(GameState& state, Race race) {
    const StartTable& start = data().game.start;
    const std::int64_t now = math::to_int<std::int64_t>(state.sys_time());

    SaveState fresh;
    fresh.race = race;
    for (const Resource res : RES_KEYS) fresh.resources[res] = start.resources.get(res);
    for (const Building& building : data().buildings)
        fresh.buildings[building.id] = start.buildings.get(building.id);
    for (const BuildingId key : rules::PROD) fresh.collected_at[key] = now;
    fresh.troops = start.troops;
    for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60})
        fresh.speedups[size] = start.speedups[size];
    fresh.created_at = fresh.last_seen = now;
    fresh.terrain_v = 2;
    fresh.daily.tz = "utc"_id;
    fresh.pname = std::move(state.pname);
    fresh.world_seed = state.is_offline() ? random_seed() : state.kingdom->seed();
    adopt(state, fresh, Form::file);

    if (state.is_offline()) settle_on(state, own_land(state));
    rules::unlock_hero(state, data().races[race].start_hero);
    state.ai = new_neighbours(state, now);
    rules::reveal_home(state);
    state.commit();
}

std::string state_text(const GameState& state, Form form) { return json::text(state, form); }

std::optional<json::Fault> apply_state(GameState& state, std::string_view text, Form form) {
    SaveState received;
    if (auto fault = read_state(text, form, received)) return fault;
    take_state(state, received, form);
    return std::nullopt;
}

void SaveFile::save(GameState& state) const {
    state.unsaved = false;
    if (!state.is_offline() || !state.has_game() || state.clock.offset() != 0) return;
    state.last_seen = state.now();
    const std::string draft = path_ + ".tmp";
    try {
        files::replace(draft, state_text(state, Form::file));
    } catch (const files::Error& error) {
        logs::error(
            "{}", is_full_or_broken(error.code)
                      ? text::filled("сохранение: запись %s не удалась — прежнее сохранение оставлено", draft)
                      : text::filled("сохранение: не открыть %s (%d)", draft, error.code));
        return;
    }
    back_up(path_);
    try {
        files::move(draft, path_);
    } catch (const files::Error&) {
        logs::error("{}", text::filled("сохранение: rename %s → %s не удался", draft, path_));
    }
}

bool SaveFile::load(GameState& state) const {
    for (const std::string& path : {path_, path_ + ".bak"}) {
        const auto text = text_of(path);
        if (!text || !load_from(state, *text)) continue;
        rules::tick(state);
        return true;
    }
    return false;
}
