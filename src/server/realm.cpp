#include "server/realm.h"

#include "base/digest.h"
#include "base/log.h"
#include "content/game.h"
#include "game/city/sight.h"
#include "game/new_game.h"
#include "game/save.h"
#include "kingdom/founding.h"
#include "kingdom/homes.h"
#include "kingdom/new_object.h"

Realm::Realm(const RealmRecord& record, Secret secret)
    : record(record), home(record.seed, record.size, record.map_v), secret_(std::move(secret)) {
    clock.freeze(static_cast<double>(record.created));
    heard_.push_back(messaged.connect([this](Id uid, const std::string&) { count_told(uid); }));
}

Realm::~Realm() = default;

void Realm::found() { found_kingdom(home.kingdom, spawn, now()); }

Land& Realm::land_of(const GameState& player) { return player.map_id == MapName::war && war ? *war : home; }

const MapObject* Realm::object(Id id) const {
    const MapObject* const found = home.kingdom.objects.find(id);
    return found || !war ? found : war->kingdom.objects.find(id);
}

const MapObject* Realm::city(Id uid) const {
    const auto id = Id::known("p_" + std::string(uid.text()));
    return id ? object(*id) : nullptr;
}

Id Realm::new_id(std::string_view prefix) {
    return Id(std::string(prefix) + std::to_string(spawn.next_id++));
}

void Realm::settle(GameState& player) {
    Land& land = land_of(player);
    player.settle_on(land.kingdom, land.grid);
    player.world_seed = land.kingdom.seed();
}

bool Realm::is_needed(Id object) const {
    return index_.is_aimed_at(object) ||
           std::ranges::any_of(services_, [object](const auto& service) { return service->needs(object); });
}

GameState* Realm::join(Id uid, Race race, const std::string& name) {
    Kingdom& land = home.kingdom;
    const int before = static_cast<int>(players().size()) + refused_;
    auto place = find_home(land, {.seed = land.seed(), .n_players = before, .race = race});
    if (!place) {
        ++refused_;
        return nullptr;
    }

    auto made = std::make_unique<GameState>(clock, GameState::Mode::deciding);
    made->uid = uid;
    made->pname = name;
    made->home_cell = place->cell;
    settle(*made);
    new_game(*made, race);
    constexpr double HOUR = 3600;
    made->shield_until = now() + math::to_int<std::int64_t>(data().game.pvp.newbie_shield_h * HOUR);

    spawn::add_province(land, spawn, std::move(place->province), uid, now());
    MapObject city = new_object::city(uid, race);
    city.put_at(place->cell);
    land.objects.put(std::move(city));

    GameState& player = enter(std::move(made), {});
    show_city(player);
    mark(player);
    return &player;
}

std::optional<json::Fault> Realm::add(Id uid, std::string_view state, const std::string& salt) {
    auto made = std::make_unique<GameState>(clock, GameState::Mode::deciding);
    if (auto fault = apply_state(*made, state, Form::store)) return fault;
    made->uid = uid;
    settle(*made);
    rules::fog_fit(*made);
    enter(std::move(made), salt);
    return std::nullopt;
}

/// From now on the player belongs to the kingdom, which hears of all that he does.
GameState& Realm::enter(std::unique_ptr<GameState> made, std::string salt) {
    constexpr std::size_t SALT = 32;
    GameState& player = *states_.emplace_back(std::move(made));
    player.world = this;
    const std::size_t place = players().size();
    index_.add(player);
    if (salt.empty()) {
        salt = digest::hex(secret_(SALT));
        unsaved.add(player.uid);
    }
    salts_[player.uid] = std::move(salt);
    heard_.push_back(player.changed.connect([this, place] {
        GameState& changed = *players()[place];
        if (!is_playing_) changed.last_seen = std::max(changed.last_seen, now());  // all until now is played
        index_.touch(place);
        mark(changed);
    }));
    // Whoever gives a reward says what it is for. How many an order heals his client may not know, nor that it
    // ends some work with an ally's help.
    heard_.push_back(player.toast.connect([this, &player](const Toast& toast) {
        using enum Toast::About;
        const bool is_known = &player == ordering && toast.about != healed && toast.about != built;
        if (!is_known && toast.about != reward) toasted(player.uid, toast.text);
    }));
    return player;
}

void Realm::alert(Alert told) {
    const bool is_by_other = deed_ && deed_->player_.uid != told.uid;
    if (is_by_other && !ears_.hear(told.uid, deed_->player_.uid, now())) return count_told(told.uid);
    warn(std::move(told));
}

void Realm::warn(Alert told) {
    count_told(told.uid);
    if (hushed_) return hushed_->push_back(std::move(told));
    told.now = now();
    alerted(told);
}

std::vector<Alert> Realm::hush(const std::function<void()>& deed) {
    std::vector<Alert> told;
    std::vector<Alert>* const outer = std::exchange(hushed_, &told);
    deed();
    hushed_ = outer;
    return told;
}

void Realm::log_news(Id alliance, std::string text, AllianceNews::Kind kind, std::int64_t until) {
    constexpr std::size_t MOST = 40;
    if (alliance.empty()) return;
    // Later they read it among the news.
    for (const GameState* const member : members(alliance))
        if (kind == AllianceNews::Kind::info)
            count_told(member->uid);
        else
            alert({member->uid, "Альянс: " + text, until > 0 ? until : now() + DAY_S});
    std::vector<AllianceNews>& news = alliance_log[alliance];
    news.insert(news.begin(), {now(), std::move(text), kind, deed_ ? deed_->player_.uid : Id()});
    if (news.size() <= MOST) return;
    // Of whoever has filled most of it, the oldest line goes: nobody makes others' news vanish.
    const auto lines = [&news](const AllianceNews& each) {
        return std::ranges::count(news, each.by, &AllianceNews::by);
    };
    news.erase(std::prev(std::ranges::max_element(news.rbegin(), news.rend(), {}, lines).base()));
}

void Realm::report_new(GameState& player, const Report& report) {
    count_told(player.uid);
    reported(player, report);
    for (const auto& service : services_) service->reported(player, report);
}
