#include "server/desk.h"

#include "base/text.h"
#include "game/actions.h"
#include "game/tick.h"

namespace {

/// What older versions show in a way that has changed since.
constexpr std::string_view CHANGED[] = {
    action::claim_activity.name,   action::claim_rookie.name, action::claim_daily.name,
    action::summon.name,           action::buy.name,          action::exp_buy.name,
    action::expedition_fight.name, action::hero_star.name,    action::hero_unlock.name,
    action::hero_exchange.name,    action::hero_melt.name};

/// They can end fights: only the kingdom knows when, and tells what came of it.
constexpr std::string_view ENDS_FIGHT[] = {action::retreat.name, action::recall.name, action::redirect.name};

}  // namespace

void Desk::call(Client& client, const CallMessage& message) {
    const AckMessage ack = run(client, message);
    clients_.send(client, ack);
    if (client.is_old && std::ranges::count(CHANGED, message.method) > 0)
        clients_.send(client, ToastMessage{update_text_});
}

AckMessage Desk::run(Client& client, const CallMessage& message) {
    constexpr int LONGEST = 200;  ///< characters of a refusal
    const auto refused = [&](const char* why, const char* text = "") {
        return AckMessage{.seq = message.seq, .ok = false, .text = text, .err = why};
    };
    if (!client.player) return refused(Reply::NOT_HERE);
    GameState& player = *client.player;
    client.seq = std::max(client.seq, message.seq);
    ++calls;
    call_times_.push_back(clocks::steady());
    forget_old_calls();
    // Also after a refusal: the client has tried the action, and has to take it back.
    realm_.mark(player);
    if (const char* const why = refusal(player, message.method)) return refused(Reply::TOO_OFTEN, why);

    const Realm::Deed deed(realm_, player);
    rules::tick(player);
    const int gold_chests = player.daily.summon.gold_opened;
    realm_.ordering = std::ranges::count(ENDS_FIGHT, message.method) == 0 ? &player : nullptr;
    const std::optional<ActionResult> result = dispatch(player, message.method, message.arguments.text);
    realm_.ordering = nullptr;
    if (!result) return refused(Reply::NOT_ALLOWED);
    rules::tick(player);
    if (message.method == action::summon.name && result->ok)
        audit.add(player, player.daily.summon.gold_opened > gold_chests ? Chest::gold : Chest::silver,
                  realm_.salt_of(player.uid));
    AckMessage ack{.seq = message.seq, .ok = result->ok};
    if (!result->ok) ack.text = text::cut(result->text, LONGEST);
    if (result->ok && result->got.text != "null") ack.got = result->got;
    return ack;
}

void Desk::request(Client& client, const RequestMessage& message) {
    if (!client.player) return answer(client, message.seq, Reply::refused("Сначала выберите народ"));
    GameState& player = *client.player;
    client.seq = std::max(client.seq, message.seq);
    const std::string& arguments = message.arguments.text;
    if (const Answers::Offer* const offer = answers_.find(message.method, arguments)) {
        if (const char* const why = refusal(player, offer->name))
            return answer(client, message.seq, {false, why, Reply::TOO_OFTEN});
        return tasks_.add(answer(player, message.seq, *offer, arguments));
    }
    if (answers_.knows(message.method)) return answer(client, message.seq, Reply::refused("Нельзя"));
    answer(client, message.seq, {false, "", Reply::NOT_ALLOWED});
}

/// Why he may not do it now, however good his reasons are.
const char* Desk::refusal(const GameState& player, std::string_view order) {
    if (realm_.purse.refuses(player.uid, order, realm_.now())) return RateLimit::TOO_OFTEN;
    return limit_.refusal(player.uid, order);
}

/// By then the player may have another client, or none.
Task<> Desk::answer(GameState& player, int seq, const Answers::Offer& offer, std::string arguments) {
    Client* const asked = clients_.of(player.uid);
    const std::uint64_t number = asked->number;
    auto work = [&] {
        const Realm::Deed deed(realm_, player);
        rules::tick(player);
        realm_.ordering = &player;
        auto begun = offer.run(player, std::move(arguments));
        realm_.ordering = nullptr;
        return begun;
    }();
    std::optional<json::Raw> result = co_await std::move(work);
    if (!result) result = json::Raw{json::text(Reply{false, "", Reply::NOT_ALLOWED})};
    if (offer.changes) realm_.mark(player);
    Client* const client = clients_.of(player.uid);
    if (!client || client->number != number) co_return;
    clients_.send(*client, RequestAckMessage{seq, *result});
    Reply reply;
    if (offer.changes && !json::parse(result->text, reply) && !reply.text.empty())
        clients_.send(*client, ToastMessage{reply.text, realm_.now()});
}

void Desk::answer(Client& client, int seq, const Reply& reply) {
    clients_.send(client, RequestAckMessage{seq, json::Raw{json::text(reply, Form::wire)}});
}

std::size_t Desk::calls_of_minute() {
    forget_old_calls();
    return call_times_.size();
}

void Desk::forget_old_calls() {
    constexpr double MINUTE = 60;
    while (!call_times_.empty() && clocks::steady() - call_times_.front() > MINUTE) call_times_.pop_front();
}
