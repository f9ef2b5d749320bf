#include <cstdio>
#include <exception>

#include "base/format.h"
#include "content/data.h"

int main() {
    try {
        use_data(Data::load("data"));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    const std::string summary =
        text::filled("Таблицы загружены. Рас: %d, зданий: %d, родов войск: %d, героев: %d.", RACE_KEYS.size(),
                     data().buildings.size(), TROOP_TYPES.size(), data().heroes.size());
    std::puts(summary.c_str());
    return 0;
}
