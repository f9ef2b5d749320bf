#pragma once

#include <string>

#include "mapview/painter.h"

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
GateLook gate_look(const GameState& game, const Bridge& bridge);

/// The building. `tile` is what makes a cell.
void draw_gate(Item& item, const GateLook& gate, double tile);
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
    void update(const MapFrame& frame) override;

  private:
    struct Gate {
        const Bridge* bridge = nullptr;
        Item building;  ///< at its foot
        Item walls, sign;
        GateLook look;
        bool is_drawn = false;
    };
    void draw(Gate& gate);
    void add_names(const MapFrame& frame);

    const MapStage stage;
    Item item;
    std::vector<Gate> gates;
    std::uint64_t world = 0;
};
