/*
 * Makes up argument lists for calls, from words found in texts and in the data tables. For each
 * argument type, the words that the JSON reader accepts are looked up once and kept; a list then
 * draws one at random per argument, with a small share of words of any type. The same words and
 * the same state of Random give the same list.
 */
#pragma once

#include <map>
#include <set>
#include <typeindex>

#include "base/files.h"
#include "base/json_reader.h"
#include "base/random.h"
#include "base/text.h"
#include "game/march/march.h"

/// What anybody could type as arguments: of some words, each type takes those that it can read.
class Guesses {
  public:
    using Words = std::set<std::string>;

    /// `targets` are those to which armies can go.
    Guesses(const Words& words, const Words& targets) : words_(words.begin(), words.end()) {
        // A list that is already filled is not searched for again, so armies are sent to these
        // targets instead of to whatever happens to parse.
        fitting_[typeid(MarchTarget)].assign(targets.begin(), targets.end());
    }

    /// Adds all that stands between quotes.
    static void add_words(Words& words, std::string_view text) {
        constexpr std::size_t LONG = 24;
        const std::vector<std::string> parts = text::split(text, "\"");
        // After a split at the quotes, the odd parts are those inside them: {"a":"b"} gives a at 1
        // and b at 3.
        for (std::size_t i = 1; i < parts.size(); i += 2)
            if (parts[i].size() < LONG) words.insert('"' + parts[i] + '"');
    }

    /// Arguments as they travel, now and then of the wrong types. `first` stands before them.
    template <class Arguments>
    std::string arguments(Random& random, std::string first = {}) {
        // The fold over the comma runs from left to right, so the arguments keep the order of the
        // tuple.
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (add_one(first, random, fitting<std::tuple_element_t<I, Arguments>>()), ...);
        }
        (std::make_index_sequence<std::tuple_size_v<Arguments>>());
        return '[' + first + ']';
    }

  private:
    void add_one(std::string& arguments, Random& random, const std::vector<std::string>& fitting) const {
        constexpr double WRONG = 0.02;
        const auto& some = random.chance(WRONG) ? words_ : fitting;
        // The remainder needs a list that is not empty: fitting() throws rather than return an
        // empty one, and words_ must have been given at least one word.
        arguments += (arguments.empty() ? "" : ",") + some[random.bits() % some.size()];
    }

    template <class T>
    const std::vector<std::string>& fitting() {
        // The reference stays valid when other types are added, since a std::map does not move its
        // entries.
        std::vector<std::string>& some = fitting_[typeid(T)];
        if (!some.empty()) return some;
        const auto look = [&some](const auto& words) {
            for (const std::string& word : words)
                if (T read{}; !json::parse(word, read, {.form = Form::wire, .foreign = true}))
                    some.push_back(word);
        };
        look(words_);
        // Fewer than three matches give too little variety, so the tables are read as well, which
        // costs time once per type. The names of an enum are added in any case.
        if (some.size() < 3) look(table_words());
        if constexpr (NamedEnum<T>)
            for (const std::string_view name : names_of<T>) some.push_back('"' + std::string(name) + '"');
        if (some.empty()) throw std::logic_error("no word fits an argument");
        return some;
    }

    /// What the tables name.
    static Words table_words() {
        Words words;
        // The path is relative, so the program has to run where the folder "data" lies.
        for (const std::string& name : files::list("data"))
            if (name.ends_with(".json") && !name.starts_with("paint"))
                add_words(words, files::read("data/" + name));
        return words;
    }

    std::vector<std::string> words_;
    std::map<std::type_index, std::vector<std::string>> fitting_;
};
