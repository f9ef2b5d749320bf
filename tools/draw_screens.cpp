/// Draws the client's screens as players see them on different devices, to look at them:
///
///     draw_screens FOLDER [NAME [DEVICE]]
///
/// Each device gets a folder of its own there. With a NAME only scenes are drawn whose names begin so, with a
/// DEVICE only on that one. What ends with "_held" is as small as in the player's hand. Without a FOLDER it
/// lists the scenes and the devices.

#include <fmt/core.h>

#include <algorithm>
#include <exception>
#include <filesystem>

#include "engine/device.h"
#include "engine/pictures.h"
#include "kit/scale.h"
#include "screens/dev/scenes.h"

namespace {

struct Phone {
    std::string name;
    int width, height;
    double density = 0;
    std::vector<Rect> holes;
};

const Phone PHONES[] = {
    {"1600x900", 1600, 900, 0, {}},
    {"2400x1080", 2400, 1080, 420, {}},
    {"1280x720", 1280, 720, 320, {}},
    {"tablet", 2048, 1536, 320, {}},
    {"hole_in_corner", 2400, 1080, 420, {{40, 30, 130, 120}}},
    {"hole_at_side", 2400, 1080, 420, {{0, 490, 100, 590}}},
};

/// Somebody holds it: 14.5 cm on a desktop's screen.
constexpr int HELD_WIDTH = 628;

void pick_up(const Phone& phone, App& app) {
    app.window.resize(phone.width, phone.height);
    device().system = phone.density > 0 ? "Android" : "Linux";
    device().density = phone.density;
    device().cutouts = phone.holes;
    device().keyboard_height = 0;
}

Picture photo(const Phone& phone, App& app) {
    Picture picture = app.canvas.picture();
    for (const Rect& hole : phone.holes)
        for (int y = static_cast<int>(hole.top); y < hole.bottom; ++y)
            for (int x = static_cast<int>(hole.left); x < hole.right; ++x) picture.at(x, y) = {0, 0, 0, 255};
    return picture;
}

void draw(const dev::Scene& scene, const Phone& phone, App& app, const std::string& folder) {
    pick_up(phone, app);
    dev::Stage stage(app, true);
    scene.stage(stage);
    stage.player().wait_for_pictures();
    app.frame(0.01);
    const Picture picture = photo(phone, app);
    const std::string file = fmt::format("{}/{}/{}", folder, phone.name, scene.name);
    picture.save_png(file + ".png");
    if (phone.density > 0)
        pictures::resized(picture, HELD_WIDTH, HELD_WIDTH * phone.height / phone.width)
            .save_png(file + "_held.png");
}

}  // namespace

int main(int count, char** words) try {
    if (count < 2 || count > 4 || words[1][0] == '-') {
        fmt::print(stderr, "usage: draw_screens FOLDER [NAME [DEVICE]]\n");
        for (const dev::Scene& scene : dev::all_scenes()) fmt::print("{}\n", scene.name);
        for (const Phone& phone : PHONES) fmt::print("on {}\n", phone.name);
        return 2;
    }
    const std::string folder = words[1], wanted = count > 2 ? words[2] : "",
                      device = count > 3 ? words[3] : "";
    const auto is_wanted = [&](const dev::Scene& scene) { return scene.name.starts_with(wanted); };
    if (std::ranges::none_of(dev::all_scenes(), is_wanted))
        throw std::runtime_error("no scene is called " + wanted + "; without a folder it lists them");
    const auto is_chosen = [&](const Phone& phone) { return device.empty() || phone.name == device; };
    if (std::ranges::none_of(PHONES, is_chosen))
        throw std::runtime_error("no device is called " + device + "; without a folder it lists them");
    use_data(Data::load("data"));
    App app({.title = "draw_screens", .display = false});
    for (const Phone& phone : PHONES) {
        if (!is_chosen(phone)) continue;
        std::filesystem::create_directories(folder + "/" + phone.name);
        for (const dev::Scene& scene : dev::all_scenes())
            if (is_wanted(scene)) draw(scene, phone, app, folder);
    }
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "draw_screens: {}\n", error.what());
    return 1;
}
