#include "backend/keys.h"

#include <optional>
#include <string_view>
#include <vector>

#include "base/digest.h"
#include "base/files.h"
#include "base/text.h"

namespace {

const std::string HTTP = "HTTP_KEY=", SESSION = "SESSION_KEY=", PAINT_URL = "DALVORN_PAINT_URL=";
const std::string THIS_MACHINE = "http://127.0.0.1:";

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
        files::replace(path_, text::join(lines_, "\n") + "\n", files::Access::owner);
    }

  private:
    std::string path_;
    std::vector<std::string> lines_;
};

}  // namespace

Keys Keys::of_folder(const std::string& folder) {
    Lines lines(folder);
    const auto kept_or_new = [&](const std::string& name, std::size_t bytes) {
        std::string key = lines.value(name).value_or("");
        if (key.empty()) lines.set(name, key = digest::hex(digest::random_bytes(bytes)));
        return key;
    };
    Keys keys;
    keys.http = kept_or_new(HTTP, 24);
    keys.session = kept_or_new(SESSION, 32);
    return keys;
}

void Keys::tell_paint_address(const std::string& folder, int port) {
    Lines lines(folder);
    const auto told = lines.value(PAINT_URL);
    const std::string address = THIS_MACHINE + std::to_string(port) + "/paint";
    if (told != address && (!told || told->starts_with(THIS_MACHINE))) lines.set(PAINT_URL, address);
}
