#pragma once

#include <string>
#include <vector>

#include "engine/controls.h"
#include "game/march/report.h"
#include "screens/shell/shell.h"

/// What a fight has cost and brought, line by line.
std::vector<std::string> outcome_lines(const Report& report, Race race);

/// Where the card stands: in the lower right corner, but clear of builders and queues.
Vec2 card_place(Vec2 card, Vec2 screen, const std::optional<Rect>& builders,
                const std::optional<Rect>& queues);

/// Tells for some seconds how a fight has ended. A tap on it opens the report.
class FieldCard {
  public:
    FieldCard(Control& layer, Shell& shell);

    void show(const Report& report);
    void hide();
    bool shown() const { return bool(card_); }

  private:
    void place();
    void open(Id report);

    Control& layer_;
    Shell& shell_;
    Handle<Control> card_;
    Connection window_switched_;
};
