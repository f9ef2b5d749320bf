#include "backend/backend.h"

#include <fmt/core.h>
#include <sys/stat.h>

#include <atomic>
#include <charconv>
#include <csignal>
#include <cstdlib>
#include <stdexcept>

#include "base/files.h"
#include "base/log.h"
#include "content/kingdom_host.h"
#include "content/tables.h"

namespace {

constexpr int PORT = 7350;
constexpr int CONNECTIONS =
    6000;  ///< each player of a full kingdom has the chat open, some on several devices

constexpr const char* HELP = R"(backend [FOLDER] [OPTION]...

Keeps accounts, alliances, chat and the kingdom in FOLDER (by default in the user's own data folder) and
answers on this machine alone. The kingdom server needs what stands in FOLDER/keys.env. Everybody may have the
painted ground in FOLDER/paint. Start it where data/ is: clients have to show the server key that stands there.

  --port=N                7350 by default
  --certificate=FILE      a PEM file: the port then speaks TLS too
  --certificate-key=FILE  its private key
  --troubles              take orders to fail, for tests
)";

std::atomic<bool> told_to_stop = false;

std::string own_folder() {
    const char* const data = std::getenv("XDG_DATA_HOME");
    if (data && *data) return std::string(data) + "/tarvelia/backend";
    const char* const home = std::getenv("HOME");
    if (!home || !*home) throw std::runtime_error("Where to keep the data? Name a folder: backend FOLDER");
    return std::string(home) + "/.local/share/tarvelia/backend";
}

/// Takes one argument. False when there is none like it.
bool take(std::string_view argument, BackendRules& rules) {
    const auto name = argument.substr(0, argument.find('='));
    const std::string value(argument.substr(std::min(name.size() + 1, argument.size())));
    if (name == "--port") {
        std::uint16_t port = 0;
        const auto [end, fault] = std::from_chars(value.data(), value.data() + value.size(), port);
        rules.server.port = port;
        return fault == std::errc() && end == value.data() + value.size();
    }
    if (name == "--certificate") return rules.server.certificate = files::read(value), true;
    if (name == "--certificate-key") return rules.server.certificate_key = files::read(value), true;
    if (argument == "--troubles") return rules.troubles = true;
    if (argument.starts_with('-') || !rules.folder.empty()) return false;
    rules.folder = argument;
    return true;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        BackendRules rules;
        rules.server.port = PORT;
        rules.server.connections = CONNECTIONS;
        for (int i = 1; i < argc; ++i) {
            if (take(argv[i], rules)) continue;
            fmt::print(stderr, "{}", HELP);
            return 2;
        }
        if (rules.folder.empty()) rules.folder = own_folder();
        const auto tables = Tables::read("data");
        const KingdomHost host{.name = tables->game.kingdom.host, .backend_port = rules.server.port};
        rules.server_key = tables->game.kingdom.server_key;
        rules.paint_address = host.backend() + "/paint";

        umask(077);  // what is kept is for its owner alone
        files::make_folders(rules.folder);
        std::signal(SIGINT, [](int) { told_to_stop = true; });
        std::signal(SIGTERM, [](int) { told_to_stop = true; });

        Wire wire;
        const std::string folder = rules.folder;
        const Backend backend(wire, std::move(rules));
        logs::info("backend: port {}, folder {}", backend.port(), folder);
        while (!told_to_stop) wire.wait(0.1);
    } catch (const std::exception& error) {
        logs::error("backend: {}", error.what());
        return 1;
    }
}
