/*
 * Reads stored daily progress leniently: what isn't a number is skipped rather than failing the
 * whole save, and days are pulled back to today where they lie ahead.
 */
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
    // The mark is set at the end, so the correction runs once per save. A day of 20001 becomes
    // 20000 when today is 20000: still used up today, but renewed tomorrow.
    if (time_zone == "utc"_id) return;
    // Days once began elsewhere than in UTC, so a stored one may lie ahead.
    const auto not_after_today = [today](Day& day) { day = std::min(day, today); };
    not_after_today(last);
    if (activity) not_after_today(activity->day);
    if (shop) not_after_today(shop->day);
    not_after_today(summon.gold_day);
    not_after_today(summon.card_day);
    if (expedition) {
        not_after_today(expedition->day);
        not_after_today(expedition->bought_day);
    }
    time_zone = "utc"_id;
}
