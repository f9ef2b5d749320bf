#pragma once

#include <memory>
#include <string>

#include "kingdom/gate_views.h"
#include "mapview/painter.h"

class PaintedGate;

/// A gate as the map shows it.
struct GateLook {
    GateKind kind = GateKind::pass1;
    Vec2 p, a, b;  ///< as its bridge has them, in cells
    int level = 0;
    Id alliance;  ///< that holds it
    std::string tag;
    Colour colour = WHITE;  ///< of that alliance

    bool is_held() const { return !alliance.empty(); }
    bool operator==(const GateLook&) const = default;
};
/// `gate` is what stands there, or null.
GateLook gate_look(const GameState& game, const Bridge& bridge, const MapObject* gate);

/// The building. `tile` is what makes a cell.
void draw_gate(Item& item, const GateLook& gate, double tile);
/// Its holder's flag on the wall of a painted one. One that belongs to the ground has a smaller flag, and
/// tells where it stands.
void draw_gate_flag(Item& item, const GateLook& gate, double tile, std::optional<Vec2> wall_top = {});
/// Its sign, a gatehouse on a disc.
void draw_gate_icon(Item& item, Vec2 at, double radius, GateKind kind);
/// Plates with its level, and with the tag of whoever holds it. `at` is the middle of their upper edges.
void draw_gate_level(Item& item, Vec2 at, const GateLook& gate, double size);
void draw_gate_tag(Item& item, Vec2 at, const GateLook& gate, double size);

Colour gate_colour(GateKind kind);
std::string_view gate_name(GateKind kind);

/// The gates of a kingdom of rings, and the names of all ways through ridges.
class MapGates : public MapPainter {
  public:
    explicit MapGates(const MapStage& stage);
    ~MapGates() override;
    void update(const MapFrame& frame) override;

    /// Where an army is drawn that stands at a painted gate; null elsewhere. Gates open for whoever is near.
    Item* room(Vec2 at);

  private:
    struct Building {
        Item foot;  ///< there it stands
        Item walls{&foot};
    };
    struct Gate {
        const Bridge* bridge = nullptr;
        std::vector<Building> buildings;
        bool is_in_ground = false;
        std::unique_ptr<PaintedGate> painted;
        Item sign;
        GateLook look;
        bool is_drawn = false;
    };
    void draw(Gate& gate);
    void draw_plain(Gate& gate);
    Vec2 badge_cell(const Gate& gate) const;
    Rect sign_area(const Gate& gate) const;
    void add_names(const MapFrame& frame);

    const MapStage stage_;
    Item item_;
    std::vector<Gate> gates_;
    std::optional<GateViews> views_;  ///< on painted ground
    double moved_at_ = 0;             ///< its doors
};
