#include "mapview/hud_areas.h"

#include <algorithm>

namespace {

constexpr double AROUND = 8;

/// The player's face, his resources and tasks.
std::optional<Rect> left_corner(const MapHost& host) {
    const auto tasks = host.hud_part("quest_box");
    if (!tasks) return {};
    Rect area{0, 0, 300, 170};
    for (const auto& part : {tasks, host.hud_part("chapter_box")})
        if (part)
            area = {std::min(area.left, part->left), std::min(area.top, part->top),
                    std::max(area.right, part->right), std::max(area.bottom, part->bottom)};
    return area.grown(AROUND);
}

}  // namespace

std::vector<Rect> hud_areas(const MapHost& host, Vec2 canvas, bool is_far) {
    std::vector<Rect> areas{Rect::sized(-10, canvas.y - 330, 160, 340)};
    if (is_far) areas.push_back(Rect::sized(-10, canvas.y - 120, canvas.x + 20, 140));
    if (const auto corner = left_corner(host)) areas.push_back(*corner);
    std::vector<std::string_view> parts{"rookie_btn", "queue_box"};
    if (!is_far) parts.insert(parts.end(), {"nav_bottom", "chat_bar", "minimap"});
    for (const std::string_view name : parts)
        if (const auto part = host.hud_part(name); part && !part->empty())
            areas.push_back(part->grown(AROUND));
    return areas;
}
