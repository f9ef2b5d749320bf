#include "kit/sound.h"

#include "base/log.h"
#include "engine/button.h"
#include "engine/frames.h"
#include "kit/settings.h"

namespace {

constexpr double MUSIC = -9, ENTERING = -40, SILENT = -60, CLICK = -8;
constexpr double FADE_SECONDS = 1.5;
/// Of one effect: several at once would only be louder.
constexpr double LEAST_PAUSE = 0.1;

std::string music_path(const std::string& theme) { return "assets/audio/music_" + theme + ".mp3"; }

}  // namespace

Sound::Sound(Audio& audio, Controls& controls) : audio(audio) {
    const SettingsFile file = settings::load();
    is_muted = settings::MUTED.in(file);
    is_music_off = settings::MUSIC_OFF.in(file);

    set_volume(player, MUSIC);
    set_volume(1 - player, SILENT);
    audio.music(player).load(music_path(current_theme));
    play_music();

    button_pressed = controls.button_pressed.connect([this](Button&) { play("click", CLICK); });
}

void Sound::play(const std::string& name, double db) {
    if (frames::now() - played_at(name) < LEAST_PAUSE) return;
    times[name] = frames::now();
    if (logs_effects && name != "click") logs::info("SOUND {}", name);
    if (is_muted) return;
    const auto known = effects.find(name);
    const auto& effect =
        known != effects.end()
            ? known->second
            : effects.emplace(name, Audio::Effect::load("assets/audio/" + name + ".wav")).first->second;
    audio.play(effect, db);
}

double Sound::played_at(const std::string& name) const {
    const auto found = times.find(name);
    return found == times.end() ? NEVER : found->second;
}

void Sound::set_theme(const std::string& name) {
    if (name == current_theme) return;
    current_theme = name;
    const int next = 1 - player;
    if (!audio.music(next).load(music_path(name))) return;

    // What still fades ends here: its end would stop the player that now gets the theme.
    const int former = std::exchange(player, next);
    set_volume(player, ENTERING);
    play_music();
    fade = Animation()
               .change(ENTERING, MUSIC, FADE_SECONDS, [this](double db) { set_volume(player, db); })
               .beside(volumes[static_cast<std::size_t>(former)], SILENT, FADE_SECONDS,
                       [this, former](double db) { set_volume(former, db); })
               .call([this, former] { audio.music(former).stop(); });
    fade.start();
}

void Sound::set_muted(bool on) {
    is_muted = on;
    store();
}

void Sound::set_music_off(bool on) {
    is_music_off = on;
    store();
}

void Sound::store() {
    settings::change([this](SettingsFile& file) {
        settings::MUTED.put(file, is_muted);
        settings::MUSIC_OFF.put(file, is_music_off);
    });
    play_music();
}

void Sound::play_music() {
    if (is_muted || is_music_off) {
        for (const int each : {0, 1}) audio.music(each).stop();
    } else if (!audio.music(player).playing()) {
        audio.music(player).play();
    }
}

void Sound::set_volume(int which, double db) {
    volumes[static_cast<std::size_t>(which)] = db;
    audio.music(which).set_volume(db);
}
