#include "server/settings.h"

#include <charconv>

#include "base/log.h"

namespace {

class Variables {
  public:
    explicit Variables(const ServerSettings::Environment& environment) : environment_(environment) {}

    std::string text(const char* name) const {
        const char* const value = environment_(name);
        return value ? value : "";
    }
    /// Nothing when it isn't set, or no whole number.
    std::optional<std::int64_t> whole(const char* name) const {
        const std::string value = text(name);
        std::int64_t number = 0;
        const char* const end = value.data() + value.size();
        const auto [stop, fault] = std::from_chars(value.data(), end, number);
        if (value.empty() || fault != std::errc() || stop != end) return std::nullopt;
        return number;
    }
    /// The same within bounds, for a test stand, which says so in its log.
    std::optional<std::int64_t> of_stand(const char* name, std::int64_t least, std::int64_t most,
                                         std::string_view unit = "") const {
        const auto value = whole(name);
        if (!value) return std::nullopt;
        const std::int64_t used = math::clamp(*value, least, most);
        logs::info("dalvorn: {} {}{} (стенд)", name, used, unit);
        return used;
    }

  private:
    const ServerSettings::Environment& environment_;
};

void read_stand(const Variables& variables, double now, ServerSettings& settings) {
    constexpr std::int64_t ANY = std::numeric_limits<int>::max();
    settings.kingdom.is_stand = settings.gate.entrance.is_stand = true;
    if (const auto map_v = variables.of_stand("DALVORN_MAPV", 1, ANY))
        settings.kingdom.map_v = static_cast<int>(*map_v);
    if (const auto size = variables.of_stand("DALVORN_SIZE", 0, ANY))
        settings.kingdom.size = static_cast<int>(*size);
    if (const auto start = variables.whole("DALVORN_NOW"))
        settings.time_offset = static_cast<double>(*start) - std::floor(now);
    if (const auto period = variables.of_stand("DALVORN_SAVE_EVERY", 5, ANY, " с"))
        settings.save_every = static_cast<double>(*period);
    if (const auto bytes = variables.of_stand("DALVORN_SAVE_BATCH", 10'000, RECORD_LIMIT))
        settings.kingdom.batch = static_cast<std::size_t>(*bytes);
    if (const auto ms = variables.of_stand("DALVORN_RPC_TIMEOUT_MS", 1000, ANY))
        settings.storage.timeout = static_cast<double>(*ms) / 1000;
    if (const auto ms = variables.whole("DALVORN_MIG_BLOCK_MS"))
        settings.kingdom.growth_pause = static_cast<double>(*ms) / 1000;
    settings.cities_stay = variables.text("DALVORN_HOME_NOFIELD") == "1";
    settings.kingdom.pause_at = variables.text("DALVORN_SAVE_PAUSE");
}

/// What a stored kingdom shall become.
void read_growth(const Variables& variables, KeeperRules& kingdom) {
    if (const auto side = variables.whole("DALVORN_RESIZE")) {
        kingdom.resize_to = static_cast<int>(math::clamp(*side, 0, 100'000));
        logs::info("dalvorn: DALVORN_RESIZE {} — кольцевая карта меньшего размера будет переведена на {}",
                   *side, *side);
    }
    if (variables.text("DALVORN_MIGRATE") != "2") return;
    kingdom.migrate_to = 2;
    logs::info("dalvorn: DALVORN_MIGRATE 2 — мир старой карты будет переведён на кольцевую");
}

}  // namespace

ServerSettings ServerSettings::read(const Environment& environment, double now) {
    const Variables variables(environment);
    ServerSettings settings;
    settings.storage.key = variables.text("HTTP_KEY");
    if (const std::string url = variables.text("NAKAMA_URL"); !url.empty()) settings.storage.url = url;
    settings.gate.entrance.session_key = variables.text("SESSION_KEY");
    if (settings.gate.entrance.session_key.empty())
        logs::warning("dalvorn: SESSION_KEY не задан — никто не сможет войти");
    settings.gate.entrance.download_url = variables.text("DALVORN_CLIENT_URL");
    if (const auto port = variables.whole("DALVORN_PORT")) {
        constexpr std::int64_t LAST = 65534;
        if (*port < 1 || *port > LAST)
            throw Keeper::Refused(fmt::format("dalvorn: DALVORN_PORT {} — такого порта нет", *port));
        settings.gate.port = static_cast<int>(*port);
        settings.gate.status_port = settings.gate.port + 1;
    }
    settings.stop_file = variables.text("DALVORN_STOP_FILE");
    settings.gate.paint = {variables.text("DALVORN_PAINT_URL"), variables.text("DALVORN_PAINT_DIR")};
    settings.kingdom.min_client = static_cast<int>(variables.whole("DALVORN_MIN_CLIENT").value_or(0));
    read_growth(variables, settings.kingdom);
    if (variables.text("DALVORN_TEST") == "1") read_stand(variables, now, settings);
    return settings;
}
