#pragma once

#include "engine/containers.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "screens/shell/shell.h"

/// What the plaque tells of the player's tasks.
struct PlaqueText {
    std::string text;
    std::string key;  ///< of the task; "" for what is no task
    double have = 0, need = 1;
    bool urgent = false;
};
PlaqueText plaque_text(const GameState& game);

/// The task that comes next. A tap takes its reward, or leads to where it is done.
class QuestPlaque {
  public:
    QuestPlaque(Control& root, Shell& shell);

    void refresh();
    Control& box() { return *panel_; }

  private:
    void mark(const std::string& key);
    void tap();
    void claim_chapter();

    Shell& shell_;
    Panel* panel_;
    Label* label_;
    ProgressBar* bar_;
    std::string shown_key_;
    double changed_at_ = -1e9;
    bool is_urgent_ = false;
};
