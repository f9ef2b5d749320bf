#pragma once

#include <bit>

#include "nav/chunk_graph.h"
#include "nav/ground.h"

/// The cells that are closed to one sort of traveller, and the doors between them.
struct NavLayer {
    const Cells& terrain;
    const Decks& decks;
    bool has_objects = true;
    Cells closed{terrain};
    ChunkGraph graph{closed, decks};

    /// Brings the whole map up to date.
    void mark_all(const Ground& ground) {
        ground.mark(closed, terrain, closed.map());
        graph.changed_all();
    }
    /// Brings an area up to date, but leaves some obstacles out.
    void mark(const Ground& ground, const CellBox& area, std::span<const Id> without = {}) {
        if (!has_objects) return;
        const CellBox box = area.within(closed.map());
        const auto for_words = [&box](auto visit) {
            for (int y = box.from.y; y <= box.to.y; ++y)
                for (int x = box.from.x; x <= box.to.x; x += 64) visit(Cell{x, y});
        };
        std::vector<std::uint64_t> before;
        for_words([&](Cell cell) { before.push_back(closed.row(cell)); });
        ground.mark(closed, terrain, box, without);
        auto was = before.begin();
        for_words([&](Cell cell) {
            for (std::uint64_t changed = *was++ ^ closed.row(cell); changed != 0; changed &= changed - 1)
                graph.changed(cell + Cell{std::countr_zero(changed), 0});
        });
    }
};
