#include "game/save.h"

#include <cerrno>
#include <future>

#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "content/game.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/heroes/summons.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/repath.h"
#include "game/mend.h"
#include "game/tick.h"
#include "kingdom/offline_world.h"

namespace {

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
    mend(received);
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

bool is_full_or_broken(int code) { return code == ENOSPC || code == EDQUOT || code == EFBIG || code == EIO; }

}  // namespace

std::string state_text(const GameState& state, Form form) { return json::text(state, form); }

std::optional<json::Fault> apply_state(GameState& state, std::string_view text, Form form) {
    SaveState received;
    if (auto fault = read_state(text, form, received)) return fault;
    take_state(state, std::move(received), form);
    return std::nullopt;
}

struct SaveFile::Disk {
    const std::string path;
    std::string whole;  ///< what the file held when this program last had to do with it
    std::future<void> writing;

    void finish() {
        if (writing.valid()) writing.get();
    }
    std::optional<std::string> worth_keeping() const;
    void write(const std::optional<std::string>& backup) const;
};

/// The last save becomes the backup, unless it is broken: then the backup may be all there is.
std::optional<std::string> SaveFile::Disk::worth_keeping() const {
    std::optional<std::string> last = text_of(path);
    if (last && *last != whole && !is_whole(*last)) last.reset();
    return last;
}

/// Runs beside the game, so it knows nothing but texts.
void SaveFile::Disk::write(const std::optional<std::string>& backup) const {
    const std::string draft = path + ".tmp";
    try {
        files::replace(draft, whole);
    } catch (const files::Error& error) {
        logs::error(
            "{}", is_full_or_broken(error.code)
                      ? text::filled("сохранение: запись %s не удалась — прежнее сохранение оставлено", draft)
                      : text::filled("сохранение: не открыть %s (%d)", draft, error.code));
        return;
    }
    try {
        if (backup) files::replace(path + ".bak", *backup);
    } catch (const files::Error&) {
        // The game itself is still saved; only the older backup stays.
    }
    try {
        files::move(draft, path);
    } catch (const files::Error&) {
        logs::error("{}", text::filled("сохранение: rename %s → %s не удался", draft, path));
    }
}

SaveFile::SaveFile(std::string path) : disk_(new Disk{std::move(path), {}, {}}) {}

void SaveFile::save(GameState& state) const {
    start_saving(state);
    disk_->finish();
}

void SaveFile::start_saving(GameState& state) const {
    state.unsaved = false;
    if (!state.is_offline() || !state.has_game() || state.clock.offset() != 0) return;
    disk_->finish();
    state.last_seen = state.now();
    std::optional<std::string> backup = disk_->worth_keeping();
    disk_->whole = state_text(state, Form::file);
    disk_->writing = std::async(std::launch::async,
                                [disk = disk_.get(), backup = std::move(backup)] { disk->write(backup); });
}

bool SaveFile::is_saving() const {
    const std::future<void>& writing = disk_->writing;
    return writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool SaveFile::load(GameState& state) const {
    disk_->finish();
    for (const std::string& path : {disk_->path, disk_->path + ".bak"}) {
        auto text = text_of(path);
        if (!text || !load_from(state, *text)) continue;
        if (path == disk_->path) disk_->whole = std::move(*text);
        rules::tick(state);
        return true;
    }
    return false;
}
