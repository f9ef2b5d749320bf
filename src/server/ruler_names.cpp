#include "server/ruler_names.h"

#include "base/format.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "game/progress/ruler_name.h"

namespace {

constexpr std::string_view NAMELESS = "Правитель";

bool is_taken(const Realm& realm, std::string_view name, const GameState* asking = nullptr) {
    const std::string form = rules::name_norm(name);
    return std::ranges::any_of(realm.players(), [&](const GameState* player) {
        return player != asking && rules::name_norm(player->pname) == form;
    });
}

}  // namespace

std::string name_for_newcomer(const Realm& realm, std::string_view wish) {
    constexpr int TRIES = 50;
    std::string name = text::trim(text::cut(text::trim(wish), RULER_NAME_MAX));
    if (name.empty() || !rules::name_check(name).empty()) name = NAMELESS;
    if (name != NAMELESS && !is_taken(realm, name)) return name;
    Random random(static_cast<std::int64_t>(realm.players().size()) + realm.now());
    for (int i = 0; i < TRIES; ++i) {
        std::string numbered = text::filled("%s %d", NAMELESS, random.whole(1000, 9999));
        if (!is_taken(realm, numbered)) return numbered;
    }
    return name;
}

Reply rename(Realm& realm, GameState& player, std::string_view wish) {
    constexpr std::int64_t PAUSE = 24 * 3600;
    const std::string name = text::trim(wish);
    if (std::string why = rules::name_check(name); !why.empty()) return Reply::refused(std::move(why));
    if (is_taken(realm, name, &player)) return Reply::refused("Имя занято");
    RulerProfile& profile = player.profile;
    if (profile.renames > 0)
        return Reply::refused(realm.now() - profile.name_at < PAUSE ? "Смена раз в 24 ч"
                                                                    : "Нужен свиток смены имени");
    logs::info("dalvorn: смена имени {}: {} → {}", player.uid.text(), player.pname, name);
    player.pname = name;
    ++profile.renames;
    profile.name_at = realm.now();
    player.commit();
    return Reply::done("Имя изменено");
}
