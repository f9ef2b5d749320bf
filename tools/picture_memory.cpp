/// Tells what pictures take on the graphics chip of a small phone, for each people: in the city, while all
/// windows are opened one after another, then on the map, and on the painted ground of a large kingdom.
///
///     picture_memory [PEOPLE [painted]]

#include "screens/dev/picture_memory.h"

#include <fmt/core.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <exception>

#include "engine/device.h"

namespace {

constexpr int WIDTH = 1600, HEIGHT = 720;

double megabytes(std::size_t bytes) { return static_cast<double>(bytes) / 1e6; }

void print(std::string_view place, const dev::PictureMemory& most) {
    fmt::print("{}: {:.1f} MB ({})\n", place, megabytes(most.bytes), most.moment);
    for (const auto& [group, bytes] : most.groups) fmt::print("  {:28}{:6.1f}\n", group, megabytes(bytes));
}

void measure(Race race, bool only_painted) {
    use_data(Data::load("data"));
    App app({.title = "picture_memory", .width = WIDTH, .height = HEIGHT, .display = false});
    device().system = "Android";
    device().density = 280;
    device().memory = std::int64_t{2} << 30;
    dev::Stage stage(app, true);
    if (!only_painted) {
        print(fmt::format("{}, city", name_of(race)), dev::city_memory(stage, race));
        print(fmt::format("{}, map", name_of(race)), dev::map_memory(stage));
    }
    print(fmt::format("{}, painted map", name_of(race)), dev::painted_memory(stage));
}

/// In a program of its own: what one people's pictures leave behind doesn't count for the next.
bool measure_apart(Race race, bool only_painted) {
    const pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        try {
            measure(race, only_painted);
            std::fflush(stdout);
            _exit(0);
        } catch (const std::exception& error) {
            fmt::print(stderr, "picture_memory: {}\n", error.what());
            _exit(1);
        }
    }
    int state = 1;
    return child > 0 && waitpid(child, &state, 0) == child && state == 0;
}

}  // namespace

int main(int count, char** words) {
    const Race people = count > 1 ? kind_named<Race>(words[1]).value_or(Race::none) : Race::none;
    const bool only_painted = count == 3 && words[2] == std::string_view("painted");
    if (count > 3 || (count > 1 && people == Race::none) || (count > 2 && !only_painted)) {
        fmt::print(stderr, "usage: picture_memory [PEOPLE [painted]]\n");
        return 2;
    }
    bool good = true;
    for (const Race race : RACE_KEYS)
        if (people == Race::none || race == people) good = measure_apart(race, only_painted) && good;
    return good ? 0 : 1;
}
