#pragma once

#include "engine/animation.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/scroll_area.h"
#include "engine/slider.h"
#include "screens/hud/queue_rows.h"
#include "screens/shell/shell.h"

/// Which work has come to its end, and for how long the player is told.
class FinishedWork {
  public:
    void follow(const std::vector<QueueRow>& rows, double now);
    void clear() { finished_.clear(); }
    std::size_t size() const { return finished_.size(); }

  private:
    OrderedMap<std::string, double> expected_;  ///< when the running work ends
    OrderedMap<std::string, double> finished_;  ///< when that was noticed
};

/// The city's queues while the player looks at the map: a small sign at the left, which unfolds.
class QueueChip {
  public:
    QueueChip(Control& root, Shell& shell);

    void refresh();
    /// Below the tasks, and above whatever begins at `end`.
    void place(double y, double end);

    bool is_open() const { return list_.shown(); }
    /// What of it is seen, in the HUD's coordinates.
    std::optional<Rect> area() const;

  private:
    struct Shown {
        Label* text;
        ProgressBar* bar;
    };

    void tap();
    void fill(const std::vector<QueueRow>& rows);
    void dress(const std::vector<QueueRow>& rows);
    void pulse(bool on);

    Shell& shell_;
    Panel& chip_;
    Label* caption_;
    ScrollArea& list_;
    Margins& content_;
    std::vector<Shown> shown_;
    std::string signature_;
    FinishedWork finished_;
    bool wants_open_ = false, is_green_ = false;
    Animation shining_;
};
