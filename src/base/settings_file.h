#pragma once

#include <string>
#include <string_view>
#include <vector>

/// A small settings file of sections with typed keys:
///
///     [video]
///     quality="auto"
///     sharp=false
///
/// Several owners share such a file. Each reads it, sets its own keys and saves it at once; sections, keys
/// and comments of others stay as they are. A key that is missing or holds another type yields the default.
class SettingsFile {
  public:
    /// A missing file is an empty one, and so is one that cannot be read; `readable` tells them apart.
    explicit SettingsFile(std::string path);

    bool readable() const { return intact_; }

    bool has(std::string_view section, std::string_view key) const;
    bool flag(std::string_view section, std::string_view key, bool fallback) const;
    long long whole(std::string_view section, std::string_view key, long long fallback) const;
    double real(std::string_view section, std::string_view key, double fallback) const;
    std::string text(std::string_view section, std::string_view key, std::string_view fallback = "") const;

    void set_flag(std::string_view section, std::string_view key, bool value);
    void set_whole(std::string_view section, std::string_view key, long long value);
    void set_real(std::string_view section, std::string_view key, double value);
    void set_text(std::string_view section, std::string_view key, std::string_view value);
    void remove(std::string_view section, std::string_view key);

    /// Replaces the file as a whole, for this user's eyes only. An unreadable one is first set aside as
    /// "<path>.bad". Throws `files::Error`.
    void save();

  private:
    struct Line {
        std::string whole, section, key, value;
    };

    std::vector<Line>::const_iterator find(std::string_view section, std::string_view key) const;
    std::string_view value_of(std::string_view section, std::string_view key) const;
    void set(std::string_view section, std::string_view key, const std::string& value);

    std::string path_;
    std::vector<Line> lines_;
    bool intact_ = true;
};
