#include "net/mirror.h"

#include <algorithm>
#include <unordered_set>

#include "base/json_changes.h"
#include "base/log.h"
#include "game/city/actions.h"
#include "game/city/sight.h"
#include "game/defence/wall_fight.h"
#include "game/dispatch.h"
#include "game/march/reports.h"
#include "game/numbered.h"
#include "game/save.h"
#include "game/tick.h"
#include "kingdom/farthest.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"

namespace {

/// Reads a text that another message carries.
template <class T>
bool read(const Written<T>& written, T& value) {
    if (written.empty()) return true;
    const auto fault = written.read(value);
    if (fault) logs::warning("NET {}", fault->text());
    return !fault;
}

std::vector<Id> fighting(const GameState& game) {
    std::vector<Id> marches;
    for (const March& march : game.marches)
        if (march.phase == MarchPhase::fight) marches.push_back(march.id);
    return marches;
}

/// Takes changes into what is known by their keys. What can't be read any more goes.
template <class Change>
void take_changes(const RecordChanges& changes, Change change) {
    OrderedMap<std::string, json::Raw> all;
    if (read(changes, all))
        for (const auto& [key, news] : all) change(key, news.text);
}

/// Takes in what is new, changed or gone in a list, by the keys of its entries.
template <class T, class Key>
void update(std::vector<T>& list, std::vector<T> news, const std::vector<std::string>& gone, Key key_of) {
    std::erase_if(list, [&](const T& entry) { return std::ranges::find(gone, key_of(entry)) != gone.end(); });
    for (T& entry : news) {
        const auto known = std::ranges::find(list, key_of(entry), key_of);
        if (known == list.end())
            list.push_back(std::move(entry));
        else
            *known = std::move(entry);
    }
}

}  // namespace

void Mirror::attach(GameState& game, GameClock& clock) {
    game_ = &game;
    clock_ = &clock;
    game.world = this;
    reports_.attach(game);
    telling_ = game.toast.connect([this](const Toast& toast) {
        if (!is_quoting_) said_.push_back({toast.text, clocks::steady()});
    });
    attacked_ =
        game.wall_fight.connect([this](const Report& attack) { attacks_.insert(rules::event_of(attack)); });
}

void Mirror::restart() {
    arriving_.reset();
    reports_.restart();
    time_.forget();
}

void Mirror::clear() {
    restart();
    forest_.reset();
    others.clear();
    fights.clear();
    alliance = {};
    live = {};
    paint.reset();
    reports_.clear();
    attacks_.clear();
    said_.clear();
    if (!game_) return;
    static_cast<SaveState&>(*game_) = SaveState{};
    game_->due = 0;
}

// Time.

void Mirror::follow(std::int64_t now) {
    time_.hear(now, clocks::steady());
    pass();
}

/// The kingdom only says how things are. What has ended by that second ends here, too, so that the player
/// hears it: before its news are taken in, since fights and searches end by what stood on the map until then.
void Mirror::catch_up(std::int64_t now) {
    follow(now);
    if (!arriving_) rules::tick(*game_, now);
}

void Mirror::hear(std::int64_t now) {
    if (arriving_ || game_->kingdom) catch_up(now);
}

void Mirror::pass() {
    if (time_.is_known()) clock_->follow(time_.at(clocks::steady()));
}

// The map.

std::string Mirror::forest() const { return forest_ ? forest_->digest + ':' + forest_->reach_digest : ""; }

bool Mirror::take(WorldMessage message) {
    Arriving arriving;
    if (!read(message.objects, arriving.objects)) return false;
    message.objects = {};
    if (message.forest_data && !read(*std::exchange(message.forest_data, std::nullopt), forest_.emplace()))
        forest_.reset();

    const Kingdom* const now = game_->kingdom;
    const int map_v = message.map == MapName::home ? message.map_v : 1;
    const int size = map_v >= 2 ? message.size : Kingdom::SIZE;
    if (size > FARTHEST_PLACE) return false;
    const bool is_known = game_->mode == GameState::Mode::predicting && now && now->seed() == message.seed &&
                          now->size() == size && now->map_v() == map_v && game_->map_id == message.map;
    if (!is_known) {
        arriving.land = std::make_unique<Kingdom>(message.seed, size, map_v);
        if (message.forest) grow_forest(*arriving.land, *message.forest);
    }
    // His city may move before he has entered at all.
    if (arriving_ && !arriving_->message.moved) message.moved = false;
    arriving.message = std::move(message);
    follow(arriving.message.now);
    arriving_ = std::move(arriving);
    return true;
}

/// Without the server's copy the device makes a forest of its own. Ways and cities differ when that is
/// another.
void Mirror::grow_forest(Kingdom& land, std::string_view digest) {
    if (forest_ && forest_->digest == digest) {
        if (land.adopt_forest(*forest_)) return;
        forest_.reset();
    }
    const FieldMask* const own = land.forest();
    if (own && own->digest != digest)
        logs::warning("FieldMask: маска сервера {}, телефона {} (зерно {}, размер {})", digest, own->digest,
                      land.seed(), land.size());
}

bool Mirror::take(const FogMessage& message) {
    if (arriving_) {
        arriving_->fog.push_back(message);
        return true;
    }
    if (!game_->kingdom) return false;
    rules::take_fog(*game_, message);
    game_->touch();
    return true;
}

void Mirror::settle(Arriving arriving) {
    GameState& game = *game_;
    const WorldMessage& message = arriving.message;
    game.mode = GameState::Mode::predicting;
    game.happened_at = 0;
    game.map_id = message.map;
    game.world_seed = message.seed;
    if (arriving.land) {
        merge(*arriving.land, std::move(arriving.objects), true);
        game.settle_on(std::move(arriving.land));
    } else {
        merge(*game.kingdom, std::move(arriving.objects), true);
    }
    rules::fog_fit(game);
    for (const FogMessage& fog : arriving.fog) rules::take_fog(game, fog);
    paint = message.paint;
}

void Mirror::merge(Kingdom& land, std::vector<MapObject> objects, bool all) {
    if (all) {
        std::unordered_set<Id> known;
        for (const MapObject& object : objects) known.insert(object.id);
        std::vector<Id> gone;
        for (const MapObject& object : land.objects)
            if (!known.contains(object.id)) gone.push_back(object.id);
        for (const Id id : gone) land.objects.remove(id);
    }
    for (MapObject& object : objects)
        if (std::max(std::abs(object.x), std::abs(object.y)) <= FARTHEST_PLACE)
            land.objects.put(std::move(object));
}

/// On the map that is on its way, or else on the one that is there.
const MapObject* Mirror::known_object(Id id) const {
    if (!arriving_) return game_->kingdom ? game_->kingdom->objects.find(id) : nullptr;
    const auto found = std::ranges::find(arriving_->objects, id, &MapObject::id);
    return found == arriving_->objects.end() ? nullptr : &*found;
}

bool Mirror::take(const ObjectsMessage& message) {
    std::vector<MapObject> updated;
    std::vector<Id> removed = message.removed;
    if (!read(message.updated, updated)) return false;
    catch_up(message.now);
    take_changes(message.changed, [&](const std::string& id, const std::string& news) {
        const MapObject* const known = known_object(Id(id));
        if (!known) return;
        MapObject object = *known;
        if (json::change(object, news))
            updated.push_back(std::move(object));
        else
            removed.push_back(known->id);
    });
    if (arriving_) {
        // They belong to the map that is on its way.
        std::erase_if(arriving_->objects, [&](const MapObject& object) {
            return std::ranges::find(removed, object.id) != removed.end() ||
                   std::ranges::find(updated, object.id, &MapObject::id) != updated.end();
        });
        std::ranges::move(updated, std::back_inserter(arriving_->objects));
        return true;
    }
    if (!game_->kingdom) return true;
    merge(*game_->kingdom, std::move(updated), false);
    for (const Id id : removed) game_->kingdom->objects.remove(id);
    return true;
}

// The player.

/// The state of that second doesn't know these orders. They take effect in it when they did so here, or later
/// than it, and nobody hears of that again.
void Mirror::give_again(std::span<const Orders::Unseen> orders, std::int64_t now, std::int64_t trip) {
    // While that one travels, the work goes on that has to be almost done.
    constexpr std::string_view LATE_DEED = action::free_finish.name;
    struct : CallLink {
        int send_call(std::string_view, std::string) override { return 0; }
        void on_ack(int, Answer, std::string) override {}
    } nobody;
    GameState& game = *game_;
    game.ordered_at = orders.empty() ? 0 : std::max(orders.front().given_at, now);
    GameSignals listeners = std::move(static_cast<GameSignals&>(game));
    for (const Orders::Unseen& order : orders) {
        game.playing = std::max(order.given_at + (order.method == LATE_DEED ? trip : 0), now);
        game.call = {&nobody, order.number};
        dispatch(game, order.method, order.arguments);
    }
    game.playing = 0;
    game.call = {};
    static_cast<GameSignals&>(game) = std::move(listeners);
}

bool Mirror::take_state(const StateMessage& message, std::span<const Orders::Unseen> since,
                        std::int64_t trip) {
    GameState& game = *game_;
    if (!arriving_ && !game.kingdom) return false;  // its land could not be read
    const bool is_first = arriving_ && !arriving_->message.moved;
    catch_up(message.now);
    struct Before {
        std::optional<Vec2> home;
        MapName map;
        std::vector<BuildEntry> builds;
        std::vector<Id> fighting;
        int reports_v;
    } const before{game.home_cell, game.map_id, game.build_queue, fighting(game), game.reports_v};

    if (const auto fault = apply_state(game, message.state.text, Form::wire)) {
        logs::warning("NET state {}", fault->text());
        return false;  // the player stays on the land that he sees, until one comes that can be read
    }
    if (arriving_) settle(std::move(*std::exchange(arriving_, std::nullopt)));
    give_again(since, message.now, trip);
    follow(message.now);
    rules::fog_fit(game);
    reports_.shorten();
    if (reports_.lacks_heads(before.reports_v)) heads_needed();
    if (is_first) {
        said_.clear();  // the kingdom has repeated it to nobody
        entered();
    } else {
        if (before.home && before.map == game.map_id && before.home != game.home_cell)
            city_moved(*before.home);
        const bool has_help = std::ranges::any_of(game.build_queue, [&](const BuildEntry& entry) {
            const auto known = std::ranges::find(before.builds, entry.key, &BuildEntry::key);
            return known != before.builds.end() && entry.helps > known->helps;
        });
        if (has_help) game.sound("help");
        // With an ally's help it can be ready before its time.
        const bool has_built = std::ranges::any_of(before.builds, [&](const BuildEntry& entry) {
            return std::ranges::find(game.build_queue, entry.key, &BuildEntry::key) ==
                       game.build_queue.end() &&
                   game.buildings.get(entry.key) >= entry.level;
        });
        if (has_built) game.sound("built");
        // Others may attack an army, and bands meet it on its way.
        if (std::ranges::any_of(fighting(game),
                                [&](Id march) { return std::ranges::count(before.fighting, march) == 0; }))
            game.sound("battle");
    }
    game.touch();
    return true;
}

bool Mirror::take(const HeadsMessage& message) {
    reports_.take(message);
    return true;
}

bool Mirror::take(const ReportMessage& message) {
    Report report;
    if (message.head.id.empty() || !read(message.report, report)) return false;
    // It can come before all other news of its second. What lasts a while longer ends at a later one.
    const std::int64_t now = game_->now(), time = message.head.time;
    if (!arriving_) rules::tick(*game_, time > now + 1 ? now : time);
    reports_.take(message, std::move(report));
    return true;
}

// Words.

bool Mirror::take(const ToastMessage& message) {
    if (is_new(message.text)) quote(message.text);
    return true;
}

void Mirror::quote(const std::string& text) {
    is_quoting_ = true;
    game_->toast(text);
    is_quoting_ = false;
}

bool Mirror::is_new(const std::string& text) {
    constexpr double LATE = 30;  ///< seconds by which the kingdom's words may come
    const double now = clocks::steady();
    std::erase_if(said_, [now](const Said& said) { return said.at < now - LATE; });
    const auto known = std::ranges::find(said_, text, &Said::text);
    if (known == said_.end()) return true;
    said_.erase(known);
    return false;
}

// The others.

bool Mirror::take(const OthersMessage& message) {
    std::vector<OtherMarch> marches;
    std::vector<FightView> views;
    std::vector<FightNews> news;
    AllianceView seen;
    if (!read(message.marches, marches) || !read(message.fights, views) || !read(message.fight_news, news) ||
        (message.alliance && !read(*message.alliance, seen)))
        return false;
    if (message.is_part) {
        update(others, std::move(marches), message.gone_marches, march_key);
        take_changes(message.changed_marches, [this](const std::string& key, const std::string& news) {
            const auto known = std::ranges::find(others, key, march_key);
            if (known != others.end() && !json::change(*known, news)) others.erase(known);
        });
        update(fights, std::move(views), message.gone_fights, fight_key);
        for (FightNews& entry : news) {
            const auto fight = std::ranges::find(fights, entry.fight, fight_key);
            if (fight == fights.end()) continue;
            std::ranges::move(entry.frames, std::back_inserter(fight->frames));
            std::ranges::move(entry.events, std::back_inserter(fight->events));
            if (entry.over) fight->live = false;
        }
    } else {
        others = std::move(marches);
        fights = std::move(views);
    }
    if (message.alliance) alliance.follow(std::move(seen));
    catch_up(message.now);  // he may have foreseen an attack himself
    tell_wall_fights();
    others_changed();
    return true;
}

bool Mirror::take(const LiveView& message) {
    live = message;
    live_changed();
    return true;
}

/// The player learns that somebody attacks his wall while that can still be watched.
void Mirror::tell_wall_fights() {
    for (const FightView& fight : fights) {
        const double ends = fight.start + static_cast<double>(fight.frames.size());
        if (!fight.wall || fight.uid != game_->uid || ends <= game_->sys_time()) continue;
        Report report;
        report.kind = ReportKind::defense;
        report.side = ReportSide::defense;
        report.target_id = fight.target.object;
        report.target = fight.enemy.name;
        report.time = static_cast<std::int64_t>(fight.start);
        report.hold_until = static_cast<std::int64_t>(ends) + 2;
        BattleReport battle;
        battle.enemy = fight.enemy;
        report.battle = std::move(battle);
        if (!attacks_.contains(rules::event_of(report))) game_->wall_fight(report);
    }
}

bool Mirror::has_told(const Report& report) const {
    const std::string event = rules::event_of(report);
    return reports_.knows(event) || attacks_.contains(event);
}

std::optional<FieldMarch> Mirror::field_obj(const GameState& state, const MarchTarget& target) const {
    for (const OtherMarch& march : others)
        if (march.uid == target.uid && march.id == target.march && march.map == state.map_id)
            return rules::field_view(march, rules::place_of(march, state.sys_time()));
    return std::nullopt;
}

int Mirror::reinforce_room(Id uid) const {
    const auto ally = std::ranges::find(alliance.members, uid, &AllianceView::Member::uid);
    return ally == alliance.members.end() ? 0 : static_cast<int>(ally->room);
}
