#include "net/orders.h"

#include <algorithm>

int Orders::call(std::string_view method, std::string arguments) {
    const CallMessage message{sent_ + 1, std::string(method), {std::move(arguments)}};
    if (!send_(message_text(message))) return 0;
    calls_[++sent_];
    return sent_;
}

void Orders::on_ack(int number, CallLink::Answer accepted, std::string fail_text) {
    const auto call = calls_.find(number);
    if (call == calls_.end()) return;
    call->second.accepted.push_back(std::move(accepted));
    if (!fail_text.empty()) call->second.fail_text = std::move(fail_text);
}

int Orders::ask(std::string_view method, std::string arguments) {
    RequestMessage message;
    message.seq = sent_ + 1;
    message.method = method;
    message.arguments = {std::move(arguments)};
    if (!send_(message_text(message))) return 0;
    answers_[++sent_];
    return sent_;
}

std::optional<json::Raw> Orders::take_answer(int number) {
    const auto waiting = answers_.find(number);
    if (waiting == answers_.end() || !waiting->second) return std::nullopt;
    std::optional<json::Raw> answer = std::move(waiting->second);
    answers_.erase(waiting);
    return answer;
}

void Orders::take(const AckMessage& message) {
    answered_ = std::max(answered_, message.seq);
    const auto found = calls_.extract(message.seq);
    const Call call = found ? std::move(found.mapped()) : Call{};
    if (!message.ok) {
        const std::string& why = message.text.empty() ? call.fail_text : message.text;
        if (!why.empty()) refused(why);
        return;
    }
    const ActionResult result{true, message.text, message.got.value_or(json::Raw{})};
    for (const CallLink::Answer& then : call.accepted) then(result);
}

void Orders::take(RequestAckMessage message) {
    answered_ = std::max(answered_, message.seq);
    const auto waiting = answers_.find(message.seq);
    if (waiting != answers_.end()) waiting->second = std::move(message.result);
}

bool Orders::restart() {
    const bool lost = !calls_.empty();
    calls_.clear();
    answers_.clear();
    sent_ = answered_ = 0;
    return lost;
}
