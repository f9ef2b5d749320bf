/*
 * Plays effects by name and one theme of music over two music players. `player_` is the index of
 * the one that has the theme, and `1 - player_` is the other, which loads the next theme. The last
 * volume of each is remembered, so that a fade can start from it. Both switches are stored first,
 * and then the players are brought into line with them.
 */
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

Sound::Sound(Audio& audio, Controls& controls) : audio_(audio) {
    // The switches have to be read before `play_music` below, which decides by them.
    const SettingsFile file = settings::load();
    is_muted_ = settings::MUTED.in(file);
    is_music_off_ = settings::MUSIC_OFF.in(file);

    set_volume(player_, MUSIC);
    set_volume(1 - player_, SILENT);
    audio.music(player_).load(music_path(current_theme_));
    play_music();

    button_pressed_ = controls.button_pressed.connect([this](Button&) { play("click", CLICK); });
}

void Sound::play(const std::string& name, double db) {
    // An effect that never played counts as begun at NEVER, so far back that it passes here.
    if (frames::now() - played_at(name) < LEAST_PAUSE) return;
    // Noted before the check for muting, so the least pause also holds for effects that nobody
    // hears.
    times_[name] = frames::now();
    if (logs_effects && name != "click") logs::info("SOUND {}", name);
    if (is_muted_) return;
    const auto known = effects_.find(name);
    // Loaded when first heard and then kept. The reference stays good when more effects are added,
    // as an unordered_map does not move its elements.
    const auto& effect =
        known != effects_.end()
            ? known->second
            : effects_.emplace(name, Audio::Effect::load("assets/audio/" + name + ".wav")).first->second;
    audio_.play(effect, db);
}

double Sound::played_at(const std::string& name) const {
    const auto found = times_.find(name);
    return found == times_.end() ? NEVER : found->second;
}

void Sound::set_theme(const std::string& name) {
    if (name == current_theme_) return;
    current_theme_ = name;
    const int next = 1 - player_;
    // When loading fails, the former music plays on. The new name is already noted by then, so
    // asking for it again returns at the top.
    if (!audio_.music(next).load(music_path(name))) return;

    // What still fades ends here: its end would stop the player that now gets the theme.
    const int former = std::exchange(player_, next);
    set_volume(player_, ENTERING);
    play_music();
    // The former player fades from its present volume, not from MUSIC: after a quick second change
    // it may not have got that far. It is stopped once the fade is over.
    fade_ = Animation()
                .change(ENTERING, MUSIC, FADE_SECONDS, [this](double db) { set_volume(player_, db); })
                .beside(volumes_[static_cast<std::size_t>(former)], SILENT, FADE_SECONDS,
                        [this, former](double db) { set_volume(former, db); })
                .call([this, former] { audio_.music(former).stop(); });
    fade_.start();
}

void Sound::set_muted(bool on) {
    is_muted_ = on;
    store();
}

void Sound::set_music_off(bool on) {
    is_music_off_ = on;
    store();
}

void Sound::store() {
    settings::change([this](SettingsFile& file) {
        settings::MUTED.put(file, is_muted_);
        settings::MUSIC_OFF.put(file, is_music_off_);
    });
    // Runs even when the file could not be written, since the switches in memory hold anyway.
    play_music();
}

void Sound::play_music() {
    if (is_muted_ || is_music_off_) {
        // Both are stopped, because one may still be fading out.
        for (const int each : {0, 1}) audio_.music(each).stop();
    } else if (!audio_.music(player_).playing()) {
        audio_.music(player_).play();
    }
}

// Volumes are set through here, so that `volumes_` agrees with the players.
void Sound::set_volume(int which, double db) {
    volumes_[static_cast<std::size_t>(which)] = db;
    audio_.music(which).set_volume(db);
}
