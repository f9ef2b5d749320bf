#include <cstdio>
#include <exception>

#include "base/file_lock.h"
#include "engine/device.h"
#include "screens/dev/dev_view.h"
#include "screens/dev/pictures.h"
#include "screens/dev/stand_in.h"

int main(int count, char** arguments) {
    try {
        use_data(Data::load("data"));
        const DevWords words(std::span(arguments + 1, arguments + count));
        const bool shows = !words.has("shot");
        const std::string save = folders::data() + "save.json";
        std::optional<files::Lock> own_save;
        if (words.empty() && !own_save.emplace(save)) {
            constexpr const char* RUNS = "Игра уже запущена: закройте её, прежде чем начать снова.";
            show_notice("Tarvelia", RUNS);
            throw std::runtime_error(RUNS);
        }
        App app({.title = "Tarvelia", .display = shows});
        StandIn stand_in;
        MainScreen screen(app, {.save = save,
                                .words = words,
                                .audio = shows ? Audio::Output::DEVICE : Audio::Output::NONE,
                                .net = words.has("stand") ? &stand_in : nullptr});
        const Task<> demo = dev::change_view(words, screen);
        if (shows)
            app.run();
        else
            dev::take_pictures(words, app, screen.clock);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
