#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/drawing/mesh.h"
#include "engine/drawing/recording.h"
#include "engine/item.h"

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

    // What every frame looks at stands together.
    bool visible = true;
    bool unsorted = false;  ///< the children are
    bool mesh_is_old = false;
    bool repeats = false;
    bool behind = false;
    bool sorts_by_y = false;
    bool wants_paint = false;
    Item::Filter filter = Item::Filter::MIPMAPS;
    Root root = Root::NONE;
    std::uint32_t mask = 1;
    Matrix matrix;
    Colour tint, own_tint;
    std::vector<ItemNode*> children;  ///< gaps where one left
    std::unique_ptr<Rect> clip;
    Material material, subtree_material;
    Mesh mesh;

    ItemNode* parent = nullptr;
    std::uint32_t number = 0;  ///< among the parent's children
    int order = 0;
    std::uint64_t arrival = 0;

    Vec2 position, scale{1, 1}, pivot;
    double rotation = 0, shear = 0;

    std::unique_ptr<Recording> recording;  ///< none before something is drawn
    std::shared_ptr<const std::function<void(Item&)>> painter;
};

/// Lets the painters of all shown items draw that were asked to.
void run_painters();
