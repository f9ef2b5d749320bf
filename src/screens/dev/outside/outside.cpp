/*
 * Lets tools steer the client and look into it through files in one folder. Words for the start
 * are read once by a free function, while an Outside object counts frames and looks for requests
 * at intervals. Each request is handled on its own, so trouble with one file does not hold up the
 * other. Without a folder nothing is read and no frames are counted.
 */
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

DevWords dev::words_from_outside(bool for_good) {
    DevWords words;
    if (outside_folder().empty()) return words;
    try {
        const std::string text = files::read_if_exists(words_file()).value_or("");
        for (const std::string& word : text::split(text::trim(text), " "))
            if (!word.empty()) words.add(word);
        // Removed only after the words have been taken over, so a failure here loses none of them.
        if (for_good) files::remove(words_file());
    } catch (const files::Error& error) {
        // Words are there, so reading worked and only the removal failed: they still count, and a
        // warning is enough.
        if (!words.empty()) {
            logs::warning("{}", error.what());
            return words;
        }
        if (for_good)
            logs::error(
                "dev_args.txt не прочитан: ошибка {} (нужен chmod 666) — параметры проверки не применены, "
                "запуск офлайн",
                error.code);
        words.add("offline=1");
    }
    return words;
}

dev::Outside::Outside(App& app, MainScreen& screen) : app_(app), screen_(screen), folder_(outside_folder()) {
    if (folder_.empty()) return;
    passed_ = frames::passed().connect([this](double) {
        if (++frames_passed_ % LOOKS_EVERY == 0) look();
    });
}

void dev::Outside::look() {
    obey([this] {
        const auto wish = files::read_if_exists(folder_ + "qa_focus");
        if (!wish) return;
        // Taken away before it is obeyed, so a wish moves the map once. If the removal fails, the
        // map stays where it is.
        files::remove(folder_ + "qa_focus");
        focus(*wish);
    });
    obey([this] {
        if (!files::exists(folder_ + "ui_dump_req")) return;
        // Whoever sees the request gone finds no dump but the new one, and that whole.
        files::remove(folder_ + "ui_dump.json");
        files::remove(folder_ + "ui_dump_req");
        files::replace(folder_ + "ui_dump.json", dump(app_, screen_));
    });
}

/// One wish that cannot be obeyed stops no other, and is told of once.
void dev::Outside::obey(const std::function<void()>& wish) try { wish(); } catch (const files::Error& error) {
    // Looking comes again every few frames, so the same trouble would fill the log. Its text
    // decides whether it is new.
    if (told_.insert(error.what()).second) logs::warning("{}", error.what());
}

void dev::Outside::focus(const std::string& wish) {
    const std::vector<std::string> numbers = text::split(text::trim(wish), ",");
    // With fewer than two numbers or without a game the wish is dropped, and its file is already
    // gone.
    if (numbers.size() < 2 || !screen_.game.has_game()) return;
    const DevWords none;
    const Said place{none, "focus"}, zooms{none, "zoom"};
    screen_.parts().guide.focus_map({place.number(numbers[0]), place.number(numbers[1])});
    if (numbers.size() < 3) return;
    const double zoom = DevWords::number(numbers[2]);
    // The zoom is set only if reading it as a "zoom" word leaves the number as it was. Otherwise
    // the map moves and keeps its zoom.
    if (zooms.number(numbers[2]) == zoom) set_zoom(screen_.map_view(), zoom);
}
