#include "witness/witness.h"

#include <fmt/format.h>

#include <charconv>
#include <ranges>

#include "base/clock.h"
#include "base/text.h"
#include "game/city/troops.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/reports.h"
#include "game/march/speed.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "witness/knowledge.h"

namespace {

constexpr double JUST_ENTERED = 3, SAID_ONCE = 1.5;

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

/// Between rings stand gates, which let not everybody through.
int ring_of(const GameState& game, Vec2 place) {
    const Terrain& terrain = game.kingdom->terrain();
    return terrain.is_ring() ? static_cast<int>(terrain.zones.zone_of(place)) : 0;
}

/// What an order is about, as somebody knows it now: what the player has, and whatever it names.
std::string subjects(const GameState& game, std::string_view arguments) {
    std::string known = json::text(game.troops) + json::text(game.wounded) + json::text(game.speedups);
    for (const IncomingRaid& raid : game.incoming) known += raid.id.text();
    for (const March& march : game.marches) {
        const bool is_named = arguments.find(march.id.text()) != arguments.npos;
        known += fmt::format("{} {} {} {} ", march.id.text(), name_of(march.phase),
                             rules::troops_total(march.troops) > 0,
                             is_named ? ring_of(game, rules::march_pos(game, march)) : 0);
    }
    for (const std::string& word : text::split(arguments, "\"")) {
        const std::optional<Id> id = Id::known(word);
        const MapObject* const place = id ? game.kingdom->objects.find(*id) : nullptr;
        if (place) known += json::text(*place, Form::wire);
        if (place && place->kind == ObjectKind::player)
            known += std::to_string(game.world->reinforce_room(place->uid));
        MarchTarget target;
        if (json::parse(json::text(word), target) || !target.is_march()) continue;
        const std::optional<FieldMarch> march = game.world->field_obj(game, target);
        known += march ? fmt::format("{} {} {} {}", name_of(march->phase), march->alliance.text(),
                                     march->shield_until, ring_of(game, march->pos))
                       : std::string("gone");
    }
    return known;
}

/// Whose army has come to the player's city, by what he is told of it; empty: it is about something else.
std::string_view attacker_in(std::string_view toast) {
    constexpr std::string_view BEFORE = "На ваш город напал ", AFTER = " — ";
    return toast.starts_with(BEFORE) ? toast.substr(BEFORE.size(), toast.find(AFTER) - BEFORE.size()) : "";
}

/// The kingdom's second, with which its states begin. They are too long to be read here as well.
std::int64_t second_of(std::string_view state) {
    constexpr std::string_view BEFORE = "\"now\":";
    const auto at = state.find(BEFORE);
    std::int64_t second = 0;
    if (at != state.npos)
        std::from_chars(state.data() + at + BEFORE.size(), state.data() + state.size(), second);
    return second;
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
        is_warned_ |= toast.text.starts_with("Связь прервалась");
        tell("toast", toast.text, false);
        // Whether there was one is judged by these words themselves.
        if (const std::string_view attacker = attacker_in(toast.text); !attacker.empty())
            tell("attack", std::string(attacker), false, true);
    }));
    heard_.push_back(game_.report_added.connect([this](const Report& report) {
        constexpr double GOES_ON_ALONE = 75;
        if (!has_entered() && clocks::steady() - silent_since_ > GOES_ON_ALONE) guesses_.push_back(report);
        tell("report", report_text(report), false);
    }));
    heard_.push_back(game_.sound.connect([this](std::string_view sound) {
        if (!is_own_sound(sound)) tell("sound", std::string(sound), false);
    }));
    heard_.push_back(
        game_.wall_fight.connect([this](const Report& fight) { tell_wall_fight(fight, false); }));
    heard_.push_back(session_.entered.connect([this] {
        begin_anew();
        if (has_lost_orders_ && !is_warned_) find("happened, and was never told", "orders got lost", "");
        forget_orders();
        begin_to_read();
        note("entered");
    }));
    heard_.push_back(session_.net_lost.connect([this](std::string_view why) {
        excuse();
        has_lost_orders_ |= !std::exchange(unanswered_, {}).empty();
        note("lost: " + std::string(why));
    }));
    heard_.push_back(session_.kicked.connect([this](Net::Kick) {
        excuse();
        forget_orders();
        note("was kicked");
    }));
}

/// Nobody has to tell him any more that they may have got lost.
void Witness::forget_orders() {
    unanswered_.clear();
    has_lost_orders_ = is_warned_ = false;
}

void Witness::watch(Realm* realm) {
    heard_there_.clear();
    realm_ = realm;
    city_ = realm ? realm->player(game_.uid) : nullptr;
    if (!city_) return;
    judge_guesses();
    for (const Report& report : city_->reports) {
        Report whole;  // the kingdom may keep no more than its text
        if (rules::report_held(report, city_->sys_time()) &&
            !json::parse(json::text(report, Form::store), whole, {.form = Form::store}))
            hear_report(whole);
    }
    const auto note_arrivals = [this] {
        for (const March& march : city_->marches) ways_[march.id].real.insert(march.arrive);
    };
    note_arrivals();
    heard_there_.push_back(city_->changed.connect([this, note_arrivals] {
        note_arrivals();  // one can hold for less than a second
        judge_arriving();
    }));
    // What chests hold and requests bring stands in the answer, and the screen shows it in its own way.
    heard_there_.push_back(city_->toast.connect([this](const Toast& toast) {
        constexpr double AT_ONCE = 0.15;
        tell("toast", toast.text, true, clocks::steady() - answered_at_ < AT_ONCE);
    }));
    heard_there_.push_back(city_->sound.connect([this](std::string_view sound) {
        if (!is_own_sound(sound)) tell("sound", std::string(sound), true);
    }));
    heard_there_.push_back(
        city_->wall_fight.connect([this](const Report& fight) { tell_wall_fight(fight, true); }));
    heard_there_.push_back(realm->alerted.connect([this](const Alert& alert) {
        if (alert.uid != game_.uid) return;
        if (!has_entered()) unseen_words_.push_back(alert.text);
        excuse_reward(alert.text);
        // It may go out of date while he reads others.
        constexpr std::int64_t OTHERS_READ = 10;
        tell("toast", alert.text, true, alert.until > 0 && alert.until < alert.now + OTHERS_READ);
    }));
}

/// What was told long after the kingdom could be heard last.
void Witness::judge_guesses() {
    for (const Report& guess : std::exchange(guesses_, {}))
        if (std::ranges::none_of(city_->reports, [&](const Report& real) {
                return real.title == guess.title && std::abs(real.time - guess.time) < 10;
            }))
            find("guessed, and did not happen so", "report " + guess.title, report_text(guess));
}

void Witness::hear_report(const Report& report) {
    const bool is_assault = report.kind == ReportKind::defense && report.battle && report.battle->live;
    if (is_assault) tell("attack", report.target, true);
    // Of a fight at the wall he reads when he has seen it.
    const double waits = static_cast<double>(report.hold_until) - (city_ ? city_->clock.now() : 0);
    tell("report", report_text(report), true, false, clocks::steady() + std::max(0.0, waits));
}

/// Somebody attacks his city.
void Witness::tell_wall_fight(const Report& fight, bool in_kingdom) {
    tell("attack", fight.battle->enemy.name, in_kingdom);
}

void Witness::excuse() {
    if (has_entered()) silent_since_ = clocks::steady();
    // Some of them may still wait until others are read.
    for (Told& told : stories_["toast"].kingdom) unseen_words_.push_back(std::move(told.text));
    begin_anew();
    orders_.clear();
}

void Witness::go_on() {
    excuse();
    begin_to_read();
}

/// He reads now what has come meanwhile, as far as the line has carried it.
void Witness::begin_to_read() {
    entered_at_ = clocks::steady();
    for (std::string& text : std::exchange(unseen_words_, {}))
        stories_["toast"].kingdom.push_back({entered_at_, std::move(text), true});
}

void Witness::begin_anew() {
    entered_at_ = 0;
    least_late_ = NEVER_LATE;
    stories_.clear();
    ways_.clear();
    himself_.forget();
    others_.forget();
    events_.forget();
}

void Witness::note(std::string deed) {
    constexpr std::size_t MOST = 100, LONGEST = 200;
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

void Witness::tell(std::string_view kind, std::string text, bool in_kingdom, bool may_miss, double at) {
    constexpr double AT_ONCE = 2;
    if (!has_entered()) return;
    const double now = clocks::steady();
    if (kind != "report") {
        const double at_the_same_time = kind == "toast" ? 1 : 0.5;  ///< equal ones count once then
        const bool is_one = kind == "sound" || in_kingdom;
        const double before = std::exchange(heard_at_[in_kingdom ? 1 : 0][text], now);
        may_miss |= is_one && now - before < at_the_same_time;
    }
    note(fmt::format("{} {}: {}", in_kingdom ? "  [kingdom]" : "  heard", kind, text));
    at = std::max(at, now);
    may_miss |= at <= entered_at_ + JUST_ENTERED;  // the other may have told it before
    Story& story = stories_[kind];
    (in_kingdom ? story.kingdom : story.client)
        .push_back({at, std::move(text), may_miss, now - sent_at_ < AT_ONCE});
}

/// A reward that comes by itself is told with what it is for.
void Witness::excuse_reward(const std::string& text) {
    constexpr std::string_view REWARD = "Награда: ";
    for (Told& told : stories_["toast"].kingdom)
        if (told.text.starts_with(REWARD) && text.ends_with(told.text.substr(REWARD.size())))
            told.may_miss = true;
}

/// The kingdom has answered with a text. The player may know it from elsewhere.
void Witness::tell_word(const std::string& text, bool may_miss) {
    excuse_reward(text);
    const auto happened = heard_at_[1].find(text);
    const bool is_known = happened != heard_at_[1].end() && clocks::steady() - happened->second < SAID_ONCE;
    if (!is_known) stories_["toast"].kingdom.push_back({clocks::steady(), text, may_miss});
}

// Orders.

int Witness::send_call(std::string_view method, std::string arguments) {
    std::string subject = game_.kingdom ? subjects(game_, arguments) : "";
    const int number = session_.send_call(method, arguments);
    note(fmt::format("#{} {} {}", number, method, arguments));
    if (number == 0) return 0;
    orders_[number] = {.method = std::string(method),
                       .arguments = std::move(arguments),
                       .subject = std::move(subject),
                       .sent_at = clocks::steady()};
    sent_at_ = clocks::steady();
    unanswered_.insert(number);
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
        const auto order = call ? orders_.find(call->seq) : orders_.end();
        if (order != orders_.end()) {
            order->second.arrived_at = clocks::steady();
            order->second.has_crossed_news =
                city_ && subjects(*city_, order->second.arguments) != order->second.subject;
        }
        if (!request) return;
        orders_[request->seq] = {
            .method = request->method, .arguments = request->arguments.text, .is_request = true};
        sent_at_ = clocks::steady();
        return note(fmt::format("#{} ? {} {}", request->seq, request->method, request->arguments.text));
    }
    if (message_kind(text) == StateMessage::KIND)
        least_late_ = std::min(least_late_, clocks::steady() - static_cast<double>(second_of(text)));
    if (read<KickedMessage>(text)) return excuse();  // whatever he has done since then is lost
    if (const auto ack = read<AckMessage>(text)) take(*ack);
    if (const auto ack = read<RequestAckMessage>(text)) take(*ack);
}

void Witness::take(const AckMessage& ack) {
    unanswered_.erase(ack.seq);
    const auto order = orders_.find(ack.seq);
    if (order == orders_.end()) return;
    const std::string& method = order->second.method;
    const bool is_foreseen = order->second.is_foreseen;
    Count& count = orders[method];
    ++(ack.ok ? count.accepted : is_foreseen ? count.taken_back : count.refused);
    const std::string why = ack.text.empty() ? ack.err : ack.text;
    if (!ack.ok) ++count.reasons[why];
    note(fmt::format("  #{} {} {}", ack.seq, ack.ok ? "ok" : "refused", why));
    if (ack.ok != is_foreseen) {
        // That is a finding of its own, and so not what only one of them has told with it.
        constexpr double AT_ONCE = 0.15;
        const double at = ack.ok ? order->second.arrived_at : order->second.sent_at;
        for (auto& [kind, story] : stories_)
            for (Told& told : ack.ok ? story.kingdom : story.client)
                told.may_miss |= std::abs(told.at - at) < AT_ONCE;
    }
    // Why something is refused only the kingdom says.
    if (!ack.ok)
        tell_word(ack.text.empty() ? std::string(action_detail::REFUSED) : ack.text, ack.text.empty());
    if (ack.ok == is_foreseen || is_guess(ack.seq, order->second)) return;
    if (!ack.ok && order->second.meets_news) return;
    find(ack.ok ? "allowed what the client had refused" : "refused what the client had foreseen",
         method + " " + why, order->second.arguments);
}

/// What is due ends before an order that arrives in the same moment.
void Witness::judge_arriving() {
    constexpr double AT_ONCE = 0.15;
    for (auto& [number, order] : std::views::reverse(orders_)) {
        if (order.arrived_at == 0) continue;  // it is under way
        if (clocks::steady() - order.arrived_at > AT_ONCE) return;
        order.meets_news |= subjects(*city_, order.arguments) != order.subject;
    }
}

/// An order is a guess while news are on their way, and while only the kingdom knows what comes of a request.
bool Witness::is_guess(int number, const Order& order) const {
    return order.has_crossed_news || std::ranges::any_of(orders_, [&](const auto& each) {
               return each.second.is_request && each.first < number && each.second.known_from > order.sent_at;
           });
}

void Witness::take(const RequestAckMessage& ack) {
    constexpr double ALL_IS_TOLD = 1.2;  ///< what others do is told once a second
    const auto order = orders_.find(ack.seq);
    if (order == orders_.end()) return;
    order->second.known_from = clocks::steady() + ALL_IS_TOLD;
    Reply reply;
    if (json::parse(ack.result.text, reply, {.form = Form::wire})) return;
    const std::string& arguments = order->second.arguments;
    const std::string part =
        arguments.starts_with("[\"") ? arguments.substr(2, arguments.find('"', 2) - 2) : "";
    const bool has_part = order->second.method == "social" || order->second.method == "war";
    Count& count = orders["? " + order->second.method + (has_part ? " " + part : "")];
    ++(reply.ok ? count.accepted : count.refused);
    if (!reply.ok) ++count.reasons[reply.text];
    note(fmt::format("  #{} {} {}", ack.seq, reply.ok ? "ok" : "refused", reply.text));
    if (!reply.text.empty()) tell_word(reply.text);
    ProfileAnswer answer;
    const bool is_about_ruler = order->second.method == request::profile.method && reply.ok;
    if (is_about_ruler && !json::parse(ack.result.text, answer, {.form = Form::wire}) && answer.profile &&
        answer.profile->uid.text() != part)
        find("answered about another", order->second.method, arguments);
}

// What both tell.

void Witness::look() {
    constexpr double PERIOD = 3;
    if (!has_entered() || !city_) return;
    watch_clock();
    watch_ways();
    const double now = clocks::steady();
    if (now < next_look_) return;
    next_look_ = now + PERIOD;
    watch_ends();
    compare_stories();
    compare_knowledge();
}

void Witness::compare_stories() {
    constexpr double LATE = 4, WORDS_LATE = 10;  ///< words that come at once wait until others are read
    for (auto& [kind, story] : stories_) {
        const bool are_words = kind == "toast" || kind == "attack";
        const Story lone = story.take_lone(clocks::steady(), are_words ? WORDS_LATE : LATE);
        for (const Told& told : lone.client)
            find(told.is_foretold ? "told with an order, and did not happen so"
                                  : "told, and did not happen so",
                 fmt::format("{} {}", kind, told.text), told.text);
        for (const Told& real : lone.kingdom)
            find("happened, and was never told", fmt::format("{} {}", kind, real.text), real.text);
    }
}

// What both know.

void Witness::compare_knowledge() {
    constexpr double QUIET = 6, LATE = 2.5, OTHERS_LATE = 5, EVENTS_LATE = 12;
    constexpr double CALM = 9, EVENTS_CALM = 24;  ///< what agrees is looked at again after that
    const double now = clocks::steady();
    const auto judge = [&](const Differences& lasting) {
        for (const auto& [place, values] : lasting)
            find("stays different", place,
                 fmt::format("{}: client {}, kingdom {}", place, values.client, values.kingdom));
    };
    judge(others_.follow(knowledge_of_others(session_, *realm_, *city_), OTHERS_LATE));
    if (now >= next_look_at_events_) {
        const Differences found = knowledge_of_events(session_, *realm_, *city_);
        next_look_at_events_ = now + (found.empty() ? EVENTS_CALM : 0);
        judge(events_.follow(found, EVENTS_LATE));
    }
    if (now - std::max(sent_at_, entered_at_) < QUIET) {
        himself_.forget();
        next_look_at_himself_ = 0;
    } else if (now >= next_look_at_himself_) {
        const Differences found = knowledge_of_himself(game_, *city_);
        next_look_at_himself_ = now + (found.empty() ? CALM : 0);
        judge(himself_.follow(found, LATE));
    }
}

/// His clock is behind the kingdom's, but never by more than the news that were under way for the shortest
/// time.
void Witness::watch_clock() {
    constexpr double LITTLE = 0.1;
    const double late = clocks::steady() - game_.clock.now();
    if (late > least_late_ + LITTLE || late < -LITTLE)
        find("keeps another time", "clock",
             fmt::format("{:.1f} s behind, although there were news after {:.1f} s", late, least_late_));
}

/// What has ended long ago must not go on before his eyes.
void Witness::watch_ends() {
    constexpr std::int64_t LATE = 10;
    if (clocks::steady() - entered_at_ < LATE) return;  // he has to hear of it first
    const auto judge = [&](std::string_view what, std::int64_t end) {
        if (end > 0 && city_->now() - end > LATE && ended_.insert(end).second)
            find("goes on after its end", what, fmt::format("{} was to end at {}", what, end));
    };
    for (const BuildEntry& work : game_.build_queue) judge("building", work.end);
    for (const TrainEntry& work : game_.train_queue) judge("training", work.end);
    judge("healing", game_.heal_queue.end);
    judge("research", game_.research_queue.end);
    for (const March& march : game_.marches) {
        const March* const real = rules::march_by_id(*city_, march.id);
        const bool is_real = real && real->phase == march.phase;
        if (march.phase == MarchPhase::out && !is_real) judge("way out", march.arrive);
        if (march.phase == MarchPhase::back && !is_real) judge("way back", march.back_end);
    }
}

/// How long an army needs for a way, as far as he knows.
std::int64_t Witness::seconds_of(std::span<const Vec2> path, const March& march) const {
    return rules::travel_time(game_, path, rules::army_speed(game_, march.troops, march.hero), 1);
}

/// The kingdom has answered when an army arrives, and his client knew that when it takes the way that was
/// foreseen. Which way it takes can be decided by a single step, or by who has left the same gate just
/// before.
void Witness::judge_way(const Way& foreseen, const March& march) {
    constexpr double STEP = 0.3;
    constexpr std::int64_t LITTLE = 4;  ///< armies walk on while the order that turns them travels
    const std::int64_t took = foreseen.arrive - foreseen.start, takes = march.arrive - march.start;
    const bool is_same = std::ranges::equal(foreseen.path, march.path,
                                            [](Vec2 one, Vec2 other) { return one.distance(other) < STEP; });
    if (seconds_of(foreseen.path, march) != foreseen.seconds) return;  // a bonus has come, or an ally's flag
    if (foreseen.start > 0 && is_same && std::abs(takes - took) > LITTLE)
        find("foreseen otherwise", fmt::format("way to {}", name_of(march.kind)),
             fmt::format("{} was to take {} s, and takes {}", march.id.text(), took, takes));
}

/// A march that arrives sooner, later and sooner again jumps on the map.
void Witness::watch_ways() {
    constexpr double SOON = 8, ANSWERED = 4, NEAR = 0.5;
    constexpr std::int64_t LITTLE = 2;
    const double now = clocks::steady();
    for (const March& march : game_.marches) {
        if (march.phase != MarchPhase::out) continue;
        Way& way = ways_[march.id];
        if (way.arrive == march.arrive) continue;
        // How long the rest of a long way takes only the kingdom knows: what counts is where the army is.
        const auto place = [&](const March& each) {
            return rules::march_pos(game_, each, game_.clock.now());
        };
        March before = march;
        before.path = way.path, before.start = way.start, before.arrive = way.arrive;
        const bool is_back = way.before == march.arrive && std::abs(way.arrive - march.arrive) > LITTLE &&
                             place(before).distance(place(march)) > NEAR;
        if (is_back && now - way.since < SOON && now - sent_at_ > ANSWERED && !way.real.contains(way.arrive))
            find("jumps", "march",
                 fmt::format("{} arrives at {}, {}, {}", march.id.text(), way.before, way.arrive,
                             march.arrive));
        if (way.real.contains(march.arrive) && !way.real.contains(way.arrive)) judge_way(way, march);
        way.start = march.start;
        way.path = march.path;
        way.seconds = seconds_of(march.path, march);
        way.before = std::exchange(way.arrive, march.arrive);
        way.since = now;
    }
}
