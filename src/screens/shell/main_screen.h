#pragma once

#include "engine/app.h"
#include "game/pulse.h"
#include "kit/sound.h"
#include "net/net.h"
#include "screens/city/city_view.h"
#include "screens/dev/dev_words.h"
#include "screens/hud/resource_strip.h"
#include "screens/shell/popup.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"

/// The client once its tables are loaded: the player's game, and the screens that show it.
class MainScreen : CityHost {
  public:
    struct Options {
        std::string save;  ///< the file of the offline game
        DevWords words;    ///< whoever gives any plays a game that is not saved
        Audio::Output audio = Audio::Output::DEVICE;
    };
    MainScreen(App& app, const Options& options);
    ~MainScreen() override;

    GameClock clock;
    GameState game{clock};

    CityView& city_view() { return city; }
    Shell& parts() { return shell; }

  private:
    void start_game(const Options& options);
    void pass(double seconds);
    void show_changes();

    void open_building(BuildingId key) override;
    bool covered() const override;

    Controls& controls;
    Pulse pulse;
    Audio audio;
    Sound sound;
    Net alone;
    Shell shell{game, alone, windows, toasts, popup, sound};
    CityView city;
    Control& hud;
    ResourceStrip strip;
    WindowLayer windows;
    Popup popup;
    Toasts toasts;

    bool changed = false;
    OrderedMap<BuildingId, int> last_levels;  ///< as the player has seen them
    std::vector<Connection> connections;
};
