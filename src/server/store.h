#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/task.h"

/// What came of a call to the storage.
struct StoreAnswer {
    std::string error;     ///< empty: it is done
    bool is_known = true;  ///< false: it may have been done all the same
    bool is_heard = true;  ///< false: nobody answered
    std::string body;      ///< the answer's JSON text

    bool ok() const { return error.empty(); }
};

/// Where a kingdom keeps its world and its players. Whoever plays one for a test has a store of his own.
class Store {
  public:
    virtual ~Store() = default;

    /// Asks for one of its operations. Their names are literals: "ks_save".
    virtual Task<StoreAnswer> call(std::string_view operation, std::string payload) = 0;
    virtual Task<> pause(double seconds) = 0;
};
