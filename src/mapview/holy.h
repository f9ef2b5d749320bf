#pragma once

#include <string>
#include <unordered_map>

#include "game/march/others.h"
#include "mapview/painter.h"

/// Holy sites, and the shrines and forts for which kingdoms fight. Everybody knows where they lie, who holds
/// them, and whether somebody marches there.
class MapHolySites : public MapPainter {
  public:
    explicit MapHolySites(const MapStage& stage) : stage_(stage), threats_(&stage.layers.icons) {}
    void update(const MapFrame& frame) override;

  private:
    /// What an item was recorded for.
    struct Look {
        Texture picture;
        Colour colour;
        bool is_seen = true, is_threatened = false, flies = false;
        bool operator==(const Look&) const = default;
    };
    struct Site {
        Item item;                ///< at its foot
        Item ring, threat, glow;  ///< they pulse
        Item cloth;               ///< of the camp that holds it
        Look look;
        double size = 0;
        std::uint64_t frame = 0;
    };
    void show(const MapObject& object, const MapFrame& frame);
    void record(const MapObject& object, Site& site);
    void draw_threats(const MapFrame& frame);
    void add_label(const MapObject& object, const Site& site, const MapFrame& frame);
    void animate(const MapObject& object, Site& site, double t);

    const MapStage stage_;
    std::unordered_map<Id, Site> sites_;
    Item threats_;  ///< in the whole kingdom
    std::uint64_t frame_number_ = 0;
};

/// An alliance, or a camp of the war between kingdoms.
Colour holder_colour(const GameState& game, const MapObject& site);
/// Whether an enemy marches there in the war between kingdoms.
bool is_threatened(const MapObject& site, std::span<const OtherMarch> marches);

/// Its name, level and holder: "Святилище «Вересковые холмы» · ур. 4  стража"; in the whole kingdom only what
/// matters most.
std::string site_label(const GameState& game, const MapObject& site, bool is_far);
