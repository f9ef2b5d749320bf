/*
 * A small world for session tests: a real backend and gate talk over local ports with device
 * sessions, all driven by one Wire on the test's thread. Nothing moves by itself: run() and play()
 * pump the wire, let the gate tell its news and pass each listed device, so a device left out of
 * the list stands still. The backend and the gate can be closed and reopened on the same ports
 * while the realm lives on.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "backend/backend.h"
#include "backend/troubles.h"
#include "game/actions.h"
#include "net/session.h"
#include "server/gate.h"
#include "server/rpc_store.h"
#include "server/services/meetings.h"
#include "tests/base/deadline.h"
#include "tests/kingdom/tables.h"
#include "tests/server/stand.h"

/// Backend and kingdom within the test, and devices that play there.
struct Shore {
    // Members are initialised in this order, and it matters: open_backend() reads accounts, folder
    // and wire, and the port and the store's address are taken from the running backend.
    const AccountRules accounts;
    std::filesystem::path folder = make_folder();
    Wire wire;
    std::unique_ptr<Backend> backend = open_backend(0);
    const int backend_port = backend->port();
    RpcStore store{wire,
                   {"http://127.0.0.1:" + std::to_string(backend->port()), Keys::of_folder(folder).http}};
    Stand kingdom;
    // 0 lets the system choose a free port; open_gate() then stores the real one, so later gates
    // open where the devices look for them.
    int game_port = 0;
    std::unique_ptr<Gate> gate;

    // The clock comes before the game that refers to it. The handlers in `heard` capture `this`,
    // so a Device must stay where it was built.
    struct Device {
        GameClock clock;
        GameState game{clock, GameState::Mode::predicting};
        PlayerSession session;
        std::vector<std::string> toasts;
        // Counts entrances rather than holding a flag, so a test can wait for a return, as with
        // entered == 2.
        int entered = 0;
        bool needs_race = false;
        std::vector<Connection> heard;

        Device(Shore& shore, const std::string& name, SessionRules rules = {})
            : session(shore.wire, shore.rules_of(name, std::move(rules))) {
            session.attach(game, clock);
            heard.push_back(game.toast.connect([this](const Toast& toast) { toasts.push_back(toast.text); }));
            heard.push_back(session.entered.connect([this] { ++entered; }));
            heard.push_back(session.need_race.connect([this] { needs_race = true; }));
        }
    };

    explicit Shore(const AccountRules& accounts = {}, int side = Kingdom::SIZE)
        : accounts(accounts), kingdom(side) {
        let_players_meet(kingdom.realm);
        kingdom.realm.begin();
        kingdom.realm.ask_alliance = [this](Id uid, std::string alliance) {
            return ask_alliance({std::string(uid.text()), std::move(alliance)});
        };
        // Opened last, when the realm has begun and can ask for alliances, so no device meets a
        // half-prepared kingdom.
        gate = open_gate();
    }
    ~Shore() {
        // The gate goes before the realm it serves, and the folder is removed only after the
        // backend that works in it.
        gate.reset();
        backend.reset();
        std::filesystem::remove_all(folder);
    }

    /// Lets messages come and go until `done()` holds.
    template <class Done>
    void run(std::initializer_list<Device*> devices, Done done) {
        const Deadline end;
        while (!done()) {
            // FAIL() leaves only this function: the test is marked as failed, but the caller goes
            // on.
            if (end.is_over()) FAIL() << "nothing came";
            wire.wait(0.005);
            // The gate may be closed on purpose while devices try to reach it.
            if (gate) gate->tell();
            for (Device* const device : devices) device->session.pass();
        }
    }
    // Chosen over the template above for tasks, being the more specialised. It checks done() again
    // because a timeout above returns normally, and take() needs a finished task.
    template <class T>
    T run(std::initializer_list<Device*> devices, Task<T> task) {
        run(devices, [&] { return task.done(); });
        if (!task.done()) throw std::runtime_error("nothing came");
        return task.take();
    }
    /// Lets the kingdom's time pass, second by second.
    void play(std::initializer_list<Device*> devices, int seconds) {
        // Unlike run(), this has a fixed length and needs an open gate: 4 seconds give 4 steps of
        // the kingdom and 12 passes of each device.
        for (int i = 0; i < seconds; ++i) {
            kingdom.wait(1);
            gate->tell();
            for (int frames = 0; frames < 3; ++frames) {
                wire.poll();
                for (Device* const device : devices) device->session.pass();
            }
        }
    }
    /// Signs up and enters.
    void arrive(Device& device, const std::string& login, Race race = Race::humans) {
        const auto answer = run({&device}, device.session.sign_up(login, "password"));
        ASSERT_TRUE(answer.ok) << answer.error;
        // Compared with the earlier count, so that a device can arrive again as another player.
        const int before = device.entered;
        device.session.enter(race, login);
        run({&device}, [&] { return device.entered > before; });
    }

    /// The next request for that goes wrong at the backend.
    void make_trouble(const Trouble& trouble) {
        const auto asked = store.call("trouble", json::text(trouble));
        // Runs without devices, so their sessions do not pass while the trouble is being set up.
        run({}, [&] { return asked.done(); });
    }

    /// Lets the kingdom hear of the device's new password.
    void await_cut(Device& device) {
        // The player must already be in the realm, since the pointer is used unchecked.
        run({&device}, [&] { return kingdom.realm.player(device.game.uid)->auth_min > 0; });
    }

    void close_backend() { backend.reset(); }
    void reopen_backend() { backend = open_backend(backend_port); }

    void close_gate() { gate.reset(); }
    std::unique_ptr<Gate> open_gate() {
        // The session key comes from the backend's folder, so both sides work with the same one.
        const EntranceRules entrance{.session_key = Keys::of_folder(folder).session, .is_stand = true};
        auto opened = std::make_unique<Gate>(
            wire, GateRules{.port = game_port, .status_port = 0, .entrance = entrance});
        game_port = opened->port();
        opened->open(kingdom.realm);
        return opened;
    }

    /// How a device of that name finds its way here.
    SessionRules rules_of(const std::string& name, SessionRules rules = {}) {
        // Host, folder and pause unit replace whatever the caller passed; other rules are kept.
        // The server key must match the one in open_backend().
        rules.host = {
            .name = "localhost", .server_key = "a key", .backend_port = backend_port, .game_port = game_port};
        // The name keeps the files of devices apart within the shared folder, which ~Shore()
        // removes.
        rules.folder = folder / (name + "_");
        rules.pause_unit = 0.01;
        return rules;
    }

  private:
    struct Member {
        std::string uid, alliance;
        static constexpr Fields fields{field("uid", &Member::uid), field("gid", &Member::alliance)};
    };
    struct Membership {
        std::string name, tag;
        static constexpr Fields fields{field("name", &Membership::name), field("tag", &Membership::tag)};
    };
    // Takes the member by value because the coroutine may outlive the caller's temporary. A failed
    // call or an unreadable body gives no alliance name.
    Task<std::optional<Realm::AllianceName>> ask_alliance(Member member) {
        auto asked = store.call("ks_member", json::text(member));
        const StoreAnswer answer = co_await std::move(asked);
        Membership found;
        if (!answer.ok() || json::parse(answer.body, found)) co_return std::nullopt;
        co_return Realm::AllianceName{found.name, found.tag};
    }

    static std::filesystem::path make_folder() {
        // mkdtemp() writes the unique ending over the X's, so it needs a string it can change.
        std::string path = std::filesystem::temp_directory_path() / "session_XXXXXX";
        return mkdtemp(path.data());
    }
    std::unique_ptr<Backend> open_backend(int port) {
        return std::make_unique<Backend>(wire, BackendRules{.folder = folder,
                                                            .server_key = "a key",
                                                            .server = {.port = port},
                                                            .accounts = accounts,
                                                            .troubles = true});
    }
};
