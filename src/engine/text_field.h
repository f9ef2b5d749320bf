#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/control.h"

/// Takes typed text while it has the focus, which a tap gives it.
class TextField : public Control {
  public:
    enum class Lines : std::uint8_t { ONE, MANY };  ///< MANY wraps, and Enter begins a new line
    enum class Keyboard : std::uint8_t { TEXT, NUMBER, EMAIL, PASSWORD };

    explicit TextField(Lines lines = Lines::ONE);

    /// The caret keeps its place as far as the new text reaches. `on_change` hears only what the player does.
    void set_text(std::string text);
    const std::string& text() const { return own_text; }

    /// Shown while it is empty.
    void set_hint(std::string hint);
    /// In characters; 0 is none. Typing stops there.
    void set_limit(int characters);
    /// Shows a dot for each character.
    void set_hidden_text(bool hidden);
    bool hidden_text() const { return is_hidden; }
    void set_keyboard(Keyboard kind) { keyboard_kind = kind; }
    Keyboard keyboard() const { return keyboard_kind; }
    void set_enabled(bool enabled);
    bool enabled() const { return is_enabled; }

    /// The number of characters before it.
    int caret() const { return caret_at; }
    void set_caret(int character);

    void focus();
    bool focused() const;

    std::function<void(const std::string&)> on_change;
    /// Enter in a field of one line.
    std::function<void(const std::string&)> on_submit;
    std::function<void()> on_leave;

    // What is not set follows the theme.

    void set_font_size(double size);
    void set_colours(const Colour& text, const Colour& hint);
    void set_style(Style style);

  private:
    std::string own_text, hint;
    int limit = 0, caret_at = 0;
    bool many_lines, is_hidden = false, is_enabled = true;
    Keyboard keyboard_kind = Keyboard::TEXT;
};
