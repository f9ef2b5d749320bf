#include "game/save.h"

#include <cerrno>

#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "content/buildings.h"
#include "content/game.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/heroes/summons.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/repath.h"
#include "game/tick.h"
#include "kingdom/offline_world.h"

namespace {

/// The tables may have gained and lost rows since the state was stored.
void fit_to_tables(SaveState& state) {
    const auto levels = std::exchange(state.buildings, {});
    for (const Building& building : data().buildings) state.buildings[building.id] = levels.get(building.id);
    std::erase_if(state.build_queue, [](const BuildEntry& entry) { return !data().building(entry.key); });
    if (!data().research_item(state.research_queue.id)) state.research_queue = {};
}

/// Reads what stands on the map out of a saved game.
std::optional<json::Fault> read_objects(std::string_view text, MapObjects& objects) {
    json::Reader in(text);
    in.object([&](std::string_view key) { return key == "objs" ? objects.read_json(in) : in.skip(); });
    return in.finish();
}

std::optional<json::Fault> read_state(std::string_view text, Form form, SaveState& state) {
    if (auto fault = json::parse(text, state, {.form = form})) return fault;
    if (state.version != SaveState::VERSION) return json::Fault{"version", "чужая версия"};
    if (state.race == Race::none) return json::Fault{"race", "игра не начата"};
    return std::nullopt;
}

void take_state(GameState& state, SaveState received, Form form) {
    fit_to_tables(received);
    received.daily.repair(state.today());
    state.take(std::move(received), form);
    if (SaveState::STORED.in(form)) ++state.fog_v;
    rules::migrate_heroes(state);
    rules::settle_summons(state);
    state.due = 0;
}

bool load_from(GameState& state, const std::string& text) {
    SaveState saved;
    if (const auto fault = read_state(text, Form::file, saved)) {
        logs::warning("сохранение: {}", fault->text());
        return false;
    }
    auto land = std::make_unique<Kingdom>(saved.world_seed, Kingdom::BASE, 1, saved.terrain_v >= 2);
    if (const auto fault = read_objects(text, land->objects)) {
        logs::warning("сохранение: {}", fault->text());
        return false;
    }
    if (land->objects.of(ObjectKind::roam).empty()) offline_world::add_roamers(*land);
    take_state(state, std::move(saved), Form::file);
    state.settle_on(std::move(land));
    // Rules for what may stand where have changed since older games were saved.
    rules::fix_bridges(state);
    rules::fix_city_zone(state);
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

bool is_whole(std::string_view text) {
    SaveState state;
    MapObjects objects;
    return !read_state(text, Form::file, state) && !read_objects(text, objects);
}

/// The last save becomes the backup, unless it is broken: then the backup may be all there is.
void back_up(const std::string& path) {
    const auto text = text_of(path);
    if (!text || !is_whole(*text)) return;
    try {
        files::replace(path + ".bak", *text);
    } catch (const files::Error&) {
        // The game itself is still saved; only the older backup stays.
    }
}

bool is_full_or_broken(int code) { return code == ENOSPC || code == EDQUOT || code == EFBIG || code == EIO; }

}  // namespace

std::string state_text(const GameState& state, Form form) { return json::text(state, form); }

std::optional<json::Fault> apply_state(GameState& state, std::string_view text, Form form) {
    SaveState received;
    if (auto fault = read_state(text, form, received)) return fault;
    take_state(state, std::move(received), form);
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
