#pragma once

#include "engine/item.h"

/// Everything that the map shows, from the lowest to the highest.
struct MapLayers {
    explicit MapLayers(Item& parent) : root(&parent) {
        objects.set_sorted_by_y(true);
        for (Item* const text : {&labels, &names}) text->set_mask(TEXTS);
    }

    /// The map can be seen without its texts (`Canvas::set_mask`).
    static constexpr std::uint32_t TEXTS = 2;

    /// All else can be hidden, to judge it.
    void show_only_ground(bool only) {
        for (Item* const layer :
             {&water, &marks, &scenery, &objects, &badges, &states, &kingdom, &clouds, &fog, &above_fog,
              &icons, &home, &marches, &fights, &fire, &signs, &labels, &names, &orders})
            layer->set_visible(!only);
    }

    Item root;

    Item ground{&root};
    Item soil{&root};
    Item painted{&root};  ///< ground that covers all of that
    Item water{&root};
    Item marks{&root};  ///< what lies on the ground: bridges, borders
    Item scenery{&root};
    Item objects{&root};  ///< what stands lower covers what stands higher
    Item badges{&root};
    Item states{&root};   ///< shields over cities, and how strong their walls are
    Item kingdom{&root};  ///< the whole of it, seen from afar
    Item clouds{&root};
    Item fog{&root};
    Item above_fog{&root};  ///< what everybody knows of
    Item icons{&root};      ///< what stands for the objects of the whole kingdom
    Item home{&root};       ///< the player's own city in it
    Item marches{&root};
    Item fights{&root};
    Item fire{&root};
    Item signs{&root};  ///< of the fights: strengths, losses, deeds
    Item labels{&root};
    Item names{&root};   ///< of its lands
    Item orders{&root};  ///< what the finger draws
};
