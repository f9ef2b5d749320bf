#pragma once

#include "content/bonuses.h"
#include "engine/label.h"
#include "engine/text_field.h"
#include "net/net.h"

/// The whole screen, on which a new player chooses his people. He can't take it back.
class RaceSelect : public Control {
  public:
    /// Online it also asks for the ruler's name.
    RaceSelect(const Net& net, bool online);

    /// Never empty.
    std::string player_name() const;

    /// Asks once more before it is `chosen`.
    void confirm(Race race);
    Callback<void(Race)> chosen;

  private:
    std::unique_ptr<Control> card(Race race);

    const Net& net_;
    Handle<TextField> name_;
    Handle<Control> question_;
    bool is_decided_ = false;
};

/// What a bonus does, in one line: "стройка быстрее на 10%".
std::string bonus_text(Bonus bonus, double value);
