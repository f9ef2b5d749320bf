#include "backend/keys.h"

#include <optional>
#include <string_view>
#include <vector>

#include "base/digest.h"
#include "base/files.h"
#include "base/text.h"

namespace {

const std::string HTTP = "HTTP_KEY=", SESSION = "SESSION_KEY=", PAINT_URL = "DALVORN_PAINT_URL=";
/// Above the address that we keep up to date. Of several, whoever reads the file takes the last.
const std::string OURS =
    "# The next line is written anew at each start. One of your own, further down, counts instead.";

/// The file's lines, which begin with a name and "=".
class Lines {
  public:
    explicit Lines(const std::string& folder) : path_(folder + "/keys.env") {
        for (std::string& line : text::split(files::read_if_exists(path_).value_or(""), "\n"))
            if (!line.empty()) lines_.push_back(std::move(line));
    }

    std::optional<std::string> value(const std::string& name) const {
        std::optional<std::string> last;
        for (const std::string& line : lines_)
            if (line.starts_with(name)) last = line.substr(name.size());
        return last;
    }

    void set(const std::string& name, const std::string& value) {
        std::erase_if(lines_, [&](const std::string& line) { return line.starts_with(name); });
        lines_.push_back(name + value);
        write();
    }

    void set_paint_address(const std::string& address) {
        const auto is_ours = [this](std::size_t i) {
            const std::string& line = lines_[i];
            // Older versions wrote only this machine's address, and no line above it.
            return line == OURS || line.starts_with(PAINT_URL + "http://127.0.0.1:") ||
                   (i > 0 && lines_[i - 1] == OURS && line.starts_with(PAINT_URL));
        };
        std::vector kept{OURS, PAINT_URL + address};
        for (std::size_t i = 0; i < lines_.size(); ++i)
            if (!is_ours(i)) kept.push_back(lines_[i]);
        if (kept == lines_) return;
        lines_ = std::move(kept);
        write();
    }

  private:
    void write() const { files::replace(path_, text::join(lines_, "\n") + "\n", files::Access::owner); }

    std::string path_;
    std::vector<std::string> lines_;
};

}  // namespace

Keys Keys::of_folder(const std::string& folder, const std::string& paint_address) {
    Lines lines(folder);
    const auto kept_or_new = [&](const std::string& name, std::size_t bytes) {
        std::string key = lines.value(name).value_or("");
        if (key.empty()) lines.set(name, key = digest::hex(digest::random_bytes(bytes)));
        return key;
    };
    Keys keys;
    keys.http = kept_or_new(HTTP, 24);
    keys.session = kept_or_new(SESSION, 32);
    if (!paint_address.empty()) lines.set_paint_address(paint_address);
    return keys;
}
