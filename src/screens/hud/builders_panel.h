#pragma once

#include "engine/containers.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "game/queues.h"
#include "screens/shell/shell.h"

/// Above the sections of the city: how many builders are busy, and unfolded, what each of them does.
class BuildersPanel {
  public:
    BuildersPanel(Control& root, Shell& shell);

    void refresh();
    /// Times go on between two changes.
    void tick();

    bool shown() const { return button_.shown(); }
    /// Where the room of others ends, in the HUD's coordinates.
    double top() const;
    Rect place() const { return button_.rect(); }

  private:
    struct Slot {
        BuildingId key;
        Label* time;
        ProgressBar* bar;
    };

    std::string sign() const;
    void fill();
    void add_free();
    void add_busy(const BuildEntry& entry);
    void press_free();
    void press_busy(BuildingId key);

    Shell& shell_;
    Panel& button_;
    Label *count_, *time_;
    Column& list_;
    std::vector<Slot> slots_;
    std::string signature_;
    bool is_open_ = false;
    std::optional<bool> was_free_;
};
