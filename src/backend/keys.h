#pragma once

#include <string>

/// The keys that the kingdom server needs. They are made at the first start and kept in "keys.env", which
/// only its owner reads and a shell can take in.
struct Keys {
    std::string http;     ///< opens the storage
    std::string session;  ///< signs session tokens

    static Keys of_folder(const std::string& folder);
};
