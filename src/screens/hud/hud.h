#pragma once

#include "game/defence/wall_fight.h"
#include "game/march/fight_counts.h"
#include "screens/hud/action_ring.h"
#include "screens/hud/alarm.h"
#include "screens/hud/alliance_invite.h"
#include "screens/hud/builders_panel.h"
#include "screens/hud/chapter_list.h"
#include "screens/hud/chat_bar.h"
#include "screens/hud/field_card.h"
#include "screens/hud/fire_banner.h"
#include "screens/hud/help_button.h"
#include "screens/hud/incoming_banner.h"
#include "screens/hud/march_column.h"
#include "screens/hud/quest_guide.h"
#include "screens/hud/quest_plaque.h"
#include "screens/hud/queue_chip.h"
#include "screens/hud/queue_list.h"
#include "screens/hud/race_intro.h"
#include "screens/hud/rookie_button.h"
#include "screens/hud/ruler_panel.h"
#include "screens/hud/sections.h"
#include "screens/hud/splashes.h"
#include "screens/hud/top_bar.h"
#include "screens/hud/view_switch.h"
#include "screens/hud/wall_notice.h"
#include "screens/shell/guide.h"

/// What stays over city and map: what the player has, what is under way, and what to do next. Each part is a
/// module of its own; together they are the guide that windows ask.
class Hud : public Guide {
  public:
    Hud(Control& layer, Shell& shell);
    ~Hud() override;

    /// A game begins.
    void start();
    /// Once a frame, while there is a game.
    void pass();
    /// The town hall's new level is celebrated as soon as no window is in the way.
    void show_town_hall_when_free();
    /// The player's state has changed.
    void refresh();

    /// A newcomer hears the story of his people first.
    void tell_story() { intro_.show(shell_.game.race); }
    /// The town hall has come to that level: a splash tells it as soon as nothing is in its way.
    void celebrate_town_hall(int level) { new_town_hall_ = level; }
    /// How a fight has ended.
    void show_card(const Report& report);
    bool shows_card() const { return card_.shown(); }

    /// Where the arrow points, on the canvas.
    std::optional<Vec2> arrow_at() const { return arrow_.point(); }
    /// Where the mentor's tip stands on the canvas, while there is one.
    std::optional<Rect> tip_at() const { return arrow_.tip_place(); }

    /// What toasts must not cover.
    std::vector<Control*> banners() const { return {&trouble_, &incoming_.box(), &fire_.box()}; }
    /// What is wrong with the connection, and since when; "" when all is well.
    void tell_trouble(const std::string& text);
    /// Whether the banner tells of this raid already, so that a toast needn't.
    bool tells_of_raid() const;
    bool watches_wall() const { return is_held_; }
    /// Whether the small map can stand beside its lists.
    bool has_room_for_map() const;

    std::optional<CityGuide> in_city() const { return arrow_.in_city(); }
    bool is_muted(Id march) const { return ring_.is_muted(march); }
    /// A tap that closed a popup also means the army that lies there.
    void tap_army(Vec2 on_canvas) { armies_.tap(armies_.at(on_canvas)); }
    /// The world stands still behind this.
    Callback<void(Control&)> on_cover;

    void show_screen(View view) override;
    void focus_map(Vec2 cell) override;
    void goto_building(BuildingId key, bool pin) override { arrow_.goto_building(key, pin); }
    void goto_quest(const QuestTask& task) override { arrow_.goto_quest(task); }
    const QuestTask* current_quest() const override;
    void look_at_wall() override;
    void extinguish() override { fire_.extinguish(); }
    bool extinguishes() const override { return fire_.waits(); }
    double shown_wounded() override;

    void recall(std::vector<Id> marches, Vec2 at, bool always, Callback<void()> after) override;
    void mute_ring(Id march) override { ring_.mute(march); }

    void show_hero_splash(HeroId hero, Callback<void()> then) override;
    void show_received(const Reward& reward, std::string why, std::string_view chest) override;
    void celebrate_chapter(const Reward& reward, std::string_view title, bool owned) override;
    void fly_reward(const Reward& reward, Vec2 from, std::string_view sound) override;

  private:
    void refresh_queues();
    void refresh_alarms();
    Vec2 rookie_corner() const;
    void look_at_town_hall();
    void arrange();
    void arrange_map();

    Shell& shell_;
    ShownCity shown_;
    FightCounts counts_;
    bool is_held_ = false;  ///< a fight at the wall is still being shown
    bool is_calm_ = true;   ///< as `Outlook` last told
    double next_refresh_ = 0, next_queues_ = 0;
    int town_hall_ = 0;      ///< its level as it was last seen
    int new_town_hall_ = 0;  ///< a level that is still to be celebrated
    Handle<Control> town_hall_splash_;
    Control& notices_;  ///< above windows, as toasts are

    RulerPanel ruler_;
    TopBar top_;
    QuestPlaque plaque_;
    ChapterList chapter_;
    QueueChip chip_;
    BuildersPanel builders_;
    QuestGuide arrow_;
    Column& side_;  ///< at the right: queues beside the city, armies beside the map
    QueueList queues_;
    MarchColumn armies_;
    RookieButton rookie_;
    Label& trouble_;
    IncomingBanner incoming_;
    FireBanner fire_;
    ViewSwitch view_switch_;
    Alarm alarm_;
    Sections sections_;
    ChatBar chat_;
    ActionRing ring_;
    HelpButton help_;
    WallNotice wall_;
    FieldCard card_;
    RaceIntro intro_;
    AllianceInvite invite_;
    Splashes splashes_;
    std::vector<Connection> connections_;
};
