#include "witness/witness.h"

#include <fmt/format.h>

#include "base/clock.h"
#include "game/city/sight.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

constexpr double JUST_ENTERED = 3;

std::string report_text(const Report& report) {
    double loot = 0;
    for (const auto& [res, amount] : report.loot) loot += amount;
    return fmt::format("{} {}: {}; добыча {:.0f}, потери {:.0f}, опыт {:.0f}", name_of(report.kind),
                       report.win ? "победа" : "поражение", report.title, loot, army_size(report.lost),
                       report.exp);
}

/// What belongs to a button is heard with it.
bool is_own_sound(std::string_view sound) {
    return sound == "help" || sound == "march" || sound == "collect" || sound == "battle" || sound == "build";
}

/// The screen leaves out what it has just said.
bool is_shown_once(std::map<std::string, double>& shown, const std::string& text) {
    constexpr double PAUSE = 1.5;
    const double now = clocks::steady();
    return std::exchange(shown[text], now) < now - PAUSE;
}

/// The reports that he can read, in short.
std::string heads(const GameState& game) {
    std::vector<std::string> all;
    for (const Report& report : game.reports)
        if (!rules::report_held(report, game.sys_time()))
            all.push_back(fmt::format("{} {} {}", report.id.text(), report.title, report.read));
    return json::text(all);
}

template <class Message>
std::optional<Message> read(const std::string& text) {
    Message message;
    if (message_kind(text) != Message::KIND || json::parse(text, message, {.form = Form::wire}))
        return std::nullopt;
    return message;
}

}  // namespace

Witness::Witness(int player, GameState& game, PlayerSession& session, Findings& findings)
    : player_(player), game_(game), session_(session), findings_(findings) {
    game.net = this;
    listen();
}

void Witness::listen() {
    heard_.push_back(game_.toast.connect([this](const Toast& toast) {
        if (is_shown_once(toasts_, toast.text)) tell("toast", toast.text, false);
    }));
    heard_.push_back(game_.report_added.connect(
        [this](const Report& report) { tell("report", report_text(report), false); }));
    heard_.push_back(game_.sound.connect([this](std::string_view sound) {
        if (!is_own_sound(sound)) tell("sound", std::string(sound), false);
    }));
    heard_.push_back(session_.entered.connect([this] {
        excuse();
        entered_at_ = clocks::steady();
        note("entered");
    }));
    heard_.push_back(session_.net_lost.connect([this](std::string_view why) {
        excuse();
        note("lost: " + std::string(why));
    }));
}

void Witness::watch(GameState* city) {
    heard_there_.clear();
    city_ = city;
    if (!city) return;
    heard_there_.push_back(city->toast.connect([this](const Toast& toast) {
        if (is_shown_once(toasts_there_, toast.text))
            tell("toast", toast.text, true, 0, is_shown_elsewhere(toast));
    }));
    heard_there_.push_back(city->sound.connect([this](std::string_view sound) {
        if (!is_own_sound(sound)) tell("sound", std::string(sound), true);
    }));
}

/// What chests hold and requests bring stands in the answer, and the screen shows it in its own way. Rewards
/// that come by themselves have a text that says what they are for.
bool Witness::is_shown_elsewhere(const Toast& toast) const {
    constexpr double AT_ONCE = 0.15;
    const double now = clocks::steady();
    const bool is_called = now - called_at_ < AT_ONCE, is_answered = now - answered_at_ < AT_ONCE;
    return is_answered || (!is_called && toast.about == Toast::About::reward);
}

void Witness::hear_report(const Report& report) {
    // Of a fight at the wall he reads when he has seen it.
    const double waits = static_cast<double>(report.hold_until) - (city_ ? city_->clock.now() : 0);
    tell("report", report_text(report), true, clocks::steady() + std::max(0.0, waits));
}

void Witness::excuse() {
    entered_at_ = 0;
    stories_.clear();
    orders_.clear();
    ways_.clear();
    differed_.clear();
}

void Witness::note(std::string deed) {
    constexpr std::size_t MOST = 25, LONGEST = 200;
    const auto now = static_cast<std::int64_t>(clocks::steady());
    diary_.push_back(fmt::format("    {:02}:{:02}:{:04.1f} {}", now / 3600 % 24, now / 60 % 60,
                                 std::fmod(clocks::steady(), 60), deed.substr(0, LONGEST)));
    if (diary_.size() > MOST) diary_.pop_front();
}

void Witness::find(std::string_view what, std::string_view detail, const std::string& example) {
    std::string text = fmt::format("  player {}: {}\n", player_, example);
    for (const std::string& deed : diary_) text += deed + '\n';
    findings_.note(player_, what, detail, text);
}

void Witness::tell(std::string_view kind, std::string text, bool in_kingdom, double at, bool is_word) {
    if (!has_entered()) return;
    note(fmt::format("{} {}: {}", in_kingdom ? "  [kingdom]" : "  heard", kind, text));
    Story& story = stories_[kind];
    constexpr double AT_ONCE = 2;
    const double now = clocks::steady();
    (in_kingdom ? story.kingdom : story.client)
        .push_back({std::max(at, now), std::move(text), is_word, now - sent_at_ < AT_ONCE});
}

// Orders.

int Witness::send_call(std::string_view method, std::string arguments) {
    const int number = session_.send_call(method, arguments);
    note(fmt::format("#{} {} {}", number, method, arguments));
    if (number == 0) return 0;
    orders_[number] = {std::string(method), std::move(arguments)};
    sent_at_ = clocks::steady();
    return number;
}

void Witness::on_ack(int call, Answer accepted, std::string fail_text) {
    orders_[call].is_foreseen = true;
    session_.on_ack(call, std::move(accepted), std::move(fail_text));
}

void Witness::hear(bool to_kingdom, const std::string& text) {
    if (to_kingdom) {
        const auto call = read<CallMessage>(text);
        const auto request = read<RequestMessage>(text);
        const bool has_own_window = call && (call->method == "summon" || call->method == "skill_summon" ||
                                             call->method == "season_claim");
        if (request || has_own_window) answered_at_ = clocks::steady();
        if (call) called_at_ = clocks::steady();
        if (!request) return;
        orders_[request->seq] = {request->method, request->arguments.text, true};
        sent_at_ = clocks::steady();
        return note(fmt::format("#{} ? {} {}", request->seq, request->method, request->arguments.text));
    }
    if (const auto ack = read<AckMessage>(text)) take(*ack);
    if (const auto ack = read<RequestAckMessage>(text)) take(*ack);
    if (const auto toast = read<ToastMessage>(text)) {
        const bool is_known = std::ranges::any_of(stories_["toast"].kingdom, [&](const Told& told) {
            return !told.is_word && told.text == toast->text;
        });
        if (!is_known) tell("toast", toast->text, true, 0, true);
    }
}

void Witness::take(const AckMessage& ack) {
    const auto order = orders_.find(ack.seq);
    if (order == orders_.end()) return;
    const auto& [method, arguments, is_request, is_foreseen] = order->second;
    Count& count = orders[method];
    ++(ack.ok ? count.accepted : is_foreseen ? count.taken_back : count.refused);
    const std::string why = ack.text.empty() ? ack.err : ack.text;
    note(fmt::format("  #{} {} {}", ack.seq, ack.ok ? "ok" : "refused", why));
    if (!ack.ok) tell("toast", ack.text.empty() ? action_detail::REFUSED : ack.text, true, 0, true);
    if (ack.ok == is_foreseen) return;
    find(ack.ok ? "allowed what the client had refused" : "refused what the client had foreseen",
         method + " " + why, arguments);
}

void Witness::take(const RequestAckMessage& ack) {
    const auto order = orders_.find(ack.seq);
    if (order == orders_.end()) return;
    Reply reply;
    if (json::parse(ack.result.text, reply, {.form = Form::wire})) return;
    const std::string& arguments = order->second.arguments;
    const std::string part =
        arguments.starts_with("[\"") ? arguments.substr(2, arguments.find('"', 2) - 2) : "";
    const bool has_part = order->second.method == "social" || order->second.method == "war";
    Count& count = orders["? " + order->second.method + (has_part ? " " + part : "")];
    ++(reply.ok ? count.accepted : count.refused);
    note(fmt::format("  #{} {} {}", ack.seq, reply.ok ? "ok" : "refused", reply.text));
}

// What both tell.

void Witness::look(int under_way) {
    constexpr double PERIOD = 3, QUIET = 6;
    constexpr int USUAL = 2;  ///< messages that are always on their way
    if (!has_entered() || !city_) return;
    watch_ways();
    const double now = clocks::steady();
    if (now < next_look_) return;
    next_look_ = now + PERIOD;
    compare_stories();
    if (now - std::max(sent_at_, entered_at_) < QUIET || under_way > USUAL)
        differed_.clear();
    else
        compare_states();
}

void Witness::compare_stories() {
    for (auto& [kind, story] : stories_) compare(kind, story);
}

void Witness::compare(std::string_view kind, Story& story) {
    constexpr double PATIENCE = 14, APART = 12;
    const double now = clocks::steady();
    std::erase_if(story.client, [&](const Told& told) {
        const auto real = std::ranges::find_if(story.kingdom, [&](const Told& each) {
            return each.text == told.text && std::abs(each.at - told.at) < APART;
        });
        if (real != story.kingdom.end()) return story.kingdom.erase(real), true;
        if (now - told.at < PATIENCE) return false;
        if (told.at > entered_at_ + JUST_ENTERED)
            find(told.is_foretold ? "told with an order, and did not happen so"
                                  : "told, and did not happen so",
                 fmt::format("{} {}", kind, told.text), told.text);
        return true;
    });
    std::erase_if(story.kingdom, [&](const Told& real) {
        if (now - real.at < PATIENCE) return false;
        if (!real.is_word && real.at > entered_at_ + JUST_ENTERED)
            find("happened, and was never told", fmt::format("{} {}", kind, real.text), real.text);
        return true;
    });
}

// What both know.

void Witness::compare_states() {
    Differences now = differences(game_, *city_);
    if (game_.fogb() != city_->fogb()) now["fog"] = {};
    now.merge(differences(heads(game_), heads(*city_), "reports"));
    compare_sights(now);
    for (const auto& [place, values] : now) {
        const auto before = differed_.find(place);
        if (before == differed_.end() || before->second != values) continue;
        const std::string text =
            fmt::format("{}: client {}, kingdom {}", place, values.client, values.kingdom);
        if (found_.insert(text).second) find("stays different", place, text);
    }
    differed_ = std::move(now);
}

/// What stands on the map, as far as he may know.
void Witness::compare_sights(Differences& found) const {
    constexpr double NEAR = 40;
    if (game_.map_id != city_->map_id) return;
    const MapObjects &known = game_.kingdom->objects, &real = city_->kingdom->objects;
    const auto compare = [&](const MapObject* client, const MapObject* kingdom) {
        if (client && kingdom && *client == *kingdom) return;
        const MapObject& object = client ? *client : *kingdom;
        found.merge(differences(client ? json::text(*client, Form::wire) : "null",
                                kingdom ? json::text(*kingdom, Form::wire) : "null",
                                fmt::format("map.{} {}", name_of(object.kind), object.id.text())));
    };
    for (const MapObject& object : known) compare(&object, real.find(object.id));
    for (const MapObject* const object : real.near(city_->home_pos(), NEAR))
        if (!known.find(object->id) && object->kind != ObjectKind::plot &&
            rules::is_revealed(*city_, object->at()))
            compare(nullptr, object);
}

/// A march that arrives sooner, later and sooner again jumps on the map.
void Witness::watch_ways() {
    constexpr double SOON = 8;
    constexpr std::int64_t LITTLE = 2;
    const double now = clocks::steady();
    for (const March& march : game_.marches) {
        if (march.phase != MarchPhase::out) continue;
        Way& way = ways_[march.id];
        if (way.arrive == march.arrive) continue;
        const bool is_back = way.before == march.arrive && std::abs(way.arrive - march.arrive) > LITTLE;
        if (is_back && now - way.since < SOON && now - sent_at_ > 1)
            find("jumps", "march",
                 fmt::format("{} arrives at {}, {}, {}", march.id.text(), way.before, way.arrive,
                             march.arrive));
        way = {march.arrive, way.arrive, now};
    }
}
