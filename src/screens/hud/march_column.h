#pragma once

#include <vector>

#include "engine/button.h"
#include "engine/label.h"
#include "screens/hud/queue_rows.h"
#include "screens/shell/shell.h"

/// The player's armies beside the map: a tap selects one, a drag out of the column sends it.
class MarchColumn {
  public:
    /// It fills `box`, as long as the map is shown.
    MarchColumn(Control& box, Shell& shell, FightCounts& counts);

    /// `height` is the room that is left for it.
    void refresh(double height);
    /// Its box serves others for a while; it is filled anew the next time.
    void forget();

    /// The army at a point of the canvas, or none.
    Id at(Vec2 on_canvas) const;
    void tap(Id march);

    /// Whether an army is selected without its buttons.
    Callback<bool(Id)> is_muted;

  private:
    struct Press {
        Id march;
        Vec2 from;
        double since = 0;
        bool orders = false;
    };
    struct Portrait {
        Id march;
        Control* box;
    };

    std::string sign(double height) const;
    bool is_busy() const;
    void fill(double height);
    void add_portrait(Id march, double height);
    void add_more(int count);
    void add_buttons();
    void draw_rings(Item& item, Id march);

    bool take(const InputEvent& event);
    bool take(const InputEvent& event, Id march);
    void follow(const InputEvent& event);
    void let_go(const InputEvent& event);

    void follow_selection();
    void set_multi(bool on);

    Control& box_;
    Shell& shell_;
    FightCounts& counts_;
    std::string signature_ = "?";
    std::vector<Portrait> portraits_;
    Control* buttons_ = nullptr;
    Button *home_ = nullptr, *check_ = nullptr;
    Label* home_caption_ = nullptr;
    bool multi_;
    std::optional<Press> press_;
    Id last_tapped_;
    double last_tap_ = -1e9;
    Connection selected_;
};

/// How many of its soldiers an army still has, from 0 to 1, and the colour of such a share.
double troops_share(const GameState& game, const March& march, FightCounts& counts);
Colour troops_colour(double share);
