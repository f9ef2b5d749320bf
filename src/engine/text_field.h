#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/control.h"

/// Takes typed text while it has the focus, which a tap gives it.
class TextField : public Control {
  public:
    enum class Lines : std::uint8_t { ONE, MANY };  ///< MANY wraps, and Enter begins a new line
    enum class Keyboard : std::uint8_t { TEXT, NUMBER, EMAIL, PASSWORD };

    explicit TextField(Lines lines = Lines::ONE);

    /// The caret keeps its place as far as the new text reaches.
    void set_text(std::string_view text);
    std::string text() const;

    /// How many rows it takes, with those that are wrapped.
    int row_count() const { return static_cast<int>(rows().size()); }

    /// Shown while it is empty.
    void set_hint(std::string hint);
    /// How many characters can be typed; 0 is no limit.
    void set_limit(int characters) { limit_ = characters; }
    /// Shows a dot for each character.
    void set_hidden_text(bool hidden);
    bool hidden_text() const { return is_hidden_; }
    /// Which keyboard a phone should offer.
    void set_keyboard(Keyboard kind) { keyboard_kind_ = kind; }
    Keyboard keyboard() const { return keyboard_kind_; }
    void set_enabled(bool enabled);
    bool enabled() const { return is_enabled_; }

    /// The number of characters before it.
    int caret() const { return static_cast<int>(caret_at_); }
    void set_caret(int character);

    void focus();
    bool has_focus() const;

    /// Hears only what the player does.
    Callback<void()> on_change;
    /// Enter in a field of one line, which then loses the focus.
    Callback<void()> on_submit;
    Callback<void()> on_leave;

    // What is not set follows the theme.

    void set_font_size(double size);
    void set_colours(const Colour& text, const Colour& hint);
    void set_style(Style style);

  protected:
    double content_height(double width) const override;
    void arrange(Vec2 size) override;
    void draw(Item& item, Vec2 size) override;
    bool handle(const InputEvent& event) override;
    void focused(bool is) override;

  private:
    /// Characters that stand side by side.
    struct Row {
        std::size_t from, to;
    };

    void insert(std::string_view typed);
    void erase(std::size_t from, std::size_t to);
    void press_key(InputEvent::Key key);
    void step_rows(int by);
    void move_caret(std::size_t to);

    void draw_text(Item& painted);
    Task<> blink();
    std::vector<Row> rows() const;
    std::size_t row_of_caret(const std::vector<Row>& rows) const;
    std::string shown(std::size_t from, std::size_t to) const;
    std::size_t nearest(const Row& row, double x) const;
    double x_of(const Row& row, std::size_t character) const;
    Rect room() const;
    TextLook look() const;
    const Style& style() const { return own_style_ ? *own_style_ : theme().text_field.style; }

    std::u32string characters_;
    std::string hint_;
    std::size_t caret_at_ = 0;
    int limit_ = 0;
    bool many_lines_, is_hidden_ = false, is_enabled_ = true;
    Keyboard keyboard_kind_ = Keyboard::TEXT;

    OwnTextLook own_look_;
    std::optional<Colour> hint_colour_;
    std::optional<Style> own_style_;

    Item inner_;   ///< the text and its caret, cut off at the padding
    Vec2 hidden_;  ///< how much of the text lies left of the field, and above it
    bool caret_lit_ = false;
    Task<> blinking_;
};
