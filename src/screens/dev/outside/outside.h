#pragma once

#include <functional>
#include <set>

#include "screens/main/main_screen.h"
#include "staging/dev_words.h"

namespace dev {

/// Where tools outside of the program lay their wishes down: on a phone the folder that others may write, on
/// a desktop the one that `TARVELIA_FILES` names. "" where there is none.
std::string outside_folder();

/// The words that a tool has left there in `dev_args.txt`. `for_good` takes them from there, since they are
/// meant for one start. What nobody can read may not lead into a kingdom: then one plays alone.
DevWords words_from_outside(bool for_good);

/// Tools that know nothing but that folder and the window can steer the client and see what it shows:
///
/// - `qa_focus`, "x,y" or "x,y,zoom", moves the map there.
/// - `ui_dump_req` asks for a new `ui_dump.json` (`dev::dump`).
///
/// Both files go when they are obeyed.
class Outside {
  public:
    Outside(App& app, MainScreen& screen);

  private:
    void look();
    void obey(const std::function<void()>& wish);
    void focus(const std::string& wish);

    App& app_;
    MainScreen& screen_;
    const std::string folder_;
    int frames_passed_ = 0;
    std::set<std::string> told_;  ///< troubles
    Connection passed_;
};

}  // namespace dev
