#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

/// Plays music and short effects. Volumes are in dB, 0 being as recorded. Without a sound device all goes its
/// way in silence.
class Audio {
  public:
    static constexpr int EFFECTS = 6;  ///< that sound at once
    static constexpr int RATE = 44100;

    enum class Output { DEVICE, NONE };

    explicit Audio(Output output = Output::DEVICE);
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;
    ~Audio();

    /// A short sound in memory. Copies share it.
    class Effect {
      public:
        Effect() = default;
        /// From a WAV asset; absent when there is none, or a broken one, which is logged.
        static Effect load(const std::string& path);
        explicit operator bool() const { return samples_ != nullptr; }

      private:
        friend class Audio;
        std::shared_ptr<const std::vector<float>> samples_;
    };

    /// Gives the effect to a free player; false when all are busy.
    bool play(const Effect& effect, double db = 0);

    /// A player of music that repeats without a seam.
    class Music {
      public:
        Music();
        ~Music();

        /// From an MP3 asset, from its start; false when there is none, and the former one stays.
        bool load(const std::string& path);
        void play();
        /// The next `play` begins at the start.
        void stop();
        bool playing() const;
        void set_volume(double db);

      private:
        friend class Audio;
        struct Parts;
        std::unique_ptr<Parts> parts_;
    };

    /// The two players between which music fades.
    Music& music(int which) { return players_[static_cast<std::size_t>(which)]; }

    /// The next samples, left and right in turn, as the device would hear them.
    void mix(std::span<float> samples);

  private:
    struct Voice;
    struct Parts;
    std::array<Music, 2> players_;
    std::unique_ptr<Parts> parts_;
};
