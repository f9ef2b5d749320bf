/*
 * Keeps the tree of nodes behind `Item` and decides when item painters run. Setters write into the
 * node and, mostly only if the value differs, tell its parent. Lists of children are put in order
 * late: moving a node leaves a null gap and sets `unsorted`, and `sort_children` tidies up.
 * Painters wait in one list, which `run_painters` works through. The list and the node pool have
 * no locks, so all this belongs on one thread.
 */
#include "engine/item.h"

#include <algorithm>
#include <memory_resource>
#include <type_traits>

#include "engine/drawing/item_node.h"
#include "engine/drawing/material_data.h"

namespace {

/// Items whose painter waits for its turn. Those that went meanwhile left a gap.
std::vector<ItemNode*>& waiting_painters() {
    static std::vector<ItemNode*> nodes;
    return nodes;
}

/// Changes what places an item or colours it.
template <class T>
void change(ItemNode& node, T& value, const std::type_identity_t<T>& to) {
    if (value == to) return;
    value = to;
    node.touch_parent();
}

}  // namespace

#ifndef __SANITIZE_ADDRESS__
static std::pmr::memory_resource& nodes() {
    // The pool is never destroyed, so items that go at the very end of the program can still give
    // their memory back.
    static auto& pool = *new std::pmr::unsynchronized_pool_resource;
    return pool;
}
void* ItemNode::operator new(std::size_t size) { return nodes().allocate(size); }
void ItemNode::operator delete(void* node, std::size_t size) { nodes().deallocate(node, size); }
#endif

ItemNode::~ItemNode() {
    // Children belong to their own Items, so they outlive the parent and only lose the link to it.
    for (ItemNode* child : children)
        if (child) child->parent = nullptr;
    move_to(nullptr);
    if (wants_paint) {
        // `wants_paint` means that the node stands in the list, so the search finds it. Its entry
        // becomes null instead of being erased, because `run_painters` may be going through the
        // list by index right now.
        auto& waiting = waiting_painters();
        *std::find(waiting.begin(), waiting.end(), this) = nullptr;
    }
}

void ItemNode::move_to(ItemNode* new_parent) {
    static std::uint64_t arrivals = 0;
    if (parent) {
        // `number` must be the node's own slot. It stays right between two sorts because slots are
        // emptied but not removed until `sort_children`, which numbers them anew.
        parent->children[number] = nullptr;
        parent->unsorted = true;
        parent->touch();
    }
    parent = new_parent;
    left_out = false;
    // Even a move to the same parent gives a new arrival, which puts the node after its siblings
    // of equal order.
    arrival = ++arrivals;
    if (parent) {
        number = static_cast<std::uint32_t>(parent->children.size());
        parent->children.push_back(this);
        parent->unsorted = true;
    }
    touch_parent();
}

void ItemNode::sort_children() {
    if (!unsorted) return;
    unsorted = false;
    // The gaps must go first, as the comparison reads both nodes.
    std::erase(children, nullptr);
    // With `sorts_by_y`, a child at y 10 and order 5 comes before one at y 20 and order 0; order
    // decides only at equal y. Arrivals differ, so no two children tie and the result doesn't
    // depend on the sort being stable.
    const auto before = [this](const ItemNode* a, const ItemNode* b) {
        if (a->behind != b->behind) return a->behind;
        if (sorts_by_y && a->matrix.origin.y != b->matrix.origin.y)
            return a->matrix.origin.y < b->matrix.origin.y;
        if (a->order != b->order) return a->order < b->order;
        return a->arrival < b->arrival;
    };
    if (!std::is_sorted(children.begin(), children.end(), before))
        std::sort(children.begin(), children.end(), before);
    for (std::uint32_t i = 0; i < children.size(); ++i) children[i]->number = i;
}

void ItemNode::place_axes() {
    const Matrix axes = Matrix::placed({}, rotation, scale);
    // The axes must be in place before `place_origin`, which turns the pivot with them.
    matrix.x = axes.x;
    matrix.y = axes.y;
    place_origin();
}

void ItemNode::place_origin() {
    // Keeps the pivot where it would be without turning or scaling. With position (100, 50), pivot
    // (10, 0) and scale 2, the turned pivot is (20, 0) and the origin (90, 50), so the pivot still
    // lands on (110, 50).
    const Vec2 origin = pivot == Vec2{} ? position : position + pivot - matrix.turned(pivot);
    // Compares with the old origin, so it has to come before the assignment.
    if (parent && parent->sorts_by_y && origin.y != matrix.origin.y) parent->unsorted = true;
    matrix.origin = origin;
    touch_parent();
}

void ItemNode::settle() {
    if (reach_known == Reach::KNOWN) return;
    for (const Material* const look : {&material, &subtree_material})
        if (const MaterialData* const data = MaterialData::of(*look); data && data->moves_corners()) return;
    // The first call after a change only notes it, and a later one measures. A node that is marked
    // CHANGED again between calls is thus never measured in vain.
    if (reach_known == Reach::CHANGED) {
        reach_known = Reach::SEEN;
        return;
    }
    Area all = mesh.bounds;
    for (const ItemNode* child : children) {
        if (!child || !child->visible || child->left_out) continue;
        // One unmeasured child leaves this node unmeasured too, until a later call. Children
        // therefore have to settle before their parent can.
        if (child->reach_known != Reach::KNOWN) return;
        if (!child->reach.empty()) all.take_in(Placing(child->matrix).around(child->reach));
    }
    reach = clip ? all.common(Area(*clip)) : all;
    reach_known = Reach::KNOWN;
}

bool ItemNode::leads_to_canvas() const {
    const ItemNode* node = this;
    while (node && node->visible && node->root != Root::CANVAS) node = node->parent;
    return node && node->visible;
}

bool ItemNode::is_drawn() const {
    // Unlike `leads_to_canvas`, this also stops at a node that is left out. Running off the top
    // without meeting a canvas gives null, so a detached tree isn't drawn.
    const ItemNode* node = this;
    while (node && node->visible && !node->left_out && node->root != Root::CANVAS) node = node->parent;
    return node && node->visible && !node->left_out;
}

void run_painters() {
    auto& waiting = waiting_painters();
    // A painter can free and add items. One that asks again waits for the next frame.
    for (std::size_t i = 0, count = waiting.size(); i < count; ++i) {
        ItemNode* const node = waiting[i];
        // A hidden item stays in the list with its flag set, and is painted once it is drawn
        // again.
        if (!node || !node->is_drawn()) continue;
        // The slot and the flag are cleared before the painter runs, so that a `repaint` from
        // inside adds a new entry beyond `count`.
        waiting[i] = nullptr;
        node->wants_paint = false;
        // This copy of the shared pointer keeps the function alive if the painter frees its own
        // item or sets another painter.
        const auto painter = node->painter;
        Item item(*node);
        item.clear();
        (*painter)(item);
        // The Item only borrowed the node; without this its destructor would delete it.
        item.node_ = nullptr;
    }
    std::erase(waiting, nullptr);
}

Item::Item(Item* parent) : node_(new ItemNode) {
    if (parent) node_->move_to(parent->node_);
}

void Item::free_item() { delete std::exchange(node_, nullptr); }

void Item::set_parent(Item* parent) { node_->move_to(parent ? parent->node_ : nullptr); }

void Item::set_order(int index) {
    if (node_->parent) node_->parent->unsorted = true;
    change(*node_, node_->order, index);
}
int Item::order() const { return node_->order; }

void Item::set_behind(bool behind) {
    if (node_->parent) node_->parent->unsorted = true;
    change(*node_, node_->behind, behind);
}

void Item::set_sorted_by_y(bool sorted) {
    node_->unsorted = true;
    change(*node_, node_->sorts_by_y, sorted);
}

void Item::set_position(Vec2 position) {
    if (node_->position == position) return;
    node_->position = position;
    node_->place_origin();
}

void Item::set_pivot(Vec2 pivot) {
    if (node_->pivot == pivot) return;
    node_->pivot = pivot;
    node_->place_origin();
}

void Item::set_rotation(double angle) {
    if (node_->rotation == angle) return;
    node_->rotation = angle;
    node_->place_axes();
}

void Item::set_scale(Vec2 scale) {
    if (node_->scale == scale) return;
    node_->scale = scale;
    node_->place_axes();
}

void Item::set_matrix(const Matrix& matrix) {
    if (node_->parent && node_->parent->sorts_by_y) node_->parent->unsorted = true;
    // Position, rotation and scale keep their stored values. A later `set_position` with a new
    // value replaces the origin, but leaves these axes.
    change(*node_, node_->matrix, matrix);
}

Vec2 Item::position() const { return node_->position; }
Vec2 Item::scale() const { return node_->scale; }
Matrix Item::matrix() const { return node_->matrix; }

Matrix Item::matrix_to_root() const {
    Matrix matrix;
    using Root = ItemNode::Root;
    // Goes up through plain nodes and layers, and leaves out the matrix of any other root. A child
    // at (10, 5) in a parent moved by (100, 0) gets (110, 5).
    for (const ItemNode* at = node_; at && (at->root == Root::NONE || at->root == Root::LAYER);
         at = at->parent)
        matrix = at->matrix * matrix;
    return matrix;
}

void Item::set_tint(const Colour& tint) { change(*node_, node_->tint, tint); }
void Item::set_own_tint(const Colour& tint) { change(*node_, node_->own_tint, tint); }
Colour Item::tint() const { return node_->tint; }

void Item::set_visible(bool visible) { change(*node_, node_->visible, visible); }
void Item::leave_out(bool out) { change(*node_, node_->left_out, out); }
bool Item::visible() const { return node_->visible; }
bool Item::shown() const { return node_->leads_to_canvas(); }
void Item::set_mask(std::uint32_t layers) { change(*node_, node_->mask, layers); }

void Item::set_material(const Material& material) { change(*node_, node_->material, material); }
void Item::set_subtree_material(const Material& material) {
    change(*node_, node_->subtree_material, material);
}
void Item::set_filter(Filter filter) { change(*node_, node_->filter, filter); }
void Item::set_repeat(bool repeat) { change(*node_, node_->repeats, repeat); }
void Item::set_clip(std::optional<Rect> area) {
    node_->clip = area ? std::make_unique<Rect>(*area) : nullptr;
    node_->touch();
}

void Item::set_painter(std::function<void(Item&)> painter) {
    node_->painter = std::make_shared<const std::function<void(Item&)>>(std::move(painter));
    repaint();
}

void Item::repaint() {
    // The flag allows one entry for each node, however often it asks; the destructor clears just
    // one.
    if (node_->wants_paint || !node_->painter) return;
    node_->wants_paint = true;
    waiting_painters().push_back(node_);
    changes.item();
}
