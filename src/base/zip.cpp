/*
 * Packs bytes with zlib in one call and unpacks them piece by piece into a buffer that grows as
 * output arrives. Unpacking trusts no size in advance: it stops as soon as the output passes the
 * caller's limit, so a short stream cannot claim unbounded memory.
 */
#include "base/zip.h"

#include <zlib.h>

#include <algorithm>
#include <limits>
#include <new>

namespace zip {
namespace {

constexpr std::size_t CHUNK = 256 << 10;

// Ties zlib's inner state to a scope, so every return from `unpack` frees it. A copy would free
// the same state twice.
struct Inflater : z_stream {
    Inflater() : z_stream{} {
        if (inflateInit(this) != Z_OK) throw std::bad_alloc();
    }
    ~Inflater() { inflateEnd(this); }
    Inflater(const Inflater&) = delete;
    Inflater& operator=(const Inflater&) = delete;
};

}  // namespace

std::string pack(std::string_view bytes, Effort effort) {
    uLongf size = compressBound(bytes.size());
    std::string stream(size, '\0');
    const int result = compress2(reinterpret_cast<Bytef*>(stream.data()), &size,
                                 reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(),
                                 effort == Effort::fast ? Z_BEST_SPEED : Z_DEFAULT_COMPRESSION);
    if (result != Z_OK) throw std::bad_alloc();
    // `compress2` has replaced the upper bound in `size` with the true length.
    stream.resize(size);
    return stream;
}

std::optional<std::string> unpack(std::string_view stream, std::size_t limit) {
    // zlib counts its input in `uInt`; a longer stream would be truncated by the cast below.
    if (stream.size() > std::numeric_limits<uInt>::max()) return std::nullopt;
    Inflater inflater;
    inflater.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(stream.data()));
    inflater.avail_in = static_cast<uInt>(stream.size());

    std::string bytes;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        // One byte more than allowed shows that there is more.
        if (inflater.total_out == bytes.size())
            bytes.resize(std::min(limit + 1, std::max(CHUNK, 2 * bytes.size())));
        // Never zero, as a full buffer has just grown. The cap also keeps the value within `uInt`.
        const std::size_t room = std::min(bytes.size() - inflater.total_out, CHUNK);
        inflater.next_out = reinterpret_cast<Bytef*>(bytes.data()) + inflater.total_out;
        inflater.avail_out = static_cast<uInt>(room);
        result = inflate(&inflater, Z_NO_FLUSH);
        // A stream that is cut off ends here too: without further input `inflate` makes no
        // progress and answers `Z_BUF_ERROR`.
        const bool broken = result != Z_OK && result != Z_STREAM_END;
        if (broken || inflater.total_out > limit) return std::nullopt;
    }
    if (inflater.avail_in != 0) return std::nullopt;
    bytes.resize(inflater.total_out);
    return bytes;
}

}  // namespace zip
