#pragma once

#include <fmt/format.h>

#include <regex>
#include <set>

#include "base/log.h"
#include "base/text.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "kingdom/kingdom.h"
#include "screens/dev/stage.h"
#include "screens/dev/words/word.h"
#include "tests/screens/player.h"

// How words of a developer are tried: the client begins with them, and something has to be seen then.

/// All that the program tells on standard output and in its log, and what it asks of the display.
class Listener {
  public:
    Listener() {
        testing::internal::CaptureStdout();
        logs::set_sink([this](logs::Level, std::string_view line) { (heard_ += line) += '\n'; });
        device().set_refresh_rate = [this](int wanted) { return rate_ = wanted, true; };
    }
    ~Listener() {
        device().set_refresh_rate = {};
        logs::set_sink({});
        testing::internal::GetCapturedStdout();
    }
    const std::string& lines() {
        heard_ += testing::internal::GetCapturedStdout();
        testing::internal::CaptureStdout();
        return heard_;
    }
    int display_rate() const { return rate_; }

  private:
    std::string heard_;
    int rate_ = 0;
};

/// The client, begun with some words of a developer. An @ stands for a folder of its own.
struct BegunClient {
    explicit BegunClient(const std::string& words) : words(said(words)) {}

    void go_on(double by) {
        player.wait(by, by);
        if (Texture::any_loading() || Texture::any_arriving()) player.wait_for_pictures();
        frames::frame_drawn.come();  // nobody looks at the frame, but some words wait for it
        seconds += by;
    }

    const TemporaryFolder folder;
    const std::vector<std::string> words;
    Listener listener;
    dev::Stage stage{session_app()};
    double seconds = 0;  ///< since it began

    dev::Player& player = begin();
    App& app = player.app;
    GameState& game = player.game();
    MapView& map = player.screen.map_view();
    Shell& shell = player.screen.parts();

    Kingdom& land() const { return *game.kingdom; }
    const MapObject& object(const char* id) const { return *land().objects.find(id); }
    const March& march() const { return game.marches.front(); }

  private:
    std::vector<std::string> said(const std::string& text) const {
        std::vector<std::string> all = text::split(text, " ");
        std::erase(all, "");
        for (std::string& word : all)
            if (const std::size_t at = word.find('@'); at != std::string::npos)
                word.replace(at, 1, folder.path);
        return all;
    }
    /// Who plays offline has done so before.
    dev::Player& begin() {
        stage.options.save = folder.path + "/save.json";
        stage.options.paint = folder.path + "/";
        if (std::ranges::count(words, "offline=1") > 0) const Player before(stage.options.save);
        return stage.alone(words);
    }
};

/// Looks at the client, and tells what there is. Some let something happen first.
using Look = std::string (*)(BegunClient&);

inline std::string shown(bool value) { return value ? "yes" : "no"; }
inline std::string shown(const std::string& text) { return text; }
inline std::string shown(Id id) { return std::string(id.text()); }
inline std::string shown(Vec2 at) { return fmt::format("{:.0f},{:.0f}", at.x, at.y); }
template <class Number>
std::string shown(Number number) requires std::is_arithmetic_v<Number> {
    return fmt::format("{}", number);
}
template <class Kind>
std::string shown(Kind kind) requires std::is_enum_v<Kind> {
    return std::string(name_of(kind));
}
#define SEEN(...) []([[maybe_unused]] BegunClient& s) -> std::string { return shown(__VA_ARGS__); }

inline std::string lines(BegunClient& s) { return s.listener.lines(); }
inline std::string title(BegunClient& s) { return s.player.windows().title(); }

/// Words, and what is seen once the client has begun with them: a text of which one line has this form.
/// Without them, when only the scene is set, none has it: so no word passes that does nothing.
struct Try {
    const char *scene, *words, *form;
    Look look = &lines;
    double within = 5;  ///< seconds
};

/// "%d" stands for a whole number, "%.1f" for one with a decimal, "%n" for any above 0, "%w" for some text,
/// "%s" for some or none.
inline std::regex pattern(std::string_view form) {
    constexpr std::pair<std::string_view, const char*> SIGNS[] = {{"%d", R"(-?\d+)"},
                                                                  {"%.1f", R"(-?\d+\.\d)"},
                                                                  {"%.2f", R"(-?\d+\.\d\d)"},
                                                                  {"%.3f", R"(-?\d+\.\d{3})"},
                                                                  {"%n", R"([\d.]*[1-9][\d.]*)"},
                                                                  {"%w", ".+"},
                                                                  {"%s", ".*"},
                                                                  {"%%", "%"}};
    std::string all;
    while (!form.empty()) {
        const auto* const sign =
            std::ranges::find_if(SIGNS, [&](const auto& one) { return form.starts_with(one.first); });
        const bool is_sign = sign != std::end(SIGNS);
        if (is_sign)
            all += sign->second;
        else if (std::ispunct(static_cast<unsigned char>(form[0])))
            (all += '\\') += form[0];
        else
            all += form[0];
        form.remove_prefix(is_sign ? sign->first.size() : 1);
    }
    return std::regex(all);
}

/// Answers what is wrong, or nothing.
inline std::string faults_of(std::span<const Try> tries) {
    std::string faults;
    std::optional<BegunClient> client;
    const auto begin = [&](const std::string& words) {
        constexpr double LOOKS_AROUND = 1, MOST = 3;
        client.reset();
        client.emplace(words);
        while (client->seconds < LOOKS_AROUND || (!client->player.has_obeyed() && client->seconds < MOST))
            client->go_on(0.1);
    };
    const auto sees = [&](const Try& one) {
        const std::regex form = pattern(one.form);
        const std::vector<std::string> all = text::split(one.look(*client), "\n");
        return std::ranges::any_of(all, [&](const auto& line) { return std::regex_match(line, form); });
    };

    std::set<std::string> scenes;
    for (const Try& one : tries) scenes.insert(one.scene);
    for (const std::string& scene : scenes) {
        begin(scene);
        for (const Try& one : tries)
            if (one.scene == scene && sees(one))
                faults += fmt::format("\"{}\" has nothing to do after \"{}\"\n", one.words, scene);
    }
    for (const Try& one : tries) {
        begin(fmt::format("{} {}", one.scene, one.words));
        while (!sees(one) && client->seconds < one.within) client->go_on(one.within > 20 ? 0.25 : 0.1);
        if (!sees(one))
            faults += fmt::format("\"{} {}\" should bring \"{}\", but there is: {}\n", one.scene, one.words,
                                  one.form, one.look(*client).substr(0, 1000));
    }
    return faults;
}
