/*
 * Decides before the players are loaded whether a stored kingdom has to change its map, and
 * recognises a former change that was cut short. The plan comes from the keeper's rules and the
 * stored record, and carries a tag with the source map and the time. That tag goes into players'
 * records as a mark, and at a later start the mark is compared with the stored world.
 */
#include "server/growth/planning.h"

#include <fmt/chrono.h>

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "content/world.h"

namespace {

/// Why a kingdom can't get a map of that side; "" when it can.
std::string resize_block(int side, bool is_stand) {
    // The first condition holds for test stands too; they are excused just from the list of
    // permitted sizes.
    const RingTable& rings = data().world.rings;
    if (rings.size_min_client < BUILD_MIN_CLIENT)
        return text::filled(
            "rings.size_min_client %d ниже BUILD_MIN_CLIENT (%d): телефоны между ними полезли бы "
            "на большую карту",
            rings.size_min_client, BUILD_MIN_CLIENT);
    if (!is_stand && std::ranges::count(rings.resize_sizes, side) == 0)
        return text::filled("размер %d не из rings.resize_sizes %s", side, json::text(rings.resize_sizes));
    return "";
}

// The time is in UTC. The part before the first underscore names the source map, and the check for
// a broken move depends on it.
std::string tag_of(std::string_view from, std::int64_t now) {
    return fmt::format("{}_{:%Y%m%d_%H%M%S}", from, fmt::gmtime(static_cast<std::time_t>(now)));
}

// Looked for as plain text, without parsing, so it must stay exactly as growth_mark writes it,
// quotes included.
constexpr std::string_view MARK = "\"ring_mig\":\"";

}  // namespace

int side_of(const RealmRecord& stored) {
    return stored.map_v < 2 || stored.size < Kingdom::BASE ? Kingdom::SIZE : stored.size;
}

// The old map moves only when migrate_to is 2, and may grow in the same step; a map of rings moves
// only to a larger side. From side 600, a resize_to of 800 gives a plan, while 600 or 500 gives
// none. A forbidden size is refused before anything is logged as begun.
std::optional<Growth> planned_growth(const KeeperRules& rules, const RealmRecord& stored, std::int64_t now) {
    const int side = side_of(stored);
    const bool from_old_map = stored.map_v < 2;
    const bool grows = rules.resize_to > side && rules.resize_to >= Kingdom::BASE;
    if (from_old_map ? rules.migrate_to != 2 : !grows) return std::nullopt;
    if (const std::string why = grows ? resize_block(rules.resize_to, rules.is_stand) : ""; !why.empty())
        throw Keeper::Refused(
            text::filled("dalvorn: перевод карты на %d отменён — %s; база не тронута", rules.resize_to, why));
    if (from_old_map) logs::info("dalvorn: мир map_v 1 — миграция на кольцевую карту (DALVORN_MIGRATE)");
    if (grows) logs::info("dalvorn: мир {} → {} — перевод после загрузки игроков", side, rules.resize_to);
    return Growth{.from = side,
                  .to = grows ? rules.resize_to : side,
                  .from_old_map = from_old_map,
                  .tag = tag_of(from_old_map ? "v1" : fmt::format("s{}", side), now)};
}

std::string growth_mark(std::string_view tag) { return std::string(MARK).append(tag) + "\","; }

// A mark alone is no proof of a broken move, as it may remain after a finished one. With the tag
// "s600_...", a stored side of 600 means that players were written but the world was not, so it
// refuses; a stored side of 800 passes. On a world of the old map, whatever mark is found refuses.
void check_growth_mark(std::string_view player, const RealmRecord& stored) {
    static const std::boyer_moore_horspool_searcher MARKED(MARK.begin(), MARK.end());
    const auto mark = std::search(player.begin(), player.end(), MARKED);  // kingdoms are large
    if (mark == player.end()) return;
    const std::string tag(mark + MARK.size(), std::find(mark + MARK.size(), player.end(), '"'));
    if (stored.map_v < 2)
        throw Keeper::Refused(
            text::filled("dalvorn: прошлая миграция на кольцевую карту (копия bk_world_%s) оборвалась после "
                         "записи игроков — в "
                         "базе мир старой карты и перенесённые игроки. Старт отменён, база не тронута: "
                         "вернуть базу из бэкапа "
                         "pg_dump до миграции (или ключи копии bk_*_%s → world…/state) и запустить снова",
                         tag, tag));
    if (tag.starts_with(fmt::format("s{}_", side_of(stored))))
        throw Keeper::Refused(text::filled(
            "dalvorn: прошлый перевод карты %d на больший размер (копия bk_world_%s) оборвался после записи "
            "игроков. Старт отменён, база не тронута: вернуть базу из бэкапа pg_dump (или ключи копии "
            "bk_*_%s) и "
            "запустить снова",
            side_of(stored), tag, tag));
}
