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
            const std::lock_guard lock(mutex);
            ends = true;
        }
        wake.notify_all();
        if (thread.joinable()) thread.join();
    }

    void add(std::unique_ptr<Job> job) {
        if (!thread.joinable()) thread = std::thread([this] { work(); });
        {
            const std::lock_guard lock(mutex);
            todo.push_back(std::move(job));
        }
        ++open;
        wake.notify_one();
    }

    void hand_over() {
        if (open == 0) return;
        std::vector<std::unique_ptr<Job>> finished;
        {
            const std::lock_guard lock(mutex);
            finished.swap(done);
        }
        open -= finished.size();
        for (const auto& job : finished) {
            job->finish();
            if (job->ready) on_the_way.push_back(job->texture);
        }
    }

    /// A frame that brought all of them to the graphics chip would stand still for a moment.
    void place_some() {
        const double until = clocks::steady() + PLACING;
        while (!on_the_way.empty()) {
            if (!TextureData::of(on_the_way.front())->arrive(until)) break;
            on_the_way.pop_front();
            if (clocks::steady() >= until) break;
        }
    }

    void finish(const Texture& texture) {
        TextureData& data = *TextureData::of(texture);
        if (!data.is_packed()) read_now(texture);
        if (data.is_packed()) data.arrive();
    }

    bool busy() const { return open > 0; }
    bool places() const { return !on_the_way.empty(); }

  private:
    void read_now(const Texture& texture) {
        std::unique_lock lock(mutex);
        const auto waiting =
            std::find_if(todo.begin(), todo.end(), [&](const auto& job) { return job->texture == texture; });
        if (waiting != todo.end()) {
            // It would only come after all that was asked for before it.
            const auto job = std::move(*waiting);
            todo.erase(waiting);
            lock.unlock();
            --open;
            job->run();
            job->finish();
            return;
        }
        read.wait(lock, [&] {
            return std::any_of(done.begin(), done.end(),
                               [&](const auto& job) { return job->texture == texture; });
        });
        lock.unlock();
        hand_over();
    }

    void work() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return ends || !todo.empty(); });
            if (ends) break;
            auto job = std::move(todo.front());
            todo.pop_front();
            lock.unlock();
            job->run();
            lock.lock();
            done.push_back(std::move(job));
            read.notify_all();
        }
        SDL_TLSCleanup();  // what the picture library keeps for each thread
    }

    std::mutex mutex;
    std::condition_variable wake, read;
    std::deque<std::unique_ptr<Job>> todo;
    std::vector<std::unique_ptr<Job>> done;
    bool ends = false;
    std::size_t open = 0;
    std::deque<Texture> on_the_way;  ///< read, but not yet on the graphics chip
    std::thread thread;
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
