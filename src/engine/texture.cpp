#include "engine/texture.h"

#include <algorithm>
#include <cassert>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "base/log.h"
#include "engine/assets.h"
#include "engine/changes.h"
#include "engine/pictures.h"
#include "engine/texture_data.h"

namespace {

constexpr int LARGEST_SHARED = 512;

/// Reads pictures on a thread of its own. Both ends are used by the main thread only.
class Loader {
  public:
    struct Job {
        Texture texture;
        std::string path, bytes;  ///< one of them
        std::optional<TextureData::Ready> ready;
        std::string failure;

        void run() {
            try {
                ready = TextureData::prepare(path.empty() ? pictures::decode(bytes) : pictures::load(path));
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

    void collect() {
        if (open == 0) return;
        std::vector<std::unique_ptr<Job>> finished;
        {
            const std::lock_guard lock(mutex);
            finished.swap(done);
        }
        open -= finished.size();
        for (const auto& job : finished) job->finish();
    }

  private:
    void work() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return ends || !todo.empty(); });
            if (ends) return;
            auto job = std::move(todo.front());
            todo.pop_front();
            lock.unlock();
            job->run();
            lock.lock();
            done.push_back(std::move(job));
        }
    }

    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::unique_ptr<Job>> todo;
    std::vector<std::unique_ptr<Job>> done;
    bool ends = false;
    std::size_t open = 0;
    std::thread thread;
};

Loader& loader() {
    static Loader one;
    return one;
}

Texture start(Loader::Job job, Texture::When when) {
    job.texture = TextureData::handle(new TextureData);
    if (when == Texture::When::LATER) {
        Texture texture = job.texture;
        loader().add(std::make_unique<Loader::Job>(std::move(job)));
        return texture;
    }
    job.run();
    job.finish();
    return job.texture.state() == Texture::State::READY ? job.texture : Texture();
}

std::vector<std::shared_ptr<Sheet>>& shared_sheets() {
    static std::vector<std::shared_ptr<Sheet>> sheets;
    return sheets;
}

/// The picture with the pixels of its edge repeated around it.
Picture bordered(const Picture& picture, int width, int height) {
    Picture cell(width, height);
    for (int y = 0; y < height; ++y) {
        const int from = std::clamp(y - Sheet::BORDER, 0, picture.height() - 1);
        for (int x = 0; x < width; ++x)
            cell.at(x, y) = picture.at(std::clamp(x - Sheet::BORDER, 0, picture.width() - 1), from);
    }
    return cell;
}

constexpr int whole_borders(int length) {
    return (length + 3 * Sheet::BORDER - 1) / Sheet::BORDER * Sheet::BORDER;
}

}  // namespace

void collect_loaded_textures() { loader().collect(); }

TextureData::Ready TextureData::prepare(Picture picture) {
    Ready ready;
    const std::size_t count = static_cast<std::size_t>(picture.width()) * picture.height();
    Pixel* const pixels = picture.data();
    if (std::any_of(pixels, pixels + count, [](Pixel p) { return p.a < 255; })) {
        ready.opacity.resize(count);
        for (std::size_t i = 0; i < count; ++i) {
            Pixel& p = pixels[i];
            const auto times_alpha = [&p](std::uint8_t part) {
                return static_cast<std::uint8_t>((part * p.a + 127) / 255);
            };
            p = {times_alpha(p.r), times_alpha(p.g), times_alpha(p.b), p.a};
            ready.opacity[i] = p.a;
        }
    }
    ready.pixels = std::move(picture);
    return ready;
}

Texture TextureData::drawn(std::unique_ptr<Sheet> sheet) {
    Texture texture(new TextureData);
    TextureData& data = *texture.data;
    data.state = Texture::State::READY;
    data.width = sheet->width;
    data.height = sheet->height;
    data.sheet = std::move(sheet);
    return texture;
}

void TextureData::take(Ready ready) {
    waiting = std::move(ready.pixels);
    opacity = std::move(ready.opacity);
    width = waiting.width();
    height = waiting.height();
    state = Texture::State::READY;
    changes.pixels();
}

TextureData::Place TextureData::place(bool alone) {
    if (!sheet && !alone && std::max(width, height) <= LARGEST_SHARED) to_shared_sheet();
    if (!sheet || (alone && sheet->kind == Sheet::Kind::SHARED)) to_own_sheet();
    if (sheet->kind == Sheet::Kind::ALONE) return {sheet.get()};
    const float share = 1.0F / static_cast<float>(sheet->width);
    return {sheet.get(), static_cast<float>(cell.x + Sheet::BORDER) * share,
            static_cast<float>(cell.y + Sheet::BORDER) * share, static_cast<float>(width) * share,
            static_cast<float>(height) * share};
}

void TextureData::to_shared_sheet() {
    const int cell_width = whole_borders(width), cell_height = whole_borders(height);
    for (const auto& shared : shared_sheets())
        if (const auto found = shared->shelves.take(cell_width, cell_height)) {
            sheet = shared;
            cell = *found;
            break;
        }
    if (!sheet) {
        sheet = shared_sheets().emplace_back(
            std::make_shared<Sheet>(Sheet::Kind::SHARED, Sheet::SIDE, Sheet::SIDE));
        cell = *sheet->shelves.take(cell_width, cell_height);
    }
    const Picture pixels = bordered(waiting, cell_width, cell_height);
    sheet->write(cell.x, cell.y, cell_width, cell_height, pixels.data());
    waiting = {};
}

void TextureData::to_own_sheet() {
    auto own = std::make_shared<Sheet>(Sheet::Kind::ALONE, width, height);
    if (sheet)
        own->copy(*sheet, cell.x + Sheet::BORDER, cell.y + Sheet::BORDER);
    else
        own->write(0, 0, width, height, waiting.data());
    leave_sheet();
    sheet = std::move(own);
    waiting = {};
}

void TextureData::leave_sheet() {
    if (!sheet || sheet->kind != Sheet::Kind::SHARED) return;
    sheet->shelves.give_back(cell);
    if (sheet->shelves.empty()) std::erase(shared_sheets(), sheet);
    sheet.reset();
}

Texture::Texture(const Picture& picture) : Texture(picture.empty() ? nullptr : new TextureData) {
    if (data) data->take(TextureData::prepare(picture));
}

Texture::Texture(TextureData* held) : data(held) {
    if (data) ++data->users;
}

Texture::Texture(const Texture& other) : Texture(other.data) {}

Texture::~Texture() {
    if (data && --data->users == 0) delete data;
}

Texture Texture::load(const std::string& path, When when) {
    if (!assets::exists(path)) return {};
    return start({.path = path}, when);
}

Texture Texture::decode(std::string bytes, When when) { return start({.bytes = std::move(bytes)}, when); }

Texture::State Texture::state() const {
    if (!data) return State::ABSENT;
    if (data->state == State::LOADING) collect_loaded_textures();
    return data->state;
}

int Texture::width() const { return data ? data->width : 0; }
int Texture::height() const { return data ? data->height : 0; }

std::uint8_t Texture::opacity(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height()) return 0;
    return data->opacity.empty() ? 255 : data->opacity[static_cast<std::size_t>(y) * width() + x];
}

void Texture::update(const Picture& part, int x, int y) {
    assert(x >= 0 && y >= 0 && x + part.width() <= width() && y + part.height() <= height());
    const std::size_t count = static_cast<std::size_t>(width()) * height();
    const TextureData::Ready ready = TextureData::prepare(part);
    if (data->opacity.empty() && !ready.opacity.empty()) data->opacity.assign(count, 255);
    if (!data->opacity.empty())
        for (int row = 0; row < part.height(); ++row)
            for (int column = 0; column < part.width(); ++column)
                data->opacity[static_cast<std::size_t>(y + row) * width() + x + column] =
                    part.at(column, row).a;

    if (!data->waiting.empty()) {
        for (int row = 0; row < part.height(); ++row)
            std::copy_n(&ready.pixels.at(0, row), part.width(), &data->waiting.at(x, y + row));
    } else {
        data->place(true).sheet->write(x, y, part.width(), part.height(), ready.pixels.data());
    }
    changes.pixels();
}
