#pragma once

#include <array>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "base/json_reader.h"

// What a player does is defined once. One line joins the wire name, the rule, and the check that must allow
// it before it is sent:
//
//     inline constexpr Action start_upgrade{"start_upgrade", &rules::start_upgrade};
//     inline constexpr Action hero_star{"hero_star", &rules::hero_star, &rules::hero_star_why};
//
// A client calls `action::start_upgrade(player, "farm")`: the call travels, then the rule runs here as a
// prediction. A server finds the same line by its name and reads the arguments by the rule's own types. Rules
// call each other as plain functions, so nothing travels twice.

/// How an action ended. A refusal has a text for the player, or none where the reason is plain to see.
struct ActionResult {
    bool ok = true;
    std::string text;
    json::Raw got;  ///< what was drawn or given, for actions of chance

    explicit operator bool() const { return ok; }
    static ActionResult refused(std::string why = {}) { return {false, std::move(why), {}}; }
};

/// The way to the kingdom, as a client's rules see it.
class CallLink {
  public:
    /// Called with the kingdom's result, or with the rules' own where they decide themselves.
    using Answer = std::function<void(const ActionResult&)>;

    virtual ~CallLink() = default;
    /// Sends a call. False when there is no connection, which the player has then been told.
    virtual bool send_call(std::string_view method, std::string arguments) = 0;
    /// Files what follows when the call sent last is accepted, and what to say when it is refused without a
    /// text.
    virtual void on_ack(Answer accepted, std::string fail_text) = 0;
};

/// Runs what may only follow once an action is accepted, such as the announcement of a reward: at once where
/// the rules decide, else when the kingdom's answer arrives. `fail_text` is for a refusal that has no text.
inline void after_ok(CallLink* link, const ActionResult& result, CallLink::Answer then,
                     std::string fail_text = {}) {
    if (link)
        link->on_ack(std::move(then), std::move(fail_text));
    else
        then(result);
}

/// What an action came to here, for whoever called it.
struct Call : ActionResult {
    CallLink* link = nullptr;  ///< where the kingdom's own answer is still to come

    /// To be called at once, before the next action. Nothing follows what was refused here.
    void after_ok(CallLink::Answer then, std::string fail_text = {}) const {
        if (ok) ::after_ok(link, *this, std::move(then), std::move(fail_text));
    }
};

namespace action_detail {

/// Runs a rule with a tuple of arguments. One that answers neither a flag nor a result always succeeds.
template <class Rule, class State, class Arguments>
ActionResult run(Rule rule, State& state, const Arguments& arguments) {
    const auto call = [&](const auto&... each) { return rule(state, each...); };
    using Result = decltype(std::apply(call, arguments));
    if constexpr (std::is_same_v<Result, ActionResult>) {
        return std::apply(call, arguments);
    } else if constexpr (std::is_same_v<Result, bool>) {
        return {std::apply(call, arguments), {}, {}};
    } else {
        std::apply(call, arguments);
        return {};
    }
}

template <class Rule>
struct RuleTraits;
template <class Answer, class Player, class... Args>
struct RuleTraits<Answer (*)(Player&, Args...)> {
    using State = Player;
    using Arguments = std::tuple<std::remove_cvref_t<Args>...>;
};

}  // namespace action_detail

/// One thing that a player can do. `Defaults` are the values of last arguments that may be left out. Its
/// state offers `CallLink* link()`: null where the rules decide themselves.
template <class Rule, class Why = std::nullptr_t, class Defaults = std::tuple<>>
struct Action {
    using State = typename action_detail::RuleTraits<Rule>::State;
    using Arguments = typename action_detail::RuleTraits<Rule>::Arguments;
    static constexpr std::size_t COUNT = std::tuple_size_v<Arguments>;
    static constexpr std::size_t NEEDED = COUNT - std::tuple_size_v<Defaults>;

    std::string_view name;
    Rule rule;
    Why why = nullptr;
    Defaults defaults = {};

    constexpr Action(std::string_view wire_name, Rule the_rule, Why check = nullptr, Defaults last = {})
        : name(wire_name), rule(the_rule), why(check), defaults(last) {}

    template <class... Given>
    Call operator()(State& state, Given&&... given) const {
        static_assert(sizeof...(Given) >= NEEDED && sizeof...(Given) <= COUNT);
        Arguments arguments = with_defaults();
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            ((std::get<I>(arguments) = std::forward<Given>(given)), ...);
        }
        (std::index_sequence_for<Given...>{});
        if constexpr (!std::is_null_pointer_v<Why>) {
            const auto check = [&](const auto&... each) { return why(state, each...); };
            std::string refusal = std::apply(check, arguments);
            if (!refusal.empty()) return {ActionResult::refused(std::move(refusal))};
        }
        CallLink* const link = state.link();
        if (link && !link->send_call(name, json::text(arguments, Form::wire)))
            return {ActionResult::refused()};
        return {action_detail::run(rule, state, arguments), link};
    }

    /// Runs the action for a player whose client sent these arguments. Answers the fault when they make no
    /// sense; nothing has happened then.
    std::optional<json::Fault> run(State& state, std::string_view arguments_text,
                                   ActionResult& result) const {
        Arguments arguments = with_defaults();
        json::Reader in(arguments_text, {.form = Form::wire, .foreign = true, .depth = 8});
        const char* const start = in.here();
        std::size_t count = 0;
        const bool good = in.list([&] {
            return count < COUNT ? json::read_item(in, arguments, count++) : in.refuse("лишний аргумент");
        });
        if (good && count < NEEDED) in.refuse("не хватает аргументов", start);
        if (auto fault = in.finish()) return fault;
        result = action_detail::run(rule, state, arguments);
        return std::nullopt;
    }

  private:
    Arguments with_defaults() const {
        Arguments arguments;
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            ((std::get<NEEDED + I>(arguments) = std::get<I>(defaults)), ...);
        }
        (std::make_index_sequence<COUNT - NEEDED>{});
        return arguments;
    }
};

/// An action under its wire name, for whoever knows no more than that.
template <class State>
struct NamedAction {
    std::string_view name;
    std::optional<json::Fault> (*run)(State&, std::string_view arguments, ActionResult&);
};

/// The list that a server looks calls up in: `actions_of<GameState, action::start_upgrade, action::collect>`.
template <class State, const auto&... ACTIONS>
inline constexpr std::array<NamedAction<State>, sizeof...(ACTIONS)> actions_of{
    NamedAction<State>{ACTIONS.name, [](State& state, std::string_view arguments, ActionResult& result) {
                           return ACTIONS.run(state, arguments, result);
                       }}...};

/// The action of that name, or null.
template <class State>
const NamedAction<State>* find_action(std::span<const NamedAction<State>> actions, std::string_view name) {
    for (const auto& action : actions)
        if (action.name == name) return &action;
    return nullptr;
}
