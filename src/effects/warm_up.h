#pragma once

#include <deque>
#include <set>
#include <string>
#include <string_view>
#include <tuple>

/// Prepares little by little what battles are drawn with: the pictures of all soldiers, and the letters in
/// their sizes.
class WarmUp {
  public:
    /// Goes on for a moment. Each zoom needs letters of its own.
    void work(double zoom);
    bool is_done() const { return letters_.empty() && !has_pictures_; }

    /// What was done since the program began, and what of it took longest.
    struct Record {
        int done = 0;
        double longest = 0;  ///< seconds
        std::string what;
    };
    static Record record;

  private:
    /// Letters as wide as they are drawn, in pixels of the screen.
    struct Letters {
        std::string_view text;
        double pixels = 0, outline = 0;
        bool title = false;
    };
    /// Prepares the next thing, and tells what it was.
    std::string prepare_next();
    void plan(double zoom);
    void add(std::string_view text, double size, double outline, double zoom, bool title = false);

    std::set<int> zooms_;  ///< already planned
    std::set<std::tuple<std::string_view, double, double, bool>> known_;
    std::deque<Letters> letters_;
    bool has_pictures_ = true;  ///< still to be prepared
};
