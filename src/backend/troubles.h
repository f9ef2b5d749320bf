#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/record.h"

/// What shall go wrong with the next requests, so that others can prove that they bear it.
struct Trouble {
    enum class Kind {
        late,    ///< carried out, and answered after some seconds
        fail,    ///< not carried out
        breaks,  ///< carried out, but the answer breaks off in the middle
    };

    std::string operation;  ///< the end of the request's path: "ks_save"
    Kind kind = Kind::fail;
    int skip = 0;  ///< requests that go well before
    int count = 1;
    double seconds = 0;

    static constexpr Fields fields{field("operation", &Trouble::operation, required),
                                   field("kind", &Trouble::kind, required), field("skip", &Trouble::skip),
                                   field("count", &Trouble::count, keep),
                                   field("seconds", &Trouble::seconds)};
};

template <>
inline constexpr auto names_of<Trouble::Kind> = std::array{"late", "fail", "breaks"};

class Troubles {
  public:
    void add(Trouble trouble) { expected_.push_back(std::move(trouble)); }

    /// What befalls this request; null when it goes well.
    const Trouble* next(std::string_view path) {
        for (Trouble& trouble : expected_) {
            if (!path.ends_with(trouble.operation) || trouble.count == 0) continue;
            if (trouble.skip > 0) return --trouble.skip, nullptr;
            return --trouble.count, &trouble;
        }
        return nullptr;
    }

  private:
    std::vector<Trouble> expected_;
};
