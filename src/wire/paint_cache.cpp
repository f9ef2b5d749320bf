#include "wire/paint_cache.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "base/clock.h"
#include "base/digest.h"
#include "base/json_reader.h"
#include "base/json_writer.h"
#include "base/log.h"
#include "wire/http.h"
#include "wire/paint_names.h"
#include "wire/stream.h"

namespace {

constexpr int LINES = 3;                    ///< files that come at once
constexpr double SHARE_OF_A_FRAME = 0.001;  ///< seconds
constexpr double LOOKS_EVERY = 0.1, STORES_USES_EVERY = 5;
constexpr double AS_LONG_AS_IT_TAKES = 24 * 3600;  ///< while something comes
constexpr std::size_t MOST_UNTOLD = 16u << 20;     ///< bytes of a file whose length nobody has told
/// Bytes that stay free on the device: less for what shows the whole kingdom than for a single tile.
constexpr std::uint64_t SPARED = 200u << 20, SPARED_FOR_ALL = 32u << 20;

constexpr const char* USES = "lru.json";

struct Manifest {
    std::string geo;
    OrderedMap<std::string, PaintCache::Listed> files;

    static constexpr Fields fields{field("geo", &Manifest::geo), field("files", &Manifest::files, required)};
};

bool is_tile(const std::string& name) { return name.starts_with("t_") || name.starts_with("o_"); }

std::string path_of_manifest(const std::string& folder) { return folder + std::string(paint::MANIFEST); }

/// What a file holds; nothing when it cannot be had.
std::optional<std::string> text_in(const std::string& path) {
    try {
        return files::read_if_exists(path);
    } catch (const files::Error& error) {
        logs::warning("PaintCache: {}", error.what());
        return {};
    }
}

OrderedMap<std::string, PaintCache::Use> uses_in(const std::string& folder) {
    OrderedMap<std::string, PaintCache::Use> uses;
    const auto text = text_in(folder + USES);
    if (text && json::parse(*text, uses)) uses.clear();  // then the files are looked at themselves
    return uses;
}

// What the worker does.

/// A folder, and what ought to be in it.
struct Stock {
    std::string folder, new_manifest;
    std::unordered_map<std::string, std::pair<std::string, std::string>> listed;  ///< MD5: due, remembered
    std::vector<std::string> there;

    /// Removes all that is of no use: of another painting, or cut off when the device went out.
    void take() {
        files::make_folders(folder);
        if (!new_manifest.empty()) files::replace(path_of_manifest(folder), new_manifest);
        for (const std::string& name : files::list(folder)) {
            if (name == paint::MANIFEST || name == USES) continue;
            const auto found = listed.find(name);
            if (found != listed.end() && is_right(name, found->second.first, found->second.second))
                there.push_back(name);
            else
                files::remove(folder + name);
        }
    }

  private:
    bool is_right(const std::string& name, const std::string& due, const std::string& remembered) const {
        return due ==
               (remembered.empty() ? digest::hex(digest::md5(files::read(folder + name))) : remembered);
    }
};

/// Removes the set that nobody has needed for longest, but for one. Tells its name; "" when there is none.
std::string remove_oldest_set(const std::string& all, const std::string& but) try {
    std::string oldest;
    double used = 0;
    for (const std::string& name : files::list(all)) {
        const std::string folder = all + name + '/';
        if (folder == but) continue;
        double last = 0;
        for (const auto& [file, use] : uses_in(folder)) last = std::max(last, use.time);
        if (!oldest.empty() && last >= used) continue;
        oldest = name;
        used = last;
    }
    std::error_code failure;
    if (!oldest.empty()) std::filesystem::remove_all(all + oldest, failure);
    return failure ? "" : oldest;
} catch (const files::Error&) {
    return "";
}

/// Why a file was not stored; "" when it was.
std::string store(const std::string& path, const std::string& bytes, const PaintCache::Listed& listed) {
    if (listed.bytes > 0 && bytes.size() != listed.bytes) return "размер не сошёлся, кусок не записан";
    if (digest::hex(digest::md5(bytes)) != listed.md5) return "md5 не сошёлся, кусок не записан";
    try {
        files::replace(path, bytes);
        return "";
    } catch (const files::Error& error) {
        return std::string("запись не удалась (диск полон?), кусок не принят: ") + error.what();
    }
}

}  // namespace

PaintCache::PaintCache(Rules rules) : rules_(std::move(rules)) {}

PaintCache::~PaintCache() {
    workers_.reset();
    if (!uses_changed_) return;
    try {
        files::replace(folder_ + USES, json::text(uses_));
    } catch (const files::Error& error) {
        logs::warning("PaintCache: {}", error.what());
    }
}

void PaintCache::try_out(Trial trial) {
    trial_ = std::move(trial);
    wire_.traffic().most = trial_.bytes_in_a_frame > 0 ? trial_.bytes_in_a_frame : Wire::Traffic().most;
    open(geo_, url_);
    choose_trust();
}

/// Others keep to the rules also after a developer has tried something out.
void PaintCache::choose_trust() {
    if (!trial_.takes_any_certificate) return;
    constexpr std::string_view THIS_MACHINE[] = {"https://localhost", "https://127.0.0.1", "https://[::1]"};
    const bool is_here = std::ranges::any_of(THIS_MACHINE, [this](std::string_view start) {
        return url_.starts_with(start) &&
               std::string_view(":/").find(url_[start.size()]) != std::string::npos;
    });
    const bool is_his = !trial_.url.empty();
    wire_.inside().trusted().set_verify_mode(is_here || is_his ? asio::ssl::verify_none
                                                               : asio::ssl::verify_peer);
}

void PaintCache::open(std::string geo, std::string url) {
    if (!trial_.url.empty()) geo.clear(), url = trial_.url;
    if (rules_.folder.empty()) url.clear();
    while (url.ends_with('/')) url.pop_back();
    if (!url.empty()) url += '/';
    if (!geo.empty() && !paint::is_geo(geo)) {
        logs::warning("PaintCache: geo «{}» не отпечаток — земля с сервера не берётся", geo);
        url.clear();
    }
    if (geo == geo_ && url == url_) {
        manifest_failures_ = 0;
        manifest_at_ = 0;
        for (auto& [name, file] : files_) file.failures = 0, file.again_at = 0;
        return changed_.come();
    }
    if (uses_changed_) store_uses();
    work_.clear();
    downloads_.clear();
    geo_ = geo;
    url_ = std::move(url);
    folder_ = rules_.folder + (geo.empty() ? digest::hex(digest::md5(url_)) : geo) + '/';
    manifest_.clear();
    new_manifest_.clear();
    ++version_;
    files_.clear();
    uses_.clear();
    now_.clear();
    soon_.clear();
    coming_ = manifest_failures_ = 0;
    taken_ = 0;
    manifest_at_ = 0;
    is_doubted_ = true;
    if (url_.empty()) return;
    choose_trust();
    if (!workers_) workers_ = std::make_unique<Workers>(wire_, 1);
    uses_ = uses_in(folder_);
    if (auto known = text_in(path_of_manifest(folder_))) take_manifest(std::move(*known));
    work_.add(keep());
    work_.add(watch_manifest());
}

void PaintCache::pass() {
    if (url_.empty()) return;
    const double start = clocks::steady();
    const std::size_t before = wire_.traffic().received;
    wire_.poll(SHARE_OF_A_FRAME);
    const double now = clocks::steady();
    cost_.longest_frame = std::max(cost_.longest_frame, now - start);
    cost_.most_bytes = std::max(cost_.most_bytes, wire_.traffic().received - before);
    if (now >= look_at_) {
        look_at_ = now + LOOKS_EVERY;
        changed_.come();
    }
    if (uses_changed_ && now >= uses_stored_at_ + STORES_USES_EVERY) store_uses();
}

PaintCache::Cost PaintCache::take_cost() {
    Wire::Traffic& traffic = wire_.traffic();
    Cost cost = std::exchange(cost_, {.files = cost_.files});
    cost.connections = traffic.connections;
    cost.longest_step = std::exchange(traffic.longest_step, 0);
    return cost;
}

/// Without waiting for it.
void PaintCache::store_uses() {
    uses_changed_ = false;
    uses_stored_at_ = clocks::steady();
    const auto task = workers_->run([path = folder_ + USES, text = json::text(uses_)]() -> std::string {
        try {
            files::replace(path, text);
        } catch (const files::Error& error) {
            logs::warning("PaintCache: {}", error.what());
        }
        return "";
    });
}

/// False when it is none, or that of another land.
bool PaintCache::take_manifest(std::string text) {
    Manifest given;
    const bool is_sound =
        !json::parse(text, given) && (given.geo.empty() || paint::is_geo(given.geo)) &&
        (geo_.empty() || given.geo == geo_) &&
        std::ranges::all_of(given.files, [](const auto& one) { return paint::is_file(one.first); });
    if (!is_sound) {
        logs::warning("PaintCache: манифест {} не того мира или с чужими именами — не принят", url_);
        return false;
    }
    manifest_ = std::move(text);
    ++version_;
    downloads_.clear();  // they may be of the former land
    coming_ = 0;
    files_.clear();
    taken_ = 0;
    for (auto& [name, listed] : given.files) files_[name].listed = std::move(listed);
    return true;
}

/// Sees to the files, one step after the other; only they themselves come several at once.
Task<> PaintCache::keep() {
    if (!manifest_.empty()) co_await take_stock(false);
    for (;;) {
        if (std::string text = std::exchange(new_manifest_, ""); !text.empty()) {
            if (take_manifest(std::move(text))) {
                manifest_failures_ = 0;
                co_await take_stock(true);
            } else {
                doubt_manifest();
            }
        }
        while (coming_ < LINES && new_manifest_.empty()) {
            const std::string name = next();
            if (name.empty()) break;
            const bool has_room = co_await find_room(name);
            File& file = files_.at(name);
            file.lacks_room = !has_room;
            if (has_room)
                downloads_.add(bring(name));
            else
                file.again_at = clocks::steady() + rules_.looks_for_room;
        }
        co_await changed_.next();
    }
}

Task<> PaintCache::take_stock(bool has_new_manifest) {
    const auto stock = std::make_shared<Stock>();
    stock->folder = folder_;
    if (has_new_manifest) stock->new_manifest = manifest_;
    for (const auto& [name, file] : files_) stock->listed[name] = {file.listed.md5, uses_.get(name).md5};
    auto taken = workers_->run([stock]() -> std::string {
        try {
            stock->take();
        } catch (const files::Error& error) {
            logs::warning("PaintCache: {}", error.what());
        }
        return "";
    });
    co_await std::move(taken);
    for (const std::string& name : stock->there) {
        File& file = files_.at(name);
        file.is_there = true;
        taken_ += file.listed.bytes;
        uses_[name].md5 = file.listed.md5;
    }
    uses_changed_ |= uses_.erase_if([this](const auto& one) {
        const auto found = files_.find(one.first);
        return found == files_.end() || !found->second.is_there;
    }) > 0;
    ++arrived_;
}

/// Asks for the manifest whenever it is in doubt. Meanwhile files go on coming by the one that is known.
Task<> PaintCache::watch_manifest() {
    for (;; co_await changed_.next()) {
        if (!is_doubted_ || clocks::steady() < manifest_at_) continue;
        is_doubted_ = false;
        HttpCall call{.url = url_ + std::string(paint::MANIFEST),
                      .timeout = AS_LONG_AS_IT_TAKES,
                      .stall = rules_.stall,
                      .limit = MOST_UNTOLD};
        auto asked = http::send(wire_, std::move(call));
        HttpResult answer = co_await std::move(asked);
        if (answer.status != 200 || answer.body.empty()) {
            doubt_manifest();
            continue;
        }
        manifest_at_ = clocks::steady() + rules_.pause;
        if (answer.body == manifest_) {
            manifest_failures_ = 0;
            continue;
        }
        new_manifest_ = std::move(answer.body);
        changed_.come();
    }
}

/// It has not come, or is of no use.
void PaintCache::doubt_manifest() {
    is_doubted_ = true;
    manifest_at_ = clocks::steady() + pause_after(++manifest_failures_);
}

double PaintCache::pause_after(int failures) const {
    return std::min(std::ldexp(rules_.pause, std::min(failures, 20) - 1), rules_.longest_pause);
}

// Files.

void PaintCache::want(std::vector<std::string> now, std::vector<std::string> soon) {
    now_ = std::move(now);
    soon_ = std::move(soon);
    for (const std::string& name : now_)
        if (Use* const use = uses_.find(name)) {
            use->time = clocks::device();
            uses_changed_ = true;
        }
    changed_.come();
}

std::string PaintCache::path(const std::string& name) const {
    const auto found = files_.find(name);
    return found != files_.end() && found->second.is_there ? folder_ + name : "";
}

void PaintCache::spoil(const std::string& name) {
    const auto found = files_.find(name);
    if (found == files_.end() || !found->second.is_there) return;
    drop(name, found->second);
    found->second.again_at = clocks::steady() + pause_after(++found->second.failures);
}

void PaintCache::drop(const std::string& name, File& file) {
    file.is_there = false;
    taken_ -= file.listed.bytes;
    uses_changed_ |= uses_.erase(name);
    try {
        files::remove(folder_ + name);
    } catch (const files::Error& error) {
        logs::warning("PaintCache: {}", error.what());
    }
}

PaintCache::Progress PaintCache::progress() const {
    Progress progress;
    for (const std::string& name : now_) {
        const auto found = files_.find(name);
        if (found == files_.end()) continue;
        ++progress.wanted;
        progress.have += found->second.is_there;
        progress.lacks_room |= !found->second.is_there && found->second.lacks_room;
    }
    return progress;
}

/// The most urgent file whose time has come; "" when there is none.
std::string PaintCache::next() const {
    const double now = clocks::steady();
    for (const std::vector<std::string>* const names : {&now_, &soon_})
        for (const std::string& name : *names) {
            const auto found = files_.find(name);
            if (found == files_.end()) continue;
            const File& file = found->second;
            if (!file.is_there && !file.is_coming && file.again_at <= now) return name;
        }
    return "";
}

Task<> PaintCache::bring(std::string name) {
    File& file = files_.at(name);  // a new manifest ends this
    file.is_coming = true;
    ++coming_;
    HttpCall call{.url = url_ + name,
                  .timeout = AS_LONG_AS_IT_TAKES,
                  .stall = rules_.stall,
                  .limit = file.listed.bytes > 0 ? file.listed.bytes : MOST_UNTOLD};
    auto asked = http::send(wire_, std::move(call));
    HttpResult answer = co_await std::move(asked);
    std::string trouble = answer.status == 0     ? answer.failure
                          : answer.status != 200 ? "ответ " + std::to_string(answer.status)
                                                 : "";
    if (trouble.empty()) {
        auto stored = workers_->run([path = folder_ + name, body = std::move(answer.body),
                                     listed = file.listed] { return store(path, body, listed); });
        trouble = co_await std::move(stored);
    }
    --coming_;
    file.is_coming = false;
    if (trouble.empty()) {
        file.is_there = true;
        file.failures = 0;
        taken_ += file.listed.bytes;
        ++cost_.files;
        uses_[name] = {clocks::device(), file.listed.md5};
        uses_changed_ = true;
        ++arrived_;
    } else {
        logs::warning("PaintCache: {} — {}", name, trouble);
        file.again_at = clocks::steady() + pause_after(++file.failures);
        // The land may have been painted anew: then no file comes right by the old manifest.
        is_doubted_ = true;
    }
    changed_.come();
}

// Room on the device.

/// The bytes that the set may take with this file.
std::uint64_t PaintCache::room_for(const std::string& name) const {
    try {
        const std::uint64_t room = rules_.free_space(folder_) + taken_,
                            spared = is_tile(name) ? SPARED : SPARED_FOR_ALL;
        return std::min<std::uint64_t>(room > spared ? room - spared : 0, rules_.most);
    } catch (const files::Error&) {
        return rules_.most;
    }
}

/// Removes what is needed less, until there is room for a file. False when there is none.
Task<bool> PaintCache::find_room(std::string name) {
    const std::size_t needed = taken_ + files_.at(name).listed.bytes;
    while (taken_ + files_.at(name).listed.bytes > room_for(name)) {
        if (needed <= rules_.most) {  // then it is the device that is full, perhaps of other sets
            auto removed =
                workers_->run([all = rules_.folder, but = folder_] { return remove_oldest_set(all, but); });
            const std::string set = co_await std::move(removed);
            if (!set.empty()) continue;
        }
        if (drop_oldest()) continue;
        if (!files_.at(name).lacks_room)
            logs::warning("PaintCache: {} — мало места на телефоне (свободно {}), не заказан до освобождения",
                          name, room_for(name) - std::min<std::uint64_t>(taken_, room_for(name)));
        co_return false;
    }
    co_return true;
}

/// Removes the file of this set that nobody has needed for longest. False when all are needed.
bool PaintCache::drop_oldest() {
    const auto is_listed = [](const std::vector<std::string>& names, const std::string& name) {
        return std::ranges::find(names, name) != names.end();
    };
    std::string oldest;
    double used = 0;
    for (const auto& [name, use] : uses_) {
        const auto found = files_.find(name);
        if (found == files_.end() || !found->second.is_there || !is_tile(name) || is_listed(now_, name) ||
            is_listed(soon_, name) || (!oldest.empty() && use.time >= used))
            continue;
        oldest = name;
        used = use.time;
    }
    if (oldest.empty()) return false;
    drop(oldest, files_.at(oldest));
    return true;
}
