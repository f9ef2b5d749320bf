#include "screens/windows/army/report_text.h"

#include <chrono>

#include "base/format.h"
#include "base/text.h"
#include "game/march/advice.h"
#include "game/march/reports.h"
#include "screens/windows/army/parts.h"

namespace {

struct DateTime {
    int day, month, year, hour, minute;
};

DateTime moment_of(std::int64_t time) {
    const std::chrono::sys_seconds at{std::chrono::seconds(time)};
    const auto day = std::chrono::floor<std::chrono::days>(at);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss clock(at - day);
    return {static_cast<int>(static_cast<unsigned>(date.day())),
            static_cast<int>(static_cast<unsigned>(date.month())), static_cast<int>(date.year()),
            static_cast<int>(clock.hours().count()), static_cast<int>(clock.minutes().count())};
}

int sum(const Army& army) { return math::to_int(army_size(army)); }

std::string count(int n) { return text::fmt(n); }

}  // namespace

namespace report_text {

bool is_battle(ReportKind kind) {
    switch (kind) {
        case ReportKind::scout:
        case ReportKind::scouted:
        case ReportKind::scout_fail:
        case ReportKind::market:
        case ReportKind::arena:
        case ReportKind::relocate:
            return false;
        default:
            return true;
    }
}

bool is_defence(const ReportHeader& head) {
    return head.side == ReportSide::defense || head.is_defence || head.role == FieldRole::def;
}

bool passes(const ReportHeader& head, Filter filter, double now) {
    if (static_cast<double>(head.hold_until) > now) return false;
    const bool battle = is_battle(head.kind);
    switch (filter) {
        case Filter::all:
            return true;
        case Filter::win:
            return battle && head.win;
        case Filter::loss:
            return battle && !head.win;
        case Filter::boss:
            return head.kind == ReportKind::boss;
        case Filter::defense:
            return is_defence(head);
        case Filter::player:
            break;
    }
    switch (head.kind) {
        case ReportKind::player:
        case ReportKind::scout:
        case ReportKind::scout_fail:
        case ReportKind::scouted:
        case ReportKind::reinforce:
        case ReportKind::field:
            return true;
        default:
            return head.side == ReportSide::defense && head.enemy && head.enemy->kind == ObjectKind::player;
    }
}

ReportLine title(const ReportHeader& head) {
    if (is_battle(head.kind)) return {head.title, head.win ? UI::GREEN : UI::RED};
    const bool is_bad = head.kind == ReportKind::scouted || head.kind == ReportKind::scout_fail;
    return {head.title, is_bad ? SALMON : UI::CREAM};
}

std::string second_line(const ReportHeader& head, Race race) {
    if (!head.seconds) return head.line;
    const LossSums sums{.light = head.light, .hospital = head.hospital, .back = head.back, .dead = head.dead};
    return text::filled("бой %d с · %s", *head.seconds, rules::loss_text(sums, race, head.enemy_lost));
}

std::string short_date(std::int64_t time, int utc_offset) {
    const DateTime at = moment_of(time + utc_offset);
    return text::filled("%02d.%02d %02d:%02d", at.day, at.month, at.hour, at.minute);
}

std::string full_date(std::int64_t time, int utc_offset) {
    const DateTime here = moment_of(time + utc_offset), utc = moment_of(time);
    const std::string date =
        text::filled("%02d.%02d.%d %02d:%02d", here.day, here.month, here.year, here.hour, here.minute);
    return utc_offset == 0 ? date + " UTC"
                           : date + text::filled(" у вас · %02d:%02d UTC", utc.hour, utc.minute);
}

ReportLine result(const Report& report) {
    if (report.win) return {"ПОБЕДА", VICTORY};
    const bool has_left = report.battle && report.battle->why == BattleEnd::retreat_a;
    return {has_left ? "ОТСТУПЛЕНИЕ" : "ПОРАЖЕНИЕ", DEFEAT};
}

std::string place(const Report& report, int utc_offset) {
    std::string where = "ваш город";
    if (report.side != ReportSide::defense) {
        where = report.target;
        if (report.pos) where += ", " + cell_text(*report.pos);
    }
    std::vector<std::string> parts{where, full_date(report.time, utc_offset)};
    // Only its replay knows how long a raid on an empty city took, and the kingdom keeps that for a while.
    if (report.battle && report.battle->why != BattleEnd::empty)
        parts.push_back(text::filled("бой длился %d с", report.battle->seconds));
    else if (report.battle && !report.battle->replay.empty())
        parts.push_back(text::filled("у стены %d с", report.battle->replay.frames.size()));
    return text::join(parts, " · ");
}

std::string time_out(const Report& report) {
    const BattleReport& battle = *report.battle;
    if (battle.why != BattleEnd::time || battle.replay.empty()) return "";
    return text::filled("Время боя вышло · %s: у врага осталось %s",
                        report.win ? "враг отступил" : "отряд отошёл",
                        text::fmt(battle.replay.frames.back().troops_b));
}

std::vector<ReportLine> losses(const Report& report, Race race) {
    const LossSums sums = rules::loss_sums(report);
    const bool is_new = report.loss_kind.has_value();
    const Colour colour = sums.dead > 0 ? DIED : sums.back > 0 || !report.win ? HURT : UI::GREEN;
    std::vector<ReportLine> lines;
    if (is_new && sums.total() == 0)
        lines.push_back({"Потерь нет", colour, "loss_main"});
    else
        lines.push_back(
            {text::filled("Ваши потери%s: %s%s · погибли %d",
                          is_new ? text::filled(" −%d", sums.total()) : "",
                          is_new ? text::filled("тяжело ранены %d", sums.heavy())
                                 : text::filled("раненые %d", sums.hospital),
                          !is_new && sums.back > 0 ? text::filled(" (%d вернулись в город)", sums.back) : "",
                          sums.dead),
             colour, "loss_main"});
    if (is_new && sums.back > 0) {
        const std::string back =
            text::filled("Из них вернулись в город: %d — без места в госпитале", sums.back);
        lines.push_back({data().race_words(back, race), HURT, "back_line"});
        lines.push_back(
            {text::filled("Они уже дома%s — снова в войске города, но в отряде на карте их нет.",
                          report.loss_kind == LossKind::pve ? "" : " (" + rules::rookie_note(race) + ")"),
             UI::DIM, "back_why"});
    }
    if (sums.light > 0)
        lines.push_back({text::filled("Легко ранены: %d — уже в строю, в потери не входят", sums.light),
                         LIGHT, "light_line"});
    return lines;
}

std::string enemy(const Report& report) {
    const BattleReport& battle = *report.battle;
    if (battle.troops_enemy.empty()) return "";
    int before = 0, left = 0;
    for (const TroopRow& row : battle.troops_enemy) before += row.initial, left += row.left;
    return text::filled("%s %s: %s бойцов · выбыло %s · осталось %s",
                        report.side == ReportSide::defense ? "Пришли" : "Противник",
                        battle.enemy.name.empty() ? report.target : battle.enemy.name, count(before),
                        count(before - left), count(left));
}

std::string commander_level(const CommanderRow& hero) {
    return hero.level_to > hero.level ? text::filled("уровень %d → %d", hero.level, hero.level_to)
                                      : text::filled("уровень %d", hero.level);
}

std::vector<ReportLine> garrison(const Report& report, Race race) {
    const int light = sum(report.light), wounded = sum(report.wounded), no_bed = sum(report.dead_no_bed),
              back = sum(report.back_city);
    const int hospital = std::max(wounded - no_bed - back, 0);
    const int dead = std::max(sum(report.lost) - wounded + no_bed, 0);
    const int total = hospital + back + dead;
    std::vector<ReportLine> lines;
    if (total == 0)
        lines.push_back({"Потерь нет", UI::GREEN, "loss_line"});
    else
        lines.push_back({text::filled("Ваши потери −%s: тяжело ранены %s · погибли %s", count(total),
                                      count(hospital + back), count(dead)),
                         dead == 0 ? HURT : DIED, "loss_line"});
    if (light > 0)
        lines.push_back(
            {text::filled("Легко ранены: %s — вернулись в город, в потери не входят", count(light)), LIGHT,
             "light_line"});
    if (back > 0)
        lines.push_back(
            {data().race_words(text::filled("Из них вернулись в город: %d — без места в госпитале", back),
                               race),
             HURT});
    for (const std::string& line : report.extra)
        if (!line.starts_with("Потери") && line != "Потерь нет") lines.push_back({"• " + line});
    return lines;
}

std::string scouted_city(const Report& report, Race own, int utc_offset) {
    const ScoutView& city = *report.scout;
    const std::string exact =
        city.accuracy <= 0
            ? "числа точные"
            : data().race_words(text::filled("числа примерные (±%d%%) — точнее с дозорной башней 5 ур.",
                                             math::to_int(math::round(city.accuracy * 100))),
                                own);
    return text::filled("%s · %s · %s %d · %s %d · %s", short_date(report.time, utc_offset), city.name,
                        building_word("town_hall", city.race), city.town_hall,
                        building_word("wall", city.race), city.wall, exact);
}

ReportLine note_title(const Report& report, Race race) {
    switch (report.kind) {
        case ReportKind::scouted:
            return {"Вас разведали", SALMON};
        case ReportKind::scout_fail:
            return {"Разведка не удалась", report.win ? VICTORY : SALMON};
        case ReportKind::market:
            return {data().race_words("Повозка рынка", race), VICTORY};
        case ReportKind::arena:
            return {"Арена: итоги недели", VICTORY};
        case ReportKind::relocate:
            return {"Стена пала", report.win ? VICTORY : SALMON};
        default:
            return {report.win ? "Оборона удержана" : "Город союзника взят", report.win ? VICTORY : SALMON};
    }
}

}  // namespace report_text
