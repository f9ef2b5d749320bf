#pragma once

#include "content/kinds.h"
#include "engine/controls.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

/// The mentor of a people tells a newcomer what has happened here.
class RaceIntro {
  public:
    explicit RaceIntro(Shell& shell) : shell_(shell) {}
    ~RaceIntro();

    void show(Race race);
    bool shown() const { return bool(layer_); }

  private:
    void next();
    void end();

    Shell& shell_;
    Handle<Control> layer_;
    Race race_ = Race::none;
    std::size_t line_ = 0;
    Label *story_ = nullptr, *hint_ = nullptr;
};
