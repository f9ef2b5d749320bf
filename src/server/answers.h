#pragma once

#include <deque>
#include <functional>

#include "base/task.h"
#include "game/state.h"
#include "protocol/requests.h"

/// Who answers what players ask of the kingdom. Each request of `protocol/requests.def` has one function,
/// which takes the player and the request's own arguments:
///
///     answers.offer(request::help_all, [this](GameState& player) { return help_all(player); });
///     answers.offer(request::profile, [&](GameState&, Id uid) -> ProfileAnswer { … });
///
/// One that has to wait is a `Task` of the answer. Services offer theirs in `Service::offer`.
class Answers {
  public:
    template <class Answer, class... Args, class Function>
    void offer(const Request<Answer(Args...)>& asked, Function answer) {
        add({asked.name, asked.method, asked.part, asked.changes,
             [asked, answer = std::move(answer)](GameState& player,
                                                 std::string text) -> Task<std::optional<json::Raw>> {
                 std::tuple<Args...> arguments;
                 // The text may be long, and the answer may take its time.
                 if (asked.read(std::exchange(text, {}), arguments)) co_return std::nullopt;
                 const auto run = [&](Args&... each) { return answer(player, std::move(each)...); };
                 if constexpr (std::is_invocable_r_v<Task<Answer>, Function, GameState&, Args...>) {
                     Task<Answer> work = std::apply(run, arguments);
                     const Answer answered = co_await std::move(work);
                     co_return json::Raw{json::text(answered, Form::wire)};
                 } else {
                     static_assert(std::is_invocable_r_v<Answer, Function, GameState&, Args...>);
                     co_return json::Raw{json::text(Answer(std::apply(run, arguments)), Form::wire)};
                 }
             }});
    }

    struct Offer {
        std::string_view name, method, part;
        bool changes = true;
        /// Nothing when the arguments make no sense.
        std::function<Task<std::optional<json::Raw>>(GameState& player, std::string arguments)> run;
    };
    /// Who answers a request with these arguments, or null.
    const Offer* find(std::string_view method, std::string_view arguments) const;
    /// Whether anybody answers requests of that method.
    bool knows(std::string_view method) const;

    /// Requests that nobody answers, by their names in the list.
    std::vector<std::string_view> missing() const;

  private:
    void add(Offer offer);
    const Offer* offer_of(std::string_view method, std::string_view part) const;

    std::deque<Offer> offers_;  ///< they stay where they are while they run
};
