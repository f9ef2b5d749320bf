#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/control.h"
#include "game/march/others.h"
#include "wire/paint_cache.h"

/// What the map asks of the screen around it. These answers are those of a screen that shows nothing else, to
/// a player who is alone.
class MapHost {
  public:
    virtual ~MapHost() = default;

    /// A window lies over the map, or has only just closed: touches are not meant for it.
    virtual bool covered() const { return false; }
    /// Where a part of the HUD is seen on the canvas, by its name.
    virtual std::optional<Rect> hud_part(std::string_view /*name*/) const { return {}; }
    /// Where short messages are read now; empty without any.
    virtual Rect toast_area() const { return {}; }

    /// The armies of others, and their fights.
    virtual std::span<const OtherMarch> others() const { return {}; }
    virtual std::span<const FightView> fights() const { return {}; }

    /// Brings the painted ground of large kingdoms; null where there is none.
    virtual PaintCache* painted_land() { return nullptr; }

    // Where a touch leads.

    virtual void open_city() {}
    /// What stands on the map. The selected marches could be sent there.
    virtual void open_object(Id /*object*/, std::vector<Id> /*selected*/ = {}) {}
    /// A new army for a target, or for a cell.
    virtual void open_march(const MarchTarget& /*target*/, MarchKind, Vec2 /*cell*/ = {}) {}
    virtual void open_scout(Vec2 /*cell*/) {}
    /// The player's alliance takes land there, with a flag or a fort.
    virtual void take_land(ObjectKind, Vec2 /*cell*/) {}
    /// It has a fort already, and can have one only.
    virtual bool has_fort() const { return false; }

    /// A question beside a point of the canvas. `prices` stand above its choices.
    struct Choice {
        std::string text, style;  ///< "green", "gold" or "blue"
        Callback<void()> run;
    };
    virtual void ask(Vec2 /*at*/, std::string /*head*/, std::vector<Choice>,
                     std::unique_ptr<Control> /*prices*/) {}

    /// A card tells how the last fight has ended: the map needn't.
    virtual bool shows_result() const { return false; }
    /// The buttons around this army are not shown: it has only just been sent.
    virtual bool is_muted(Id /*march*/) const { return false; }
};
