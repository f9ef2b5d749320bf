#include "base/format.h"
#include "base/text.h"
#include "effects/arena_fx.h"
#include "game/progress/actions.h"
#include "game/progress/expeditions.h"
#include "game/progress/rewards.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/season/arena_replay.h"
#include "screens/windows/season/list.h"
#include "screens/windows/season/parts.h"
#include "screens/windows/season/team.h"

namespace {

constexpr Vec2 MAP{1240, 300};
constexpr int ROW = 10;

/// What the player has chosen there.
struct Choice {
    int& stage;
    std::vector<HeroId>& heroes;
};

/// The stage that comes after the last one won.
int open_stage(const GameState& game) {
    int open = 1;
    for (int stage = 1; stage <= rules::EXP_STAGES; ++stage)
        if (rules::exp_stars(game, stage) > 0) open = std::min(stage + 1, rules::EXP_STAGES);
    return open;
}

// The map of stages: rows that lead to the right and back to the left.

Vec2 place_of(int stage) {
    const int row = (stage - 1) / ROW, along = (stage - 1) % ROW;
    const int column = row % 2 == 0 ? along : ROW - 1 - along;
    return {60.0 + column * 124, 43.0 + row * 93 + (column % 2 == 1 ? 6 : -6)};
}

void draw_flag(Item& item, Vec2 at) {
    const Vec2 foot = at + Vec2{32, -12};
    item.draw_line(foot, foot - Vec2{0, 26}, Colour::hex("3a2a1a"), 3, true);
    const std::array pennant{foot - Vec2{0, 26}, foot - Vec2{-20, 19}, foot - Vec2{0, 12}};
    item.draw_colored_polygon(pennant, Colour::hex("d23a2a"));
}

void draw_map(Item& item, const std::vector<int>& stars) {
    const Rect area{0, 0, MAP.x, MAP.y};
    item.draw_texture_rect(UI::tex("assets/sprites/bg/expedition.jpg"), area);
    item.draw_rect_outline(area, Colour::hex("8a6a3a"), 4);
    std::vector<Vec2> road;
    for (int stage = 1; stage <= rules::EXP_STAGES; ++stage) road.push_back(place_of(stage));
    item.draw_polyline(road, Colour::hex("6b5233"), 22, true);
    item.draw_polyline(road, BLACK.with_alpha(0.4F), 14, true);
    for (std::size_t i = 1; i < road.size(); ++i)
        item.draw_line(road[i - 1], road[i],
                       stars[i - 1] > 0 ? Colour::hex("e7c46a") : Colour{0.45F, 0.4F, 0.32F}, 8, true);
    for (std::size_t i = 0; i < road.size(); ++i)
        if (stars[i] > 0) draw_flag(item, road[i]);
}

std::string stars_text(int stars) {
    std::string text;
    for (int i = 0; i < stars; ++i) text += "★";
    return text;
}

std::unique_ptr<Control> stage_map(Body& body, const Choice& choice, int open) {
    constexpr double RADIUS = 36;
    auto map = UI::spacer(MAP.x, MAP.y);
    map->set_align(Align::CENTER, Align::BEGIN);
    std::vector<int> stars;
    for (int stage = 1; stage <= rules::EXP_STAGES; ++stage)
        stars.push_back(rules::exp_stars(body.game, stage));
    for (int stage = 1; stage <= rules::EXP_STAGES; ++stage) {
        const int won = stars[static_cast<std::size_t>(stage - 1)];
        auto made = ring_stage(std::to_string(stage), stage == choice.stage ? StageLook::gold
                                                      : won > 0             ? StageLook::green
                                                      : stage > open        ? StageLook::grey
                                                                            : StageLook::blue);
        Button& button = map->add(std::move(made));
        const Vec2 at = place_of(stage);
        button.place(Control::TOP_LEFT, {at.x - RADIUS, at.y - RADIUS, at.x + RADIUS, at.y + RADIUS});
        button.set_name(text::filled("stage_%d", stage));
        if (stage > open) UI::why(button, text::filled("Сначала пройдите этап %d", open));
        button.on_press = [&body, &chosen = choice.stage, stage] {
            chosen = stage;
            body.renew();
        };
        if (won == 0) continue;
        Label& mark = map->add(UI::outlined(stars_text(won), 18, Colour::hex("ffd34d")));
        mark.set_text_align(Align::CENTER, Align::BEGIN);
        mark.place(Control::TOP_LEFT, {at.x - 40, at.y + RADIUS - 2, at.x + 40, at.y + RADIUS + 20});
    }
    map->set_drawing([stars = std::move(stars)](Item& item, Vec2) { draw_map(item, stars); });
    return map;
}

// The stage that is chosen, and who goes.

std::unique_ptr<Control> stage_card(const GameState& game, int stage) {
    std::vector<std::string> enemies;
    for (const BattleGroup& group : rules::exp_enemy(stage))
        enemies.push_back(data().troop_name(group.key->type, Race::orcs) + ' ' + text::fmt(group.count));
    return UI::card(
        UI::vbox({UI::label(text::filled("Этап %d · противник: %s", stage, text::join(enemies, ", ")), 24,
                            UI::CREAM, true),
                  UI::label(text::filled("За первый проход: %s · за каждую новую звезду: %s",
                                         rules::reward_text(game, rules::exp_first_reward(stage)),
                                         rules::reward_text(game, rules::exp_star_reward(stage))),
                            20, UI::GREEN, true)},
                 6));
}

void fight(Body& body, const Choice& choice) {
    // Where no kingdom is asked, the reward is told before the fight is seen: it would give its end away.
    constexpr double AT_ONCE = 0.1;
    body.shell.toasts.hush({Toast::About::reward}, AT_ONCE);
    const Call call = action::expedition_fight(body.game, choice.stage, choice.heroes);
    if (!call) return body.shell.toasts.show(call.text);
    ExpeditionResult done;
    if (json::parse(call.got.text, done, {.form = Form::wire})) return;

    using Word = ArenaOutcome::Word;
    const auto word = std::make_shared<Word>(Word::awaited);
    // The link lets go of it unheard when the kingdom refuses.
    const std::shared_ptr<void> let_go(nullptr, [word](void*) {
        if (*word == Word::awaited) *word = Word::refused;
    });
    const std::string end =
        text::filled("Экспедиция, этап %d: %s", choice.stage, done.win ? "победа" : "поражение");
    Controls& controls = *body.controls();
    arena::open_replay(body.shell, controls, std::move(done.replay),
                       {.win = done.win,
                        .fought = ArenaOutcome::Stage{done.stars, std::move(done.reward)},
                        .word = [word] { return *word; }});
    call.after_ok([word, let_go, end, &controls, &toasts = body.shell.toasts](const ActionResult&) {
        *word = Word::agreed;
        if (!arena::layer(controls)) toasts.show(end);
    });
}

std::unique_ptr<Control> team(Body& body, const Choice& choice) {
    auto go = UI::gold_button(
        "В бой", [&body, choice] { fight(body, choice); }, 28, 260);
    go->set_name("fight");
    go->set_align(Align::END, Align::CENTER);
    UI::why(*go, rules::expedition_block(body.game, choice.stage, choice.heroes));
    return UI::hbox({hero_choice(body, choice.heroes), std::move(go)}, 16);
}

std::unique_ptr<Control> shop(Body& body) {
    auto row =
        UI::hbox({UI::label(text::filled("Жетоны: %d", rules::exp_coins(body.game)), 24, UI::GOLD)}, 10);
    for (const ExpeditionItem& item : EXP_SHOP) {
        auto buy = UI::button(
            text::filled("%s · %d", item.name, item.cost),
            [&body, id = item.id] {
                const Call call = action::exp_buy(body.game, id);
                if (!call.text.empty()) body.shell.toasts.show(call.text);
            },
            20);
        buy->set_name("buy_" + std::string(item.id.text()));
        UI::why(*buy, rules::exp_buy_block(body.game, item.id));
        row->add(UI::expand(std::move(buy)));
    }
    return row;
}

}  // namespace

std::unique_ptr<Control> expedition_tab(Body& body) {
    ArenaFx::read_ahead();
    const GameState& game = body.game;
    const Choice choice{body.remember("expedition", 0), chosen_heroes(body)};
    const int open = open_stage(game);
    if (choice.stage == 0) choice.stage = open;
    return UI::vbox(
        {UI::label(text::filled("Экспедиция · попыток сегодня %d из %d · свои войска не тратятся, у каждого "
                                "героя — отряд его рода",
                                rules::exp_tries_left(game), rules::EXP_TRIES),
                   22, UI::CREAM, true),
         stage_map(body, choice, open), stage_card(game, choice.stage), team(body, choice),
         UI::title("Магазин экспедиции — жетоны дают новые звёзды этапов", 24), shop(body)},
        12);
}
