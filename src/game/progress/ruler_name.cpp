#include "game/progress/ruler_name.h"

#include <algorithm>
#include <array>

#include "base/format.h"
#include "base/text.h"
#include "content/data.h"

namespace {

struct Lookalike {
    char32_t sign, letter;
};
constexpr std::array LOOKALIKES{
    Lookalike{U'a', U'а'}, Lookalike{U'e', U'е'}, Lookalike{U'o', U'о'}, Lookalike{U'p', U'р'},
    Lookalike{U'c', U'с'}, Lookalike{U'x', U'х'}, Lookalike{U'y', U'у'}, Lookalike{U'k', U'к'},
    Lookalike{U'm', U'м'}, Lookalike{U't', U'т'}, Lookalike{U'b', U'в'}, Lookalike{U'h', U'н'},
    Lookalike{U'3', U'з'}, Lookalike{U'0', U'о'}, Lookalike{U'6', U'б'}, Lookalike{U'ё', U'е'}};

bool is_letter(char32_t lower) {
    return (lower >= U'а' && lower <= U'я') || lower == U'ё' || (lower >= U'a' && lower <= U'z');
}

bool is_digit(char32_t sign) { return sign >= U'0' && sign <= U'9'; }

bool may_stand(char32_t sign) {
    return is_letter(text::lower(sign)) || is_digit(sign) || sign == U'_' || sign == U'-' || sign == U' ';
}

bool has_bad_root(std::string_view name) {
    const std::string norm = rules::name_norm(name);
    return std::ranges::any_of(data().bad_roots, [&](const std::string& written) {
        const std::string root = rules::name_norm(written);
        return !root.empty() && norm.find(root) != norm.npos;
    });
}

}  // namespace

std::string rules::name_check(std::string_view name) {
    const std::u32string signs = text::decode(name);
    if (std::ssize(signs) < RULER_NAME_MIN || std::ssize(signs) > RULER_NAME_MAX)
        return text::filled("Имя — от %d до %d знаков", RULER_NAME_MIN, RULER_NAME_MAX);
    if (signs.front() == U' ' || signs.back() == U' ' || signs.find(U"  ") != signs.npos)
        return "Без пробелов в начале, в конце и двойных";
    if (!std::ranges::all_of(signs, may_stand)) return "Только буквы, цифры, пробел, «-» и «_»";
    return has_bad_root(name) ? "Такое имя нельзя" : "";
}

std::string rules::name_norm(std::string_view name) {
    std::u32string norm;
    for (char32_t sign : text::decode(text::lower(name))) {
        const auto twin = std::ranges::find(LOOKALIKES, sign, &Lookalike::sign);
        if (twin != LOOKALIKES.end()) sign = twin->letter;
        if ((is_letter(sign) || is_digit(sign)) && !norm.ends_with(sign)) norm += sign;
    }
    return text::encode(norm);
}
