#pragma once

#include "game/defence/wall_fight.h"
#include "screens/hud/chat_bar.h"
#include "screens/hud/quest_guide.h"
#include "screens/hud/quest_plaque.h"
#include "screens/hud/ruler_panel.h"
#include "screens/hud/sections.h"
#include "screens/hud/top_bar.h"
#include "screens/hud/view_switch.h"
#include "screens/shell/guide.h"

/// What stays over city and map: what the player has, what is under way, and what to do next. Each part is a
/// module of its own; together they are the guide that windows ask.
class Hud : public Guide {
  public:
    Hud(Control& layer, Shell& shell);

    /// A game begins.
    void start();
    /// Once a frame, while there is a game.
    void pass();
    /// The player's state has changed.
    void refresh();

    std::optional<CityGuide> in_city() const { return arrow.in_city(); }
    /// The bar at the lower edge.
    std::optional<Rect> bottom_bar();

    void show_screen(View view) override;
    void focus_map(Vec2 cell) override;
    void goto_building(BuildingId key, bool pin) override { arrow.goto_building(key, pin); }
    void goto_quest(const QuestTask& task) override { arrow.goto_quest(task); }
    const QuestTask* current_quest() const override;
    double shown_wounded() override;

  private:
    void arrange();

    Shell& shell;
    ShownCity shown;
    double next_refresh = 0;

    RulerPanel ruler;
    TopBar top;
    QuestPlaque plaque;
    QuestGuide arrow;
    ViewSwitch view_switch;
    Sections sections;
    ChatBar chat;
    std::vector<Connection> connections;
};
