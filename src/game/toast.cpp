#include "game/toast.h"

#include "base/format.h"

Toast::About Toast::about_of(std::string_view text) {
    static constexpr std::pair<std::string_view, About> KNOWN[] = {
        {BUILT, About::built},   {TRAINED, About::trained},
        {HEALED, About::healed}, {RESEARCHED, About::researched},
        {REWARD, About::reward}, {HERO_LEVEL, About::hero_level},
        {RAID, About::raid}};
    for (const auto& [sentence, about] : KNOWN)
        if (text::could_be(text, sentence)) return about;
    return About::nothing;
}
