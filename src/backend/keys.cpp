#include "backend/keys.h"

#include "base/digest.h"
#include "base/files.h"
#include "base/text.h"

Keys Keys::of_folder(const std::string& folder) {
    const std::string path = folder + "/keys.env";
    Keys keys;
    for (const std::string& line : text::split(files::read_if_exists(path).value_or(""), "\n")) {
        if (line.starts_with("HTTP_KEY=")) keys.http = line.substr(9);
        if (line.starts_with("SESSION_KEY=")) keys.session = line.substr(12);
    }
    if (!keys.http.empty() && !keys.session.empty()) return keys;

    if (keys.http.empty()) keys.http = digest::hex(digest::random_bytes(24));
    if (keys.session.empty()) keys.session = digest::hex(digest::random_bytes(32));
    files::replace(path, "HTTP_KEY=" + keys.http + "\nSESSION_KEY=" + keys.session + "\n",
                   files::Access::owner);
    return keys;
}
