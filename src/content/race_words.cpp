#include "content/race_words.h"

#include <algorithm>

#include "base/text.h"

namespace {

constexpr std::array PREPOSITIONS_OF_PLACE{"в", "во", "на", "о", "об", "обо", "при"};
constexpr std::array PREPOSITIONS_OF_DATIVE{"к", "ко", "по"};
constexpr std::array PREPOSITIONS_OF_GENITIVE{"у",   "до",    "из",    "от", "без",
                                              "для", "около", "после", "с",  "со"};

bool is_one_of(std::string_view word, const auto& words) {
    return std::ranges::find(words, word) != words.end();
}

constexpr unsigned bit(Case form) { return 1u << static_cast<unsigned>(form); }

bool is_cyrillic(char32_t c) { return (c >= U'А' && c <= U'я') || c == U'ё' || c == U'Ё'; }
bool joins_words(char32_t c) {
    return is_cyrillic(c) || (c >= U'a' && c <= U'z') || (c >= U'A' && c <= U'Z') || c == U'-';
}

/// The place of a Cyrillic letter in lower case among all of them.
std::size_t letter_place(char32_t lower) { return lower == U'ё' ? 32 : lower - U'а'; }

/// The word before a place of the text, in lower case; empty where a bracket or the text begins.
std::string word_before(std::string_view text, std::size_t at) {
    constexpr std::array<std::string_view, 4> BORDERS{" ", "(", "«", "—"};
    while (at > 0 && text[at - 1] == ' ') --at;
    text = text.substr(0, at);
    const auto begins = [&](std::size_t begin) {
        return begin == 0 || std::ranges::any_of(BORDERS, [&](std::string_view border) {
                   return text.substr(0, begin).ends_with(border);
               });
    };
    while (!begins(at)) --at;
    return text::lower(text.substr(at));
}

Case choose_case(unsigned cases, std::string_view before) {
    const auto has = [cases](Case form) { return (cases & bit(form)) != 0; };
    constexpr std::array USUAL{Case::nominative,   Case::accusative, Case::genitive,
                               Case::instrumental, Case::dative,     Case::prepositional};
    const Case usual = *std::ranges::find_if(USUAL, has);
    if (cases == bit(usual)) return usual;
    if (is_one_of(before, PREPOSITIONS_OF_PLACE)) {
        if (has(Case::prepositional)) return Case::prepositional;
        if (has(Case::accusative)) return Case::accusative;
    }
    if (is_one_of(before, PREPOSITIONS_OF_DATIVE) && has(Case::dative)) return Case::dative;
    const bool with = before == "с" || before == "со";  // these take the instrumental as well
    if (is_one_of(before, PREPOSITIONS_OF_GENITIVE) && (has(Case::genitive) || !with)) return Case::genitive;
    const bool verb = before.ends_with("ть") || before.ends_with("те") || before.ends_with("им");
    if (verb && has(Case::accusative)) return Case::accusative;
    return usual;
}

/// Whether the text before a word already holds the beginning of a longer name that ends with this word.
bool ends_longer_name(std::string_view text, std::size_t at, std::string_view word, const auto& names) {
    return std::ranges::any_of(names, [&](const std::string& name) {
        if (name.size() <= word.size() || !name.ends_with(word)) return false;
        const std::string_view beginning = std::string_view(name).substr(0, name.size() - word.size());
        // Both cases of a Cyrillic letter take as many bytes.
        return beginning.ends_with(' ') && at >= beginning.size() &&
               text::lower(text.substr(at - beginning.size(), beginning.size())) == beginning;
    });
}

}  // namespace

RaceWords::RaceWords(const BuildingFormsTable& table) {
    for (const BuildingForms& building : table) {
        auto& spellings = buildings_.emplace_back();
        for (const Race race : RACE_KEYS)
            if (const auto& forms = building.of[race]) {
                spellings[race] = Spelling{*forms, *forms};
                for (std::string& form : spellings[race]->lower) form = text::lower(form);
            }
        if (!spellings[Race::humans]) continue;
        for (std::size_t i = 0; i < spellings[Race::humans]->lower.size(); ++i) {
            const std::string& form = spellings[Race::humans]->lower[i];
            std::size_t rest_at = 0;
            if (form.empty() || !is_cyrillic(text::next(form, rest_at))) continue;
            std::size_t at = 0;
            auto& words = words_[letter_place(text::next(form, at))];
            const std::string rest = form.substr(rest_at);
            auto word = std::ranges::find(words, rest, &Word::rest);
            if (word == words.end()) word = words.insert(word, {rest, buildings_.size() - 1, 0});
            word->cases |= 1u << i;
        }
    }
    for (auto& words : words_)
        std::ranges::stable_sort(words, std::greater{}, [](const Word& word) { return word.rest.size(); });
}

/// The word whose first letter was read, if it stands there whole.
const RaceWords::Word* RaceWords::word_at(std::string_view text, char32_t first, std::size_t rest_at) const {
    const std::string_view after = text.substr(rest_at);
    for (const Word& word : words_[letter_place(text::lower(first))]) {
        if (!after.starts_with(word.rest)) continue;
        std::size_t end = rest_at + word.rest.size();
        if (end == text.size() || !joins_words(text::next(text, end))) return &word;
    }
    return nullptr;
}

std::string RaceWords::rewrite(std::string_view text, Race race) const {
    std::string result;
    std::size_t copied = 0;  // what stands before it is in the result
    bool in_word = false;
    for (std::size_t at = 0; race != Race::none && race != Race::humans && at < text.size();) {
        const std::size_t begin = at;
        const char32_t first = text::next(text, at);
        const bool starts_word = !in_word && is_cyrillic(first);
        in_word = joins_words(first);
        const Word* word = starts_word ? word_at(text, first, at) : nullptr;
        if (!word) continue;
        at += word->rest.size();
        const auto& spelling = buildings_[word->building][race];
        const std::string_view found = text.substr(begin, at - begin);
        if (!spelling || ends_longer_name(text, begin, text::lower(found), spelling->lower)) continue;
        const auto form = static_cast<std::size_t>(choose_case(word->cases, word_before(text, begin)));
        result += text.substr(copied, begin - copied);
        result += (text::lower(first) == first ? spelling->lower : spelling->written)[form];
        copied = at;
    }
    result += text.substr(copied);
    return result;
}
