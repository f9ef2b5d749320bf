#include "game/progress/daily.h"

#include "base/math.h"

bool NumberSet::read_json(json::Reader& in) {
    places_.clear();
    if (in.kind() != json::Reader::Kind::list) return in.skip();
    return in.list([&] {
        if (in.kind() != json::Reader::Kind::number) return in.skip();
        double place = 0;
        if (!in.real(place)) return false;
        add(math::to_int(place));
        return true;
    });
}

void DailyState::repair(Day today) {
    if (tz == "utc"_id) return;
    // Days once began elsewhere than in UTC, so a stored one may lie ahead.
    const auto not_after_today = [today](Day& day) { day = std::min(day, today); };
    not_after_today(last);
    if (act) not_after_today(act->day);
    if (shop) not_after_today(shop->day);
    not_after_today(summon.gold_day);
    not_after_today(summon.card_day);
    if (exp) {
        not_after_today(exp->day);
        not_after_today(exp->bought_day);
    }
    tz = "utc"_id;
}
