#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/item.h"
#include "engine/mesh.h"
#include "engine/recording.h"

/// An item as the canvas sees it.
struct ItemNode {
    enum class Root : std::uint8_t {
        NONE,
        LAYER,  ///< stands on the screen
        WORLD,  ///< lies under the camera
        CANVAS  ///< holds both
    };

    static ItemNode& of(const Item& item) { return *item.node; }

    ~ItemNode();
    void move_to(ItemNode* new_parent);
    /// Puts the children into the order in which they are drawn, and closes the gaps that others left.
    void sort_children();
    void place_axes();
    void place_origin();
    bool leads_to_canvas() const;

    ItemNode* parent = nullptr;
    std::vector<ItemNode*> children;  ///< gaps where one left
    std::uint32_t number = 0;         ///< among the parent's children
    bool unsorted = false;            ///< the children are
    bool sorts_by_y = false;
    bool behind = false;
    Root root = Root::NONE;
    int order = 0;
    std::uint64_t arrival = 0;

    Matrix matrix;
    Vec2 position, scale{1, 1}, pivot;
    double rotation = 0, shear = 0;

    Colour tint, own_tint;
    bool visible = true;
    bool repeats = false;
    Item::Filter filter = Item::Filter::MIPMAPS;
    std::uint32_t mask = 1;
    std::optional<Rect> clip;
    Material material, subtree_material;

    Recording recording;
    Mesh mesh;
    bool mesh_is_old = true;

    std::shared_ptr<const std::function<void(Item&)>> painter;
    bool wants_paint = false;
};

/// Lets the painters of all shown items draw that were asked to.
void run_painters();
