#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/files.h"
#include "base/ordered_map.h"
#include "base/record.h"
#include "wire/workers.h"

/// Brings the painted ground of a kingdom from a server to this device and keeps it there, each set in a
/// folder of its own. What lies there is whole and right; whatever line, server or disk do, it goes on by
/// itself until all that is wanted has come.
class PaintCache {
  public:
    struct Rules {
        std::string folder;             ///< of all sets, with a "/" at its end
        std::size_t most = 150u << 20;  ///< bytes that a set may take
        double pause = 2;               ///< seconds after a failure; each time twice as long,
        double longest_pause = 60;      ///< up to this
        double stall = 20;              ///< seconds in which something has to come
        double looks_for_room = 2;      ///< every so many seconds, while there is none
        std::function<std::uint64_t(const std::string& folder)> free_space = &files::free_space;
    };
    explicit PaintCache(Rules rules);
    ~PaintCache();

    /// The set that is wanted from now on. To ask for the same again is to try at once what waits.
    void open(std::string geo, std::string url);

    /// What a developer tries out, before or after a set is opened: a server of his own in place of all
    /// others, and one that shows any certificate. Only his own may do that, and those on this machine.
    struct Trial {
        std::string url;
        bool takes_any_certificate = false;
        std::size_t bytes_in_a_frame = 0;  ///< at most; 0: as many as come in its share of time
    };
    void try_out(Trial trial);
    const Trial& tried() const { return trial_; }

    /// To be called in each frame: a small share of it goes to the network.
    void pass();

    const std::string& url() const { return url_; }
    /// As it came, and the number of the one that it is; "" until there is one.
    const std::string& manifest() const { return manifest_; }
    int version() const { return version_; }

    /// The files that are needed now, the most urgent first, and those that may be needed soon.
    void want(std::vector<std::string> now, std::vector<std::string> soon);
    /// Where a file lies; "" until it has come.
    std::string path(const std::string& name) const;
    /// Grows when another one has come.
    int arrived() const { return arrived_; }
    /// It cannot be used after all, and has to come again.
    void spoil(const std::string& name);

    /// Of what is needed now.
    struct Progress {
        int have = 0, wanted = 0;
        bool lacks_room = false;  ///< on the device
        bool operator==(const Progress&) const = default;
    };
    Progress progress() const;

    /// What it has done so far, and the most that it took since somebody asked last.
    struct Cost {
        int files = 0, connections = 0;
        double longest_step = 0, longest_frame = 0;  ///< seconds
        std::size_t most_bytes = 0;                  ///< in a frame
    };
    Cost take_cost();

    struct Listed {
        std::size_t bytes = 0;
        std::string md5;

        static constexpr Fields fields{field("bytes", &Listed::bytes), field("md5", &Listed::md5)};
    };
    /// What the folder remembers of a file: when it was last needed, and what it held when it was stored.
    struct Use {
        double time = 0;
        std::string md5;

        static constexpr auto row = std::tuple{&Use::time, &Use::md5};
    };

  private:
    struct File {
        Listed listed;
        bool is_there = false, is_coming = false, lacks_room = false;
        int failures = 0;
        double again_at = 0;
    };

    void choose_trust();
    bool take_manifest(std::string text);
    Task<> keep();
    Task<> take_stock(bool has_new_manifest);
    Task<> watch_manifest();
    void doubt_manifest();
    std::string next() const;
    Task<> bring(std::string name);
    Task<bool> find_room(std::string name);
    bool drop_oldest();
    void drop(const std::string& name, File& file);
    std::uint64_t room_for(const std::string& name) const;
    double pause_after(int failures) const;
    void store_uses();

    const Rules rules_;
    Trial trial_;
    std::string geo_, url_, folder_;
    std::string manifest_;
    int version_ = 0, arrived_ = 0;
    std::unordered_map<std::string, File> files_;
    std::size_t taken_ = 0;  ///< bytes of those that are there
    std::vector<std::string> now_, soon_;

    OrderedMap<std::string, Use> uses_;
    bool uses_changed_ = false;
    double uses_stored_at_ = 0;

    bool is_doubted_ = true;    ///< the manifest: the server may have another one by now
    std::string new_manifest_;  ///< it has come, and waits to be taken
    int manifest_failures_ = 0;
    double manifest_at_ = 0;  ///< when to ask for it
    int coming_ = 0;          ///< files
    double look_at_ = 0;

    Cost cost_;
    Wire wire_;
    std::unique_ptr<Workers> workers_;  ///< a single one, so that nothing is written twice at once
    Moment changed_;
    Tasks work_, downloads_;
};
