#include "net/orders.h"

#include <algorithm>

#include "net/net.h"

int Orders::call(std::string_view method, std::string arguments) {
    CallMessage message{sent_ + 1, std::string(method), {std::move(arguments)}};
    if (!send_(message_text(message))) return 0;
    calls_[++sent_];
    unseen_.push_back({sent_, std::move(message.method), std::move(message.arguments.text), awake_.now()});
    return sent_;
}

void Orders::on_ack(int number, CallLink::Answer accepted, std::string fail_text) {
    const auto call = calls_.find(number);
    if (call == calls_.end()) return;
    call->second.accepted.push_back(std::move(accepted));
    if (!fail_text.empty()) call->second.fail_text = std::move(fail_text);
}

Task<json::Raw> Orders::ask(std::string method, std::string arguments, double wait_s) {
    RequestMessage message;
    message.seq = sent_ + 1;
    message.method = method;
    message.arguments = {std::move(arguments)};
    if (!send_(message_text(message))) co_return Net::no_answer(Net::NO_CONNECTION);
    const auto question = std::make_shared<Question>(Question{.method = std::move(method)});
    questions_[++sent_] = question;
    const double until = awake_.now() + wait_s;
    while (awake_.now() < until) {
        co_await awake_.next_frame();
        if (question->answer) co_return std::move(*question->answer);
        if (question->is_lost) co_return Net::no_answer(Net::NO_CONNECTION);
    }
    co_return Net::no_answer("Сервер не ответил");
}

void Orders::take(const AckMessage& message) {
    answered_ = std::max(answered_, message.seq);
    const auto found = calls_.extract(message.seq);
    const Call call = found ? std::move(found.mapped()) : Call{};
    for (const Unseen& sent : unseen_)
        if (sent.number == message.seq)
            trip_ = static_cast<std::int64_t>(std::ceil(awake_.now() - sent.sent_at));
    if (!message.ok) {
        std::erase_if(unseen_, [&](const Unseen& call) { return call.number == message.seq; });
        const std::string& why = message.text.empty() ? call.fail_text : message.text;
        if (!why.empty()) refused(why);
        return;
    }
    const ActionResult result{true, message.text, message.got.value_or(json::Raw{})};
    for (const CallLink::Answer& then : call.accepted) then(result);
}

void Orders::take(RequestAckMessage message) {
    answered_ = std::max(answered_, message.seq);
    const auto found = questions_.extract(message.seq);
    if (!found) return;
    const std::shared_ptr<Question> question = std::move(found.mapped());
    const bool is_awaited = question.use_count() > 1;
    answered(question->method, message.result, is_awaited);
    question->answer = std::move(message.result);
}

void Orders::take(StateMessage message) {
    if (!state_) waits_since_ = awake_.now();
    state_ = std::move(message);
    state_at_ = awake_.now();
}

/// A state from before the player's last order would take back what he has just done, and an older one what
/// has ended since. A newer one follows it, unless nothing has changed. Whoever goes on giving orders would
/// wait for ever, and sees one that doesn't know the last of them.
std::optional<StateMessage> Orders::release_state(std::int64_t played) {
    constexpr double NEWER_COMES = 0.5;  ///< seconds after the answer to an order
    constexpr double LONGEST = 3;
    if (!state_) return std::nullopt;
    if (!is_answered()) state_at_ = awake_.now();
    const bool is_last = is_answered() && awake_.now() - state_at_ > NEWER_COMES;
    const bool is_overdue = awake_.now() - waits_since_ > LONGEST;
    const bool is_current = (state_->seq >= sent_ || is_overdue) && state_->now >= played;
    if (!is_current && !is_last) return std::nullopt;
    std::erase_if(unseen_, [this](const Unseen& call) { return call.number <= state_->seq; });
    return std::exchange(state_, std::nullopt);
}

bool Orders::restart() {
    const bool lost = !calls_.empty();
    calls_.clear();
    for (const auto& [number, question] : questions_) question->is_lost = true;
    questions_.clear();
    state_.reset();
    unseen_.clear();
    sent_ = answered_ = 0;
    return lost;
}
