#pragma once

#include "protocol/reply.h"
#include "server/stand/commands.h"

// How commands are written: as functions with typed arguments, of which the last ones may be missing.
//
//     Done gems(Server&, GameState& player, int count) { … }
//     {"gems", 1, run<&gems>}                         at least one argument is needed

namespace stand {

/// A command that has nothing to say answers `Done`; the player's state follows by itself.
struct Done {};

struct Command {
    std::string_view name;
    std::size_t needed;
    json::Raw (*run)(Server&, GameState&, std::span<const json::Raw> arguments);
};

template <class Rule>
struct Traits;
template <class TheAnswer, class... Args>
struct Traits<TheAnswer (*)(Server&, GameState&, Args...)> {
    using Answer = TheAnswer;
    using Arguments = std::tuple<std::remove_cvref_t<Args>...>;
};

/// Reads the arguments by the types of the function. What is missing is empty or 0.
template <auto RULE>
json::Raw run(Server& server, GameState& player, std::span<const json::Raw> given) {
    typename Traits<decltype(RULE)>::Arguments arguments;
    std::size_t place = 0;
    bool good = true;
    const auto read = [&](auto& argument) {
        if (place < given.size())
            good = good && !json::parse(given[place].text, argument, {.form = Form::store});
        ++place;
    };
    std::apply([&](auto&... each) { (read(each), ...); }, arguments);
    if (!good) return {json::text(Reply::refused("Не понять"))};
    const auto answer =
        std::apply([&](const auto&... each) { return RULE(server, player, each...); }, arguments);
    player.commit();
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(answer)>, Done>)
        return {json::text(Reply::done())};
    else
        return {json::text(answer, Form::wire)};
}

struct Count {
    bool ok = true;
    std::size_t n = 0;
    static constexpr Fields fields{field("ok", &Count::ok), field("n", &Count::n)};
};

// By subject.

std::span<const Command> of_town();
std::span<const Command> of_armies();
std::span<const Command> of_map();
std::span<const Command> of_ground();
std::span<const Command> of_days();
std::span<const Command> of_kingdom();
std::span<const Command> of_war();

}  // namespace stand
