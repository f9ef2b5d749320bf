#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/geometry.h"
#include "content/ids.h"
#include "engine/callback.h"

struct QuestTask;
class Reward;

/// What the player sees when no window is open: his city, or the land around it.
enum class View : std::uint8_t { city, map };

/// What windows ask of the screen behind them: it leads the player to what they are about, and celebrates
/// what he has got. Whoever calls it closes his window first where it would be in the way.
class Guide {
  public:
    virtual ~Guide() = default;

    virtual void show_screen(View view) = 0;
    /// The map, with that cell in the middle.
    virtual void focus_map(Vec2 cell) = 0;
    /// The city, with an arrow over that building. `pin` keeps it there for a while.
    virtual void goto_building(BuildingId key, bool pin = false) = 0;
    /// Where a task is done, with an arrow over it.
    virtual void goto_quest(const QuestTask& task) = 0;
    /// The task that comes next, or null.
    virtual const QuestTask* current_quest() const = 0;

    /// Calls armies home; where one gathers, or with `always`, the player is asked first. `at` is where the
    /// question stands, `after` what follows when they go.
    virtual void recall(std::vector<Id> marches, Vec2 at, bool always = false,
                        Callback<void()> after = {}) = 0;
    /// The player's city on the map, with what happens at its wall.
    virtual void look_at_wall() = 0;
    /// Puts the fire in his city out. `extinguishes` until the kingdom has answered.
    virtual void extinguish() = 0;
    virtual bool extinguishes() const = 0;
    /// The wounded whom the player may know of: while a fight at his wall is shown, none of that.
    virtual double shown_wounded() = 0;
    /// The map doesn't show the buttons around this army until it is selected again.
    virtual void mute_ring(Id march) = 0;

    /// A splash for a new hero; `then` follows when it is closed.
    virtual void show_hero_splash(HeroId hero, Callback<void()> then = {}) = 0;
    /// A splash for a reward, which then flies to where it is counted. `why` stands below the title, `chest`
    /// is the icon of one that bursts open first.
    virtual void show_received(const Reward& reward, std::string why = {}, std::string_view chest = {}) = 0;
    /// Both, for the end of a chapter. `owned`: the player had its hero before.
    virtual void celebrate_chapter(const Reward& reward, std::string_view title, bool owned) = 0;
    /// Icons of a reward fly from a point of the canvas to where it is counted.
    virtual void fly_reward(const Reward& reward, Vec2 from, std::string_view sound = "reward") = 0;
};
