#include "base/text.h"
#include "content/heroes.h"
#include "engine/frames.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/routes.h"
#include "screens/dev/player.h"
#include "screens/dev/stand_in.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/land.h"

// What only a real kingdom can show.

namespace {

using dev::Player;
using dev::Said;
using dev::tell;

/// What a test stand can be asked for: `wish("th", 10)`.
template <class... Arguments>
std::string wish(const char* command, Arguments... arguments) {
    return json::text(std::tuple{command, arguments...}, Form::wire);
}

/// One after the other comes true.
Task<> grant(Player& player, std::vector<std::string> wishes) {
    for (const std::string& wish : wishes) {
        auto asked = player.screen.parts().net.k("debug", wish);
        co_await std::move(asked);
    }
}

Task<> come_back(Player& player, int pass) {
    constexpr double AWAY = 1, MOST = 20;
    Net& net = player.screen.parts().net;
    net.leave();
    co_await frames::after(AWAY);
    bool is_in = false;
    const Connection entered = net.entered.connect([&] { is_in = true; });
    const double start = clocks::steady();
    net.enter();
    while (!is_in && clocks::steady() < start + MOST) co_await frames::next();
    tell("relogin %d: %s за %d мс", pass, is_in ? "вошёл" : "НЕ ВОШЁЛ",
         static_cast<int>((clocks::steady() - start) * 1000));
}

/// An army of that ruler that can be met.
const OtherMarch* army_of(const Net& net, const std::string& enemy) {
    constexpr std::array MET{MarchPhase::idle, MarchPhase::out, MarchPhase::work};
    const auto others = net.others();
    const auto found = std::ranges::find_if(others, [&](const OtherMarch& other) {
        return other.name == enemy && std::ranges::count(MET, other.phase) > 0;
    });
    return found == others.end() ? nullptr : &*found;
}

struct Plan {
    Zone zone;
    std::vector<ObjectKind> kinds;
};

std::string names_of_kinds(const Plan& plan) {
    std::vector<std::string> names;
    for (const ObjectKind kind : plan.kinds) names.emplace_back(name_of(kind));
    return text::join(names, ",");
}

/// Sends armies over the map of rings, as a player would.
class RingPlay {
  public:
    explicit RingPlay(GameState& game) : game_(game) {}

    void step() {
        constexpr double TOLD_EVERY = 30, PAUSE = 2;
        if (frames::now() >= next_told_) {
            next_told_ = frames::now() + TOLD_EVERY;
            tell_ways();
        }
        if (rules::armies_out(game_) >= std::min(3, rules::march_slots(game_)) || frames::now() < next_sent_)
            return;
        next_sent_ = frames::now() + PAUSE;
        send();
    }
    int tried() const { return tries_; }

  private:
    void tell_ways() const {
        const NavStat& stat = game_.nav->stat;
        tell("RINGNAV n %d, средний %.2f мс, худший %.2f мс, отказов %d, походов %d", stat.n,
             stat.us / 1000 / static_cast<double>(std::max<std::int64_t>(1, stat.n)), stat.max_us / 1000,
             stat.fail, rules::armies_out(game_));
    }

    void send() {
        const Plan plans[] = {{RING_II, {ObjectKind::camp, ObjectKind::boss}},
                              {RING_I, {ObjectKind::camp}},
                              {RING_I, {ObjectKind::node}}};
        const Plan& plan = plans[tries_++ % 3];
        const char* const ring = plan.zone == RING_I ? "I" : "II";
        const MapObject* const target = nearest(plan);
        if (!target) return tell("RINGPLAY: нет цели %s в кольце %s", names_of_kinds(plan), ring);
        const HeroId hero = dev::free_hero(game_);
        const int most = rules::march_capacity(game_, hero);
        const auto part = [most](int sevenths) { return static_cast<double>(most * sevenths / 7); };
        const Army army{{{TroopType::infantry, 1}, part(3)},
                        {{TroopType::cavalry, 1}, part(2)},
                        {{TroopType::archer, 1}, part(2)}};
        const MarchKind kind = target->kind == ObjectKind::node ? MarchKind::gather : MarchKind::attack;
        const std::string refusal = rules::march_block(game_, target->id, army, hero, kind);
        const bool sent =
            refusal.empty() && action::send_march(game_, target->id, army, OrNone<HeroId>(hero), kind).ok;
        tell("RINGPLAY %d: %s %s кольцо %s %s в %.0f кл., герой %s — %s %s", tries_, target->id.text(),
             name_of(target->kind), ring, dev::cell(target->at()), target->at().distance(game_.home_pos()),
             hero.text(), dev::yes(sent), refusal);
    }

    const MapObject* nearest(const Plan& plan) const {
        constexpr double NOT_BESIDE = 6;
        const MapObject* found = nullptr;
        const auto away = [&](const MapObject& object) { return object.at().distance(game_.home_pos()); };
        const Zones& zones = game_.kingdom->terrain().zones;
        for (const ObjectKind kind : plan.kinds)
            for (const MapObject* const object : game_.kingdom->objects.of(kind))
                if (away(*object) > NOT_BESIDE && !object->is_waiting() &&
                    zones.zone_of(object->at()) == plan.zone &&
                    std::ranges::count(game_.marches, MarchTarget(object->id), &March::target) == 0 &&
                    (!found || away(*object) < away(*found)))
                    found = object;
        return found;
    }

    GameState& game_;
    int tries_ = 0;
    double next_told_ = 0, next_sent_ = 0;
};

std::string objects_by_zone(const Kingdom& kingdom) {
    OrderedMap<std::string, int> counts;
    for (const MapObject& object : kingdom.objects)
        ++counts[text::filled("%d:%s", static_cast<int>(kingdom.terrain().zones.zone_of(object.at())),
                              name_of(object.kind))];
    return json::text(counts);
}

}  // namespace

void dev::join(Player& player, Id alliance) {
    auto* const kingdom = dynamic_cast<StandIn*>(&player.screen.parts().net);
    if (!kingdom || !kingdom->city()) return;
    kingdom->seen.alliance.id = alliance;
    kingdom->city()->alliance = player.game().alliance = alliance;
    kingdom->city()->touch();
    kingdom->alliance_changed();
}

void dev::ask_for_help(Player& player, const Said& said) {
    if (auto* const kingdom = dynamic_cast<StandIn*>(&player.screen.parts().net))
        kingdom->seen.alliance.help = said.whole();
    join(player, "dev");
}

/// With orders under way that nobody has answered yet.
Task<> dev::relogin(Player& player, Said) {
    constexpr double UNDER_WAY = 2;
    constexpr int MORE = 3;
    CallLink* const link = player.game().link();
    for (int pass = 1; link && pass <= 2; ++pass) {
        int calls = link->send_call("mark_read", "[\"\"]") + MORE;
        while (--calls > 0) link->send_call("mark_read", "[\"\"]");
        co_await frames::after(UNDER_WAY);
        auto returning = come_back(player, pass);
        co_await std::move(returning);
    }
}

Task<> dev::fight_in_field(Player& player, std::string enemy) {
    constexpr int TRIES = 60;
    const Net& net = player.screen.parts().net;
    for (int i = 0; i < TRIES && !army_of(net, enemy); ++i) co_await frames::after(0.5);
    const OtherMarch* const other = army_of(net, enemy);
    if (!other) {
        tell("fieldgo: отряда %s нет", enemy);
        co_return;
    }
    GameState& game = player.game();
    const Army army{{{TroopType::infantry, 1}, 1000}, {{TroopType::cavalry, 1}, 550}};
    const MarchTarget target(other->uid, other->id);
    const HeroId hero = free_hero(game);
    const std::string refusal = rules::march_block(game, target, army, hero, MarchKind::attack);
    const bool sent = action::send_march(game, target, army, OrNone<HeroId>(hero), MarchKind::attack).ok;
    tell("fieldgo %s: %s %s", enemy, yes(sent), refusal);
    player.started.add(track(player));
}

Task<> dev::fight_in_war(Player& player, Said said) {
    GameState& game = player.game();
    const auto army = [](double foot, double bows, double horse, double staffs) {
        return Army{{{TroopType::infantry, 2}, foot},
                    {{TroopType::archer, 2}, bows},
                    {{TroopType::cavalry, 2}, horse},
                    {{TroopType::mage, 2}, staffs}};
    };
    auto preparing = grant(player, {wish("th", 10), wish("troops", army(6000, 4000, 3000, 2000))});
    co_await std::move(preparing);
    if (said.text() == "home") co_return;
    if (game.map_id != MapName::war) {
        auto moving = player.screen.parts().net.ask(request::war_move);
        co_await std::move(moving);
        co_await frames::after(1);
    }
    const MapObject* const shrine =
        staging::nearest(game, ObjectKind::shrine, [](const MapObject& one) { return one.owner != "k1"_id; });
    if (said.text() == "move" || !shrine) co_return;
    const Id target = shrine->id;
    const Vec2 place = shrine->at();
    auto holding = grant(player, {wish("war_ai", 300)});
    co_await std::move(holding);
    const HeroId hero = game.heroes.begin()->first;
    Army attackers = army(2500, 1700, 1600, 1000);
    const auto all = static_cast<double>(rules::troops_total(attackers));
    const double share = std::min(1.0, rules::march_capacity(game, hero) / all);
    for (auto& [troop, count] : attackers) count = std::floor(count * share);
    action::send_march(game, target, attackers, OrNone<HeroId>(hero), MarchKind::attack);
    co_await frames::after(1.5);
    if (!game.marches.empty()) {
        constexpr std::int64_t BEFORE = 3;
        const std::int64_t rest = game.marches.front().arrive - game.now() - BEFORE;
        auto hurrying = grant(player, {wish("time", std::max<std::int64_t>(0, rest))});
        co_await std::move(hurrying);
    }
    player.screen.parts().guide.focus_map(place);
}

Task<> dev::play_rings(Player& player, double minutes) {
    if (player.screen.parts().net.local_port <= 0) {
        tell("RINGPLAY: только стенд (local=порт)");
        co_return;
    }
    GameState& game = player.game();
    game.kingdom->test_open = true;
    const Army more{{{TroopType::infantry, 1}, 30'000},
                    {{TroopType::cavalry, 1}, 15'000},
                    {{TroopType::archer, 1}, 15'000}};
    std::vector<std::string> wishes{wish("gates_open", true), wish("th", 10), wish("troops", more)};
    const auto& heroes = data().race_heroes(game.race);
    for (std::size_t i = 0; i < 3 && i < heroes.size(); ++i)
        wishes.push_back(wish("hero_open", heroes[i]->id));
    auto preparing = grant(player, std::move(wishes));
    co_await std::move(preparing);
    player.started.add(track(player));
    co_await frames::after(3);
    tell("RINGPLAY: войска %s, героев %d, походов %d, объекты по зонам %s", json::text(game.troops),
         game.heroes.size(), rules::march_slots(game), objects_by_zone(*game.kingdom));
    RingPlay play(game);
    for (const double end = frames::now() + 60 * minutes; frames::now() < end; co_await frames::after(3))
        play.step();
    tell("RINGPLAY: конец, отправлено %d", play.tried());
}
