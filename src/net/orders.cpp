#include "net/orders.h"

#include <algorithm>

#include "net/net.h"

int Orders::call(std::string_view method, std::string arguments, std::int64_t now) {
    CallMessage message{sent_ + 1, std::string(method), {std::move(arguments)}};
    if (!send_(message_text(message))) return 0;
    calls_[++sent_];
    unseen_.push_back({sent_, now, std::move(message.method), std::move(message.arguments.text)});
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
    const auto found = calls_.extract(message.seq);
    const Call call = found ? std::move(found.mapped()) : Call{};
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
    const auto found = questions_.extract(message.seq);
    if (!found) return;
    const std::shared_ptr<Question> question = std::move(found.mapped());
    const bool is_awaited = question.use_count() > 1;
    answered(question->method, message.result, is_awaited);
    question->answer = std::move(message.result);
}

void Orders::take(StateMessage message) {
    state_ = std::move(message);
    state_at_ = awake_.now();
}

/// With a state from before something has ended here it would end again. Another follows, which knows of
/// that.
std::optional<StateMessage> Orders::release_state(std::int64_t happened_at) {
    constexpr double LONGEST = 3;
    if (!state_ || (state_->now < happened_at && awake_.now() - state_at_ < LONGEST)) return std::nullopt;
    std::erase_if(unseen_, [this](const Unseen& call) {
        const bool is_known = call.number <= state_->seq;
        if (is_known) trip_ = std::max<std::int64_t>(0, state_->now - call.given_at);
        return is_known;
    });
    return std::exchange(state_, std::nullopt);
}

bool Orders::restart() {
    const bool lost = !calls_.empty();
    calls_.clear();
    for (const auto& [number, question] : questions_) question->is_lost = true;
    questions_.clear();
    state_.reset();
    unseen_.clear();
    sent_ = 0;
    return lost;
}
