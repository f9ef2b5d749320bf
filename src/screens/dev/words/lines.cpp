#include "screens/dev/words/lines.h"

#include <malloc.h>

#include <cstdio>

#include "base/text.h"
#include "engine/graphics_memory.h"

namespace {

constexpr double MIB = 1 << 20;

}  // namespace

void dev::tell(std::string_view line) {
    std::string whole(line);
    std::ranges::replace(whole, '\n', ' ');
    std::printf("%s\n", whole.c_str());
    std::fflush(stdout);
}

std::string dev::cell(Vec2 at) { return text::filled("(%d, %d)", math::to_int(at.x), math::to_int(at.y)); }

std::string dev::cells(std::span<const Vec2> way) {
    std::vector<std::string> all;
    for (const Vec2 at : way) all.push_back(cell(at));
    return "[" + text::join(all, ", ") + "]";
}

double dev::memory_in_use() {
#ifdef __GLIBC__
    const struct mallinfo2 use = mallinfo2();
    return static_cast<double>(use.uordblks + use.hblkhd) / MIB;
#else
    return static_cast<double>(mallinfo().uordblks) / MIB;
#endif
}

double dev::tenth(double value) { return math::round(value * 10) / 10; }

double dev::memory_of_pictures() { return static_cast<double>(graphics_memory::total()) / MIB; }
