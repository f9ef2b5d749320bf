#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/control.h"
#include "engine/image.h"

/// Is pressed when the left mouse button or the first finger goes down on it and up again on it. What else it
/// shows can be added to it, and should ignore input: it grows around that, except for what `place` puts
/// somewhere.
class Button : public Control {
  public:
    using State = ButtonState;

    explicit Button(std::string text = {});

    Callback<void()> on_press;
    Callback<void()> on_down;
    /// Let go, wherever the finger was; `on_press` follows if it was on the button.
    Callback<void()> on_up;

    /// As if the player had pressed it; a disabled one does nothing.
    void press();

    void set_enabled(bool enabled);
    bool enabled() const { return is_enabled_; }
    /// Why it is disabled, for whoever explains it.
    void set_reason(std::string reason) { own_reason_ = std::move(reason); }
    const std::string& reason() const { return own_reason_; }

    State state() const;
    bool held() const { return is_held_; }
    /// For how many seconds it is held, or was when it was last let go: `on_press` tells a long press by it.
    double held_for() const;

    void set_text(std::string text);
    const std::string& text() const { return own_text_; }
    /// Beside the text, as large as fits into that size.
    void set_icon(Texture icon, Vec2 size);
    /// The caption gets smaller instead of making the button wider than that.
    void set_max_width(double width);

    // What is not set follows the theme.

    void set_font_size(double size);
    void set_text_colour(State state, const Colour& colour);
    void set_outline(const Colour& colour, double width);
    /// Colours and outline of the text follow the theme again.
    void reset_text_look();
    void set_style(State state, Style style);
    /// The same in every state.
    void set_style(Style style);

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    void arrange(Vec2 size) override;
    void draw(Item& item, Vec2 size) override;
    bool handle(const InputEvent& event) override;
    void mouse_over(std::optional<Vec2> point) override;
    void entered() override;

  private:
    const Style& style(State state) const;
    TextLook look(State state) const;
    Vec2 icon_area() const;
    /// What the icon takes beside the text.
    double icon_room() const;
    /// The caption, broken where it finds too little room in a button of this width.
    std::vector<std::string> lines(double width) const;
    void let_go(bool pressed);
    Task<> wait_for_icon();

    std::string own_text_, own_reason_;
    Texture icon_;
    Vec2 icon_size_;
    Task<> reading_;
    std::optional<double> max_width_;
    OwnTextLook own_look_;
    std::array<std::optional<Colour>, 4> colours_;
    std::array<std::shared_ptr<const Style>, 4> styles_;

    bool is_enabled_ = true, is_hovered_ = false;
    bool is_held_ = false, is_over_ = false;  ///< by a finger, which may have moved away
    double since_ = 0, until_ = 0;            ///< when it was last held
};

/// A button that is only a picture.
class ImageButton : public Button {
  public:
    explicit ImageButton(Texture texture = {}, Image::Fit fit = Image::Fit::INSIDE);

    Image& image() { return *picture_; }

  protected:
    double content_width() const override { return 0; }
    double content_height(double) const override { return 0; }
    void arrange(Vec2 size) override { Control::arrange(size); }
    void draw(Item&, Vec2) override {}

  private:
    Image* picture_;
};
