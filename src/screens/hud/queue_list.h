#pragma once

#include "engine/containers.h"
#include "engine/label.h"
#include "engine/scroll_area.h"
#include "engine/slider.h"
#include "screens/hud/queue_rows.h"
#include "screens/shell/shell.h"

/// What is under way, beside the city: the player's queues, and all his armies.
class QueueList {
  public:
    /// It fills `box`, as long as the city is shown.
    QueueList(Control& box, Shell& shell, FightCounts& counts) : box_(box), shell_(shell), counts_(counts) {}

    /// `height` is the room that is left for it.
    void refresh(double height);
    /// Soldiers fall in every second.
    void count_soldiers();
    /// It is filled anew the next time.
    void forget() { signature_ = "?"; }

  private:
    struct Shown {
        Label *head, *detail;
        ProgressBar* bar;
        Id march;
    };

    std::string sign() const;
    void fill(const std::vector<QueueRow>& rows);
    void add_work(Column& list, const QueueRow& row);
    void add_march(Column& list, const March& march);
    void recall_all();
    void fit(double height);

    Control& box_;
    Shell& shell_;
    FightCounts& counts_;
    ScrollArea* area_ = nullptr;
    Margins* content_ = nullptr;
    std::vector<Shown> shown_;
    std::string signature_ = "?";
};

/// A sign for what an army does, on a small disc. `radius` is that of the disc's rim.
void draw_phase_badge(Item& item, Vec2 centre, double radius, MarchPhase phase);
