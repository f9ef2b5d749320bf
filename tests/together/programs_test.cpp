/*
 * Plays one long story over real processes: backend, kingdom and a player without pictures run by
 * themselves, while Anna's client lives in the test. Her wire, session and screen move only while
 * `wait_until` or a call on her client runs, so nearly each step ends in such a wait. The backend
 * must be opened first, because `open_kingdom` reads keys.env from the folder that the backend was
 * given. A last test runs the client program alone and looks at its exit status and output.
 */
#include "base/files.h"
#include "game/city/buildings.h"
#include "net/session.h"
#include "screens/windows/account/list.h"
#include "tests/base/deadline.h"
#include "tests/base/temporary_folder.h"
#include "tests/together/newcomer.h"
#include "tests/together/process.h"

namespace {

/// A kingdom as it is operated: backend and server are programs of their own. Anna plays the whole game by
/// touches, Boris without pictures, with orders from the keyboard.
class Programs : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    // Members die in reverse order: the client before the session it points to, the session before
    // its wire, and the folder after the programs that use it.
    TemporaryFolder folder;
    // `status` asks at `game_port + 1`, which is why `free_port` looks for two neighbours.
    const int backend_port = free_port(), game_port = free_port();
    std::optional<Process> backend, kingdom, boris;
    Wire wire;
    std::optional<PlayerSession> session;
    std::optional<dev::Player> anna;

    void open_backend() {
        // If an earlier backend is still held, `emplace` destroys it first, which kills it. The
        // new one gets the same folder and port, so clients find it where it was.
        backend.emplace("backend", std::vector{folder.path, "--port=" + std::to_string(backend_port)},
                        std::vector<std::string>());
        wait_until("the backend is there", [&] { return backend->says("backend: port"); });
    }
    void open_kingdom(const std::string& variable = "DALVORN_NOW=") {
        std::vector<std::string> variables{"NAKAMA_URL=http://127.0.0.1:" + std::to_string(backend_port),
                                           "DALVORN_PORT=" + std::to_string(game_port),
                                           "DALVORN_TEST=1",
                                           "DALVORN_SAVE_EVERY=5",
                                           "DALVORN_SIZE=600",
                                           variable};
        // Each line with a "=" goes into the environment as it stands; others, such as empty ones,
        // are skipped.
        std::istringstream keys(files::read(folder.path + "/keys.env"));
        for (std::string line; std::getline(keys, line);)
            if (line.find('=') != std::string::npos) variables.push_back(line);
        kingdom.emplace("dalvorn", std::vector<std::string>(), variables);
        // A new Process has an empty buffer, so the greeting of an earlier kingdom can't end this
        // wait.
        wait_until("the kingdom is there", [&] { return kingdom->says("dalvorn: игроков"); });
    }
    // Shared by Boris and both thieves: the password is the one with which Anna founded her
    // account, until she changes it.
    std::vector<std::string> ways() const {
        return {"BACKEND_PORT=" + std::to_string(backend_port), "DALVORN_PORT=" + std::to_string(game_port),
                "PASSWORD=password", "PEOPLE=humans"};
    }
    void call_boris() {
        boris.emplace("player", std::vector<std::string>{"boris"}, ways());
        // `says` consumes this greeting. A later wait for the same words therefore needs a new
        // arrival.
        wait_until("Boris is there", [&] { return boris->says("в королевстве"); });
    }
    void take_up_phone() {
        SessionRules rules;
        rules.host = {.name = "localhost",
                      .server_key = data().game.kingdom.server_key,
                      .backend_port = backend_port,
                      .game_port = game_port};
        // The prefix is the same at each call, so a later session looks where an earlier one has
        // stored its things.
        rules.folder = folder.path + "/phone_";
        rules.pause_unit = 0.1;
        session.emplace(wire, rules);
        anna.emplace(
            session_app(),
            MainScreen::Options{
                .audio = Audio::Output::NONE, .net = &*session, .watched = false, .tells_story = false});
    }
    // The session leaves while the client still exists, then the client goes first because it
    // holds a pointer to the session.
    void put_phone_away() {
        session->leave();
        anna.reset();
        session.reset();
    }

    /// Lets time pass for all of them.
    template <class Done>
    void wait_until(const char* what, Done done) {
        const Deadline end;
        while (!done()) {
            if (end.is_over()) {
                // On failure the unread output of each program and the labels on her screen are
                // printed, since the exception itself names only the wait.
                for (auto* const program : {&backend, &kingdom, &boris})
                    if (*program) std::fprintf(stderr, "…%s\n", (*program)->last_words().c_str());
                if (anna)
                    for (Control* const layer : anna->app.controls.layers())
                        for (const Label* const label : layer->all<Label>())
                            if (label->shown())
                                std::fprintf(stderr, "she reads: %s\n", label->text().c_str());
                // An exception ends the whole test, as later steps make no sense without this one.
                // The fixture's destructors then kill the programs.
                throw std::runtime_error(std::string("in vain: ") + what);
            }
            wire.wait(0.01);
            // Session and client are set and reset together, so without her there is no session to
            // move either.
            if (!anna) continue;
            session->pass();
            anna->wait(0.02, 0.02);
        }
    }
    // Pumps instead of sleeping, or her client would stand still meanwhile. `seconds` must stay
    // below what a Deadline allows.
    void wait(double seconds) {
        const double end = clocks::steady() + seconds;
        wait_until("time passes", [&] { return clocks::steady() > end; });
    }

    struct Status {
        int saves = 0;   ///< since it was started
        int wait_s = 0;  ///< for its own time
        static constexpr Fields fields{field("saves", &Status::saves, required),
                                       field("wait_s", &Status::wait_s, required)};
    };
    Status status() {
        Status status;
        auto asked = http::send(wire, {.url = "http://127.0.0.1:" + std::to_string(game_port + 1)});
        wait_until("the kingdom tells how it is", [&] { return asked.done(); });
        // `json::parse` answers true on failure, and both fields are required, so a reply that
        // lacks one ends here.
        if (json::parse(asked.take().body, status)) throw std::runtime_error("no status");
        return status;
    }

    // What her client knows, not the kingdom's own state; a change shows here once it has reached
    // her.
    GameState& city() { return anna->game(); }
    void tap_building(BuildingId key) {
        // A key without a standing building taps nothing and reports nothing; the step after it
        // would fail instead.
        for (const city::Standing& standing : anna->city().buildings())
            if (standing.key == key) anna->tap(anna->app.canvas.to_canvas(standing.sprite->above(0.3)));
    }
    bool is_open() const { return session->state() == Net::State::open; }
};

// The phases build on each other: the one upgrade, the army and the alliance made early are what
// the later restarts must bring back. A new step that changes troops or buildings has to keep
// clear of the places where they are noted and compared.
TEST_F(Programs, carry_two_players_through_a_day_on_which_everything_fails) {
    open_backend();
    open_kingdom();
    take_up_phone();
    found_city(*anna, [this](auto done) { wait_until("she founds a city", done); });
    call_boris();

    // Both build, and see each other's armies.
    tap_building(rules::TOWN_HALL);
    wait(0.5);
    anna->press("upgrade");
    EXPECT_EQ(city().build_queue.size(), 1u);
    boris->type("start_upgrade [\"town_hall\"]");
    boris->type("send_march [camp, {\"infantry:1\": 50}, \"edgar\", \"attack\"]");
    const double sent = clocks::steady();
    // Seeing his march takes the whole way from his keyboard through the kingdom to her session,
    // within three seconds.
    wait_until("she sees his army", [&] { return !session->others().empty(); });
    EXPECT_LT(clocks::steady() - sent, 3);
    EXPECT_EQ(session->others().front().count, 50);

    // They talk, and one joins the other's alliance.
    wait_until("the chat is open", [&] { return session->is_joined(ChatRoom::world); });
    // Asserted, because if the message were refused the wait for Boris to hear it would be in
    // vain.
    ASSERT_TRUE(session->say(ChatRoom::world, "Есть кто живой?"));
    wait_until("he hears her", [&] { return boris->says("anna: Есть кто живой?"); });
    boris->type("say Живее всех");
    // The history is checked for emptiness first, as `back()` of an empty one is undefined.
    wait_until("she hears him", [&] {
        return !session->history(ChatRoom::world).empty() &&
               session->history(ChatRoom::world).back().text == "Живее всех";
    });
    anna->windows().close_all();
    anna->press("alliance");
    wait_until("she may found one", [&] { return anna->seen("alliance_name"); });
    anna->type("alliance_name", "Волки");
    anna->type("alliance_tag", "VLK");
    anna->press("found");
    wait_until("she has an alliance", [&] { return !city().alliance.empty(); });
    boris->type("join Волки");
    wait_until("he is a member", [&] { return boris->says("Ваш альянс — [VLK] Волки"); });
    anna->windows().close_all();

    // The kingdom dies, some seconds after it has saved, and finds all again that was saved.
    for (const int before = status().saves; status().saves < before + 2; wait(0.5))
        boris->type("collect_all []");  // else there would be nothing to save
    // The count of saves has risen by two, say from 3 to 5. The first may have been under way
    // already when counting began, but the second started after it.
    const double soldiers = army_size(city().troops);
    // SIGKILL gives the kingdom no chance to save on its way out, so only what was saved before
    // can return.
    kingdom->end(SIGKILL);
    // The loss must be seen first, or the wait for her return would be content with the old
    // connection.
    wait_until("she misses it", [&] { return !is_open(); });
    open_kingdom();
    wait_until("she is back", [&] { return is_open(); });
    // Boris was not restarted, so this second greeting shows that his program has found the way
    // back by itself.
    wait_until("he is back", [&] { return boris->says("в королевстве"); });
    // Exactly one: the order was neither lost nor carried out twice by the restart.
    EXPECT_EQ(city().build_queue.size(), 1u);
    EXPECT_EQ(army_size(city().troops), soldiers);

    // Boris dies, and then the backend. The game goes on, and the chat comes back.
    boris->type("ask_help [\"town_hall\"]");
    boris->type("debug [\"slow\", 3600]");
    // Her session must know of his request before he is killed, or there would be nothing to help
    // with.
    wait_until("he asks for help", [&] { return session->alliance().help == 1; });
    boris->end(SIGKILL);
    backend->end(SIGKILL);
    wait_until("the chat has gone", [&] { return !session->is_joined(ChatRoom::world); });
    // The chat hangs on the backend, but the connection to the kingdom survives without it.
    EXPECT_TRUE(is_open());
    const auto helping = session->help_all();
    wait_until("she has helped him", [&] { return helping.done(); });
    open_backend();
    wait_until("the chat is back", [&] { return session->is_joined(ChatRoom::alliance); });

    // He comes back to what he had ordered, and to what was said to him.
    call_boris();
    wait_until("he reads of it", [&] { return boris->says("anna помог со стройкой"); });
    // The same order as at the start. A refusal in either wording shows that the first one is
    // still running.
    boris->type("start_upgrade [\"town_hall\"]");
    wait_until("it is under way already", [&] { return boris->says("Нельзя") || boris->says("уже"); });

    // The phone sleeps while the kingdom starts anew in good order.
    session_app().paused();
    // Status 0 means that it ended by itself upon SIGTERM; death by the signal would give -1.
    EXPECT_EQ(kingdom->end(SIGTERM), 0);
    open_kingdom();
    session_app().resumed();
    wait_until("she is awake", [&] { return is_open() && anna->seen("items_btn"); });

    // Somebody else takes her account, but she knows the password.
    Process thief("player", {"anna"}, ways());
    wait_until("she is told", [&] { return session->state() == Net::State::kicked; });
    EXPECT_TRUE(anna->reads("другом устройстве"));
    anna->press("here_btn");
    wait_until("she is back", [&] { return is_open(); });
    wait_until("the thief is told", [&] { return thief.says("Вход с другого устройства"); });
    wait(1);  // sessions are told apart by the second in which they began
    anna->windows().open(window::password);
    anna->wait(0.5);
    anna->type("old_pass", "password");
    anna->type("new_pass", "another password");
    anna->press("pass_save");
    wait_until("the password is new", [&] { return anna->reads("Пароль изменён"); });
    // `ways()` still holds the old password, which must now be refused.
    Process late_thief("player", {"anna"}, ways());
    wait_until("the old one opens nothing", [&] { return late_thief.says("Неверный пароль"); });

    // On another phone she finds all as she left it.
    const std::string troops = json::text(city().troops);
    const std::string buildings = json::text(city().buildings);
    put_phone_away();
    take_up_phone();
    // No name or password is typed this time: she has to get in with what the session has kept.
    wait_until("she is there", [&] { return is_open() && anna->seen("items_btn"); });
    EXPECT_EQ(json::text(city().troops), troops);
    EXPECT_EQ(json::text(city().buildings), buildings);
    EXPECT_EQ(city().alliance_tag, "VLK");
    put_phone_away();
    boris->type("quit");
    EXPECT_EQ(kingdom->end(SIGTERM), 0);

    // Its clock is an hour ahead, once.
    open_kingdom("DALVORN_NOW=" + std::to_string(static_cast<std::int64_t>(clocks::device()) + 3600));
    EXPECT_EQ(status().wait_s, 0);
    EXPECT_EQ(kingdom->end(SIGTERM), 0);
    open_kingdom();
    wait_until("it tells how long it stands still", [&] { return kingdom->says("оно стоит, ещё "); });
    // 3600 s less what has passed since the first start; 600 s are left for slow machines.
    EXPECT_GT(status().wait_s, 3000);
    EXPECT_EQ(kingdom->end(SIGTERM), 0);
    EXPECT_EQ(backend->end(SIGTERM), 0);
}

/// Who photographs the client reads its status, and may have had enough of it.
TEST(Client, without_a_window_tells_how_it_went_and_ends_when_told) {
    // Serves as home too, so the client's files stay out of the real one.
    const TemporaryFolder folder;
    // What unloaded graphics drivers hold can't be told from a leak of ours.
    const std::vector<std::string> home{"HOME=" + folder.path, "XDG_DATA_HOME=" + folder.path,
                                        "ASAN_OPTIONS=detect_leaks=0"};
    const std::string picture = folder.path + "/people.png";
    // Signal 0 leaves the program alone, so this waits for its own end, after the picture is
    // written.
    EXPECT_EQ(Process("tarvelia", {"shot=" + picture}, home).end(0), 0);
    EXPECT_TRUE(files::exists(picture));
    // The folder "nowhere" doesn't exist, so the picture can't be written and the status has to be
    // 1.
    Process lost("tarvelia", {"shot=" + folder.path + "/nowhere/people.png"}, home);
    EXPECT_EQ(lost.end(0), 1);
    // Its output can be read after its end, because the pipe stays open until the destructor.
    EXPECT_NE(lost.last_words().find("there is no picture"), std::string::npos);

    Process endless("tarvelia", {"shot=" + picture, "race=humans", "wait=3600"}, home);
    const auto begins = [&] { return endless.says("Тарвелия · рас"); };
    // There is no wire to wait on here, so it sleeps 10 ms between looks, which also bounds how
    // often the pipe is read.
    for (const Deadline end; !begins() && !end.is_over();) usleep(10'000);
    // A new deadline, started right before the signal, measures only how long the ending takes.
    const Deadline end;
    EXPECT_EQ(endless.end(SIGTERM), -1) << "by the signal";
    EXPECT_FALSE(end.is_over()) << "it has gone on waiting";
}

}  // namespace
