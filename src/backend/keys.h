#pragma once

#include <string>

/// What the kingdom server needs to know: "keys.env", which only its owner reads and a shell can take in.
/// Other lines that stand there stay.
struct Keys {
    std::string http;     ///< opens the storage
    std::string session;  ///< signs session tokens

    /// They are made at the first start. The kingdom server also learns there where clients find the painted
    /// ground, unless the owner has named another place.
    static Keys of_folder(const std::string& folder, const std::string& paint_address = "");
};
