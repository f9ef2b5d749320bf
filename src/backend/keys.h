#pragma once

#include <string>

/// What the kingdom server needs to know: "keys.env", which only its owner reads and a shell can take in.
/// Other lines that stand there stay.
struct Keys {
    std::string http;     ///< opens the storage
    std::string session;  ///< signs session tokens

    /// They are made at the first start.
    static Keys of_folder(const std::string& folder);

    /// Tells the kingdom server where this backend has the painted ground, unless the owner named another
    /// place.
    static void tell_paint_address(const std::string& folder, int port);
};
