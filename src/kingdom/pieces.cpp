#include "kingdom/pieces.h"

#include <algorithm>

void Pieces::number(std::vector<Run>& runs, int w) {
    std::vector<int> places(runs.size());
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const auto [from, to, parent] = runs[i];
        const int left = from % w, right = (to - 1) % w, row = from / w;
        const auto root = static_cast<std::size_t>(root_of(runs, static_cast<int>(i)));
        if (root == i) {
            places[i] = static_cast<int>(pieces_.size());
            pieces_.push_back({0, from, left, row, right, row});
        }
        places[i] = places[root];
        Piece& piece = pieces_[static_cast<std::size_t>(places[i])];
        piece.size += to - from;
        piece.left = std::min(piece.left, left);
        piece.right = std::max(piece.right, right);
        piece.bottom = row;
        std::fill(places_.begin() + from, places_.begin() + to, places[i]);
    }
}
