/*
 * Mixes two music players and a few short effects into stereo float samples, which the device's
 * callback pulls from `mix`. Music is MP3, read in the background and decoded while it plays;
 * effects are WAV, converted to the mixing format once, when they load. The game's threads and the
 * device's meet at one mutex: the calls that change what sounds hold it, and so does `mix` while
 * it adds up players and voices and sends the sum through the limiter.
 */
#include "engine/audio.h"

#include <SDL.h>
#include <mpg123.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <mutex>

#include "base/log.h"
#include "engine/assets.h"

namespace {

// For amplitudes, not power: 0 dB gives 1, -20 dB gives 0.1.
float factor(double db) { return static_cast<float>(std::pow(10, db / 20)); }

/// Adds sound to a mix while its volume glides from one value to another, which would click if it jumped.
void add(std::span<float> mix, std::span<const float> sound, float from, float to) {
    const std::size_t count = std::min(mix.size(), sound.size());
    // The glide spans the mix, even if the sound ends sooner. It stops one step short of `to`,
    // where the next mix begins: from 0 to 1 over four samples the factors are 0, 0.25, 0.5 and
    // 0.75.
    const float step = (to - from) / static_cast<float>(mix.size());
    for (std::size_t i = 0; i < count; ++i) mix[i] += sound[i] * (from + step * static_cast<float>(i));
}

/// Keeps a mix that is too loud within what the device can play: all of it becomes quieter, at once, and
/// grows again little by little. Waves that are merely cut off crack.
class Limiter {
  public:
    // One peak, taken over both channels, sets the goal for the whole mix, so that left and right
    // keep their balance.
    void apply(std::span<float> mix) {
        constexpr float CEILING = 0.98F;
        constexpr float DUCK = 128, GROWS_BY = 1.0F / Audio::RATE;  // counted in pairs of samples
        float peak = 0;
        for (const float sample : mix) peak = std::max(peak, std::abs(sample));
        const float allowed = peak > CEILING ? CEILING / peak : 1;
        for (std::size_t i = 0; i + 1 < mix.size(); i += 2) {
            // With a peak of 1.96, `allowed` is 0.5, and the volume falls from 1 to it in 128
            // equal steps, one for each pair. Growing back from 0.5 to 1 takes 22050 pairs, half a
            // second. `max` and `min` stop both ways exactly at the goal.
            volume_ = volume_ > allowed ? std::max(allowed, volume_ - (1 - allowed) / DUCK)
                                        : std::min(allowed, volume_ + GROWS_BY);
            mix[i] = bent(mix[i] * volume_);
            mix[i + 1] = bent(mix[i + 1] * volume_);
        }
    }

  private:
    /// What is still too loud while the volume goes down.
    static float bent(float sample) {
        // Up to 0.8 a sample stays as it is; beyond that the curve flattens towards 1, and 1.0
        // becomes about 0.95. Both parts meet with the same slope, so there is no kink to hear.
        constexpr float STRAIGHT = 0.8F, REST = 1 - STRAIGHT;
        const float over = std::abs(sample) - STRAIGHT;
        return over <= 0 ? sample : std::copysign(STRAIGHT + REST * std::tanh(over / REST), sample);
    }

    float volume_ = 1;
};

/// An MP3 file in memory that is decoded piece by piece.
class Stream {
  public:
    // The reader and the output format must be set before the handle is opened. The first step
    // that fails leaves `good_` false, and `read_stream` then drops the object. The scan goes
    // through the whole file, which is one more reason to do this away from the device's thread.
    explicit Stream(std::string file) : bytes_(std::move(file)), decoder_(mpg123_new(nullptr, nullptr)) {
        if (!decoder_) return;
        mpg123_param(decoder_, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_GAPLESS | MPG123_FORCE_FLOAT, 0);
        // Rules out all formats, so that the one allowed next, that of the mix, is what comes out.
        mpg123_format_none(decoder_);
        mpg123_format(decoder_, Audio::RATE, MPG123_STEREO, MPG123_ENC_FLOAT_32);
        mpg123_replace_reader_handle(decoder_, &Stream::read, &Stream::seek, nullptr);
        long rate = 0;
        int channels = 0, encoding = 0;
        good_ = mpg123_open_handle(decoder_, this) == MPG123_OK &&
                mpg123_getformat(decoder_, &rate, &channels, &encoding) == MPG123_OK &&
                mpg123_scan(decoder_) == MPG123_OK;
    }
    // The decoder keeps this object's address as its reader handle, so the object must stay where
    // it is.
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    ~Stream() { mpg123_delete(decoder_); }

    explicit operator bool() const { return good_; }
    void rewind() { mpg123_seek(decoder_, 0, SEEK_SET); }

    /// Fills the span, from the start again where the music ends.
    void fill(std::span<float> samples) {
        auto* at = reinterpret_cast<unsigned char*>(samples.data());
        std::size_t left = samples.size_bytes();
        // `began` says that nothing has come since the last rewind. A read that ends without
        // samples right after a rewind leaves the loop, which would otherwise go round forever on
        // a file without sound.
        for (bool began = false; left > 0;) {
            std::size_t done = 0;
            const int state = mpg123_read(decoder_, at, left, &done);
            at += done;
            left -= done;
            if (done > 0) began = false;
            if (state == MPG123_OK || state == MPG123_NEW_FORMAT) continue;
            if (began) break;  // nothing comes even from the start
            rewind();
            began = true;
        }
        // Zero bytes are silence in floats too; usually nothing is left to fill.
        std::fill_n(at, left, static_cast<unsigned char>(0));
    }

  private:
    static ssize_t read(void* handle, void* to, std::size_t size) {
        Stream& stream = *static_cast<Stream*>(handle);
        // At the end this gives 0 bytes, which the decoder takes as the end of the file.
        const std::size_t count = std::min(size, stream.bytes_.size() - stream.place_);
        std::memcpy(to, stream.bytes_.data() + stream.place_, count);
        stream.place_ += count;
        return static_cast<ssize_t>(count);
    }
    static off_t seek(void* handle, off_t by, int whence) {
        Stream& stream = *static_cast<Stream*>(handle);
        const auto size = static_cast<off_t>(stream.bytes_.size());
        const off_t from = whence == SEEK_SET   ? 0
                           : whence == SEEK_CUR ? static_cast<off_t>(stream.place_)
                                                : size;
        // Refusing places outside the file keeps `place_` at most at its size, so that the
        // subtraction in `read` can't wrap around.
        if (from + by < 0 || from + by > size) return -1;
        stream.place_ = static_cast<std::size_t>(from + by);
        return from + by;
    }

    std::string bytes_;
    std::size_t place_ = 0;
    mpg123_handle* decoder_;
    bool good_ = false;
};

/// Null when it can't be played.
std::unique_ptr<Stream> read_stream(const std::string& path) {
    auto bytes = assets::read(path);
    auto stream = bytes ? std::make_unique<Stream>(std::move(*bytes)) : nullptr;
    if (stream && *stream) return stream;
    logs::warning("{}: no music", path);
    return nullptr;
}

/// Guards what the device's own thread reads.
std::mutex& sounding() {
    // One for the whole process, since a Music doesn't know which Audio it belongs to.
    static std::mutex mutex;
    return mutex;
}

}  // namespace

struct Audio::Music::Parts {
    std::unique_ptr<Stream> stream;
    std::future<std::unique_ptr<Stream>> coming;  ///< a file is read for longer than a frame may take
    bool plays = false;
    // `heard_volume` is where the last mix ended; the next one glides from there to `volume`.
    float volume = 1, heard_volume = 1;
    std::vector<float> samples;

    /// Nobody hears a gap that is `waited` for instead.
    void add_to(std::span<float> mix, bool waited) {
        constexpr auto AT_ONCE = std::chrono::seconds(0);
        // `get` empties the future, so each loaded file is taken over once. Until it is ready the
        // player adds nothing, but `plays` stays set and the music starts by itself. If the file
        // couldn't be decoded, the stream is null and the player stays silent.
        if (coming.valid() && (waited || coming.wait_for(AT_ONCE) == std::future_status::ready))
            stream = coming.get();
        if (!plays || !stream) return;
        samples.resize(mix.size());
        stream->fill(samples);
        add(mix, samples, heard_volume, volume);
        heard_volume = volume;
    }
};

Audio::Music::Music() : parts_(std::make_unique<Parts>()) {}
Audio::Music::~Music() = default;

// True means that the file is there; whether it can be decoded turns out later. A player that is
// playing goes on with the new file when it has arrived.
bool Audio::Music::load(const std::string& path) {
    if (!assets::exists(path)) return false;
    auto coming = std::async(std::launch::async, [path] { return read_stream(path); });
    // `former` and `coming` are declared before the lock, so they are destroyed after it is
    // released. The future of an earlier load waits for its thread when it goes, and under the
    // lock that would hold up the sound.
    std::unique_ptr<Stream> former;
    const std::lock_guard lock(sounding());
    parts_->stream.swap(former);
    std::swap(parts_->coming, coming);
    return true;
}

void Audio::Music::play() {
    const std::lock_guard lock(sounding());
    // A file that is still being read counts as well.
    parts_->plays = parts_->stream || parts_->coming.valid();
}

void Audio::Music::stop() {
    const std::lock_guard lock(sounding());
    parts_->plays = false;
    if (parts_->stream) parts_->stream->rewind();
}

bool Audio::Music::playing() const { return parts_->plays; }

void Audio::Music::set_volume(double db) {
    const std::lock_guard lock(sounding());
    parts_->volume = factor(db);
    // What is silent needs no glide: the next `play` starts at the new volume instead of sliding
    // in from the old one.
    if (!parts_->plays) parts_->heard_volume = parts_->volume;
}

Audio::Effect Audio::Effect::load(const std::string& path) {
    Effect effect;
    const auto bytes = assets::read(path);
    if (!bytes) return effect;
    SDL_AudioSpec spec{};
    Uint8* data = nullptr;
    Uint32 size = 0;
    SDL_AudioCVT convert{};
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), static_cast<int>(bytes->size())), 1, &spec, &data,
                        &size) ||
        SDL_BuildAudioCVT(&convert, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 2, RATE) < 0) {
        logs::warning("{}: {}", path, SDL_GetError());
        SDL_FreeWAV(data);
        return effect;
    }
    // SDL converts in place, so the buffer needs room for the largest stage, `len_mult` times the
    // input. The 1 makes up for the division rounding down.
    std::vector<float> samples(size * static_cast<std::size_t>(convert.len_mult) / sizeof(float) + 1);
    std::memcpy(samples.data(), data, size);
    SDL_FreeWAV(data);
    convert.buf = reinterpret_cast<Uint8*>(samples.data());
    convert.len = static_cast<int>(size);
    SDL_ConvertAudio(&convert);
    // `len_cvt` counts the bytes that really came out, often fewer than there was room for.
    samples.resize(static_cast<std::size_t>(convert.len_cvt) / sizeof(float));
    effect.samples_ = std::make_shared<const std::vector<float>>(std::move(samples));
    return effect;
}

// Free while `samples` is null. `place` counts single floats, not pairs.
struct Audio::Voice {
    std::shared_ptr<const std::vector<float>> samples;
    std::size_t place = 0;
    float volume = 1;
};

struct Audio::Parts {
    std::array<Voice, EFFECTS> voices;
    Limiter limiter;
    SDL_AudioDeviceID device = 0;
};

Audio::Audio(Output output) : parts_(std::make_unique<Parts>()) {
    // Static, so that it runs once however many Audio objects there are.
    static const int ready = mpg123_init();
    static_cast<void>(ready);
    // The device number stays 0, by which `mix` knows to wait for music that is still loading.
    if (output == Output::NONE) return;
    // The dummy driver lets time pass in silence, so that nothing above has to know that there is no device.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        logs::warning("no sound: {}", SDL_GetError());
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* audio, Uint8* to, int size) {
        static_cast<Audio*>(audio)->mix(
            {reinterpret_cast<float*>(to), static_cast<std::size_t>(size) / sizeof(float)});
    };
    // No changes are allowed, so SDL converts for the hardware itself and the callback gets the
    // format wanted here.
    parts_->device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (parts_->device == 0) logs::warning("no sound: {}", SDL_GetError());
    // A device opens paused, so the callback can't run before its number is stored.
    SDL_PauseAudioDevice(parts_->device, 0);
}

// Closing ends the callback before the players and voices that it reads are gone.
Audio::~Audio() {
    if (parts_->device) SDL_CloseAudioDevice(parts_->device);
}

// The voice shares the samples, so the caller may drop the Effect while it sounds.
bool Audio::play(const Effect& effect, double db) {
    if (!effect) return false;
    const std::lock_guard lock(sounding());
    const auto free = std::find_if(parts_->voices.begin(), parts_->voices.end(),
                                   [](const Voice& voice) { return voice.samples == nullptr; });
    if (free == parts_->voices.end()) return false;
    *free = {effect.samples_, 0, factor(db)};
    return true;
}

void Audio::mix(std::span<float> samples) {
    std::fill(samples.begin(), samples.end(), 0.0f);
    const std::lock_guard lock(sounding());
    for (Music& player : players_) player.parts_->add_to(samples, parts_->device == 0);
    for (Voice& voice : parts_->voices) {
        if (!voice.samples) continue;
        add(samples, std::span(*voice.samples).subspan(voice.place), voice.volume, voice.volume);
        voice.place += samples.size();
        // A finished voice is freed here, so `place` is within the samples whenever `subspan` uses
        // it.
        if (voice.place >= voice.samples->size()) voice = {};
    }
    parts_->limiter.apply(samples);
}
