#pragma once

#include "content/building_forms.h"

/// Texts name buildings by the humans' words. This puts another race's words in their place, in the same
/// case.
class RaceWords {
  public:
    RaceWords() = default;
    explicit RaceWords(const BuildingFormsTable& table);

    std::string rewrite(std::string_view text, Race race) const;

  private:
    using Forms = BuildingForms::Forms;

    struct Word {
        std::string rest;        ///< the word in lower case, without its first letter
        std::size_t building{};  ///< place in `buildings_`
        unsigned cases = 0;      ///< a bit for each case in which the word looks like this
    };
    struct Spelling {
        Forms written, lower;
    };
    const Word* word_at(std::string_view text, char32_t first, std::size_t rest_at) const;

    static constexpr std::size_t LETTERS = 33;
    std::array<std::vector<Word>, LETTERS> words_;  ///< by first letter, the longest first
    std::vector<ByKind<Race, std::optional<Spelling>>> buildings_;
};
