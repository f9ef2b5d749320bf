#pragma once

#include <functional>

#include "engine/app.h"
#include "game/pulse.h"
#include "kit/sound.h"
#include "mapview/map_view.h"
#include "net/net.h"
#include "screens/city/city_view.h"
#include "screens/hud/hud.h"
#include "screens/main/replay_bar.h"
#include "screens/shell/explanations.h"
#include "screens/shell/outlook.h"
#include "screens/shell/pacing.h"
#include "screens/shell/popup.h"
#include "screens/shell/quality.h"
#include "screens/shell/report_cards.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/session_screens.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"
#include "screens/shell/world_freeze.h"
#include "screens/windows/chat/chat_panel.h"

/// The client once its tables are loaded: the player's game, and the screens that show it.
class MainScreen : CityHost, MapHost {
  public:
    struct Options {
        std::string save;  ///< the file of the offline game
        /// Gives the player another game, or changes his, before he sees it. Then nothing is saved.
        std::function<void(GameState&)> prepare;
        Audio::Output audio = Audio::Output::DEVICE;
        Net* net = nullptr;                ///< the way into a kingdom; without one the player is alone
        bool watched = true;               ///< somebody sees the frames: windows pop in over a still picture
        bool tells_story = true;           ///< to newcomers, before they see their city
        std::optional<std::int64_t> land;  ///< number of a new game's land; otherwise one by chance
        /// The folder for painted lands that a server has, with a "/"; without one none comes.
        std::string paint = {};
    };
    MainScreen(App& app, const Options& options);
    ~MainScreen() override;

    GameClock clock;
    GameState game{clock};

    void show_screen(View view) { outlook_.show(view); }

    CityView& city_view() { return city_; }
    MapView& map_view() { return map_; }
    Hud& hud_parts() { return hud_; }
    Shell& parts() { return shell_; }
    Pulse& beats() { return pulse_; }
    Pacing& frame_rate() { return pacing_; }

  private:
    void listen(const Options& options);
    void start_alone(const Options& options);
    void enter_kingdom();
    Task<> read_land();
    Task<> hold_clock();
    Task<> open_game(std::string greeting);
    void start_game();
    void resume_game();
    void hide_game();

    void pass(double seconds);
    void celebrate();
    void make_room_for_arena();
    void set_music(double seconds);
    void show_changes();

    void take(const InputEvent& event);
    void go_back();
    void press_below(Vec2 point);

    void open_building(BuildingId key) override;
    std::optional<CityGuide> guide() const override { return hud_.in_city(); }

    std::span<const OtherMarch> others() const override { return shell_.net.others(); }
    std::span<const FightView> fights() const override { return shell_.net.fights(); }
    void open_city() override { show_screen(View::city); }
    void open_object(Id object, std::vector<Id> selected) override;
    void open_march(const MarchTarget& target, MarchKind kind, Vec2 cell) override;
    void open_scout(Vec2 cell) override;
    void take_land(ObjectKind kind, Vec2 cell) override;
    PaintCache* painted_land() override { return &painted_; }
    bool has_fort() const override { return shell_.net.alliance().fort.has_value(); }
    void ask(Vec2 at, std::string head, std::vector<Choice> choices,
             std::unique_ptr<Control> prices) override;

    bool just_closed() const;
    bool covered() const override;
    std::optional<Rect> hud_part(std::string_view name) const override;
    Rect toast_area() const override { return toasts_.seen(); }
    bool shows_result() const override { return hud_.shows_card(); }
    bool is_muted(Id march) const override { return hud_.is_muted(march); }
    bool low_effects() const override { return quality_.fx_low(); }

    App& app_;
    const bool is_watched_, tells_story_;
    Pulse pulse_;
    Audio audio_;
    Sound sound_;
    Net alone_;
    PaintCache painted_;
    Control& hud_layer_;
    HudRoot& hud_root_;
    Shell shell_;

    Quality quality_;
    Pacing pacing_;
    CityView city_;
    MapView map_;
    Outlook outlook_;
    WindowLayer windows_;
    ChatPanel chat_;
    Popup popup_;
    Toasts toasts_;
    SessionScreens session_;
    Hud hud_;
    WorldFreeze freeze_;
    Explanations explanations_;
    ReportCards cards_;
    ReplayBar replay_bar_;

    std::string entered_key_;  ///< of the player, map and world that were entered last
    Task<> opening_;           ///< on the way into the city
    Task<> reading_;           ///< while a newcomer sees his first screen
    Task<> holding_;           ///< the clock, during each frame
    double back_armed_until_ = 0, since_hit_ = 0;
    bool changed_ = false;
    bool plays_elsewhere_ = false;  ///< on another device: until he is back, this one could only guess how
    bool in_arena_ = false;         ///< a fight there takes the whole screen
    OrderedMap<BuildingId, int> last_levels_;  ///< as the player has seen them
    std::vector<Connection> connections_;
};
