#pragma once

#include <optional>
#include <vector>

/// Finds places for rectangles on a square sheet: rows of similar heights, each filled from the left. Places
/// can be given back.
class Shelves {
  public:
    struct Place {
        int x = 0, y = 0, width = 0, height = 0;
        bool operator==(const Place&) const = default;
    };

    explicit Shelves(int side) : side_(side) {}

    std::optional<Place> take(int width, int height);
    void give_back(const Place& place);
    bool empty() const { return rows_.empty(); }

  private:
    struct Gap {
        int x, width;
    };
    struct Row {
        int y, height;
        std::vector<Gap> gaps;  ///< from left to right, never side by side
    };

    int side_;
    std::vector<Row> rows_;  ///< from top to bottom; what lies below the last is free
};
