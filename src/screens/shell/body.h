#pragma once

#include <any>
#include <map>
#include <optional>
#include <vector>

#include "base/signal.h"
#include "engine/containers.h"
#include "kit/live.h"
#include "screens/shell/shell.h"
#include "screens/shell/window_frame.h"

/// What a window's function fills. It is empty each time, and stands below the window's title:
///
///     void barracks_window(Body& body) {
///         body.set_title("Казармы");
///         int& count = body.keep("count", 10);
///         body.add(UI::slider(count, 1, 50));
///         body.add(UI::label([&] { return text::filled("Воинов: %d", count); }));
///     }
///
/// The function runs again after each change of the player's state, but never under his finger. The scrolled
/// place stays, and so do focus, text and caret of fields that have a name.
class Body : public Column {
  public:
    explicit Body(Shell& shell);

    Shell& shell;
    GameState& game;

    void set_title(std::string title) { look_.title = std::move(title); }
    /// A smaller window in the middle of the screen: its width, and the height that it has at least.
    void set_compact(Vec2 size) { look_.compact = size; }
    /// A card over the map, which goes as soon as one of its buttons is pressed.
    void set_card(CardLook card) { look_.card = std::move(card); }
    /// Stays below the scrolled content.
    template <std::derived_from<Control> C>
    C& pin(std::unique_ptr<C> footer) {
        C& pinned = *footer;
        look_.footer = std::move(footer);
        return pinned;
    }

    /// A value that outlives the function: what was chosen or unfolded.
    template <class T>
    T& keep(const std::string& name, T first = {}) {
        return std::any_cast<T&>(kept_.try_emplace(name, std::move(first)).first->second);
    }
    /// One that also outlives the window: the player finds his choice again when he comes back, until his
    /// session ends. All windows share the names.
    template <class T>
    T& remember(const std::string& name, T first = {}) {
        return std::any_cast<T&>(remembered().try_emplace(name, std::move(first)).first->second);
    }

    // When the function runs again.

    /// Before the next frame: something has changed that the player's state doesn't know.
    void renew() { stale_ = true; }
    /// At a second of the game, when a countdown ends, say.
    void renew_at(double second);
    /// Whenever something else fires, as after a change of the state.
    template <class... Args>
    void renew_on(Signal<Args...>& signal) {
        sources_.push_back(signal.connect([this](const auto&...) { has_news_ = true; }));
    }
    /// Whenever an object of the map changes, which the player's state doesn't tell.
    void renew_with(Id object);
    /// Only changes that change this text count. A fixed one stands for a window that stays as it was filled
    /// first.
    void set_signature(UI::Ask<std::string> text) { signature_ = std::move(text); }

    /// "осталось 4:09", or "осталось 00:05" with `hhmm`. It ends by itself, and so does the bar, which starts
    /// at a second of the game.
    std::unique_ptr<Label> countdown(std::string prefix, double end, double size = 24,
                                     const Colour& color = UI::CREAM, bool hhmm = false);
    std::unique_ptr<ProgressBar> time_bar(double start, double end, double w = 300, double h = 22);

    /// Wraps what waits for an answer: it does nothing once the window is gone. Tasks of the body itself
    /// (`tasks()`) end with the window, too.
    template <class F>
    auto while_open(F function) {
        return [here = Handle<Body>(*this), function = std::move(function)](auto&&... args) mutable {
            if (here) function(std::forward<decltype(args)>(args)...);
        };
    }

    void close();

  private:
    friend class WindowLayer;

    struct Look {
        std::string title;
        std::optional<Vec2> compact;
        std::optional<CardLook> card;
        std::unique_ptr<Control> footer;
    };

    double now() const;
    std::map<std::string, std::any>& remembered() const;
    /// Forgets what the function said the last time, but for what it wants to keep.
    void begin();
    bool has_object_changed();

    Look look_;
    std::map<std::string, std::any> kept_;
    bool stale_ = false, has_news_ = false;
    std::vector<double> ends_;  ///< seconds of the game, at which it is renewed
    std::vector<Connection> sources_;
    Id object_;
    std::uint64_t object_seen_ = 0;  ///< so many changes of the map
    UI::Ask<std::string> signature_;
    std::string last_signature_;
};

/// Hours and minutes, a started minute counting as whole: "01:00".
std::string fmt_hhmm(double seconds);
/// Minutes and seconds, a started second counting as whole: "02:05".
std::string mmss(double seconds);
