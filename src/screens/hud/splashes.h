#pragma once

#include <string>
#include <vector>

#include "content/rewards.h"
#include "engine/controls.h"
#include "screens/shell/reward_display.h"
#include "screens/shell/shell.h"

/// Full-screen feasts: a hero has joined, a reward was received. A tap closes them.
class Splashes {
  public:
    explicit Splashes(Shell& shell) : shell_(shell) {}
    ~Splashes();

    /// `then` follows when it is closed, or at once for a hero whom nobody knows.
    void show_hero(HeroId hero, Callback<void()> then);

    struct Received {
        std::vector<ShownReward> parts;
        std::string why;    ///< below the title
        std::string chest;  ///< icon of a closed chest that bursts open first
    };
    /// `then` gets the point of the canvas where the parts stood. Nothing is shown without parts.
    void show_received(const Received& received, Callback<void(Vec2)> then);

    /// The world stands still behind each of them.
    Callback<void(Control&)> on_cover;

  private:
    Control& open(Handle<Control>& place, int depth, const Colour& shade, double deaf_for,
                  Callback<void()> on_close);

    Shell& shell_;
    Handle<Control> hero_layer_, received_layer_;
};
