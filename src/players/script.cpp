/*
 * Reads a script of timed orders and plays it against a real game state. `Script::parse` checks
 * the lines and turns their times into seconds since the start; `ScriptedGame::play` then waits
 * for each line's time, saves and reloads if asked to, gives the order and tells where the armies
 * are. Toasts and reports come in through listeners that hang on one `GameState`, so whoever makes
 * a new state has to call `listen` again.
 */
#include "players/script.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/digest.h"
#include "base/format.h"
#include "base/text.h"
#include "game/dispatch.h"
#include "game/march/orders.h"
#include "game/march/targets.h"
#include "game/new_game.h"
#include "game/save.h"
#include "game/tick.h"
#include "kingdom/kingdom.h"
#include "players/news.h"
#include "staging/time.h"

namespace {

/// Takes the next word out of a line, up to a blank.
std::string_view take_word(std::string_view& line) {
    // A search that finds nothing is cut to the line's length, so an empty or blank line gives an
    // empty word. The blanks behind the word go too: "0 08:30" gives "0" and leaves "08:30".
    const std::size_t from = std::min(line.find_first_not_of(' '), line.size());
    const std::size_t to = std::min(line.find(' ', from), line.size());
    const std::string_view word = line.substr(from, to - from);
    line.remove_prefix(std::min(line.find_first_not_of(' ', to), line.size()));
    return word;
}

std::int64_t number(std::string_view word) {
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    // The whole word must be digits: "12x", "-1" and an empty word all throw.
    if (error != std::errc() || end != word.data() + word.size() || value < 0)
        throw std::runtime_error(text::filled("«%s» — не число", word));
    return value;
}

/// "08:30" or "08:30:15".
std::int64_t time_of_day(std::string_view word) {
    std::int64_t seconds = 0;
    auto parts = text::split(word, ":");
    if (parts.size() != 2 && parts.size() != 3)
        throw std::runtime_error(text::filled("«%s» — не время", word));
    // Missing seconds become 0, so "08:30" gives (8 * 60 + 30) * 60 = 30600. The parts have no
    // upper limit: "24:00" is 86400.
    parts.resize(3, "0");
    for (const std::string& part : parts) seconds = seconds * 60 + number(part);
    return seconds;
}

/// They are beaten, and never come back.
void end_bands(MapObjects& objects) {
    const auto end = [](MapObject& band) {
        band.alive = false;
        band.respawn_at = std::numeric_limits<std::int32_t>::max();
    };
    std::vector<Id> bands;
    // The ids are gathered first, so that the objects are not changed while the loop walks over
    // them.
    for (const MapObject& object : objects)
        if (object.kind == ObjectKind::roam) bands.push_back(object.id);
    for (const Id band : bands) objects.change(band, end);
}

bool is_letter(char sign) {
    return (sign >= 'a' && sign <= 'z') || (sign >= '0' && sign <= '9') || sign == '_';
}

Id nearest(const GameState& state, std::string_view word) {
    const MapObject* found = nullptr;
    const auto distance = [home = state.home_pos()](const MapObject& object) {
        return object.at().distance(home);
    };
    for (const MapObject& object : state.kingdom->objects) {
        const bool is_meant = name_of(object.kind) == word || object.sub.text() == word;
        // Of two at the same distance the first in the map's order stays.
        if (is_meant && rules::obj_alive(object) && (!found || distance(object) < distance(*found)))
            found = &object;
    }
    if (!found) throw std::runtime_error(text::filled("на карте нет «%s»", word));
    return found->id;
}

void read_line(Script& script, std::string_view line) {
    const std::string_view first = take_word(line);
    if (first.empty()) return;
    // No race yet means that the heading has not been read, so the first line with a word in it
    // must be the heading.
    if (script.race == Race::none) {
        script.race = kind_named<Race>(first).value_or(Race::none);
        if (script.race == Race::none) throw std::runtime_error("сначала народ и номер земли");
        script.seed = number(take_word(line));
        script.is_calm = take_word(line) == "calm";
        return;
    }
    const std::int64_t day = number(first) * DAY_S;
    const std::int64_t at = day + time_of_day(take_word(line));
    // Lines may share a time but not go back, since `play` only ever waits forward.
    if (!script.lines.empty() && at < script.lines.back().at) throw std::runtime_error("время идёт назад");
    const std::string_view action = take_word(line);
    script.lines.push_back({at, std::string(action), text::trim(line)});
}

}  // namespace

Script Script::parse(std::string_view text) {
    Script script;
    int number_of_line = 0;
    for (const std::string& whole : text::split(text, "\n")) {
        // Blank lines and remarks count too, so the number fits the text as written.
        ++number_of_line;
        try {
            read_line(script, std::string_view(whole).substr(0, whole.find('#')));
        } catch (const std::runtime_error& error) {
            throw std::runtime_error(text::filled("строка %d: %s", number_of_line, error.what()));
        }
    }
    return script;
}

std::string with_targets(const GameState& state, std::string_view arguments) {
    std::string written;
    bool in_text = false;
    for (std::size_t at = 0; at < arguments.size();) {
        std::size_t end = at + 1;
        if (arguments[at] == '"') in_text = !in_text;
        // Only a small letter outside quotes begins a word; digits and "_" may follow, as in
        // `goblin_2`. Keys such as "infantry:1" stand in quotes and are copied sign by sign.
        const bool is_word = !in_text && arguments[at] >= 'a' && arguments[at] <= 'z';
        while (is_word && end < arguments.size() && is_letter(arguments[end])) ++end;
        const std::string_view word = arguments.substr(at, end - at);
        if (is_word && word != "true" && word != "false")
            written += '"' + std::string(nearest(state, word).text()) + '"';
        else
            written += word;
        at = end;
    }
    return written;
}

ScriptedGame::ScriptedGame(Script script, Habits habits, Tell tell)
    : script_(std::move(script)), habits_(std::move(habits)), tell_(std::move(tell)) {}
ScriptedGame::~ScriptedGame() = default;

std::string ScriptedGame::play() {
    begin();
    for (const Script::Line& line : script_.lines) {
        wait_until(GAMES_BEGIN + line.at);
        if (!habits_.save_path.empty()) reload();
        if (!line.action.empty()) obey(line);
        tell_armies();
    }
    // Sixteen hex digits, the first 64 bits of the hash over the state in its saved form. Two runs
    // can be compared by them.
    return digest::hex(digest::sha256(state_text(*state_, Form::file))).substr(0, 16);
}

void ScriptedGame::begin() {
    clock_.freeze(GAMES_BEGIN);
    state_ = std::make_unique<GameState>(clock_);
    // Before `new_game`, so that messages from the setup are told as well; `say` needs the state
    // to be there already.
    listen();
    new_game(*state_, script_.race, script_.seed);
    if (script_.is_calm) end_bands(state_->kingdom->objects);
}

void ScriptedGame::listen() {
    heard_.clear();
    heard_.push_back(state_->toast.connect([this](const Toast& toast) { say(toast.text); }));
    heard_.push_back(state_->report_added.connect([this](const Report& report) {
        for (const std::string& line : news::report_lines(report)) say("    " + line);
    }));
}

void ScriptedGame::wait_until(std::int64_t at) {
    // From second 10 to 13 it plays to 11, 12 and 13 when ticking every second; otherwise `now`
    // starts at the goal and one round is enough. The loop runs once even when no time has to
    // pass.
    std::int64_t now = habits_.ticks_every_second ? state_->now() : at;
    do {
        now = std::min(at, now + 1);
        play_until(*state_, clock_, static_cast<double>(now));
    } while (now < at);
}

void ScriptedGame::reload() {
    const SaveFile file(habits_.save_path);
    file.save(*state_);
    // The new state runs on the same clock, so the game goes on at the moment at which it was
    // saved.
    state_ = std::make_unique<GameState>(clock_);
    listen();
    if (!file.load(*state_)) throw std::runtime_error("игра не загрузилась");
}

void ScriptedGame::obey(const Script::Line& line) {
    const std::string arguments = with_targets(*state_, line.arguments);
    say(text::filled("> %s %s", line.action, arguments));
    const auto result = dispatch(*state_, line.action, arguments.empty() ? "[]" : arguments);
    // An unknown action ends the play, while a refused one is only told, and the script goes on.
    if (!result) throw std::runtime_error(text::filled("%s %s: нет такого приказа", line.action, arguments));
    if (!result->ok) say(result->text.empty() ? "Нельзя" : result->text);
    // Lets the order take effect before `tell_armies` looks at the marches.
    rules::tick(*state_);
}

void ScriptedGame::tell_armies() const {
    for (const March& march : state_->marches) say("    " + news::army_line(*state_, march));
}

void ScriptedGame::say(const std::string& text) const {
    const std::int64_t at = state_->now() - GAMES_BEGIN;
    // Second 115215 is told as "1 08:00:15"; days count from 0, as in the script.
    tell_(fmt::format("{} {:02}:{:02}:{:02}  {}", at / DAY_S, at / 3600 % 24, at / 60 % 60, at % 60, text));
}
