/*
 * Turns the text of a debug request into a call of one command. The text is parsed into raw JSON
 * values, the first gives the name, a leading "for" swaps in another player, and the name is then
 * looked up in the tables of all subjects. Too few arguments are refused before the command runs.
 */
#include "server/stand/commands.h"

#include "base/format.h"
#include "server/stand/command.h"

namespace {

const stand::Command* find(std::string_view name) {
    // The tables are searched in this order, so the first of two equal names wins.
    for (const auto& commands : {stand::of_town(), stand::of_armies(), stand::of_map(), stand::of_ground(),
                                 stand::of_days(), stand::of_kingdom(), stand::of_war()})
        for (const stand::Command& command : commands)
            if (command.name == name) return &command;
    return nullptr;
}

}  // namespace

json::Raw stand::command(Server server, GameState& player, std::string_view text) {
    const auto refused = [](std::string why = {}) {
        return json::Raw{json::text(Reply::refused(std::move(why)))};
    };
    std::vector<json::Raw> given;
    if (json::parse(text, given, {.form = Form::wire}) || given.empty()) return refused();
    // Gives an empty string for a place past the end or a value that is no string, so callers need
    // no check of their own.
    const auto word = [&](std::size_t place) {
        std::string value;
        if (place < given.size() && json::parse(given[place].text, value)) value.clear();
        return value;
    };
    std::span<const json::Raw> arguments(given);
    GameState* whose = &player;
    std::string name = word(0);
    if (name == "for") {
        const auto players = server.realm.players();
        const auto found = std::ranges::find(players, word(1), &GameState::pname);
        if (found == players.end() || given.size() < 3) return refused();
        whose = *found;
        name = word(2);
        // Drops "for" and the player's name, so ["for", "Анна", "th", 8] becomes ["th", 8]; the
        // step below then drops the command's name and leaves [8].
        arguments = arguments.subspan(2);
    }
    arguments = arguments.subspan(1);
    const Command* const command = find(name);
    if (!command) return refused("debug " + name + ": нет такой команды");
    // The count leaves out the command's name and any "for" prefix.
    if (arguments.size() < command->needed)
        return refused(text::filled("debug %s: нужно аргументов %d, пришло %d", name, command->needed,
                                    arguments.size()));
    return command->run(server, *whose, arguments);
}
