#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/drawing/changes.h"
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

    static ItemNode& of(const Item& item) { return *item.node_; }

    ~ItemNode();

#ifndef __SANITIZE_ADDRESS__  // which only watches over memory that it gives out itself
    // They lie side by side in memory, since each frame goes through thousands of them.
    static void* operator new(std::size_t size);
    static void operator delete(void* node, std::size_t size);
#endif

    void move_to(ItemNode* new_parent);
    /// What it shows has changed. A change of its place or look alone begins at the parent.
    void touch() {
        changes.item();
        for (ItemNode* at = this; at && at->reach_known != Reach::CHANGED; at = at->parent)
            at->reach_known = Reach::CHANGED;
    }
    void touch_parent() { parent ? parent->touch() : changes.item(); }
    /// Learns how far it reaches, unless something still moves in it.
    void settle();
    /// Puts the children into the order in which they are drawn, and closes the gaps that others left.
    void sort_children();
    void place_axes();
    void place_origin();
    bool leads_to_canvas() const;
    /// And no one on the way is left out.
    bool is_drawn() const;

    /// Whether `reach` holds. It is only measured once a frame has passed without a change.
    enum class Reach : std::uint8_t { CHANGED, SEEN, KNOWN };

    // What every frame looks at stands together.
    bool visible = true;
    bool left_out = false;
    bool unsorted = false;  ///< the children are
    bool mesh_is_old = false;
    bool repeats = false;
    bool behind = false;
    bool sorts_by_y = false;
    bool wants_paint = false;
    Item::Filter filter = Item::Filter::MIPMAPS;
    Root root = Root::NONE;
    Reach reach_known = Reach::CHANGED;
    std::uint32_t mask = 1;
    Area reach;  ///< around all that it and its children draw, in its own coordinates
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
    double rotation = 0;

    std::unique_ptr<Recording> recording;  ///< none before something is drawn
    std::shared_ptr<const std::function<void(Item&)>> painter;
};

/// Lets the painters of all shown items draw that were asked to.
void run_painters();
