#include "life/kingdom_life.h"

#include <fmt/format.h>
#include <malloc.h>

#include "base/digest.h"
#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "content/heroes.h"
#include "game/march/reports.h"
#include "game/save.h"
#include "life/feuds.h"
#include "life/inspection.h"
#include "players/wishes.h"
#include "server/season/live_view.h"
#include "server/services/meetings.h"
#include "server/world_record.h"
#include "staging/time.h"
#include "staging/town.h"

namespace {

constexpr std::array NAMES{"Анна",  "Борис",  "Вера",   "Глеб",  "Дарья",   "Егор", "Жанна",  "Захар",
                           "Инна",  "Кирилл", "Лада",   "Макар", "Нина",    "Олег", "Полина", "Роман",
                           "Софья", "Тихон",  "Ульяна", "Фёдор", "Харитон", "Яна"};
constexpr std::array ALLIANCES{"Львы", "Волки", "Совы", "Вепри", "Рыси"};
constexpr std::size_t JOINERS = 5;  ///< of so many players one is in no alliance

std::string name_of_place(std::size_t place) {
    const std::size_t round = place / NAMES.size();
    return NAMES.at(place % NAMES.size()) + (round > 0 ? fmt::format(" {}", round + 1) : std::string());
}

/// A kingdom in which so many players have room.
int side_for(int players) {
    return math::clamp(static_cast<int>(60 * std::sqrt(static_cast<double>(players))), 240, 1200);
}

/// What the services keep of events, war and the life of alliances.
std::string stored_services(const Realm& realm) {
    std::string all;
    for (const auto& service : realm.services())
        if (std::ranges::count(std::array{"events", "war", "social"}, service->key()) > 0)
            all += service->stored().text;
    return all;
}

/// Breaches of one kind differ in their numbers alone.
std::string kind_of(std::string what) {
    std::erase_if(what, [](char c) { return c >= '0' && c <= '9'; });
    return what;
}

std::string known_secret(std::size_t size) { return std::string(size, 's'); }

}  // namespace

KingdomLife::KingdomLife(LifeRules rules, Tell tell)
    : rules_(rules), tell_(std::move(tell)), luck_(rules.seed) {}
KingdomLife::~KingdomLife() = default;

std::string KingdomLife::play() {
    logs::set_level(logs::Level::error);
    found();
    const std::int64_t end = GAMES_BEGIN + rules_.days * DAY_S;
    std::vector<std::int64_t> crashes;
    for (int i = 0; i < rules_.crashes; ++i)
        crashes.push_back(luck_.whole(3600, static_cast<int>(end - GAMES_BEGIN) - 3600));
    std::ranges::sort(crashes);
    for (const std::int64_t at : crashes) {
        const std::int64_t second = std::max(realm_->now() + 2, GAMES_BEGIN + at);
        const int before = luck_.whole(1, 600);
        live_until(std::max(realm_->now() + 1, second - before));
        save();
        live_until(second);
        crash(at == crashes.back() ? rules_.grows_to : 0);
    }
    live_until(end);
    sum_up();
    return digest();
}

/// Their cities are four days old, so that there can be war.
void KingdomLife::found() {
    constexpr std::int64_t AGE = 4 * DAY_S;
    realm_ =
        std::make_unique<Realm>(RealmRecord{.seed = rules_.seed,
                                            .map_v = 2,
                                            .size = rules_.side > 0 ? rules_.side : side_for(rules_.players),
                                            .created = GAMES_BEGIN},
                                known_secret);
    add_services(*realm_);
    realm_->found();
    realm_->begin();
    for (std::size_t i = 0; i < static_cast<std::size_t>(rules_.players); ++i) {
        const Id uid("u" + std::to_string(i + 1));
        GameState* const player = realm_->join(uid, RACE_KEYS.at(i % RACE_KEYS.size()), name_of_place(i));
        if (!player) break;
        staging::grow(*player);
        const double strength = luck_.real();
        for (auto& [troop, n] : player->troops) n = math::round_down(n * strength);
        for (const char* const building : {"embassy", "market", "hospital", "watchtower"})
            staging::set_level(*player, building, 4);
        staging::set_level(*player, "wall", 1);
        player->created_at = GAMES_BEGIN - AGE;
        player->shield_until = 0;
        if (i % JOINERS != 0) {
            const std::size_t side = i % ALLIANCES.size();
            player->alliance = Id(fmt::format("al{}", side));
            player->alliance_tag = ALLIANCES.at(side);
        }
        player->touch();
        books_.soldiers.open(*realm_, *player);
        citizens_.push_back({.uid = uid, .next = GAMES_BEGIN + luck_.whole(1, 4 * 3600)});
    }
    keeper_ = std::make_unique<Keeper>(store_, KeeperRules{.is_stand = true});
    open_office();
}

void KingdomLife::add_services(Realm& realm) const {
    let_players_meet(realm);
    realm.ask_alliance = [](Id, std::string alliance) -> Task<std::optional<Realm::AllianceName>> {
        const std::size_t side = alliance.size() == 3 ? static_cast<std::size_t>(alliance[2] - '0') : 9;
        if (side >= ALLIANCES.size()) co_return std::nullopt;
        co_return Realm::AllianceName{ALLIANCES.at(side), ALLIANCES.at(side)};
    };
}

void KingdomLife::open_office() {
    for (Citizen& citizen : citizens_) citizen.phone.reset();
    heard_.clear();
    office_ = std::make_unique<Office>(*realm_, books_);
    heard_.push_back(
        office_->breached.connect([this](Id player, const std::string& what) { breach(player, what); }));
    // Who is called to a rally looks at once.
    heard_.push_back(realm_->alerted.connect([this](const Alert& alert) {
        const auto citizen = std::ranges::find(citizens_, alert.uid, &Citizen::uid);
        if (citizen == citizens_.end() || !alert.text.ends_with("присоединяйтесь")) return;
        citizen->is_called = true;
        citizen->next = std::min(citizen->next, realm_->now() + 20);
    }));
    heard_.push_back(realm_->alerted.connect([this](const Alert& alert) {
        const std::string& text = alert.text;
        for (const char* const prize : {" 1-е место — ", " 2-е место — ", " 3-е место — ", " по очкам — "})
            if (text.find(prize) != text.npos) return say(realm_->player(alert.uid)->pname + ": " + text);
    }));
    heard_.push_back(realm_->reported.connect(
        [this](const GameState& player, const Report& report) { tell_report(player, report); }));
}

void KingdomLife::live_until(std::int64_t end) {
    constexpr std::int64_t MINUTE = 60;
    while (realm_->now() < end) {
        const auto next = std::ranges::min_element(citizens_, {}, &Citizen::next);
        const std::int64_t minute = (realm_->now() / MINUTE + 1) * MINUTE;
        const std::int64_t until = std::min({end, minute, std::max(next->next, realm_->now() + 1)});
        pass_time(until);
        if (until == minute) look_after_all();
        for (Citizen& citizen : citizens_)
            if (citizen.next <= until) tap(citizen);
    }
}

void KingdomLife::pass_time(std::int64_t end) {
    while (realm_->now() < end) {
        const std::int64_t next = realm_->now() + 1;
        std::vector<const GameState*> late;  // the war takes whatever is still out when it ends
        if (next == war::season_at(next - 1).war_end)
            for (const GameState* const player : realm_->players())
                if (player->map_id == MapName::war && !player->marches.empty()) late.push_back(player);
        realm_->play(next);
        for (const GameState* const player : late) books_.soldiers.open(*realm_, *player);
        if (next == live::event_at(next).end - 1) close_event();
    }
}

/// An event is in its last second.
void KingdomLife::close_event() {
    books_.prizes.close_event(*realm_);
    tell_standings();
    weigh();
}

/// Somebody looks at his game, or goes on looking.
void KingdomLife::tap(Citizen& citizen) {
    constexpr int TAP = 5, TAPS = 14, SHORTEST = 2 * 3600, LONGEST = 6 * 3600;
    const std::int64_t now = realm_->now();
    if (!citizen.phone) {
        citizen.phone = std::make_unique<Phone>(*office_, *realm_->player(citizen.uid));
        citizen.taps = TAPS;
    }
    Phone& phone = *citizen.phone;
    const auto nature = static_cast<std::size_t>(&citizen - citizens_.data());
    const bool knows_old_news = nature % 7 == 3;
    if (!knows_old_news) phone.refresh();
    const std::span<const Feud> all = feuds();
    const std::size_t liked = luck_.chance(0.5) ? nature : luck_.bits();
    const std::size_t place = liked % (all.size() + 1);
    const auto does = [&](const Feud& feud) {
        return phone.tap([&] { return feud.come(phone.state, phone, luck_).take(); });
    };
    if (std::exchange(citizen.is_called, false)) {
        does(feud_named("rallies"));
    } else if (luck_.chance(0.4)) {
        if (place == all.size())
            talk_nonsense(phone);
        else if (does(all[place]))
            ++deeds_[std::string(all[place].name)];
    } else {
        for (const Wish& wish : wishes()) {
            const bool is_wanted = wish.name != "scouts" || luck_.chance(0.1);
            if (is_wanted && phone.tap([&] { return wish.come_true(phone.state); })) break;
        }
    }
    citizen.next = now + TAP;
    if (--citizen.taps > 0) return;
    citizen.phone.reset();
    citizen.next = now + luck_.whole(SHORTEST, LONGEST);
}

/// Sends what others have sent, which makes little sense in his own city.
void KingdomLife::talk_nonsense(Phone& phone) {
    const auto& orders = office_->orders();
    if (orders.empty()) return;
    const Office::Order order = orders[luck_.bits() % orders.size()];
    if (order.is_request)
        office_->request(phone.player, order.method, order.arguments);
    else
        office_->call(phone.player, order.method, order.arguments);
}

void KingdomLife::look_after_all() {
    for (const Breach& each : inspect(*realm_)) breach(each.player, each.what);
    for (const GameState* const player : realm_->players()) {
        if (std::string fault = books_.prizes.fault(*realm_, *player); !fault.empty())
            breach(player->uid, fault);
        if (std::string fault = books_.soldiers.fault(*realm_, *player); !fault.empty()) {
            breach(player->uid, "солдаты — " + fault);
            books_.soldiers.open(*realm_, *player);
        }
    }
}

void KingdomLife::breach(Id uid, const std::string& what) {
    constexpr int MOST = 10, ORDERS = 5;
    if (++breaches[kind_of(what)] > MOST) return;
    const GameState* const player = realm_->player(uid);
    say(text::filled("НАРУШЕНО: %s (%s): %s", player ? player->pname : "", uid.text(), what));
    int told = 0;
    const auto& orders = office_->orders();
    for (auto order = orders.rbegin(); order != orders.rend() && told < ORDERS; ++order) {
        if (order->player != uid) continue;
        say(text::filled("    %s %s", order->method, order->arguments));
        ++told;
    }
}

void KingdomLife::save() {
    saving_ = keeper_->save(*realm_, saved_.empty());
    saved_.push_back({.at = realm_->now(), .books = books_, .services = stored_services(*realm_)});
    for (const GameState* const player : realm_->players())
        saved_.back().goods[player->uid] = goods_of(*player);
}

/// Often in the middle of a save, of which nothing or all is left.
void KingdomLife::crash(int grows_to) {
    if (luck_.chance(0.5)) {
        store_.good = luck_.whole(0, 6);
        store_.end = luck_.chance(0.5) ? MemoryStore::End::died : MemoryStore::End::last;
        save();
    }
    const std::int64_t at = realm_->now();
    const int away = luck_.whole(1, 900);
    saving_ = {};
    heard_.clear();
    for (Citizen& citizen : citizens_) citizen.phone.reset();
    plundered_ += office_->plundered, traded_ += office_->traded, taxed_ += office_->taxed;
    office_.reset();
    realm_.reset();
    store_.good = -1;
    keeper_ = std::make_unique<Keeper>(store_, KeeperRules{.resize_to = grows_to, .is_stand = true});
    Task<std::unique_ptr<Realm>> loading =
        keeper_->load(at + away, [this](Realm& realm) { add_services(realm); });
    realm_ = loading.take();
    const auto known = std::ranges::find(saved_, realm_->now(), &Saved::at);
    if (known == saved_.end()) throw std::runtime_error("сохранено не то, что было");
    books_ = known->books;
    open_office();
    if (grows_to == 0 && stored_services(*realm_) != known->services)
        breach({}, "службы помнят не то, что было");
    for (const GameState* const player : realm_->players()) {
        if (goods_of(*player) < known->goods.at(player->uid) - 0.01) breach(player->uid, "товар пропал");
        // The kingdom has told that it has grown before anybody could hear it.
        if (grows_to > 0) books_.prizes.count(*player, player->reports.front(), realm_->now());
    }
    saved_ = {*known};
    say(text::filled("Сервер упал и помнит всё до %d с назад", at - realm_->now()));
    pass_time(realm_->now() + 1);
    look_after_all();
    pass_time(at + away);
    look_after_all();
}

void KingdomLife::tell_report(const GameState& player, const Report& report) {
    const bool is_led = report.battle && report.battle->rally_me == 0;
    const bool is_feud = report.side == ReportSide::attack && is_led &&
                         (report.kind == ReportKind::player || report.kind == ReportKind::field ||
                          !report.battle->rally_table.empty());
    const bool is_told = is_feud || report.kind == ReportKind::relocate ||
                         (report.kind == ReportKind::market && !report.loot.empty());
    if (!is_told) return;
    std::string line = player.pname + ": " + report.title;
    if (report.battle && !report.battle->rally_table.empty())
        line += " · отрядов " + std::to_string(report.battle->rally_table.size());
    if (const std::string loot = data().res_line(report.loot); !loot.empty()) line += " · " + loot;
    if (report.battle) line += " · " + rules::loss_text(rules::loss_sums(report), player.race);
    say(line);
}

/// Who leads, before the prizes are given.
void KingdomLife::tell_standings() const {
    const auto list = [](const auto& rows, auto name, auto points) {
        constexpr std::size_t BEST = 3;
        std::vector<std::string> places;
        for (const auto& row : rows)
            if (places.size() < BEST)
                places.push_back(fmt::format("{}. {} {}", places.size() + 1, row.*name, row.*points));
        return text::join(places, ", ");
    };
    GameState& any = *realm_->players().front();
    const LiveView view = live_view(*realm_, any);
    say(fmt::format("{}: {}; участников {}", view.event->name,
                    list(view.event->top, &TopRow::name, &TopRow::pts), view.event->players));
    const ArenaView arena = office_->ask(any, request::arena);
    say("Арена: " + list(arena.top, &ArenaView::Top::name, &ArenaView::Top::rating));
    if (view.war && view.war->phase == WarPhase::war)
        say("Война: " + list(view.war->kingdoms, &WarView::Camp::name, &WarView::Camp::score));
}

/// What the kingdom takes up, which must not grow for ever.
void KingdomLife::weigh() {
    constexpr double MB = 1 << 20;
    const auto memory = mallinfo2();
    std::size_t world = 0;
    for (const auto& [key, value] : world_texts(*realm_)) world += value.text.size();
    const double used = static_cast<double>(memory.uordblks + memory.hblkhd) / MB;
    if (first_week_mb_ == 0 && realm_->now() >= GAMES_BEGIN + live::CYCLE) first_week_mb_ = used;
    say(fmt::format(
        "Память {:.0f} МБ{}, мир {:.1f} МБ, из них события, война и общество {:.1f} МБ", used,
        first_week_mb_ > 0 ? fmt::format(" (в {:.2f} раза больше, чем после недели)", used / first_week_mb_)
                           : "",
        static_cast<double>(world) / MB, static_cast<double>(stored_services(*realm_).size()) / MB));
}

void KingdomLife::say(const std::string& text) const {
    const std::int64_t at = realm_->now() - GAMES_BEGIN + 8 * 3600;
    tell_(fmt::format("{} {:02}:{:02}  {}", at / DAY_S + 1, at / 3600 % 24, at / 60 % 60, text));
}

void KingdomLife::sum_up() const {
    const auto number = [](double n) { return text::fmt(n); };
    say(text::filled("Обучено %s, погибло %s", number(army_size(books_.soldiers.trained)),
                     number(army_size(books_.soldiers.dead))));
    say(text::filled("Разграблено %s, привезено друзьям %s, налог %s",
                     number(plundered_ + office_->plundered), number(traded_ + office_->traded),
                     number(taxed_ + office_->taxed)));
    say("Товары участников альянсов: " + books_.goods.shares());
    for (const auto& [name, count] : deeds_) tell_(fmt::format("    {}: {}", name, count));
    for (const auto& [kind, count] : breaches) tell_(fmt::format("НАРУШЕНО {} раз: {}", count, kind));
}

std::string KingdomLife::digest() const {
    std::string all;
    for (const GameState* const player : realm_->players())
        all += digest::sha256(state_text(*player, Form::store));
    all += json::text(realm_->home.kingdom.objects);
    return digest::hex(digest::sha256(all)).substr(0, 16);
}
