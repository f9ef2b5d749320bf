#include "screens/dev/outside/outside.h"

#include <cstdlib>

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "screens/dev/outside/dump.h"
#include "screens/dev/words/deeds.h"

namespace {

constexpr int LOOKS_EVERY = 20;  ///< frames

std::string words_file() { return dev::outside_folder() + "dev_args.txt"; }

}  // namespace

std::string dev::outside_folder() {
#ifdef __ANDROID__
    return folders::external();
#else
    const char* const named = std::getenv("TARVELIA_FILES");
    return named && *named ? std::string(named) + "/" : std::string();
#endif
}

DevWords dev::words_from_outside() {
    DevWords words;
    if (outside_folder().empty()) return words;
    const std::string text = files::read_if_exists(words_file()).value_or("");
    for (const std::string& word : text::split(text::trim(text), " "))
        if (!word.empty()) words.add(word);
    return words;
}

void dev::forget_words_from_outside() {
    if (!outside_folder().empty()) files::remove(words_file());
}

dev::Outside::Outside(App& app, MainScreen& screen) : app(app), screen(screen), folder(outside_folder()) {
    if (folder.empty()) return;
    passed = frames::passed().connect([this](double) {
        if (++frames_passed % LOOKS_EVERY == 0) look();
    });
}

void dev::Outside::look() try {
    if (const auto wish = files::read_if_exists(folder + "qa_focus")) {
        files::remove(folder + "qa_focus");
        focus(*wish);
    }
    if (!files::exists(folder + "ui_dump_req")) return;
    // Whoever sees the request gone finds no dump but the new one, and that whole.
    files::remove(folder + "ui_dump.json");
    files::remove(folder + "ui_dump_req");
    files::replace(folder + "ui_dump.json", dump(app, screen));
} catch (const files::Error& error) {
    logs::warning("{}", error.what());
}

void dev::Outside::focus(const std::string& wish) {
    const std::vector<double> numbers = numbers_in(text::trim(wish));
    if (numbers.size() < 2 || !screen.game.has_game()) return;
    if (const Vec2 cell{numbers[0], numbers[1]}; is_place(cell)) screen.parts().guide.focus_map(cell);
    if (numbers.size() > 2 && is_zoom(numbers[2])) set_zoom(screen.map_view(), numbers[2]);
}
