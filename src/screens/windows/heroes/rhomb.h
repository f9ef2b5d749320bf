#pragma once

#include <string>

#include "engine/control.h"

struct SkillCard;

/// A diamond that stands for a skill: a hero's own with his face, a card with its first letter, or a place
/// that is empty or locked. It ignores input.
class Rhomb : public Control {
  public:
    struct Look {
        Texture picture;
        Colour fill = Colour::hex("14203c"), edge = Colour::hex("c9a04e");
        std::string glyph;
        bool locked = false, selected = false;
    };

    Rhomb(Look look, double size);

    /// What a card looks like; null for one that nobody knows any more.
    static Look of(const SkillCard* card);

  protected:
    void draw(Item& item, Vec2 size) override;

  private:
    Task<> redraw_when_read();

    Look look_;
    Task<> reading_;
};
