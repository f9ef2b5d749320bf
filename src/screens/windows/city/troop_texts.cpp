/*
 * Builds two short texts about troops: a number rounded to tenths, and a line on which types beat
 * which, sorted out of the counter table in the game data.
 */
#include "screens/windows/city/troop_texts.h"

#include <vector>

#include "base/format.h"
#include "base/math.h"
#include "base/text.h"
#include "content/data.h"
#include "content/troops.h"

std::string troops::tenth(double value) {
    const int tenths = math::to_int(math::round(value * 10)), rest = std::abs(tenths) % 10;
    // The sign is written apart because integer division loses it: -0.5 gives tenths -5, and -5 /
    // 10 is 0.
    return rest == 0 ? std::to_string(tenths / 10)
                     : text::filled("%s%d.%d", value < 0 ? "-" : "", std::abs(tenths) / 10, rest);
}

std::string troops::counter_text(TroopType type) {
    if (type == TroopType::siege) return "В поле слабы (×0,7), зато бьют стены втрое сильнее";
    std::vector<std::string> strong, weak;
    for (const auto& [other, factor] : data().troops.counter[type]) {
        // The factor just picks the list; the ×1,3 and ×0,8 shown are fixed in the text.
        if (other == type || other == TroopType::siege || factor == 1) continue;
        (factor > 1 ? strong : weak).push_back(text::lower(data().troops.units[other].name));
    }
    return text::filled("Сильны против: %s (×1,3). Слабы против: %s (×0,8)", text::join(strong, ", "),
                        text::join(weak, ", "));
}
