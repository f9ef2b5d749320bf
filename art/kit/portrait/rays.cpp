#include "rays.h"

#include <numeric>

namespace {

constexpr int LEAF = 4;
constexpr int BINS = 16;

Space joined(Space a, Space b) { return {least(a.low, b.low), largest(a.high, b.high)}; }
constexpr Space NOWHERE{{1e9F, 1e9F, 1e9F}, {-1e9F, -1e9F, -1e9F}};

float skin(Space s) {
    const Vec d = s.high - s.low;
    return d.x < 0 ? 0 : d.x * d.y + d.y * d.z + d.z * d.x;
}
float part_of(Vec v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }

/// Where to part things first to last so that rays have the least to do; sorts them into the two sides.
int parted(std::vector<int>& order, const std::vector<Space>& spaces, int first, int last) {
    const auto middle = [&](int i) {
        const Space& s = spaces[static_cast<std::size_t>(i)];
        return (s.low + s.high) / 2;
    };
    Space middles = NOWHERE;
    for (int i = first; i < last; ++i) {
        const Vec m = middle(order[static_cast<std::size_t>(i)]);
        middles = joined(middles, {m, m});
    }
    const Vec wide = middles.high - middles.low;
    const int axis = wide.x >= wide.y && wide.x >= wide.z ? 0 : wide.y >= wide.z ? 1 : 2;
    const float from = part_of(middles.low, axis), reach = part_of(wide, axis);
    if (reach < 1e-7F) return (first + last) / 2;

    const auto bin_of = [&](int i) {
        return std::min(static_cast<int>((part_of(middle(i), axis) - from) / reach * BINS), BINS - 1);
    };
    std::array<Space, BINS> bins;
    std::array<int, BINS> counts{};
    bins.fill(NOWHERE);
    for (int i = first; i < last; ++i) {
        const int thing = order[static_cast<std::size_t>(i)];
        const auto bin = static_cast<std::size_t>(bin_of(thing));
        bins[bin] = joined(bins[bin], spaces[static_cast<std::size_t>(thing)]);
        ++counts[bin];
    }
    std::array<float, BINS> below{};
    Space sum = NOWHERE;
    int count = 0;
    for (std::size_t i = 0; i + 1 < BINS; ++i) {
        sum = joined(sum, bins[i]);
        count += counts[i];
        below[i] = skin(sum) * static_cast<float>(count);
    }
    sum = NOWHERE;
    count = 0;
    float cheapest = 1e30F;
    int cut = BINS / 2;
    for (std::size_t i = BINS - 1; i > 0; --i) {
        sum = joined(sum, bins[i]);
        count += counts[i];
        const float cost = skin(sum) * static_cast<float>(count) + below[i - 1];
        if (cost < cheapest) {
            cheapest = cost;
            cut = static_cast<int>(i);
        }
    }
    const auto split =
        std::partition(order.begin() + first, order.begin() + last, [&](int i) { return bin_of(i) < cut; });
    const int at = static_cast<int>(split - order.begin());
    return at == first || at == last ? (first + last) / 2 : at;
}

}  // namespace

Space Rays::Thing::space() const {
    if (piece < 0) return {least(a, least(a + b, a + c)), largest(a, largest(a + b, a + c))};
    const float r = std::max(c.x, c.y);
    return {least(a, a + b) - Vec{r, r, r}, largest(a, a + b) + Vec{r, r, r}};
}

bool Rays::Thing::meets(const Ray& ray, Touch& touch) const {
    constexpr float NEAR = 1e-4F;
    if (piece < 0) {
        const Vec q = cross(ray.to, c);
        const float facing = dot(b, q);
        if (std::abs(facing) < 1e-12F) return false;
        const Vec s = ray.from - a, r = cross(s, b);
        const float u = dot(s, q) / facing, v = dot(ray.to, r) / facing, far = dot(c, r) / facing;
        if (u < 0 || v < 0 || u + v > 1 || far < NEAR || far >= touch.far) return false;
        touch = {far, part, false, 0, 0, 0};
        return true;
    }
    // The hair faces the ray like a ribbon.
    const Vec w = ray.from - a;
    const float bend = dot(ray.to, b), size = dot(b, b), dw = dot(ray.to, w), ew = dot(b, w);
    const float along = clamp((ew - bend * dw) / std::max(size - bend * bend, 1e-12F));
    const float far = bend * along - dw;
    if (far < NEAR || far >= touch.far) return false;
    const Vec off = w + ray.to * far - b * along;
    const float r = mix(c.x, c.y, along);
    if (dot(off, off) >= r * r) return false;
    const Vec side = cross(ray.to, b);
    touch = {far, part, true, piece, along, dot(off, side) / (r * std::max(length(side), 1e-9F))};
    return true;
}

void Rays::add(int part, const std::vector<Triangle>& triangles) {
    for (const Triangle& t : triangles) things_.push_back({t.a, t.b - t.a, t.c - t.a, part, -1});
}

void Rays::add(int part, const std::vector<Piece>& pieces) {
    int number = 0;
    for (const Piece& p : pieces) things_.push_back({p.a, p.b - p.a, {p.ra, p.rb, 0}, part, number++});
}

void Rays::sort() {
    std::vector<Space> spaces;
    for (const Thing& thing : things_) spaces.push_back(thing.space());
    std::vector<int> order(things_.size());
    std::iota(order.begin(), order.end(), 0);
    nodes_.clear();
    grow(order, spaces, 0, static_cast<int>(order.size()));
    std::vector<Thing> sorted;
    for (const int i : order) sorted.push_back(things_[static_cast<std::size_t>(i)]);
    things_ = std::move(sorted);
}

struct Rays::Branch {
    int first, last;
    Space space;

    int size() const { return last - first; }
};

int Rays::grow(std::vector<int>& order, const std::vector<Space>& spaces, int first, int last) {
    const auto branch = [&](int from, int to) {
        Branch made{from, to, NOWHERE};
        for (int i = from; i < to; ++i)
            made.space =
                joined(made.space, spaces[static_cast<std::size_t>(order[static_cast<std::size_t>(i)])]);
        return made;
    };
    // The largest branch is parted until there are eight.
    std::vector<Branch> branches{branch(first, last)};
    while (branches.size() < WIDE) {
        const auto biggest =
            std::max_element(branches.begin(), branches.end(), [](const Branch& a, const Branch& b) {
                return (a.size() > LEAF ? skin(a.space) : -1) < (b.size() > LEAF ? skin(b.space) : -1);
            });
        if (biggest->size() <= LEAF) break;
        const Branch whole = *biggest;
        const int cut = parted(order, spaces, whole.first, whole.last);
        *biggest = branch(whole.first, cut);
        branches.push_back(branch(cut, whole.last));
    }

    const auto own = nodes_.size();
    nodes_.emplace_back();
    for (std::size_t i = 0; i < WIDE; ++i) {
        const Branch b = i < branches.size() ? branches[i] : Branch{0, 0, NOWHERE};
        int child = b.first, count = i < branches.size() ? b.size() : -1;
        if (count > LEAF) {
            child = grow(order, spaces, b.first, b.last);
            count = 0;
        }
        Node& node = nodes_[own];
        node.low_x[i] = b.space.low.x, node.low_y[i] = b.space.low.y, node.low_z[i] = b.space.low.z;
        node.high_x[i] = b.space.high.x, node.high_y[i] = b.space.high.y, node.high_z[i] = b.space.high.z;
        node.child[i] = child;
        node.count[i] = count;
    }
    return static_cast<int>(own);
}

/// Calls visit(thing) for what the ray may meet nearer than `far`, about from near to far, until it returns
/// true.
template <typename Visit>
void Rays::walk(const Ray& ray, const float& far, const Visit& visit) const {
    const auto turned = [](float d) { return 1 / (std::abs(d) < 1e-9F ? 1e-9F : d); };
    const Vec by{turned(ray.to.x), turned(ray.to.y), turned(ray.to.z)};
    const Vec from = ray.from * by;
    struct Open {
        float near;
        int node;
    };
    std::array<Open, 192> stack;
    int open = 0;
    stack[0] = {0, 0};
    while (open >= 0) {
        const Open top = stack[static_cast<std::size_t>(open--)];
        if (top.near >= far) continue;
        const Node& node = nodes_[static_cast<std::size_t>(top.node)];
        std::array<float, WIDE> enter, leave;
        for (std::size_t i = 0; i < WIDE; ++i) {
            const float ax = node.low_x[i] * by.x - from.x, bx = node.high_x[i] * by.x - from.x;
            const float ay = node.low_y[i] * by.y - from.y, by_ = node.high_y[i] * by.y - from.y;
            const float az = node.low_z[i] * by.z - from.z, bz = node.high_z[i] * by.z - from.z;
            enter[i] =
                std::max(std::max(std::min(ax, bx), std::min(ay, by_)), std::max(std::min(az, bz), 0.F));
            leave[i] = std::min(std::min(std::max(ax, bx), std::max(ay, by_)), std::max(az, bz));
        }
        const int bottom = open;
        for (std::size_t i = 0; i < WIDE; ++i) {
            if (node.count[i] < 0 || enter[i] > leave[i] * 1.00001F || enter[i] >= far) continue;
            if (node.count[i] > 0) {
                for (int k = 0; k < node.count[i]; ++k) {
                    if (visit(things_[static_cast<std::size_t>(node.child[i] + k)])) return;
                }
                continue;
            }
            int place = ++open;
            for (; place > bottom + 1 && stack[static_cast<std::size_t>(place - 1)].near < enter[i]; --place)
                stack[static_cast<std::size_t>(place)] = stack[static_cast<std::size_t>(place - 1)];
            stack[static_cast<std::size_t>(place)] = {enter[i], node.child[i]};
        }
    }
}

Touch Rays::first(const Ray& ray) const {
    Touch touch;
    walk(ray, touch.far, [&](const Thing& thing) {
        thing.meets(ray, touch);
        return false;
    });
    return touch;
}

bool Rays::blocked(const Ray& ray, float far, float hair_opacity, Dice& dice) const {
    bool found = false;
    walk(ray, far, [&](const Thing& thing) {
        Touch touch{far, -1, false, 0, 0, 0};
        found = thing.meets(ray, touch) && (!touch.hair || dice.roll() < hair_opacity);
        return found;
    });
    return found;
}
