#pragma once

#include "base/call.h"
#include "base/json_reader.h"

// What a player does is defined once, in one line: its name, which is also its name on the wire, the rule,
// and where it has them the check that must allow it before it is sent (else `nullptr`) and the defaults of
// its last arguments:
//
//     ACTION(start_upgrade, &rules::start_upgrade)
//     ACTION(hero_star, &rules::hero_star, &rules::hero_star_why)
//     ACTION(collect, &rules::collect, nullptr, std::tuple{false})
//
// A client calls `action::start_upgrade(player, "farm")`: the call travels, then the rule runs here as a
// prediction. A server finds the same line by its name and reads the arguments by the rule's own types. Rules
// call each other as plain functions, so nothing travels twice.

/// What an action came to here, for whoever called it.
struct Call : ActionResult {
    SentCall sent;

    /// Nothing follows what was refused here.
    void after_ok(CallLink::Answer then, std::string fail_text = {}) const {
        if (ok) SentCall(sent).after_ok(std::move(then), std::move(fail_text), *this);
    }
};

namespace action_detail {

/// What had succeeded here may have been announced already: a refusal is always told.
inline constexpr const char* REFUSED = "Королевство не разрешило это — действие отменено";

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

/// Why a check refuses: its text, or none where it answers a mere flag. Nothing when it allows.
template <class Check, class State, class Arguments>
std::optional<ActionResult> refusal(Check check, State& state, const Arguments& arguments) {
    if constexpr (!std::is_null_pointer_v<Check>) {
        auto answer = std::apply([&](const auto&... each) { return check(state, each...); }, arguments);
        if constexpr (std::is_same_v<decltype(answer), bool>) {
            if (!answer) return ActionResult::refused();
        } else {
            if (!answer.empty()) return ActionResult::refused(std::move(answer));
        }
    }
    return std::nullopt;
}

template <class Rule>
struct RuleTraits;
template <class Answer, class Player, class... Args>
struct RuleTraits<Answer (*)(Player&, Args...)> {
    using State = Player;
    using Arguments = std::tuple<std::remove_cvref_t<Args>...>;
};

}  // namespace action_detail

/// One thing that a player can do. `check` answers why not, "" when allowed, or only whether it is.
/// `Defaults` are the values of last arguments that may be left out. The state offers `CallLink* link()`,
/// null where the rules decide themselves, and `SentCall call`, through which a rule says what may only
/// follow.
template <class Rule, class Check = std::nullptr_t, class Defaults = std::tuple<>>
struct Action {
    using State = typename action_detail::RuleTraits<Rule>::State;
    using Arguments = typename action_detail::RuleTraits<Rule>::Arguments;
    static constexpr std::size_t COUNT = std::tuple_size_v<Arguments>;
    static constexpr std::size_t NEEDED = COUNT - std::tuple_size_v<Defaults>;

    std::string_view name;
    Rule rule;
    Check check = nullptr;
    Defaults defaults = {};

    constexpr Action(std::string_view wire_name, Rule the_rule, Check allows = nullptr, Defaults last = {})
        : name(wire_name), rule(the_rule), check(allows), defaults(last) {}

    template <class... Given>
    Call operator()(State& state, Given&&... given) const {
        static_assert(sizeof...(Given) >= NEEDED && sizeof...(Given) <= COUNT);
        Arguments arguments = with_defaults();
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            ((std::get<I>(arguments) = std::forward<Given>(given)), ...);
        }
        (std::index_sequence_for<Given...>{});
        if (auto refusal = action_detail::refusal(check, state, arguments)) return {std::move(*refusal)};
        SentCall sent{state.link()};
        if (sent.link) {
            sent.number = sent.link->send_call(name, json::text(arguments, Form::wire));
            if (sent.number == 0) return {ActionResult::refused()};
        }
        const SentCall outer = std::exchange(state.call, sent);
        ActionResult result = action_detail::run(rule, state, arguments);
        if (sent.link && result && !state.call.has_fail_text)
            state.call.after_ok([](const ActionResult&) {}, action_detail::REFUSED);
        state.call = outer;
        return {std::move(result), sent};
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
        auto refusal = action_detail::refusal(check, state, arguments);
        result = refusal ? std::move(*refusal) : action_detail::run(rule, state, arguments);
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

template <const auto& ACTION>
constexpr auto named_action() {
    using State = typename std::remove_cvref_t<decltype(ACTION)>::State;
    return NamedAction<State>{ACTION.name,
                              [](State& state, std::string_view arguments, ActionResult& result) {
                                  return ACTION.run(state, arguments, result);
                              }};
}

/// The action of that name, or null.
template <class State>
const NamedAction<State>* find_action(std::span<const NamedAction<State>> actions, std::string_view name) {
    for (const auto& action : actions)
        if (action.name == name) return &action;
    return nullptr;
}
