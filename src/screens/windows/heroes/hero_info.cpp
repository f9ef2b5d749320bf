/*
 * Lays out the main page of a hero the player owns: level, stars, skill, worn artifact and the
 * others he could wear. The entry function at the end fills the column from top to bottom, taking
 * the stars from the growth views. Texts and prices are read from the game state at each build and
 * nothing is stored here. Upgrades and changes of artifact go straight from a button to an action,
 * with ids copied into the handler. Looking up the hero's record requires that he is owned.
 */
#include "base/format.h"
#include "content/game.h"
#include "content/talents.h"
#include "game/heroes/actions.h"
#include "kit/ui.h"
#include "screens/shell/popup.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/hero_views.h"

namespace {

constexpr double WIDEST_TEXT = 520;  ///< of what is told beside the window

std::string power_text(const GameState& game, HeroId hero) {
    std::string text = text::filled("%.2f", rules::skill_power(game, hero));
    // The format yields a point, Russian text wants a comma: 1.25 becomes "1,25". There is just
    // one point to replace, as no thousands are grouped.
    std::ranges::replace(text, '.', ',');
    return text;
}

void add_level(Column& column, const GameState& game, const Hero& hero) {
    const HeroRecord& own = game.heroes.at(hero.id);
    const double need = rules::hero_exp_need(game, hero.id);
    auto bar = UI::expand(UI::bar(own.experience, need));
    bar->set_align(Align::FILL, Align::CENTER);
    column.add(UI::hbox(
        {UI::label(text::filled("Уровень %d", own.level), 26, UI::GOLD), std::move(bar),
         UI::label(text::filled("%s / %s опыта", text::fmt(own.experience), text::fmt(need)), 20, UI::DIM)}));
    // Multiplies first and rounds last: 0.004 per level at level 7 gives 2.8, shown as 3 %.
    // Rounding the share per level first would give 0.
    const int bonus = math::to_int(math::round(100 * data().game.hero_profile_bonus_per_level * own.level));
    column.add(
        UI::hbox({UI::image(UI::icon_tex("medal"), {30, 30}),
                  UI::expand(UI::label(
                      text::filled("Профиль: +%d%% атаки и защиты своему роду войск · медали героя: %d",
                                   bonus, game.medals),
                      20, UI::CREAM, true))},
                 6));
}

void explain_skill(Body& body, const Hero& hero) {
    auto words = UI::vbox({}, 10);
    words->set_name("skill_full");
    // Fixes the width, so that the wrapping labels have something to wrap at; the height follows
    // from the text.
    words->set_min_size({WIDEST_TEXT, 0});
    // Works on `words` by reference, so the last use of it must come before `words` is moved into
    // the popup below.
    const auto say = [&words](std::string text) {
        words->add(UI::label(std::move(text), 20, UI::CREAM, true));
    };
    // The full stop is added here, so descriptions in the content are expected to come without
    // one.
    say(hero.active_skill.description + ".");
    say("Срабатывает, когда ярость дойдёт до 1000: она копится сама и быстрее, когда отряд несёт потери.");
    say(text::filled("Сила умения сейчас ×%s (уровень умения и героя).", power_text(body.game, hero.id)));
    if (std::string note = hero_texts::area_note(hero); !note.empty()) say(std::move(note));
    const Vec2 middle = body.controls()->size() / 2;
    body.shell.popup.show({.at = middle,
                           .head = text::filled("«%s»", hero.active_skill.name),
                           .choices = {{"Понятно", {}, "gold"}},
                           .extra = std::move(words)});
}

std::unique_ptr<Control> skill_card(Body& body, const Hero& hero) {
    GameState& game = body.game;
    const ActiveSkill& skill = hero.active_skill;
    auto line = UI::rule(
        text::filled("%s · сила ×%s", hero_texts::skill_short(skill.description), power_text(game, hero.id)),
        [&body, &hero] { explain_skill(body, hero); });
    line->set_name("skill_line");
    auto column = UI::vbox(
        {UI::label(text::filled("Умение «%s» · %d / 5", skill.name, rules::own_hero(game, hero.id)->skill),
                   21, UI::GOLD, true),
         std::move(line)},
        6);
    // A negative cost means there is nothing left to upgrade. Zero still gets a button, as a free
    // upgrade is an upgrade.
    if (const int cost = rules::skill_medal_cost(game, hero.id); cost >= 0) {
        Button& button = column->add(UI::yellow_button(
            text::filled("Улучшить умение · %d мед.", cost),
            [&game, id = hero.id] { action::upgrade_skill(game, id); }, 22));
        button.set_name("SkillUpgrade");
        // The shortage is worked out for the text here: with a cost of 30 and 12 medals the player
        // reads both numbers.
        if (game.medals < cost)
            UI::why(button,
                    text::filled("Нужно %d медалей, у вас %d — медали дают бои и главы", cost, game.medals));
    }
    return UI::card(std::move(column));
}

std::unique_ptr<Control> worn_artifact(GameState& game, const Artifact& artifact) {
    auto words = UI::expand(UI::vbox(
        {UI::label(text::filled("«%s» · %d ур.", artifact.name, rules::artifact_level(game, artifact.id)), 21,
                   UI::MANA, true),
         UI::label(text::filled("%s; «%s» — %s", artifact.stat.text(), artifact.active.name,
                                artifact.active.effect),
                   18, UI::CREAM, true)},
        4));
    auto icon = UI::image(UI::icon_tex("art_" + std::string(artifact.id.text())), {64, 64});
    icon->set_align(Align::CENTER, Align::BEGIN);
    auto column = UI::vbox({UI::hbox({std::move(icon), std::move(words)})}, 6);
    // As with skills, a cost below zero leaves the button out.
    if (const double cost = rules::artifact_upgrade_cost(game, artifact.id); cost >= 0) {
        Button& button = column->add(UI::button(
            text::filled("Улучшить · %s маны", text::fmt(cost)),
            [&game, id = artifact.id] { action::upgrade_artifact(game, id); }, 22));
        button.set_name("ArtifactUpgrade");
        // The rules decide whether the upgrade is possible; the text explains a refusal by mana
        // alone.
        if (!rules::can_upgrade_artifact(game, artifact.id))
            UI::why(button, text::filled("Нужно %s маны, у вас %s", text::fmt(cost),
                                         text::fmt(game.resources.get(Resource::mana))));
    }
    return column;
}

std::unique_ptr<Control> artifact_card(GameState& game, const Hero& hero) {
    // Null when the hero wears nothing the content knows; the card then says where artifacts come
    // from.
    const Artifact* const worn = data().artifact(game.heroes.at(hero.id).artifact);
    if (worn) return UI::card(worn_artifact(game, *worn));
    return UI::card(UI::label("Артефакта нет. Их дают главы, бегемоты и логово дракона.", 20, UI::DIM, true));
}

/// All other artifacts, wherever they are worn now.
void add_wardrobe(Column& column, GameState& game, const Hero& hero) {
    auto row = std::make_unique<Flow>(Vec2{8, 8});
    for (const auto& [id, level] : game.artifacts) {
        const Artifact* const artifact = data().artifact(id);
        // Passes over ids that the content doesn't know, which would have no name to show, and the
        // one this hero wears already.
        if (!artifact || game.heroes.at(hero.id).artifact == id) continue;
        Button& button = row->add(UI::button(
            text::filled("Надеть «%s»", artifact->name),
            [&game, hero = hero.id, id = id] { action::equip_artifact(game, hero, id); }, 20));
        button.set_icon(UI::icon_tex("art_" + std::string(id.text())), {34, 34});
        button.set_name("Wear_" + std::string(id.text()));
    }
    // A row without buttons would still take up a gap in the column, so it is added only when
    // something is in it.
    if (!row->children().empty()) column.add(std::move(row));
}

}  // namespace

void add_hero_info(Body& body, Column& column, const Hero& hero) {
    GameState& game = body.game;
    add_level(column, game, hero);
    add_stars(body, column, hero);
    // Both cards expand, so they share the width of the row.
    column.add(UI::hbox({UI::expand(skill_card(body, hero)), UI::expand(artifact_card(game, hero))}));
    add_wardrobe(column, game, hero);
    if (rules::second_hero_open(game))
        column.add(UI::label(
            game.bw(text::filled("С ратуши %d в отряд можно взять второго командира: работает его умение, "
                                 "пассивы и таланты — нет.",
                                 data().talents.second_hero_town_hall)),
            18, UI::DIM, true));
}
