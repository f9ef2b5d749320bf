#include "server/services/alliances.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "game/city/speedups.h"
#include "game/progress/rewards.h"
#include "protocol/alliance.h"
#include "server/answers.h"

Task<Reply> Alliances::join(GameState& player, std::string alliance) {
    constexpr int FIRST_GEMS = 200;
    constexpr std::size_t LONGEST = 100;  ///< characters of an id
    last_question_.erase(player.uid);     // only his last word counts
    if (alliance.empty()) {
        enter(player, {}, "");
        co_return Reply::done("Вы вышли из альянса");
    }
    const Id known = Id::known(alliance).value_or(Id());
    std::optional<Realm::AllianceName> found;
    if (alliance.size() <= LONGEST) found = co_await ask(player.uid, alliance);
    if (!found) co_return Reply::refused("Nakama: вы не в этом альянсе");
    if (!found->is_known) co_return Reply::refused();  // he has changed his mind meanwhile
    enter(player, known.empty() ? Id(alliance) : known, found->tag);
    std::string bonus;
    if (!std::exchange(player.stats.first_alliance, true)) {
        rules::give_reward(player, {{RewardKind::gems, FIRST_GEMS}});
        bonus = text::filled(" · за первое вступление %d самоцветов", FIRST_GEMS);
    }
    player.touch();
    co_return Reply::done(text::filled("Альянс [%s] %s%s", found->tag, found->name, bonus));
}

/// Goes on until there is an answer, or until the player wants something else.
Task<std::optional<Realm::AllianceName>> Alliances::ask(Id uid, const std::string& alliance) {
    if (!realm_.ask_alliance) co_return std::nullopt;
    const int number = last_question_[uid] = ++questions_;
    const auto is_last = [&] {
        const auto last = last_question_.find(uid);
        return last != last_question_.end() && last->second == number;
    };
    std::optional<Realm::AllianceName> found;
    do {
        found = co_await realm_.ask_alliance(uid, alliance);
    } while (found && !found->is_known && is_last());
    if (!is_last()) co_return Realm::AllianceName{.is_known = false};
    last_question_.erase(uid);
    co_return found;
}

void Alliances::enter(GameState& player, Id alliance, const std::string& tag) {
    const Realm::Deed deed(realm_, player);
    const Id before = player.alliance;
    const bool changes = alliance != before;
    if (changes && !before.empty()) rallies_.leave(player, realm_.now());
    player.alliance = alliance;
    player.alliance_tag = text::one_line(tag, LONGEST_ALLIANCE_TAG);  // all others read it
    if (changes) player.flags.clear();
    player.touch();
    if (changes) sites_.release(before, realm_.now());
}

HelpAnswer Alliances::help_all(GameState& player) {
    if (player.alliance.empty()) return {.ok = false, .text = "Сначала вступите в альянс"};
    const KingdomRules& cfg = data().game.kingdom;
    int helped = 0;
    for (GameState* const ally : realm_.members(player.alliance)) {
        if (ally == &player) continue;
        int given = 0;
        std::int64_t ready_at = 0;
        for (BuildEntry& entry : ally->build_queue) {
            const bool has_helped = std::ranges::count(entry.helpers, player.uid) > 0;
            if (!entry.help_ask || entry.helps >= cfg.help_max || has_helped) continue;
            const double cut =
                std::max(cfg.help_min_s,
                         math::round_down(static_cast<double>(entry.end - entry.start) * cfg.help_share));
            rules::end_sooner(entry, math::to_int<std::int64_t>(cut), realm_.now());
            ++entry.helps;
            entry.helpers.push_back(player.uid);
            ready_at = std::max(ready_at, entry.end);
            ++given;
        }
        if (given == 0) continue;
        helped += given;
        ally->touch();
        realm_.catch_up(*ally);
        realm_.alert({ally->uid, text::filled("%s помог со стройкой (%d)", player.pname, given), ready_at});
    }
    if (helped == 0) return {.ok = false, .text = "Просьб о помощи нет"};
    player.stats[Counter::helps] += helped;
    player.touch();
    return {.text = text::filled("Помогли союзникам: %d", helped), .n = helped};
}

void Alliances::offer(Answers& answers) {
    answers.offer(request::set_alliance, [this](GameState& player, std::string alliance) {
        return join(player, std::move(alliance));
    });
    answers.offer(request::help_all, [this](GameState& player) { return help_all(player); });
}
