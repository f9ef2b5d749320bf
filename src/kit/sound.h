#pragma once

#include <array>
#include <string>
#include <unordered_map>

#include "engine/animation.h"
#include "engine/audio.h"
#include "engine/controls.h"

/// Music by theme, effects by name, a click for every button, and the player's choice to hear none of it.
/// There is one for the whole client.
class Sound {
  public:
    /// Also gives a click to every button that comes onto a layer from now on.
    Sound(Audio& audio, Controls& controls);
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    /// `assets/audio/<name>.wav`. When too many sound already, or the same one has just begun, it is left
    /// out.
    void play(const std::string& name, double db = 0);
    /// When an effect last began, heard or not, in seconds of `frames::now`.
    double played_at(const std::string& name) const;
    static constexpr double NEVER = -1e9;

    /// "city", "map", "war" or "battle": `assets/audio/music_<name>.mp3`, into which the former music fades.
    void set_theme(const std::string& name);
    const std::string& theme() const { return current_theme_; }

    void set_muted(bool on);
    bool muted() const { return is_muted_; }
    void set_music_off(bool on);
    bool music_off() const { return is_music_off_; }

    /// Writes every effect but clicks to the log, for scripted sessions.
    bool logs_effects = false;

  private:
    void store();
    void play_music();
    void set_volume(int which, double db);

    Audio& audio_;
    bool is_muted_ = false, is_music_off_ = false;

    std::string current_theme_ = "city";
    int player_ = 0;                   ///< the one that has the theme
    std::array<double, 2> volumes_{};  ///< of both, in dB
    Animation fade_;

    std::unordered_map<std::string, Audio::Effect> effects_;  ///< missing ones too
    std::unordered_map<std::string, double> times_;
    Connection button_pressed_;
};
