#pragma once

#include <list>

#include "screens/dev/player.h"
#include "screens/dev/stand_in.h"

namespace dev {

/// A phone without a display, somebody who plays on it, and a kingdom to which he can go. Tests and pictures
/// begin here:
///
///     Stage stage(app);
///     Player& player = stage.alone({"race=elves", "blv=town_hall:5"});
///     player.windows().open(window::building, "farm");
///     player.wait(1);
class Stage {
  public:
    /// `watched`: somebody looks at the frames (`MainScreen::Options`).
    explicit Stage(App& app, bool watched = false) : app_(app), watched_(watched) {}

    /// Newcomers hear the story of their people. Most tests and pictures begin after it.
    bool tells_story = false;

    StandIn kingdom;
    MainScreen::Options options;  ///< with which the client starts

    /// The client starts anew, for somebody who plays alone; `dev::all_words` tells the words.
    Player& alone(const std::vector<std::string>& words);
    /// For somebody who plays in the kingdom, and may have an account there.
    Player& come();
    /// He makes one, and has just chosen his people.
    Player& sign_up(Race race = Race::humans);
    /// He has done all that, and stands in his city.
    Player& settle(Race race = Race::humans);

    Player& player() { return *playing_; }

    /// What a scene lays over the screen; it goes with the stage.
    std::list<Item> sheets;

  private:
    Player& start(Net* net, const std::vector<std::string>& words);

    App& app_;
    bool watched_;
    std::optional<Player> playing_;
};

}  // namespace dev
