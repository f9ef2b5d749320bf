#include <fmt/core.h>

#include "effects/arena_fx.h"
#include "effects/battle_fx.h"
#include "effects/boss.h"
#include "effects/staged_battle.h"
#include "kit/sprites.h"
#include "screens/dev/scenes.h"

namespace {

using dev::Player;
using dev::Stage;

/// Moments of a battle side by side, on a plain green ground. `zoom` is that of the map.
class Strip {
  public:
    Strip(Stage& stage, int columns, int rows, double zoom)
        : stage_(stage),
          size_(stage.player().app.canvas.size()),
          columns_(columns),
          rows_(rows),
          zoom_(zoom) {
        constexpr Colour GRASS = Colour::hex("6f8f4a");
        sheet_ = &stage.sheets.emplace_back(stage.player().app.canvas.add_layer(100));
        sheet_->draw_rect(Rect::sized(0, 0, size_.x, size_.y), GRASS);
    }

    /// The next moment, around a place of the world; `t` is the clock by which it moves. `draw` draws it.
    template <class Draw>
    void add(Vec2 centre, double t, Draw draw) {
        const Vec2 cell{size_.x / columns_, size_.y / rows_};
        const Rect area = Rect::sized(count_ % columns_ * cell.x, count_ / columns_ * cell.y, cell.x, cell.y);
        ++count_;
        Item& window = stage_.sheets.emplace_back(sheet_);
        window.set_clip(area.grown(-2));
        Item& world = stage_.sheets.emplace_back(&window);
        world.set_position(area.center() - centre * zoom_);
        world.set_scale(zoom_);

        const Vec2 half = cell / (2 * zoom_);
        FramePlaces places;
        // The screen reaches farther up than the strip, and with it the HUD.
        const double above = under_hud ? half.y : 4 * half.y;
        places.begin({centre.x - 3 * half.x, centre.y - above, centre.x + 3 * half.x, centre.y + half.y});
        if (under_hud)
            window.draw_rect(Rect::sized(area.left, area.top, cell.x, 120), BLACK.with_alpha(0.4F));
        BattleFx fx(places);
        fx.begin({.t = t, .zoom = zoom_});
        draw(world, fx);
        fx.end(world);
    }

    bool under_hud = false;  ///< the strip lies at the top of the screen

  private:
    Stage& stage_;
    const Vec2 size_;
    const int columns_, rows_;
    const double zoom_;
    Item* sheet_ = nullptr;
    int count_ = 0;
};

/// What the map draws below the battle.
void draw_target(Item& item, const BattleView& view, double t) {
    const Rect area = Rect{}.grown(view.size / 2);
    if (view.wall_tex)
        item.draw_texture_rect(view.wall_tex, view.wall_rect);
    else if (view.enemy.kind == ObjectKind::boss)
        item.draw_texture_rect(
            UI::tex(fmt::format("assets/sprites/map/m_{}_{}.png", view.enemy.sub.text(), boss_pose(t))),
            area);
    else if (view.enemy.kind == ObjectKind::camp)
        item.draw_texture_rect(UI::tex("assets/sprites/map/m_goblin_camp1.png"), area);
}

/// From its first blow until it is over.
void show(Stage& stage, const StagedBattle::Plan& plan, double zoom) {
    stage.alone({"race=humans"});
    StagedBattle battle(plan);
    BattleView& view = battle.view;
    const bool is_large = plan.squads > 2 && zoom > 0.5;
    Strip strip(stage, is_large ? 2 : 3, is_large ? 1 : 2, zoom);
    const Vec2 centre = plan.in_field ? Vec2{0, -60} : plan.dir.normalised() * 90 - Vec2{0, 50};
    const double last = battle.last();
    std::vector<double> seconds{0.3, 2.2, 0.3 * last, 0.6 * last + 0.4, last - 0.6, last};
    if (is_large) seconds = {0.3 * last, 0.6 * last + 0.4};
    for (const double sec : seconds) {
        view.sec = sec;
        view.over = sec == last;
        const double t = 100.35 + sec;
        strip.add(centre, t, [&](Item& world, BattleFx& fx) {
            if (plan.in_field) return fx.draw_field(world, {}, {1, 0}, view);
            draw_target(world, view, t);
            fx.draw(world, {}, view);
        });
    }
}

/// Four kinds of skills from the moment when they are cast until they fade, each in a row. The arena draws
/// them larger; there they fly to the left, with few lights.
template <int FIRST, bool IN_ARENA>
void skills(Stage& stage) {
    stage.alone({"race=humans"});
    Strip strip(stage, 8, 4, IN_ARENA ? 0.38 : 0.5);
    for (int kind = FIRST; kind < FIRST + 4; ++kind) {
        static std::array<SkillEffect, names_of<SkillKind>.size()> effects;
        SkillEffect& effect = effects[static_cast<std::size_t>(kind)];
        effect = {.kind = static_cast<SkillKind>(kind), .hits = 4, .dur = 5};
        const double life = SkillFx::life(effect);
        for (const double age : {0.05, 0.1, 0.2, 0.4, 0.6, 0.8, life / 2, life - 0.1})
            strip.add({0, -60}, age, [&](Item& world, BattleFx&) {
                const double way = IN_ARENA ? -70 : 70;
                std::vector<BattleFigure> figures;
                const FigureGroup soldiers[] = {{TroopType::infantry, 100, 100}};
                for (const double side : {-1, 1})
                    add_cluster(figures, soldiers,
                                {.c = {side * way, 0}, .fwd = {-side * way / 70, 0}, .cap = 6, .per_row = 3});
                const SkillFx::Cast cast{.effect = &effect,
                                         .own = {-way, 0},
                                         .tgt = {way, 0},
                                         .age = age,
                                         .sc = IN_ARENA ? 1.4 : 1,
                                         .seed = 7};
                SkillFx::recoil(figures, std::span(&cast, 1));
                for (const BattleFigure& figure : figures) draw_figure(world, figure, age, true);
                SkillFx::draw(world, cast, IN_ARENA);
            });
    }
}

/// The arena at a second of its replay.
template <int SQUADS, int SECOND>
void in_arena(Stage& stage) {
    Player& player = stage.alone({"race=humans"});
    Item& sheet = stage.sheets.emplace_back(player.app.canvas.add_layer(100));
    UI::tex("assets/sprites/bg/arena_colosseum.jpg");
    ArenaFx::draw(sheet, player.app.canvas.size(), staged_arena(SQUADS, 4 - SQUADS, 3), SECOND + 0.3, 0.8);
}

/// Battles whose bars would hang under the HUD.
void under_hud(Stage& stage) {
    stage.alone({"race=humans"});
    Strip strip(stage, 2, 2, 0.6);
    strip.under_hud = true;
    const auto add = [&](const StagedBattle::Plan& plan, Vec2 centre) {
        StagedBattle battle(plan);
        battle.view.sec = 11.4;
        strip.add(centre, 103, [&](Item& world, BattleFx& fx) {
            if (plan.in_field) return fx.draw_field(world, {}, {1, 0}, battle.view);
            draw_target(world, battle.view, 103);
            fx.draw(world, {}, battle.view);
        });
    };
    add({.enemy = ObjectKind::camp, .dir = {-1, 0}}, {0, 130});
    add({.enemy = ObjectKind::boss, .squads = 4, .soldiers = 1500, .seed = 3}, {0, 90});
    add({.enemy = ObjectKind::march, .race = Race::elves, .seed = 5, .in_field = true}, {0, 130});
    add({.enemy = ObjectKind::player, .squads = 2, .race = Race::orcs, .dir = {-1, -0.2}, .seed = 2},
        {0, 100});
}

template <int PERCENT>
void camp(Stage& stage) {
    show(stage, {.enemy = ObjectKind::camp}, PERCENT / 100.0);
}
template <int PERCENT>
void band(Stage& stage) {
    show(stage, {.enemy = ObjectKind::roam, .race = Race::elves, .dir = {0.5, 0.85}, .seed = 4},
         PERCENT / 100.0);
}
template <int PERCENT>
void troll(Stage& stage) {
    show(stage, {.enemy = ObjectKind::boss, .squads = 5, .race = Race::dwarves, .soldiers = 1500, .seed = 3},
         PERCENT / 100.0);
}
/// It threatens a squad, and breathes fire on it.
void dragon(Stage& stage) {
    stage.alone({"race=humans"});
    StagedBattle battle({.enemy = ObjectKind::boss, .squads = 2, .soldiers = 1500, .seed = 3});
    battle.view.enemy.sub = "dragon";
    Strip strip(stage, 3, 2, 0.8);
    for (const double passed : {1.2, 2.2, 2.55, 2.65, 2.8, 2.95}) {
        battle.view.sec = 14 + passed;
        const double t = 30 * BOSS_CYCLE + passed;
        strip.add({-90, -30}, t, [&](Item& world, BattleFx& fx) {
            draw_target(world, battle.view, t);
            fx.draw(world, {}, battle.view);
        });
    }
}
template <int PERCENT>
void wall(Stage& stage) {
    show(stage,
         {.enemy = ObjectKind::player,
          .squads = 2,
          .race = Race::orcs,
          .foes = 1400,
          .dir = {-1, -0.2},
          .seed = 2},
         PERCENT / 100.0);
}
template <int PERCENT>
void field(Stage& stage) {
    show(stage, {.enemy = ObjectKind::march, .race = Race::elves, .seed = 5, .in_field = true},
         PERCENT / 100.0);
}

}  // namespace

dev::Scenes dev::battle_scenes() {
    return {
        {"battle_camp_100", &camp<100>},
        {"battle_camp_60", &camp<60>},
        {"battle_camp_45", &camp<45>},
        {"battle_band_100", &band<100>},
        {"battle_band_60", &band<60>},
        {"battle_band_45", &band<45>},
        {"battle_troll_100", &troll<100>},
        {"battle_troll_60", &troll<60>},
        {"battle_troll_45", &troll<45>},
        {"battle_dragon", &dragon},
        {"battle_wall_100", &wall<100>},
        {"battle_wall_60", &wall<60>},
        {"battle_wall_45", &wall<45>},
        {"battle_under_hud", &under_hud},
        {"battle_skills_a", &skills<0, false>},
        {"battle_skills_b", &skills<4, false>},
        {"battle_skills_c", &skills<8, false>},
        {"battle_skills_arena_a", &skills<0, true>},
        {"battle_skills_arena_b", &skills<4, true>},
        {"battle_skills_arena_c", &skills<8, true>},
        {"battle_arena_march", &in_arena<3, 1>},
        {"battle_arena_3", &in_arena<3, 9>},
        {"battle_arena_2", &in_arena<2, 14>},
        {"battle_arena_1", &in_arena<1, 6>},
        {"battle_field_100", &field<100>},
        {"battle_field_60", &field<60>},
        {"battle_field_45", &field<45>},
    };
}
