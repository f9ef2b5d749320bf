#include "engine/drawing/texture_loader.h"

#include <SDL.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "base/clock.h"
#include "base/log.h"
#include "base/profile.h"
#include "engine/drawing/texture_data.h"

namespace {

/// Seconds of a frame for bringing pictures to the graphics chip.
constexpr double PLACING = 0.002;

/// The thread that reads. Only the main thread gives it work and takes the results.
class Loader {
  public:
    struct Job {
        Texture texture;
        std::string path, bytes;  ///< one of them
        double detail = 1;
        std::optional<TextureData::Ready> ready;
        std::string failure;

        void run() {
            try {
                ready = path.empty() ? TextureData::read(bytes, detail) : TextureData::load(path, detail);
            } catch (const std::exception& error) {
                failure = error.what();
            }
        }

        void finish() {
            if (ready) {
                TextureData::of(texture)->take(std::move(*ready));
            } else {
                logs::warning("{}", failure);
                TextureData::of(texture)->state = Texture::State::ABSENT;
            }
        }
    };

    ~Loader() {
        {
            const std::lock_guard lock(mutex_);
            ends_ = true;
        }
        wake_.notify_all();
        if (thread_.joinable()) thread_.join();
    }

    void add(std::unique_ptr<Job> job) {
        if (!thread_.joinable()) thread_ = std::thread([this] { work(); });
        {
            const std::lock_guard lock(mutex_);
            todo_.push_back(std::move(job));
        }
        ++open_;
        wake_.notify_one();
    }

    void hand_over() {
        if (open_ == 0) return;
        std::vector<std::unique_ptr<Job>> finished;
        {
            const std::lock_guard lock(mutex_);
            finished.swap(done_);
        }
        open_ -= finished.size();
        for (const auto& job : finished) {
            job->finish();
            if (job->ready) on_the_way_.push_back(job->texture);
        }
    }

    /// A frame that brought all of them to the graphics chip would stand still for a moment.
    void place_some() {
        const double until = clocks::steady() + PLACING;
        while (!on_the_way_.empty()) {
            TextureData& next = *TextureData::of(on_the_way_.front());
            const bool is_needed = next.users > 1;  // the player may have left it behind meanwhile
            if (is_needed && !next.arrive(until)) break;
            on_the_way_.pop_front();
            if (clocks::steady() >= until) break;
        }
    }

    void finish(const Texture& texture) {
        TextureData& data = *TextureData::of(texture);
        if (!data.is_packed()) read_now(texture);
        if (data.is_packed()) data.arrive();
    }

    bool busy() const { return open_ > 0; }
    bool places() const { return !on_the_way_.empty(); }

  private:
    void read_now(const Texture& texture) {
        std::unique_lock lock(mutex_);
        const auto waiting = std::find_if(todo_.begin(), todo_.end(),
                                          [&](const auto& job) { return job->texture == texture; });
        if (waiting != todo_.end()) {
            // It would only come after all that was asked for before it.
            const auto job = std::move(*waiting);
            todo_.erase(waiting);
            lock.unlock();
            --open_;
            job->run();
            job->finish();
            return;
        }
        read_.wait(lock, [&] {
            return std::any_of(done_.begin(), done_.end(),
                               [&](const auto& job) { return job->texture == texture; });
        });
        lock.unlock();
        hand_over();
    }

    void work() {
        std::unique_lock lock(mutex_);
        while (true) {
            wake_.wait(lock, [this] { return ends_ || !todo_.empty(); });
            if (ends_) break;
            auto job = std::move(todo_.front());
            todo_.pop_front();
            lock.unlock();
            job->run();
            lock.lock();
            done_.push_back(std::move(job));
            read_.notify_all();
        }
        SDL_TLSCleanup();  // what the picture library keeps for each thread
    }

    std::mutex mutex_;
    std::condition_variable wake_, read_;
    std::deque<std::unique_ptr<Job>> todo_;
    std::vector<std::unique_ptr<Job>> done_;
    bool ends_ = false;
    std::size_t open_ = 0;
    std::deque<Texture> on_the_way_;  ///< read, but not yet on the graphics chip
    std::thread thread_;
};

Loader& loader() {
    static Loader one;
    return one;
}

Texture start(Loader::Job job, Texture::When when) {
    job.texture = TextureData::handle(new TextureData);
    TextureData::of(job.texture)->asset = job.path;
    TextureData::of(job.texture)->detail = job.detail;
    if (when == Texture::When::LATER) {
        Texture texture = job.texture;
        loader().add(std::make_unique<Loader::Job>(std::move(job)));
        return texture;
    }
    job.run();
    job.finish();
    if (TextureData::of(job.texture)->is_packed()) TextureData::of(job.texture)->arrive();
    return job.texture.state() == Texture::State::READY ? job.texture : Texture();
}

}  // namespace

Texture texture_loader::load(std::string path, Texture::When when, double detail) {
    return start({.path = std::move(path), .detail = detail}, when);
}

Texture texture_loader::decode(std::string bytes, Texture::When when) {
    return start({.bytes = std::move(bytes)}, when);
}

void texture_loader::hand_over() { loader().hand_over(); }

void texture_loader::collect() {
    const double start = clocks::steady();
    loader().hand_over();
    loader().place_some();
    profile::add("pictures", start);
}

void texture_loader::finish(const Texture& texture) { loader().finish(texture); }
bool texture_loader::busy() { return loader().busy(); }
bool texture_loader::places() { return loader().places(); }
