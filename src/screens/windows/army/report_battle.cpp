#include "base/format.h"
#include "content/world.h"
#include "engine/device.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/march/advice.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "mapview/colours.h"
#include "mapview/kingdom_map.h"
#include "mapview/object_look.h"
#include "screens/shell/guide.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_chart.h"
#include "screens/windows/army/report_page.h"
#include "screens/windows/city/list.h"

namespace {

const BuildingId HOSPITAL{"hospital"};
constexpr Colour DARK_RED{0.24F, 0.07F, 0.07F, 0.92F};

bool is_defence(const Report& report) { return report.side == ReportSide::defense; }

void add_line(Body& body, const ReportLine& line, double size = 22) { body.add(report_line(line, size)); }

std::unique_ptr<Label> centred(std::unique_ptr<Label> label) {
    label->set_text_align(Align::CENTER, Align::BEGIN);
    return label;
}

// How it ended.

Texture place_picture(const Report& report, const GameState& game) {
    if (is_defence(report)) return UI::building_tex(game.race, "town_hall");
    const EnemyInfo& enemy = report.battle->enemy;
    MapObject object{.kind = enemy.kind, .sub = enemy.sub};
    object.race = enemy.race == Race::none ? Race::humans : enemy.race;
    const Texture picture = object_picture(object, 0);
    return picture ? picture : UI::tex("assets/sprites/ui/m_reports.png");
}

std::unique_ptr<Control> place_banner(const Report& report, const GameState& game) {
    constexpr double PICTURE = 104;
    auto words = UI::vbox({UI::label("Место боя", 18, UI::DIM), UI::title(report.target, 26)}, 2);
    if (report.pos) words->add(UI::label(cell_text(*report.pos), 20));
    words->set_align(Align::FILL, Align::CENTER);
    return UI::card(
        UI::hbox({UI::image(place_picture(report, game), {PICTURE, PICTURE}), UI::expand(std::move(words))},
                 18),
        UI::NAVY_CARD, report.win ? UI::GOLD : Colour::hex("c0503c"));
}

std::unique_ptr<Button> building_button(Body& body, const char* text, BuildingId key) {
    return UI::gold_button(
        text, [&shell = body.shell, key] { shell.windows.open_above(window::building, key); }, 24, 190);
}

void add_advice(Body& body, const DefeatAdvice& advice) {
    auto words = UI::vbox({UI::text_line("Почему: " + advice.why, WHITE, 20),
                           UI::text_line("Что сделать: " + advice.todo, UI::GOLD, 22)},
                          6);
    if (!advice.guard.empty()) words->add(UI::text_line(advice.guard, UI::DIM, 20));
    auto buttons = UI::vbox({}, 8);
    if (!advice.train.empty()) buttons->add(building_button(body, "Обучить", advice.train)).set_name("train");
    if (advice.wounded > 0) buttons->add(building_button(body, "Лечить", HOSPITAL)).set_name("heal");
    buttons->set_align(Align::FILL, Align::CENTER);
    auto card = UI::card(UI::hbox({UI::expand(std::move(words)), std::move(buttons)}, 16), DARK_RED,
                         Colour::hex("c0503c"));
    card->set_name("defeat_card");
    body.add(std::move(card));
}

void warn_of_full_hospital(Body& body) {
    auto card = UI::card(UI::hbox({UI::expand(UI::text_line(full_hospital_text(body.game))),
                                   building_button(body, "Перейти", HOSPITAL)},
                                  16),
                         DARK_RED, Colour::hex("c0503c"));
    card->set_name("hosp_full_card");
    body.add(std::move(card));
}

/// What raiders took, in one line.
std::unique_ptr<Control> carried_off(const Report& report) {
    auto row = std::make_unique<Flow>(Vec2{16, 4});
    row->set_name("loot_line");
    row->set_content_align(Align::CENTER);
    row->add(UI::label("Унесли из города:", 22, UI::RED));
    for (const auto& [res, amount] : report.loot) row->add(UI::res_chip(res, text::fmt(amount), 22, UI::RED));
    return row;
}

void add_losses(Body& body, const Report& report) {
    const std::vector<ReportLine> lines = report_text::losses(report, body.game.race);
    const bool was_robbed = is_defence(report) && !report.loot.empty();
    const auto after = std::ranges::find(lines, "back_why", &ReportLine::name);
    for (auto line = lines.begin(); line != lines.end(); ++line) {
        auto label = report_line(*line, line == lines.begin() ? 26 : 20);
        static_cast<Label&>(*label).set_text_align(Align::CENTER, Align::BEGIN);
        body.add(std::move(label));
        if (was_robbed && line == (after == lines.end() ? lines.begin() : after))
            body.add(carried_off(report));
    }
}

// What now.

void add_buttons(Body& body, const Report& report) {
    Shell& shell = body.shell;
    auto row = UI::hbox({}, 16);
    if (!report.battle->replay.empty())
        row->add(UI::yellow_button(
                     "▶ Повтор боя",
                     [&shell, id = report.id] {
                         shell.windows.close_all();
                         shell.guide.show_screen(View::map);
                         shell.map.play_replay(id);
                     },
                     26, 260))
            .set_name("replay");
    const MapObject* const target = rules::obj(body.game, report.target_id);
    if (!is_defence(report) && target) {
        auto again = UI::gold_button(
            "Атаковать снова",
            [&shell, id = target->id, kind = target->kind] {
                if (kind == ObjectKind::boss)
                    shell.windows.open(window::object, id, std::vector<Id>());
                else
                    shell.windows.open(window::march, id,
                                       kind == ObjectKind::mana ? MarchKind::gather : MarchKind::attack,
                                       Vec2());
            },
            26, 280);
        UI::why(*again, rules::obj_alive(*target) ? "" : "Цель пока пуста");
        row->add(std::move(again)).set_name("again");
    }
    row->set_content_align(Align::CENTER);
    if (!row->children().empty()) body.add(std::move(row));
}

// The course and the sums.

std::unique_ptr<Control> stat_box(const char* caption, double value, const Colour& colour) {
    auto box = UI::vbox(
        {centred(UI::label(caption, 20, UI::DIM)), centred(UI::label(text::fmt(value), 34, colour))}, 2);
    box->set_min_size({260, 0});
    return UI::expand(std::move(box));
}

void add_sums(Body& body, const BattleReport& battle) {
    auto row = UI::hbox(
        {stat_box("Урон нанесён", battle.dealt, UI::GREEN), stat_box("Урон получен", battle.taken, UI::RED)});
    if (battle.healed > 0) row->add(stat_box("Вернулись в строй", battle.healed, Colour::hex("b8f0a8")));
    body.add(UI::card(std::move(row)));
}

void add_allies(Body& body, const BattleReport& battle) {
    if (battle.allies.empty()) return;
    body.add(UI::title("Подкрепления союзников", 24));
    for (const AllyRow& ally : battle.allies) {
        auto dot = UI::spacer(16, 16);
        dot->set_align(Align::BEGIN, Align::CENTER);
        dot->set_drawing([](Item& item, Vec2 size) { item.draw_circle(size / 2, 8, side::ALLY); });
        body.add(UI::card(UI::hbox(
            {std::move(dot), UI::label(ally.name, 22),
             UI::expand(UI::text_line(
                 data().race_words(
                     text::filled("было %s · потери %s · тяжело ранены %s — в "
                                  "его госпитале",
                                  text::fmt(ally.initial), text::fmt(ally.lost), text::fmt(ally.wounded)),
                     ally.race),
                 UI::DIM, 20))},
            12)));
    }
}

void add_enemy(Body& body, const Report& report) {
    const BattleReport& battle = *report.battle;
    if (report.kind == ReportKind::boss && battle.boss) {
        const BossHealth& boss = *battle.boss;
        const Behemoth* const behemoth = data().behemoth(boss.sub);
        body.add(UI::title("Бегемот", 24));
        body.add(
            UI::label(text::filled("Здоровье: %s → %s из %s · урон сбора %s", text::fmt(boss.hp0),
                                   text::fmt(boss.hp1), text::fmt(boss.max), text::fmt(boss.hp0 - boss.hp1)),
                      22, UI::RED));
        body.add(UI::bar(boss.hp1, boss.max, 520, 20, Colour::hex("d84a3a")));
        if (behemoth) body.add(UI::text_line(behemoth->trait, UI::DIM, 20));
        return;
    }
    if (battle.troops_enemy.empty()) return;
    const bool has_race = battle.enemy.kind == ObjectKind::ai || battle.enemy.kind == ObjectKind::player;
    const Race race = !has_race                         ? Race::none
                      : battle.enemy.race == Race::none ? Race::orcs
                                                        : battle.enemy.race;
    body.add(UI::title("Войска противника", 24));
    add_troops_of(body, report, battle.troops_enemy, race, false);
}

void add_loss_reason(Body& body, const Report& report) {
    const bool has_hospital = rules::building_level(body.game, HOSPITAL) > 0;
    const std::string reason = rules::loss_reason(report, body.game.race, has_hospital);
    const bool is_good =
        rules::loss_sums(report).dead == 0 || (!report.loss_kind && !report.back_city.empty());
    if (!reason.empty()) body.add(UI::text_line(reason, is_good ? UI::GREEN : UI::RED));
}

void add_chart(Body& body, const Report& report) {
    std::optional<ReportChart> chart = report_chart(report);
    if (!chart) return;
    const char* const own = is_defence(report) ? "ваш гарнизон" : "ваши";
    std::string caption =
        chart->is_boss
            ? text::filled(
                  "По ходу боя: синяя — %s (численность), красная — здоровье бегемота (%% от полного)", own)
            : text::filled("Численность по ходу боя: синяя — %s, красная — враг", own);
    if (chart->has_tail) caption += "; пунктир — после боя: легко раненые снова в строю";
    body.add(UI::text_line(std::move(caption), UI::DIM, 20));
    body.add(UI::card(UI::chart(std::move(*chart))));
}

/// The raiders met nobody.
void empty_city(Body& body, const Report& report) {
    if (!report.loot.empty()) {
        body.add(UI::title("Унесли из города", 24));
        body.add(loot_row(report, true));
    }
    body.add(UI::card(
        UI::vbox({UI::title("В городе не было войск", 24), UI::text_line(report.battle->key_moment)}),
        DARK_RED, Colour::hex("c0503c")));
    add_outcome(body, report);
}

}  // namespace

std::unique_ptr<Control> report_line(const ReportLine& line, double size) {
    auto label = UI::text_line(line.text, line.colour, size);
    label->set_name(line.name);
    return label;
}

void add_outcome(Body& body, const Report& report) {
    for (const std::string& line : report.extra) body.add(UI::text_line("• " + line));
}

void battle_page(Body& body, const Report& report) {
    const BattleReport& battle = *report.battle;
    const GameState& game = body.game;
    const bool defence = is_defence(report);
    if (!defence) body.add(place_banner(report, game));
    const ReportLine result = report_text::result(report);
    body.add(UI::headline(result.text, result.colour));
    body.add(centred(UI::text_line(report_text::place(report, device().utc_offset), UI::DIM, 20)));
    if (battle.role == FieldRole::def)
        add_line(body, {text::filled("На ваш отряд напал %s", report.target), UI::RED});
    if (battle.why == BattleEnd::empty) return empty_city(body, report);

    if (const auto advice = rules::defeat_advice(report, game.race))
        add_advice(body, *advice);
    else if (const std::string time = report_text::time_out(report); !time.empty())
        add_line(body, {time, UI::GOLD});
    if ((defence || !battle.troops_me.empty()) && rules::hosp_full(game)) warn_of_full_hospital(body);
    if (!battle.troops_me.empty())
        add_losses(body, report);
    else if (defence && !report.loot.empty())  // only allies have fought
        body.add(carried_off(report));
    if (defence) body.add(sides_row(report));
    if (const std::string enemy = report_text::enemy(report); !enemy.empty())
        body.add(centred(UI::text_line(enemy)));
    add_buttons(body, report);
    if (!battle.rally_table.empty()) body.add(rally_table(battle));
    if (!battle.key_moment.empty())
        body.add(UI::card(UI::vbox({UI::title("Ключевой момент", 24), UI::text_line(battle.key_moment)}, 4)));
    if (!defence) body.add(sides_row(report));
    add_sums(body, battle);
    add_details(body, report);
    body.add(UI::title(defence ? "Войска гарнизона" : "Ваши войска", 24));
    add_troops_of(body, report, battle.troops_me, battle.my_race == Race::none ? game.race : battle.my_race,
                  true);
    add_allies(body, battle);
    add_enemy(body, report);
    add_loss_reason(body, report);
    add_events(body, report);
    add_counters(body, report);
    if ((!defence && !report.loot.empty()) || report.exp > 0) {
        body.add(UI::title(defence ? "Опыт героя" : "Добыча и опыт", 24));
        body.add(loot_row(report, !defence));
    }
    add_outcome(body, report);
    add_chart(body, report);
}
