#pragma once

#include "content/kinds.h"
#include "engine/controls.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

/// The mentor of a people tells a newcomer what has happened here.
class RaceIntro {
  public:
    explicit RaceIntro(Shell& shell) : shell(shell) {}
    ~RaceIntro();

    void show(Race race);
    bool shown() const { return bool(layer); }

  private:
    void next();
    void end();

    Shell& shell;
    Handle<Control> layer;
    Race race = Race::none;
    std::size_t line = 0;
    Label *story = nullptr, *hint = nullptr;
};
