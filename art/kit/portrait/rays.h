#pragma once

#include <array>
#include <vector>

#include "surface.h"

struct Ray {
    Vec from, to;  ///< `to` is a direction of length 1
};

/// A piece of a hair: a thin line whose ends may differ in thickness.
struct Piece {
    Vec a, b;
    float ra, rb;
};

struct Touch {
    float far = 1e9F;
    int part = -1;      ///< of the scene
    bool hair = false;  ///< the rest is known of hairs only
    int piece = 0;
    float along = 0, across = 0;  ///< on the piece: 0 to 1, and -1 to 1

    explicit operator bool() const { return part >= 0; }
};

/// All triangles and hairs of a picture, sorted into boxes so that a ray finds quickly what it hits.
class Rays {
  public:
    void add(int part, const std::vector<Triangle>& triangles);
    void add(int part, const std::vector<Piece>& pieces);
    void sort();

    Touch first(const Ray& ray) const;
    /// Whether light comes through. Hairs let some of it pass, by chance.
    bool blocked(const Ray& ray, float far, float hair_opacity, Dice& dice) const;

  private:
    /// A triangle is a corner and two edges; a piece of hair its start, its way and its two radii.
    struct Thing {
        Vec a, b, c;
        int part, piece;  ///< piece -1: a triangle

        Space space() const;
        bool meets(const Ray& ray, Touch& touch) const;
    };
    static constexpr int WIDE = 8;
    struct alignas(64) Node {
        std::array<float, WIDE> low_x, low_y, low_z, high_x, high_y, high_z;
        std::array<int, WIDE> child;  ///< a node, or the first thing
        std::array<int, WIDE> count;  ///< of things; 0: a node, -1: nothing
    };
    struct Branch;

    int grow(std::vector<int>& order, const std::vector<Space>& spaces, int first, int last);
    template <typename Visit>
    void walk(const Ray& ray, const float& far, const Visit& visit) const;

    std::vector<Thing> things_;
    std::vector<Node> nodes_;
};
