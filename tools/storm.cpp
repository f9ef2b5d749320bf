#include <fmt/core.h>

#include <list>
#include <map>

#include "arguments.h"
#include "base/log.h"
#include "content/data.h"
#include "content/game.h"
#include "game/actions.h"
#include "game/save.h"
#include "server/services/meetings.h"
#include "server/services/rallies.h"
#include "server/social/alliance_goods.h"
#include "staging/land.h"
#include "staging/town.h"
#include "tests/game/guesses.h"
#include "tests/server/phone.h"

// What players can do to others who send whatever a client can send, without pause.

namespace {

constexpr const char* USAGE = R"(usage: build/release/storm MINUTES ATTACKERS [NAME...]

In a small kingdom, so many players of one alliance send one thing without pause, and call off what came of it: each
action, each request and each message that there is, or only those named. Prints how often the kingdom did it, and
what one of the others got in the worst minute; the first line tells what they get anyway. Fails when that is more
than one player may give them.
)";
constexpr const char *OWN = "al1", *OTHER = "al2";
constexpr int PACE = 50;  ///< messages a second, which is what the kingdom takes for long
constexpr int MINUTE = 60;
constexpr Troop FOOT{TroopType::infantry, 1};

struct Deed {
    std::string_view name, kind, method;
    std::string (*arguments)(Guesses&, Random&);
};

template <const auto& ACTION>
constexpr Deed deed_of_action{
    ACTION.name, CallMessage::KIND, ACTION.name, [](Guesses& guesses, Random& random) {
        return guesses.arguments<typename std::remove_cvref_t<decltype(ACTION)>::Arguments>(random);
    }};
template <const auto& REQUEST>
constexpr Deed deed_of_request{
    REQUEST.name, RequestMessage::KIND, REQUEST.method, [](Guesses& guesses, Random& random) {
        return guesses.arguments<typename std::remove_cvref_t<decltype(REQUEST)>::Arguments>(
            random, REQUEST.part.empty() ? "" : '"' + std::string(REQUEST.part) + '"');
    }};

constexpr Deed DEEDS[] = {
    {"nothing", "", "", nullptr},
    {AuthMessage::KIND, AuthMessage::KIND, "", nullptr},
    {SessionCutMessage::KIND, SessionCutMessage::KIND, "", nullptr},
    {PingMessage::KIND, PingMessage::KIND, "", nullptr},
    {"scouts", CallMessage::KIND, action::send_march.name,
     [](Guesses&, Random&) -> std::string { return R"(["p_stranger0",{},"","scout"])"; }},
#define ACTION(id, ...) deed_of_action<action::id>,
#include "game/actions.def"
#undef ACTION
#define REQUEST(id, ...) deed_of_request<request::id>,
#define QUESTION REQUEST
#include "protocol/requests.def"
#undef QUESTION
#undef REQUEST
};

/// Without which nothing comes of a deed; or null.
const Deed* before(std::string_view name) {
    std::string_view first;
    if (name == request::fort_back.name) first = request::fort_reinforce.name;
    if (name == request::gate_back.name) first = request::gate_reinforce.name;
    if (name == request::war_home.name) first = request::war_move.name;
    for (const std::string_view order :
         {action::recall.name, action::halt.name, action::redirect.name, action::retreat.name})
        if (name == order) first = action::send_march.name;
    return first.empty() ? nullptr : std::ranges::find(DEEDS, first, &Deed::name);
}

/// What a player got.
struct Heard {
    double texts = 0, bytes = 0;

    void add(const std::string& text) {
        const std::string_view kind = message_kind(text);
        texts += kind == ToastMessage::KIND || kind == FeedMessage::KIND || kind == ReportMessage::KIND;
        bytes += static_cast<double>(text.size());
    }
};

/// Players of one kind who listen, and the most that one of them got in a minute.
struct Audience {
    struct Listener {
        Phone phone;
        Heard heard;
    };
    std::list<Listener> all;
    Heard most;

    void listen() {
        for (Listener& each : all)
            while (const auto text = each.phone.socket.take()) each.heard.add(*text);
    }
    void end_minute() {
        for (Listener& each : all) {
            const Heard heard = std::exchange(each.heard, {});
            most.texts = std::max(most.texts, heard.texts);
            most.bytes = std::max(most.bytes, heard.bytes);
        }
    }
    double kb_a_second() const { return most.bytes / 1000 / MINUTE; }
};

struct Attacker {
    GameState& player;
    Guesses guesses;
    Random random;
    Phone phone;
};

/// By name, the arguments that the kingdom has accepted.
using Accepted = std::map<std::string_view, std::vector<std::string>>;

class Storm {
  public:
    Storm(const Deed& deed, int attackers) : deed_(deed), before_(before(deed.name)) {
        realm_.ask_alliance = [](Id, std::string) -> Task<std::optional<Realm::AllianceName>> {
            co_return Realm::AllianceName{"Львы", "ЛЕВ"};
        };
        for (int i = 0; i < attackers; ++i) settle(name("bad", i), OWN);
        for (int i = 0; i < STRANGERS; ++i) settle(name("stranger", i), "");
        for (int i = 0; i < FOES; ++i) settle(name("foe", i), OTHER);
        for (int i = 0; i < ALLIES + ABSENT; ++i) settle(name("ally", i), OWN);
        double side = -5;
        for (const char* const uid : {"foe0", "stranger0", "ally0"}) {  // neighbours of the first attacker
            GameState& player = *realm_.player(Id(uid));
            player.home_cell = realm_.player("bad0"_id)->home_pos() + Vec2{-5, std::exchange(side, side + 5)};
            realm_.home.kingdom.objects.change(realm_.city(player.uid)->id,
                                               [&](MapObject& city) { city.put_at(*player.home_cell); });
        }
        give_land();
        get_friends_ready();
        kingdom_.play(180);
        for (int i = 0; i < attackers; ++i) {
            GameState& player = *realm_.player(Id(name("bad", i)));
            attackers_.push_back(
                {player, guesses(player), Random(i), Phone(kingdom_, std::string(player.uid.text()))});
        }
    }

    /// What the kingdom accepts, found out before anybody counts.
    Accepted rehearse() {
        constexpr int TRIES = 6000;
        constexpr std::size_t ENOUGH = 40;
        accepted_[deed_.name] = examples(deed_.name);
        if (before_) accepted_[before_->name] = examples(before_->name);
        if (!accepted_[deed_.name].empty()) return accepted_;
        for (int i = 0; i < TRIES && accepted_[deed_.name].size() < ENOUGH; ++i) {
            act(attackers_.front());
            if (realm_.purse.refuses(attackers_.front().player.uid, deed_.name, realm_.now()))
                kingdom_.play(10 * MINUTE);
            if (i % 10 != 0) continue;
            kingdom_.play(1);
            if (!before_) attackers_.front().player.marches.clear();
        }
        return accepted_;
    }

    /// False when others got more than one player may give them.
    bool run(int minutes, Accepted accepted) {
        accepted_ = std::move(accepted);
        enter(allies_, "ally", ALLIES);
        enter(foes_, "foe", FOES);
        enter(strangers_, "stranger", STRANGERS);
        int missed = 0, most_missed = 0;
        const Connection heard = kingdom_.gate.missed.connect([&](const Alert&) { ++missed; });
        kingdom_.play(3);
        for (Audience* const each : audiences()) each->listen(), each->end_minute(), each->most = {};
        const std::size_t kept = this->kept();
        sent_ = done_ = missed = 0;
        refusals_.clear();
        for (int minute = 0; minute < minutes; ++minute) {
            for (int second = 0; second < MINUTE; ++second) {
                for (int i = 0; i < PACE; ++i)
                    for (Attacker& attacker : attackers_) see_who_waits([&] { act(attacker); });
                see_who_waits([&] { kingdom_.play(1); });
                for (Audience* const each : audiences()) each->listen();
            }
            for (Audience* const each : audiences()) each->end_minute();
            most_missed = std::max(most_missed, std::exchange(missed, 0));
        }
        const double grown = (static_cast<double>(this->kept()) - static_cast<double>(kept)) / 1e6,
                     greeting = this->greeting() / 1e6;
        bool is_over = greeting > 1 || (attackers_.size() == 1 && (grown > 1 || longest_ > 0.25));
        for (const Audience* const each : audiences())
            is_over |= attackers_.size() == 1 && (each->most.texts > MINUTE || each->kb_a_second() > 5);
        const auto refusal =
            std::ranges::max_element(refusals_, {}, &std::pair<const std::string, int>::second);
        fmt::print(
            "{:<18}{:>7}{:>7} |{:>6}{:>6}{:>6}{:>6} |{:>6.1f}{:>6.1f}{:>6.1f} |{:>7.2f}{:>7.2f}{:>7.0f}  "
            "{}{}\n",
            deed_.name, sent_, done_, allies_.most.texts, foes_.most.texts, strangers_.most.texts,
            most_missed / ABSENT, allies_.kb_a_second(), foes_.kb_a_second(), strangers_.kb_a_second(), grown,
            greeting, longest_ * 1000, is_over ? "over  " : "",
            refusal == refusals_.end() ? "" : refusal->first);
        return !is_over;
    }
    static void print_head() {
        fmt::print("{:<18}{:>14} |{:>24} |{:>18} |{:>7}{:>7}{:>7}\n", "", "orders", "texts in a minute",
                   "KB a second", "MB", "MB to", "ms to");
        fmt::print("{:<18}{:>7}{:>7} |{:>6}{:>6}{:>6}{:>6} |{:>6}{:>6}{:>6} |{:>7}{:>7}{:>7}\n", "", "sent",
                   "done", "ally", "foe", "other", "away", "ally", "foe", "other", "kept", "enter", "wait");
    }

  private:
    static inline const AuthMessage TODAY{.others_parts = true, .takes_changes = true};
    static constexpr int ALLIES = 20, ABSENT = 5, FOES = 4, STRANGERS = 4;

    static std::string name(const char* who, int number) { return who + std::to_string(number); }
    std::array<Audience*, 3> audiences() { return {&allies_, &foes_, &strangers_}; }

    void enter(Audience& audience, const char* who, int count) {
        for (int i = 0; i < count; ++i) audience.all.push_back({Phone(kingdom_, name(who, i), TODAY), {}});
    }

    /// A stranger asks something just before, and waits for his answer.
    template <class Work>
    void see_who_waits(Work work) {
        auto& [phone, heard] = strangers_.all.back();
        const double start = clocks::steady();
        phone.send(PingMessage{});
        work();
        phone.next<PongMessage>(
            [&heard = heard](const std::string&, const std::string& text) { heard.add(text); });
        longest_ = std::max(longest_, clocks::steady() - start);
    }

    /// Bytes that an ally gets who enters now.
    double greeting() {
        Phone phone(kingdom_);
        Heard heard;
        phone.send(Phone::auth(name("ally", ALLIES), TODAY));
        phone.send(PingMessage{});
        phone.next<PongMessage>([&](const std::string&, const std::string& text) { heard.add(text); });
        return heard.bytes;
    }

    void settle(const std::string& uid, const char* alliance) {
        GameState& player = kingdom_.join(uid.c_str());
        staging::grow(player);
        player.created_at -= 30 * DAY_S;
        player.shield_until = 0;
        player.alliance = Id(alliance);
        player.alliance_tag = alliance;
        for (const char* const building : {"embassy", "market"}) staging::set_level(player, building, 5);
        player.build_queue = {{{player.now(), player.now() + 50'000}, "farm", 7}};
        player.build_queue.front().help_ask = true;
        player.touch();
    }

    /// Both alliances have some land, and the other one holds whatever else can be held.
    void give_land() {
        kingdom_.play(1);  // the war begins
        for (Land* const land : {&realm_.home, realm_.war.get()})
            for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy, ObjectKind::shrine}) {
                std::vector<Id> sites;
                for (const MapObject* const site : land->kingdom.objects.of(kind)) sites.push_back(site->id);
                for (std::size_t i = 0; i < sites.size(); ++i)
                    land->kingdom.objects.change(sites[i], [&](MapObject& site) {
                        site.alliance = Id(i % 2 ? OWN : OTHER);
                        site.tag = site.alliance.text();
                        if (kind == ObjectKind::shrine && i % 2)
                            site.owner = realm_.player("bad0"_id)->war_camp;
                    });
            }
        MapObjects& objects = realm_.home.kingdom.objects;
        const KingdomRules& rules = data().game.kingdom;
        const auto put = [&](const char* id, ObjectKind kind, const char* beside, double x) {
            const GameState& owner = *realm_.player(Id(beside));
            MapObject object{.id = Id(id), .kind = kind};
            object.put_at(owner.home_pos() + Vec2{x, 4});
            object.alliance = owner.alliance;
            object.tag = owner.alliance_tag;
            object.land_radius = kind == ObjectKind::flag ? rules.flag_radius : rules.fort_radius;
            object.built_at = realm_.now() - 1;
            object.durability = object.durability_max = 1e9;
            objects.put(std::move(object));
        };
        put("f1", ObjectKind::flag, "bad0", 4);
        objects.change("f1", [](MapObject& flag) { flag.land_radius = 25; });  // room for a fort
        put("f2", ObjectKind::flag, "foe0", 4);
        put("af2", ObjectKind::afort, "foe0", 8);
        if (deed_.name != request::place_fort.name) put("af1", ObjectKind::afort, "bad0", 8);
    }

    static OrNone<HeroId> hero(const GameState& player, int place) {
        return (player.heroes.begin() + place)->first;
    }

    /// Allies gather for rallies, and stand in the city of the first attacker.
    void get_friends_ready() {
        const MapObjects& objects = realm_.home.kingdom.objects;
        for (int i = 0; i < ALLIES; ++i) {
            GameState& ally = *realm_.player(Id(name("ally", i)));
            const Army some{{FOOT, 100}};
            realm_.service<Rallies>()->start(ally, objects.of(ObjectKind::boss).front()->id, hero(ally, 0),
                                             some, 3600);
            action::send_march(ally, "p_bad0", some, hero(ally, 1), MarchKind::reinforce);
        }
    }

    /// What nobody would guess.
    std::vector<std::string> examples(std::string_view name) const {
        const GameState& player = attackers_.front().player;
        const Army one{{FOOT, 1}}, many{{FOOT, 500}};
        std::vector<std::string> all;
        const auto add = [&all](auto... arguments) {
            all.push_back(json::text(std::tuple(std::move(arguments)...), Form::wire));
        };
        const auto nearest = [&](ObjectKind kind) { return staging::nearest(player, kind)->id; };
        if (name == action::send_march.name && deed_.name == action::retreat.name) {
            add(nearest(ObjectKind::camp), many, hero(player, 0), MarchKind::attack);
        } else if (name == action::send_march.name) {
            add("p_foe0"_id, one, hero(player, 0), MarchKind::scout);
            add("p_stranger0"_id, one, hero(player, 0), MarchKind::scout);
            add("p_foe0"_id, one, hero(player, 0), MarchKind::attack);
            add("p_stranger0"_id, one, hero(player, 1), MarchKind::attack);
            add("p_ally0"_id, one, hero(player, 2), MarchKind::reinforce);
        } else if (name == action::retreat.name) {
            add("out1"_id);
        } else if (name == action::redirect.name) {
            add("out1"_id, "p_stranger0"_id, MarchKind::attack);
        } else if (name == action::send_rally.name) {
            add(nearest(ObjectKind::boss),
                std::vector<SquadOrder>{{hero(player, 0), many}, {hero(player, 1), many}});
        } else if (name == request::reinf_home.name) {
            for (const Reinforcement& each : player.reinf_in) add(each.uid, each.mid);
        }
        return all;
    }

    /// Whatever can be used up.
    static void equip(GameState& player) {
        for (const Resource resource : {Resource::food, Resource::wood, Resource::stone, Resource::gold})
            player.resources[resource] = 1e6;
        player.troops = {{FOOT, 50'000}};
        player.gems = player.medals = 100'000;
        player.wounded = {{FOOT, 40}};
        player.build_queue = {{{player.now(), player.now() + 50'000}, "farm", 7}};  // nobody helps yet
        player.queues_max = 2;
        for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60})
            player.speedups[size] = 99;
        player.daily.summon.silver_keys = player.daily.summon.gold_keys = player.daily.summon.books = 99;
        player.touch();
    }

    Guesses guesses(const GameState& player) const {
        Guesses::Words words{"0", "1", "10", "600", "true", "false", "[]", R"("")", R"("Имя")"}, targets;
        words.insert({R"({"infantry:1":1})", R"({"infantry:1":500})", R"({"gold":1})", R"({"id":"c1_th2"})"});
        Guesses::add_words(words, state_text(player, Form::store));
        std::vector<HeroId> heroes;
        for (const auto& [id, hero] : player.heroes) heroes.push_back(id);
        words.insert(json::text(heroes));
        const Vec2 home = player.home_pos();
        for (int x = -20; x <= 20; x += 5)
            for (int y = -20; y <= 20; y += 5) {
                words.insert(fmt::format(R"({{"v2":[{},{}]}})", home.x + x, home.y + y));
                words.insert(std::to_string(static_cast<int>(home.x) + x));
                words.insert(std::to_string(static_cast<int>(home.y) + y));
            }
        const auto add = [&](Id id) { targets.insert('"' + std::string(id.text()) + '"'); };
        const auto is_own = [](const MapObject& object) { return object.alliance == Id(OWN); };
        for (std::size_t i = 0; i < names_of<ObjectKind>.size(); ++i) {
            const auto kind = static_cast<ObjectKind>(i);
            if (const MapObject* const object = staging::nearest(player, kind)) add(object->id);
            if (const MapObject* const object = staging::nearest(player, kind, is_own)) add(object->id);
        }
        for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
            add(shrine->id);
        for (const Rally& rally : realm_.service<Rallies>()->all()) add(rally.id);
        for (const GameState* const other : realm_.players()) add(realm_.city(other->uid)->id);
        words.insert(targets.begin(), targets.end());
        for (const Technology& each : alliance_goods::technologies())
            words.insert('"' + std::string(each.id.text()) + '"');
        Guesses::add_words(words, json::text(alliance_goods::shop()));
        Guesses::add_words(words, R"("ally0","ally1","foe0","stranger0","al1","al2","out1","out2")");
        return {words, targets};
    }

    /// Sends one thing more, or what has to come before it, or calls off what came of it.
    void act(Attacker& attacker) {
        constexpr double KNOWN = 0.95;
        constexpr int TURN = 20;  ///< seconds in which armies may arrive, or never do
        const double calls_off = realm_.now() / TURN % 2 ? 0.2 : 0;
        Random& random = attacker.random;
        equip(attacker.player);
        if (!deed_.arguments) return send_message(attacker);
        const Deed* const deed = before_ && random.chance(0.5) ? before_ : &deed_;
        if (random.chance(calls_off)) {
            if (attacker.player.alliance != Id(OWN))
                attacker.phone.request(request::set_alliance.method, "[\"" + std::string(OWN) + "\"]");
            else if (!attacker.player.marches.empty())
                attacker.phone.call(std::string(action::recall.name), now(attacker, "[\"out1\"]"));
            return;
        }
        std::vector<std::string>& known = accepted_[deed->name];
        const bool knows = !known.empty() && random.chance(KNOWN);
        const std::string arguments =
            knows ? known[random.bits() % known.size()] : deed->arguments(attacker.guesses, random);
        const Reply reply = send(attacker, *deed, now(attacker, arguments));
        if (reply && !knows) known.push_back(arguments);
        if (deed != &deed_) return;
        ++sent_;
        done_ += reply.ok;
        if (!reply) ++refusals_[reply.text.empty() ? reply.err : reply.text];
    }

    /// Names the armies that are out now.
    static std::string now(const Attacker& attacker, std::string arguments) {
        int number = 0;
        for (const March& march : attacker.player.marches) {
            if (march.kind == MarchKind::scout) continue;
            const std::string word = "\"out" + std::to_string(++number) + '"';
            if (const auto at = arguments.find(word); at != arguments.npos)
                arguments.replace(at, word.size(), '"' + std::string(march.id.text()) + '"');
        }
        return arguments;
    }

    static Reply send(Attacker& attacker, const Deed& deed, const std::string& arguments) {
        if (deed.kind == CallMessage::KIND) {
            const AckMessage ack = attacker.phone.call(std::string(deed.method), arguments);
            return {ack.ok, ack.text, ack.err};
        }
        Reply reply;
        if (json::parse(attacker.phone.request(deed.method, arguments).text, reply, {.form = Form::wire}))
            return Reply::refused();
        return reply;
    }

    void send_message(Attacker& attacker) {
        const std::string uid(attacker.player.uid.text());
        if (deed_.kind == PingMessage::KIND) attacker.phone.send(PingMessage{});
        if (deed_.kind == SessionCutMessage::KIND)
            attacker.phone.send(SessionCutMessage{kingdom_.token(uid)});
        if (deed_.kind == AuthMessage::KIND) {
            again_.emplace_back(kingdom_).send(Phone::auth(uid));
            if (again_.size() > 20) again_.pop_front();
        }
        ++sent_;
    }

    /// Bytes of all that is to be stored.
    std::size_t kept() const {
        std::size_t bytes =
            json::text(realm_.home.kingdom.objects).size() + json::text(realm_.alliance_log).size();
        for (const auto& service : realm_.services()) bytes += service->stored().text.size();
        for (const GameState* const player : realm_.players())
            bytes += state_text(*player, Form::store).size();
        return bytes;
    }

    const Deed& deed_;
    const Deed* const before_;
    OpenKingdom kingdom_{{.pace = 0}, let_players_meet, 300};
    Realm& realm_ = kingdom_.realm;
    std::list<Attacker> attackers_;
    std::list<Phone> again_;  ///< of an attacker who enters all the time
    Audience allies_, foes_, strangers_;
    double longest_ = 0;  ///< that a stranger had to wait
    Accepted accepted_;
    int sent_ = 0, done_ = 0;  ///< by all attackers
    std::map<std::string, int> refusals_;
};

}  // namespace

int main(int count, char** given) try {
    const int minutes = number(count, given, 1, -1), attackers = number(count, given, 2, -1);
    if (minutes < 1 || attackers < 1) {
        fmt::print(stderr, "{}", USAGE);
        return 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    logs::set_level(logs::Level::error);
    use_data(Data::load("data"));
    Storm::print_head();
    const std::vector<std::string_view> wanted(given + 3, given + count);
    for (const std::string_view name : wanted)
        if (std::ranges::count(DEEDS, name, &Deed::name) == 0)
            throw std::runtime_error(fmt::format("nobody can send {}", name));
    bool good = true;
    for (const Deed& deed : DEEDS) {
        if (!wanted.empty() && std::ranges::count(wanted, deed.name) == 0) continue;
        // All that is tried happens in another kingdom, where everything has the same names.
        Accepted accepted = Storm(deed, attackers).rehearse();
        good &= Storm(deed, attackers).run(minutes, std::move(accepted));
    }
    return good ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "storm: {}\n", error.what());
    return 1;
}
