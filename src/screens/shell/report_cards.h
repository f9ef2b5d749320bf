#pragma once

#include <vector>

#include "game/state.h"
#include "screens/shell/shell.h"

/// Tells the player about new reports. Who can still watch the fight hears of its end when it is over.
class ReportCards {
  public:
    explicit ReportCards(Shell& shell);

    /// Shows a fight's result as a card of its own. While it is empty, a toast has to do.
    Callback<void(const Report&)> show_card;

  private:
    struct Waiting {
        Id report;
        double at;  ///< second of the game
    };

    void take(const Report& report);
    void pass();
    void announce(const Report& report);

    Shell& shell_;
    std::vector<Waiting> waiting_;
    Connection added_, passed_;
};
