#include "server/program.h"

#include <deque>

#include "base/clock.h"
#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "server/services/moving_cities.h"

namespace {

/// What the storage is told of players who aren't there.
struct Notice {
    struct Content {
        std::string text;
        std::int64_t until = 0, now = 0;
        static constexpr Fields fields{field("text", &Content::text),
                                       field("until", &Content::until, omit_empty),
                                       field("now", &Content::now, omit_empty)};
    };
    Id uid;
    std::string subject;
    Content content;
    int code = 1;

    explicit Notice(const Alert& alert)
        : uid(alert.uid), subject(alert.text), content{alert.text, alert.until, alert.now} {}

    static constexpr Fields fields{field("uid", &Notice::uid), field("subject", &Notice::subject),
                                   field("content", &Notice::content), field("code", &Notice::code)};
};
struct NewName {
    Id uid;
    std::string name;
    static constexpr Fields fields{field("uid", &NewName::uid), field("name", &NewName::name)};
};

struct MemberCall {
    Id uid;
    std::string alliance;
    static constexpr Fields fields{field("uid", &MemberCall::uid), field("gid", &MemberCall::alliance)};
};
struct Membership {
    std::string name, tag;
    static constexpr Fields fields{field("name", &Membership::name), field("tag", &Membership::tag)};
};

class Program {
  public:
    Program(const ServerSettings& settings, const std::function<std::string()>& told_to_stop)
        : settings_(settings),
          told_to_stop_(told_to_stop),
          store_(wire_, settings.storage),
          keeper_(store_, settings.kingdom),
          gate_(wire_, settings.gate) {}

    int run(const std::function<void(Realm&)>& add_services) {
        if (!settings_.stop_file.empty()) files::remove(settings_.stop_file);  // it was meant for another one
        if (!load(add_services)) {
            logs::warning("dalvorn: остановка ({}) — королевство ещё не загружено", reason_);
            return 0;
        }
        open();
        while (reason_.empty()) {
            const bool is_idle = is_prepared_ && realm_->now() >= now();
            wire_.wait(is_idle ? FRAME : 0);
            frame();
        }
        return stop();
    }

  private:
    static constexpr double FRAME = 0.02;

    std::int64_t now() const { return static_cast<std::int64_t>(clocks::device() + time_offset_); }

    /// Whether the program has to end.
    bool must_stop() {
        if (reason_.empty()) reason_ = told_to_stop_();
        const double time = clocks::steady();
        constexpr double LOOKS = 0.2;
        if (reason_.empty() && !settings_.stop_file.empty() && time >= next_look_) {
            next_look_ = time + LOOKS;
            if (files::exists(settings_.stop_file)) reason_ = "файл " + settings_.stop_file;
        }
        return !reason_.empty();
    }

    /// Until the kingdom stands, there is nothing to save. False when it shall not stand at all.
    bool load(const std::function<void(Realm&)>& add_services) {
        const auto add_and_listen = [&](Realm& realm) {
            add_services(realm);
            early_ = realm.alerted.connect([this](const Alert& alert) { notices_.emplace_back(alert); });
            if (auto* const cities = realm.service<MovingCities>()) cities->stay = settings_.cities_stay;
        };
        Task<std::unique_ptr<Realm>> loading = keeper_.load(now(), add_and_listen);
        while (!loading.done()) {
            if (must_stop()) return false;
            wire_.wait(FRAME);
        }
        realm_ = loading.take();
        constexpr std::int64_t HOUR = 3600;
        realm_->outage = {realm_->now() + 1, now() + 1};
        while (realm_->now() < now()) {  // what has happened while nobody was here
            if (must_stop()) return false;
            realm_->play(std::min(now(), realm_->now() + HOUR));
        }
        return true;
    }

    void open() {
        early_ = {};
        if (!notices_.empty()) telling_ = tell_absent();
        heard_.push_back(gate_.missed.connect([this](const Alert& alert) {
            notices_.emplace_back(alert);
            if (telling_.done()) telling_ = tell_absent();
        }));
        heard_.push_back(gate_.renamed.connect([this](const GameState& player) {
            tasks_.add(tell_storage("ks_rename", json::text(NewName{player.uid, player.pname})));
        }));
        heard_.push_back(gate_.status_asked.connect([this](ServerStatus& status) { fill(status); }));
        realm_->ask_alliance = [this](Id uid, std::string alliance) {
            return ask_alliance({uid, std::move(alliance)});
        };
        heard_.push_back(gate_.time_passed.connect(
            [this](std::int64_t seconds) { time_offset_ += static_cast<double>(seconds); }));
        heard_.push_back(gate_.save_wanted.connect([this] { next_save_ = 0; }));
        gate_.open(*realm_);
        logs::info("dalvorn: игроков {}, целей на карте {}, порт {}, состояние {}", realm_->players().size(),
                   realm_->home.kingdom.objects.size(), gate_.port(), gate_.status_port());
        next_save_ = clocks::steady() + settings_.save_every;
        players_ = realm_->players().size();
    }

    /// How long the kingdom still stands still, since its clock was ahead once.
    std::int64_t wait_left() const { return std::max<std::int64_t>(0, realm_->now() - now()); }

    /// Players can't tell why nothing happens any more. Small corrections are nobody's business.
    void tell_waiting() {
        constexpr std::int64_t SHORT = 60;
        constexpr double PERIOD = 600;
        if (wait_left() <= SHORT || clocks::steady() < next_warning_) return;
        next_warning_ = clocks::steady() + PERIOD;
        logs::warning("dalvorn: часы отстают от времени королевства — оно стоит, ещё {}",
                      text::fmt_time(static_cast<double>(wait_left())));
    }

    void frame() {
        constexpr double PREPARING = 5;  // milliseconds
        if (must_stop()) return;
        tell_waiting();
        if (realm_->now() < now()) {
            const double start = clocks::steady();
            realm_->play(std::min(now(), realm_->now() + 1));
            second_ms_ = math::round((clocks::steady() - start) * 100'000) / 100;
        }
        // The end of each write wakes the loop: without this pause all parts of the news would leave at once,
        // and calls would wait behind them.
        if (clocks::steady() >= next_telling_) {
            next_telling_ = clocks::steady() + FRAME;
            gate_.tell();
        }
        if (!is_prepared_ && !realm_->prepare(PREPARING)) {
            is_prepared_ = true;
            tell_grid();
        }

        // Whoever has just come would be the only one to lose everything.
        const bool has_newcomer =
            std::exchange(players_, realm_->players().size()) != realm_->players().size();
        if (has_newcomer) next_save_ = clocks::steady();
        if (clocks::steady() < next_save_ || keeper_.is_saving()) return;
        next_save_ = clocks::steady() + settings_.save_every;
        save_ = keeper_.save(*realm_);
    }

    void tell_grid() const {
        const Kingdom& land = realm_->home.kingdom;
        if (land.size() <= Kingdom::SIZE) return;
        const FieldMask* const forest = land.forest();
        logs::info("dalvorn: сетка карты {} для графа кусков, маска {}", land.size(),
                   forest ? forest->digest : "нет");
    }

    /// Nothing changes any more, so that what is saved is the end.
    int stop() {
        constexpr double PATIENCE = 60, PAUSE = 2;  // the storage may be starting anew itself
        logs::info("dalvorn: остановка ({}) — сохраняю мир и {} игроков", reason_, realm_->players().size());
        gate_.close();
        const double start = clocks::steady();
        const auto wait_for = [&](const auto& task) {
            while (!task.done() && clocks::steady() < start + PATIENCE) wire_.wait(FRAME);
            return task.done();
        };
        bool is_saved = false;
        while (!is_saved && clocks::steady() < start + PATIENCE) {
            Task<bool> last = keeper_.save(*realm_, true);
            is_saved = wait_for(last) && last.take();
            if (!is_saved) wait_for(wire_.pause(PAUSE));
        }
        const double ms = (clocks::steady() - start) * 1000;
        if (is_saved)
            logs::info("dalvorn: сохранено перед остановкой за {:.0f} мс, мир поколение {}", ms,
                       keeper_.stat.generation);
        else
            logs::error(
                "dalvorn: ERROR перед остановкой мир не сохранён ({:.0f} мс) — в базе прежнее поколение {}",
                ms, keeper_.stat.generation);
        wait_for(telling_);
        if (!settings_.stop_file.empty()) files::remove(settings_.stop_file);
        return is_saved ? 0 : 1;
    }

    /// One after the other: an alert can go to a whole camp, and saves use the same line.
    Task<> tell_absent() {
        while (!notices_.empty()) {
            std::string payload = json::text(notices_.front());
            co_await tell_storage("ks_notify", std::move(payload));
            notices_.pop_front();
        }
    }

    /// While it is away, it is asked again.
    Task<> tell_storage(std::string_view operation, std::string payload) {
        constexpr double PAUSE = 3;
        for (;;) {
            std::string sent = payload;
            const StoreAnswer answer = co_await store_.call(operation, std::move(sent));
            if (!answer.ok()) logs::warning("dalvorn: {} — {}", operation, answer.error);
            if (answer.is_heard) co_return;
            co_await wire_.pause(PAUSE);
        }
    }

    /// A player is in none only when the storage says so: while it is away, he waits.
    Task<std::optional<Realm::AllianceName>> ask_alliance(MemberCall call) {
        constexpr double PAUSE = 3;
        std::string payload = json::text(call);
        const StoreAnswer answer = co_await store_.call("ks_member", std::move(payload));
        if (!answer.is_known) {
            co_await wire_.pause(PAUSE);
            co_return Realm::AllianceName{.is_known = false};
        }
        Membership found;
        if (!answer.ok() || json::parse(answer.body, found)) co_return std::nullopt;
        co_return Realm::AllianceName{found.name, found.tag};
    }

    void fill(ServerStatus& status) const {
        const SaveStat& stat = keeper_.stat;
        status.tick_ms = second_ms_;
        status.wait_s = wait_left();
        status.gen = stat.generation;
        status.saves = stat.saves;
        status.save_ms = stat.ms;
        status.saving = keeper_.is_saving();
        status.save_fail = stat.fails_of_last_hour();
        status.errors = store_.errors;
        status.save_max_bytes = store_.save_max_bytes;
        status.world_bytes = stat.world_bytes;
        status.world_objs_bytes = stat.object_bytes;
        status.part_max_bytes = stat.part_max_bytes;
        status.parts = stat.parts;
        status.world_parts = stat.core;
        status.world_orphans = stat.orphans;
        if (keeper_.grown) status.services["ring_migrated"] = {json::text(*keeper_.grown)};
    }

    const ServerSettings& settings_;
    const std::function<std::string()>& told_to_stop_;
    std::string reason_;  ///< why it ends
    double next_look_ = 0;

    Wire wire_;
    RpcStore store_;
    Keeper keeper_;
    std::unique_ptr<Realm> realm_;
    Gate gate_;         // before loading: where another server has the ports, this one must not begin
    Connection early_;  ///< to the kingdom, until players can enter
    std::vector<Connection> heard_;
    std::deque<Notice> notices_;  ///< for players who are away; once they can enter, the first is on its way
    Task<> telling_;              ///< the storage of them
    Tasks tasks_;

    double time_offset_ = settings_.time_offset;
    Task<bool> save_;
    double next_save_ = 0;
    double next_telling_ = 0;
    double next_warning_ = 0;
    std::size_t players_ = 0;
    double second_ms_ = 0;
    bool is_prepared_ = false;
};

}  // namespace

int run_server(const ServerSettings& settings, const std::function<std::string()>& told_to_stop,
               const std::function<void(Realm&)>& add_services) {
    try {
        return Program(settings, told_to_stop).run(add_services);
    } catch (const std::exception& error) {
        logs::error("{}", error.what());
        return 1;
    }
}
