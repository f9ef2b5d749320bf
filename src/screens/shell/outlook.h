#pragma once

#include "base/signal.h"
#include "screens/shell/guide.h"
#include "screens/shell/shell.h"

class CityView;

/// Where the player looks while no window is open: at his city, or at the land around it. Only that one is
/// drawn and does its work.
class Outlook {
  public:
    Outlook(Shell& shell, CityView& city) : city(city), shell_(shell) {}

    CityView& city;

    void show(View view);
    /// Goes on with what was shown. Questions stay open.
    void resume();
    /// Neither of them, until one is shown again.
    void hide();
    /// Behind a still picture both stand still.
    void freeze(bool frozen);

    View view() const { return current_; }
    bool on_city() const { return current_ == View::city; }
    bool on_map() const { return current_ == View::map; }

    /// Whether he watches a fight: then nothing else asks for his attention.
    bool in_battle() const;
    /// No window lies over it, and no fight is watched.
    bool is_calm() const;

    /// Another one is shown, or the same goes on.
    Signal<> switched;

  private:
    Shell& shell_;
    View current_ = View::city;
};
