#include <fmt/format.h>

#include <regex>
#include <set>

#include "base/chip_picture.h"
#include "base/log.h"
#include "base/text.h"
#include "content/heroes.h"
#include "engine/device.h"
#include "engine/frame_detail.h"
#include "engine/frames.h"
#include "engine/scroll_area.h"
#include "engine/text_field.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/progress/activity.h"
#include "game/progress/rookie.h"
#include "kingdom/forest.h"
#include "kingdom/kingdom.h"
#include "kit/scale.h"
#include "nav/way_finder.h"
#include "screens/dev/stage.h"
#include "screens/dev/words/deeds.h"
#include "screens/windows/season/arena_replay.h"
#include "staging/land.h"
#include "staging/states/parts.h"
#include "tests/screens/player.h"

// What each word of a developer does.

namespace {

/// The client to whom words were said.
struct Seen {
    dev::Stage& stage;
    dev::Player& player;
    const DevWords& words;  ///< all of them
    std::string lines;      ///< on standard output and in the log, since the last ones
    double seconds;         ///< since then

    App& app = player.app;
    GameState& game = player.game();
    MapView& map = player.screen.map_view();
    Shell& shell = player.screen.parts();

    SessionRules rules() const {
        SessionRules rules;
        dev::act(words, rules);
        return rules;
    }
    Kingdom& land() const { return *game.kingdom; }
    const MapObject& object(const char* id) const { return *land().objects.find(id); }
    const March& march() const { return game.marches.front(); }
};

std::string shown(bool value) { return value ? "yes" : "no"; }
std::string shown(const std::string& text) { return text; }
std::string shown(Id id) { return std::string(id.text()); }
std::string shown(Vec2 at) { return fmt::format("{:.0f},{:.0f}", at.x, at.y); }
template <class Number>
std::string shown(Number number) requires std::is_arithmetic_v<Number> {
    return fmt::format("{}", number);
}
template <class Kind>
std::string shown(Kind kind) requires std::is_enum_v<Kind> {
    return std::string(name_of(kind));
}

using staging::BOW;
using staging::FOOT;

using Look = std::string (*)(Seen&);
#define SEEN(...) []([[maybe_unused]] Seen& s) -> std::string { return shown(__VA_ARGS__); }

#define DRAWN(...) [](Seen& s) -> std::string { return s.player.wait_for_pictures(), shown(__VA_ARGS__); }

std::string lines(Seen& s) { return s.lines; }
std::string drawn(Seen& s) { return s.player.wait_for_pictures(), s.lines; }
std::string title(Seen& s) { return s.player.windows().title(); }

#define REAL R"(\d+\.\d)"
#define CELL R"(\(-?\d+, -?\d+\))"
#define MAP R"(chunks=\d+ badges=\d+ paint_tex=\S+ water_quads=\d+ chunk_draw=\d+/\d+ms)"
#define SIZES "tex=" REAL " static=" REAL

/// Words, and what is seen once they were said: a text, of which one line has to have this form. Before them
/// none has it, so that no word passes that does nothing.
struct Try {
    const char* before;  ///< said first, and once more with the words
    const char* words;
    const char* form;
    Look look = &lines;
    double within = 5;  ///< seconds
};

constexpr const char *HOME = "race=humans", *ONLINE = "race=humans helpn=0", *TOWN = "race=humans setup=army",
                     *MAP_OF_TOWN = "race=humans setup=army screen=map",
                     *AT_EDGE = "race=humans setup=army edgego=out screen=map",
                     *BEATEN = "race=humans setup=defeat_mana", *GATHERING = "race=humans setup=column",
                     *RINGS = "race=humans mapv=2",
                     *PAINTED = "race=humans mapv=2 kseed=4242 paint=@/ground screen=map",
                     *LARGE = "race=humans mapv=2 razmer=600 screen=map",
                     *PLAIN = "race=humans mapv=2 razmer=600 splat=plain";

const std::string& folder() {
    static const TemporaryFolder one;
    return one.path;
}
int display_rate = 0;

/// What the kingdom was asked.
std::string asked(Seen& s) {
    std::string all;
    for (const auto& [method, arguments] : s.stage.kingdom.asked) all += method + ' ' + arguments + '\n';
    return all;
}
std::string scrolled(Seen& s) {
    Control* const window = s.player.windows().window();
    return window ? shown(window->all<ScrollArea>().front()->offset()) : "";
}
/// Whether the city lies where it did when this was asked first.
std::string stays(Seen& s) {
    static const Vec2 first = s.game.home_pos();
    return shown(s.game.home_pos() == first);
}
auto burning(const Kingdom& land) {
    return std::ranges::count_if(land.objects.of(ObjectKind::player),
                                 [](const MapObject* city) { return city->burns_until > 0; });
}
bool looks_elsewhere(const Seen& s, double far) {
    return s.map.seen_cells().center().distance(s.game.home_pos()) > far;
}
/// Whether the program has gone on for longer than a picture takes.
std::string ends_late(Seen& s) {
    static double ended = 0;
    s.player.wait_for_pictures();
    if (s.player.has_ended && ended == 0) ended = s.seconds;
    return shown(ended > 4);
}
/// One between two others.
std::string fight_in_field(Seen& s) {
    FightView fight;
    fight.name = "Мира";
    fight.enemy.name = "Грумм";
    fight.in_field = true;
    fight.groups_a = {{.initial = 30}};
    fight.groups_b = {{.initial = 20}};
    fight.frames.resize(1);
    s.stage.kingdom.seen.fights = {fight};
    return s.lines;
}
/// The line to the kingdom is cut.
std::string photo_of_lost_line(Seen& s) {
    s.stage.kingdom.cut();
    s.app.frame(0.02);
    return shown(files::exists(folder() + "/lost.png"));
}
/// It is there, but the kingdom says nothing any more.
std::string silence(Seen& s) {
    if (std::exchange(s.stage.kingdom.world_after, 60) < 60) s.stage.kingdom.cut(), s.stage.kingdom.mend();
    return s.lines;
}
/// Whether something of about that colour is drawn in the middle of the screen.
bool has_colour(const Seen& s, Pixel colour) {
    constexpr int NEAR = 40, ENOUGH = 20;
    s.app.window.resize(800, 450);
    s.app.frame(0.01);
    const Picture picture = s.app.canvas.picture();
    s.app.window.resize(160, 90);
    int count = 0;
    for (int y = picture.height() / 4; y < picture.height() * 3 / 4; ++y)
        for (int x = picture.width() / 4; x < picture.width() * 3 / 4; ++x) {
            const Pixel& at = picture.at(x, y);
            count += std::abs(at.r - colour.r) < NEAR && std::abs(at.g - colour.g) < NEAR &&
                     std::abs(at.b - colour.b) < NEAR;
        }
    return count > ENOUGH;
}

const Try TRIES[] = {
    // The device.
    {HOME, "dpi=640", "100", SEEN(std::round(UI::dp(30)))},
    {HOME, "cutout=-120,0,120,80", "120", SEEN(std::round(device().safe_area.right / s.app.canvas.scale()))},
    {"race=humans dpi=420", "edgepad=200", "200", SEEN(s.shell.hud.pad())},
    {HOME, "soundlog=1", ".*SOUND horn.*", [](Seen& s) { return s.game.sound("horn"), s.lines; }},
    {HOME, "pace", "30", SEEN(s.app.frames_at_most())},
    {"race=humans pace", "cap=20", "20", SEEN(s.app.frames_at_most())},
    {"race=humans pace", "hz60", "60", SEEN(display_rate)},
    {"race=humans arena", "arenahz=60", "60", SEEN(display_rate)},
    {HOME, "perfres=400x225", "0.25", SEEN(most_frame_detail)},

    // The way to a kingdom.
    {HOME, "local=7400", "7400", SEEN(s.rules().stand_port)},
    {HOME, "name=Анна", "Анна", SEEN(s.rules().name)},
    {HOME, "kingdom=elves", "elves", SEEN(s.rules().comes_as)},
    {HOME, "worldwait=7", "7", SEEN(s.rules().world_wait)},
    {HOME, "pingidle=7", "7", SEEN(s.rules().ping_idle)},
    {HOME, "pingbps=7", "7", SEEN(s.rules().bytes_per_second)},
    {HOME, "pingwait=7", "7", SEEN(s.rules().ping_wait)},
    {"name=Анна", "offline=1", "yes", SEEN(dev::play_alone(s.words))},
    {HOME, "stand", "yes", SEEN(dev::need_others(s.words))},
    {HOME, "nointro=1", "no", SEEN(dev::tell_story(s.words))},
    {ONLINE, "relogin", "relogin 2: вошёл за \\d+ мс", &lines, 20},
    {ONLINE, "nonetshot=@/lost.png", "yes", &photo_of_lost_line, 15},
    {ONLINE, "nonetretry worldwait=1", ".*NONET нажато «Повторить»: world ждём \\d.*", &silence, 20},
    {ONLINE, "movetrace", "MOVETRACE ready screen=city home=\\d+,\\d+ cam=\\d+,\\d+ vortex=false fire=-"},
    {ONLINE, "wardemo=home", R"(debug \["th",10\])", &asked},
    {ONLINE, "fieldgo=Анна", "fieldgo: отряда Анна нет", &lines, 40},
    {HOME, "ringplay=1", "RINGPLAY: только стенд \\(local=порт\\)"},

    // The game.
    {"", "race=orcs", "orcs", SEEN(s.game.race)},
    {"offline=1", "fresh race=orcs", "orcs", SEEN(s.game.race)},
    {HOME, "seed=5", "5", SEEN(s.game.world_seed)},
    {HOME, "mapv=2", "2", SEEN(s.land().map_v())},
    {HOME, "mapv=2", "dev: святыни \\S+ " CELL "(, \\S+ " CELL ")*"},
    {HOME, "mapv=2", "mapv=2: кольцевая карта, зерно \\d+, замок " CELL ", целей \\d+"},
    {RINGS, "kseed=7", "7", SEEN(s.land().seed())},
    {RINGS, "razmer=300", "300", SEEN(s.land().size())},
    {RINGS, "pole=1", "yes", SEEN(s.land().forest() != nullptr)},
    {RINGS, "homei=9", "no", &stays},
    {RINGS, "gateown=pass1_0:ТЕГ", "ТЕГ", SEEN(s.object("pass1_0").tag)},
    {RINGS, "gatehit=pass1_0", "yes", SEEN(s.object("pass1_0").hit_at > 0)},
    {RINGS, "holyown=holy_land_humans", "ЛИС", SEEN(s.object("holy_land_humans").tag)},
    {ONLINE, "gateal=1", "dev_gate_al", SEEN(s.game.alliance)},
    {HOME, "rookie=4", "4", SEEN(rules::account_day(s.game))},
    {HOME, "actpts=41", "65", SEEN(rules::activity_points(s.game))},
    {"race=humans actpts=41", "actgot=0,1", "yes", SEEN(s.game.daily.activity->opened.has(1))},
    {HOME, "cosm", "2", SEEN(s.game.daily.cosmetics.size())},
    {HOME, "setup=alliances", "g-qa", SEEN(s.game.alliance)},
    {"race=humans setup=surround", "go=1", "attack", SEEN(s.march().kind)},
    {"race=humans setup=wall_burn", "burnn=5", "4", SEEN(burning(s.land()))},
    {HOME, "reveal", "yes", SEEN(s.game.fog.is_open(0))},
    {"race=humans setup=fight", "settle", "no", SEEN(!s.game.marches.empty() && s.march().fight)},
    {HOME, "resv=100,200", "200", SEEN(s.game.resources[Resource::wood])},
    {HOME, "wounded=30", "30", SEEN(s.game.wounded[FOOT])},
    {"race=humans setup=army wounded=30", "healgo", "30", SEEN(s.game.heal_queue.troops.get(FOOT))},
    {HOME, "queues=2", "2", SEEN(s.game.queues_max)},
    {HOME, "blv=sawmill:3,nothing:2,wall", "3", SEEN(rules::building_level(s.game, "sawmill"))},
    {TOWN, "build=farm", "farm", SEEN(s.game.build_queue.empty() ? Id() : Id(s.game.build_queue[0].key))},
    {HOME, "build=farm,farm", "build=farm: .+"},

    // What is seen of it.
    {HOME, "fxlow=1", "yes", SEEN(s.map.fx_low())},
    {HOME, "citycut=shadows", "CITYCUT shadows"},
    {HOME, "levelup=1", "yes", SEEN(s.player.seen("ThLevelup") != nullptr)},
    {HOME, "levelup=farm", "2", SEEN(rules::building_level(s.game, "farm"))},
    {"race=humans blv=town_hall:10", "levelup=1 thup=10", "yes", SEEN(s.player.reads("10 уровень"))},
    {HOME, "intro", "yes", SEEN(s.player.seen("skip_intro") != nullptr)},
    {HOME, "screen=map", "yes", SEEN(s.shell.outlook.on_map())},
    {HOME, "focus=40,50", "40,50", SEEN(s.map.seen_cells().center())},
    {MAP_OF_TOWN, "zoom=0.5", "0.5", SEEN(s.map.zoom())},
    {HOME, "helpn=3", "3", SEEN(s.shell.net.alliance().help)},
    {HOME, "builders", "yes", SEEN(s.player.seen("free_builder") != nullptr)},
    {HOME, "goto=scout", "Туман войны", &title},
    {HOME, "setup=received", "yes", SEEN(s.player.reads("Сундук 80 очков"))},
    {HOME, "setup=approach", "TRACE scene=Атака справа id=\\S+"},
    {"race=humans screen=map", "setup=wall_move", "yes", SEEN(looks_elsewhere(s, 5))},
    {HOME, "setup=z305", "z305: атака 6 (— mana 1 отрядом 600|\\(mana 1, отряд 600\\) не ушла)", &lines, 60},
    {HOME, "setup=rally_rep", "DEVRALLY report ready", &lines, 130},

    // The painted ground.
    {PAINTED, "paint=0", "no", DRAWN(s.map.ground_paint().set() != nullptr)},
    {HOME, "paintnet=http://127.0.0.1:9", "http://127.0.0.1:9/", SEEN(s.map.ground_server()->url())},
    {HOME, "paintunsafe", "yes", SEEN(s.map.ground_server()->tried().takes_any_certificate)},
    {HOME, "paintbytes=9000", "9000", SEEN(s.map.ground_server()->tried().bytes_in_a_frame)},
    {PAINTED, "paintram=1", "yes", DRAWN(s.map.ground_paint().held().pictures < 5)},
    {HOME, "gatesground", "yes", SEEN(s.map.trials().has_gates_in_ground)},
    {LARGE, "splat=plain", "plain", SEEN(s.map.trials().stand ? s.map.trials().stand->folder : "")},
    {LARGE, "splatcur=tiles", "yes", SEEN(s.map.trials().stand&& s.map.trials().stand->is_flat)},
    {PLAIN, "splatonly=1", "yes", SEEN(s.map.trials().shows_only_ground)},
    {PLAIN, "splatnodecor=1", "no", SEEN(s.map.trials().stand->has_scenery)},
    {HOME, "splatmid=0.7", "0.7", SEEN(s.map.trials().ground.patches)},
    {HOME, "splatrep=0.1", "0.25", SEEN(s.map.trials().ground.repeat)},
    {HOME, "splatbias=-0.5", "-0.5", SEEN(s.map.trials().ground.bias)},
    {HOME, "splatfar=0.7:3", "3", SEEN(s.map.trials().ground.coarse.factor)},
    {HOME, "splatoct=0.7:3:0.2", "0.2", SEEN(s.map.trials().ground.wide.angle)},
    {HOME, "navwin=0", "yes", SEEN(WayFinder::looks_everywhere)},
    {HOME, "occ=0", "no", SEEN(s.map.trials().has_tree_cover)},
    {HOME, "occdbg=1", "0.35", SEEN(s.map.trials().tree_cover.g)},

    // What stands on the map.
    {HOME, "bosspose=2", "2", SEEN(s.map.trials().boss_pose.value_or(0))},
    {HOME, "homek=0.3", "0.3", SEEN(s.map.trials().least_at_home)},
    {MAP_OF_TOWN, "facade=1", "FACADE t=" REAL " fronts=0 free=100%"},
    {AT_EDGE, "facade=1 facaderect=1", "FACADE t=" REAL " fronts=\\d+ free=\\d+%"},
    {PAINTED, "gatedbg=1", "yes",
     [](Seen& s) {
         s.map.center_on(s.object("pass1_0").at());
         return shown(has_colour(s, {51, 255, 77, 255}));
     }},
    {MAP_OF_TOWN, "namelog=1", "NAMES 10s place=\\d+ layout=\\d+ zoom=" REAL "\\d\\d cam_x=" REAL, &lines,
     11},
    {MAP_OF_TOWN, "basemark=1", "yes", SEEN(has_colour(s, {255, 48, 48}))},
    {"race=humans setup=landsel screen=map", "trace=1", "TRACE id=\\S+ x=-?" REAL " y=-?" REAL},
    {"race=humans setup=fight", "trace=1", "TRACEX x=-?" REAL " y=-?" REAL " enemy=.+"},
    {"race=humans setup=raid_full screen=map", "trace=1", "WALLGAP -?" REAL "( -?" REAL ")*", &lines, 20},
    {"race=humans setup=landsel screen=map", "orderdrag=1", "ORDERDRAG \\S+ → \\S+: .+ · \\d+ кл\\."},
    {MAP_OF_TOWN, "panx=9", "yes", SEEN(looks_elsewhere(s, 5))},
    {"race=humans setup=landsel", "track", "yes",
     SEEN(s.map.seen_cells().center().distance(rules::march_pos(s.game, s.march())) < 0.5)},

    // Windows.
    {TOWN, "open=army", "Войска.*", &title},
    {TOWN, "open=heroes", "Командиры", &title},
    {TOWN, "open=talents", "yes", SEEN(s.player.reads("Таланты"))},
    {TOWN, "open=profile", "Профиль правителя", &title},
    {TOWN, "open=avatar", "Аватар и рамка", &title},
    {TOWN, "open=rename", "Сменить имя", &title},
    {TOWN, "open=quests", "Задания.*", &title},
    {TOWN, "open=daily", "Дела дня", &title},
    {"race=humans open=daily", "actpeek=0", "yes", SEEN(s.player.seen("chest_details") != nullptr)},
    {TOWN, "open=speedup", "Ускорение.*", &title},
    {TOWN, "open=sp_al", "Ускорение.*", &title},
    {TOWN, "open=sp_noal", "Ускорение.*", &title},
    {TOWN, "open=sp_train", "Ускорение.*", &title},
    {"race=humans setup=army wounded=30", "open=sp_heal", "Ускорение.*", &title},
    {TOWN, "open=city_q", "200", SEEN(s.game.train_queue.empty() ? 0 : s.game.train_queue[0].count)},
    {TOWN, "open=reports", "Отчёты.*", &title},
    {BEATEN, "open=report", ".+", &title},
    {BEATEN, "openrep=1", ".+", &title},
    {"race=humans setup=defeat_mana openrep=1", "course", "yes", SEEN(s.player.reads("Ход боя ▴"))},
    {TOWN, "open=march_mana", "Поход.*", &title},
    {"race=humans open=march_mana", "inf=70", "70", SEEN(s.game.troops[FOOT])},
    {"race=humans open=march_mana", "army=infantry:2:500,archer:1:300", "300", SEEN(s.game.troops[BOW])},
    {TOWN, "open=rally", "Сбор на бегемота: .+", &title},
    {TOWN, "open=march_ai", "Поход.*", &title},
    {TOWN, "open=target", ".+", &title},
    {GATHERING, "open=gatherview", "work",
     SEEN(rules::march_by_id(s.game, s.map.selection().front())->phase)},
    {GATHERING, "open=gatherask", ".+", &title},
    {GATHERING, "open=gathernode", ".+", &title},
    {"race=humans setup=landsel", "open=info", "yes", SEEN(s.player.windows().is_open())},
    {TOWN, "open=herosplash", "yes", SEEN(s.player.reads("НОВЫЙ ГЕРОЙ"))},
    {"race=humans open=herosplash", "owned", "no", SEEN(s.player.reads("НОВЫЙ ГЕРОЙ"))},
    {TOWN, "open=chest", "yes", SEEN(s.player.reads("Сундук 20 очков"))},
    {TOWN, "open=summon", "Призыв.*", &title},
    {TOWN, "open=shop", "Магазин", &title},
    {TOWN, "open=items", "Предметы.*", &title},
    {TOWN, "open=settings", "Настройки.*", &title},
    {TOWN, "open=rookie", "Путь новичка.*", &title},
    {TOWN, "open=events", "События.*", &title},
    {TOWN, "open=expedition", "События.*", &title},
    {TOWN, "open=pass", "yes", SEEN(s.player.reads("уровень 12 из 30"))},
    {TOWN, "open=war", "События.*", &title},
    {TOWN, "open=event", "События.*", &title, 10},
    {TOWN, "open=ranks", "Рейтинги.*", &title},
    {"race=humans open=ranks", "board=arena", "yes", SEEN(s.player.reads("1600"))},
    {TOWN, "open=chat", "yes", SEEN(s.player.reads("А склеп за горой кто-нибудь уже разбил?"))},
    {TOWN, "open=chat", "2", SEEN(s.shell.net.chat_notes.unread(ChatRoom::alliance))},
    {"race=humans open=chat", "room=alliance", "0", SEEN(s.shell.net.chat_notes.unread(ChatRoom::alliance))},
    {"race=humans open=chat", "type=Иду_к_вам", "Иду к вам",
     SEEN(s.player.seen<TextField>("chat_text")->text())},
    {"race=humans open=chat", "kb=300", "300", SEEN(device().keyboard_height)},
    {"race=humans open=daily", "scroll=100", "100", &scrolled},

    // Lines for programs that read along.
    {HOME, "fpslog",
     "FPS t=" REAL " frames=" REAL " max_fps=\\d+ engine_fps=\\d+ scr=city battle=false wall=false "
     "warm=\\d+/\\d+us\\(.*\\)"},
    {"race=humans setup=fight", "fpslog",
     "FPS .* battle=true wall=false warm=[1-9]\\d*/[1-9]\\d*us\\(\\w.*\\)"},
    {HOME, "perf", "FRAME tree_max=" REAL " draw_max=" REAL " slow=\\d+ slow_tick=\\d+ tick_max=" REAL},
    {HOME, "perf",
     "PERF scr=city max_fps=\\d+ battle=false fps=\\d+ proc=" REAL " map_draw=" REAL " max_draw=" REAL
     " rcpu=" REAL " rgpu=" REAL " calls=\\d+ prims=\\d+ items=\\d+ vram=\\d+M"},
    {HOME, "perf", "MEM static=\\d+M " MAP " nav_maps=\\d+"},
    {"race=humans setup=fight", "perf", "PROF ms/кадр: .*fxb.face=.*fxp.figs=.*fxp.nums=" REAL "\\d.*"},
    {"race=humans paintnet=http://127.0.0.1:9", "perf",
     "PAINT got=0 conns=[1-9]\\d* step_max=" REAL "\\d frame_max=" REAL "\\d read_max=0 busy=false"},
    {MAP_OF_TOWN, "perf=1", "PERF fog_bake \\d+×\\d+ куски \\d+ мкс",
     [](Seen& s) { return staging::reveal_all(s.game), s.lines; }},
    {MAP_OF_TOWN, "perfskip", "no", SEEN(s.app.canvas.world().visible())},
    {HOME, "perfnoui", "no", SEEN(s.player.seen("nav_bottom") != nullptr)},
    {ONLINE, "fxlog=1", "FXFIELD Мира против Грумм: 30 / 20 бойцов, кадров 1", &fight_in_field},
    {TOWN, "fwlog open=march_ai", "FWARN us=\\d+ wall_ms=\\d+ wins=\\d runs=5 each=\\[\\d+\\]"},
    {HOME, "memfly memnav", "MEMFLY nav route=\\d+ за \\d+ мс nav_maps=1"},
    {HOME, "memfly memz=0.9", "0.9", SEEN(s.map.zoom())},
    {HOME, "memfly memidle=1", "MEMFLY done static=\\d+M max_chunks=\\d+ " MAP, &lines, 40},
    {TOWN, "fxfly", "FXFLY fightfly " SIZES " за \\d+ мс, бой шёл: (true|false)", &lines, 500},
    {HOME, "fx3=8", "FX3 конец: маршей [1-9]\\d*", &lines, 12},
    {PAINTED, "paintopen panwait=1",
     "PAINTOPEN \\{\"paint_on\":true,\"load_ms\":.*[1-9].*,\"frames_ms\":.*\\}", &drawn},
    {HOME, "paintpan panwait=1",
     "PAN k_mostu кадров=\\d+ кс=" REAL " макс_кадр=" REAL
     " мс static=\\d+M tex=\\d+M video=\\d+M зум=1.00 " MAP,
     &lines, 30},
    {HOME, "paintpan panwait=1 panat=40:50 panz=0.8 panstep=1", "PAN at_40_50_0.8 кадров=11 .*"},
    {HOME, "paintpan panwait=1 panat=40:50 panshot=@", "yes",
     SEEN(files::exists(folder() + "/at_40_50_1.0.png"))},
    {HOME, "paintpan panwait=1 panat=40:50 panquit", "no", SEEN(!s.player.has_ended)},
    {HOME, "paintpan panreveal=1", "yes", SEEN(s.game.fog.is_open(0))},
    {HOME, "paintpan paintobjs", "OBJS \\[\\{.*"},
    {HOME, "paintpan paintpath scoutx=50 scouty=60", "PATH home " CELL " -> \\(50, 60\\): \\[\\[.*\\]\\]"},
    {PAINTED, "paintpan panwait=0 occwalk=60:88,70:88 occsec=3 occshots=2 occzooms=0.6",
     "OCC зум=0.6 кадр=1 клетка=70.0:88.0 отрезков=[1-9]\\d* кусков=[1-9]\\d* кадров=[1-9]\\d* кс=" REAL,
     &drawn, 8},
    {HOME, "paintpan occwalk=40:50,48:50 occroute=1", "OCCROUTE \\[\\[40,50\\],(.*,)?\\[48,50\\]\\]"},
    {HOME, "paintpan occwalk=40:50 occobjs=0:0:240:240",
     "OCCOBJ \\[\\[\"(camp|ai|ruins|node|boss)\",\"\\w*\",[\\d.]+,[\\d.]+\\].*"},

    // Armies.
    {HOME, "arena", "yes", SEEN(arena::layer(s.app.controls) != nullptr)},
    {"race=humans arena", "at=900", "yes", SEEN(s.player.button("К арене") && s.player.reads("Ураг Кровавый"))},
    {TOWN, "navgo", "navgo: \\S+ (camp|node) " CELL ", объектов на прямой [1-9]\\d*, отправлен true"},
    {TOWN, "navto=nothing", "navgo: цели нет"},
    {TOWN, "edgego=back edgedirs=0,4 edgein=4.5",
     "edgego back: 2 отрядов, приход через 4.5 с \\(точно — через " REAL "\\d с\\)"},
    {"race=humans setup=army edgego=back", "edgefar=4", "yes",
     SEEN(s.march().to.distance(s.game.home_pos()) > 6)},
    {TOWN, "edgego=out", "edgego out: 8 отрядов, приход через 0.0 с \\(точно — через 0.00 с\\)"},
    {TOWN, "edgego=objback",
     "edgego objback: от \\S+ (camp|node|mana) " CELL " домой, путь \\[" CELL ".*\\]"},
    {TOWN, "edgego=fight", "edgego fight: \\d+ отрядов, приход через 6.0 с"},
    {TOWN, "edgego=redirect", "edgego redirect: из " CELL " на \\S+ " CELL ", путь \\[.*\\]"},

    // The end.
    {HOME, "fieldbench=3",
     R"(FIELDBENCH \{"masks":\[(\{"seed":\d+,"ms":[\d.]+,"digest":"\w+"\},?){3}\],.*"on":\{.*"n":3,.*)"},
    {HOME, "hierbench=60 hsize=240",
     R"(HIERBENCH \{"size":240,.*"mask_adopt":true,.*"graph_nodes":[1-9].*"hier_n":60,.*"full_n":[1-5],.*)"},
    {HOME, "shot=@/a.png", "yes", DRAWN(files::exists(folder() + "/a.png"))},
    {"", "shot=@/people.png", "yes", DRAWN(files::exists(folder() + "/people.png"))},
    {"", "shot=@/late.png wait=3", "yes", &ends_late, 8},
    {"", "shot=@/b shots=1,2", "yes", DRAWN(files::exists(folder() + "/b_2.png"))},
    {"race=humans shot=@/c shots=1", "shotmap", "yes", SEEN(s.shell.outlook.on_map())},
    {"", "shot=@/nowhere/a.png", ".*there is no picture.*", &drawn},
    {"", "shot", ".*there is no picture.*", &drawn},
};

/// Known, so that nobody wonders why they do nothing.
constexpr std::string_view WITHOUT_EFFECT[] = {"fwsync", "chunkkeep", "paintpads", "paintfg"};

DevWords words_of(std::string text) {
    for (std::size_t at; (at = text.find('@')) != text.npos;) text.replace(at, 1, folder());
    DevWords words;
    for (const std::string& word : text::split(text, " "))
        if (!word.empty()) words.add(word);
    return words;
}

/// Whether the client has to begin anew with them. All others are said to somebody who plays already.
bool need_start(const DevWords& words) {
    bool any_later = false;
    for (const auto& [name, text] : words)
        for (const dev::Word& word : dev::all_words()) {
            if (word.name != name) continue;
            if (word.act.index() == 1 || word.act.index() == 2) return true;
            any_later = any_later || word.act.index() > 2;
        }
    return !any_later || dev::need_others(words);
}

/// The painted ground that comes with the game, with pictures that are read at once.
void copy_ground(const std::string& to) {
    const std::string from = "assets/paint/";
    const std::string pixels(64 * 4, '\x7f');
    files::make_folders(to);
    for (const std::string& name : files::list(from))
        files::replace(to + '/' + name, name.ends_with(".ctex")
                                            ? ChipPicture{ChipPicture::Kind::plain, 8, 8, 1, pixels}.pack()
                                            : files::read(from + name));
}

class Trials {
  public:
    Trials() {
        use_data(Data::load("data"));
        { Player player(own_game.save()); }
        copy_ground(folder() + "/ground");
        device().set_refresh_rate = [](int rate) { return display_rate = rate, true; };
        logs::set_sink([this](logs::Level, std::string_view line) { (heard += line) += '\n'; });
        session_app().window.resize(160, 90);  // nobody looks: the fewer pixels, the faster
        testing::internal::CaptureStdout();
    }
    ~Trials() {
        session_app().window.resize(800, 450);
        testing::internal::GetCapturedStdout();
        logs::set_sink({});
        device().set_refresh_rate = {};
    }

    /// Answers what is wrong.
    std::string play(const Try& row) {
        const std::regex form(row.form);
        if (std::exchange(before, row.before) != row.before) {
            start(before);
        } else {
            player->started.clear();
            player->windows().close_all();
        }
        display_rate = 0;
        read();
        heard.clear();
        if (sees(row, form)) return fmt::format("{} has nothing to do after {}\n", row.words, before);
        const std::string all = before + ' ' + row.words;
        if (need_start(words_of(row.words))) {
            start(all);
            before = "?";
        } else {
            words = words_of(all);
            player->obey(words);
        }
        said_at = frames::now();
        for (double passed = 0; passed < row.within && !sees(row, form); passed += pass(row)) {
        }
        if (sees(row, form)) return "";
        return fmt::format("{} should bring \"{}\", but there is: {}\n", all, row.form, last.substr(0, 1000));
    }

  private:
    void start(const std::string& said) {
        constexpr double ARRIVES = 3;
        words = words_of(said);
        stage.reset();
        stage.emplace(session_app());
        stage->options.paint = folder() + '/';
        if (words.has("offline")) stage->options.save = own_game.save();
        std::vector<std::string> all;
        for (const auto& [name, text] : words) all.push_back(text.empty() ? name : name + '=' + text);
        player = &stage->alone(all);
        wait(0.1);
        for (double passed = 0; passed < ARRIVES && !player->has_obeyed(); passed += 0.1) wait(0.1);
    }
    /// Nobody sees the frames, but some words wait for them to be drawn.
    void wait(double seconds) {
        player->wait(seconds, seconds);
        frames::frame_drawn.come();
    }
    double pass(const Try& row) {
        const double step = row.within > 20 ? 0.25 : 0.1;
        wait(step);
        return step;
    }
    void read() {
        heard += testing::internal::GetCapturedStdout();
        testing::internal::CaptureStdout();
    }
    bool sees(const Try& row, const std::regex& form) {
        read();
        Seen seen{*stage, *player, words, heard, frames::now() - said_at};
        last = row.look(seen);
        const std::vector<std::string> lines = text::split(last, "\n");
        return std::ranges::any_of(lines, [&](const auto& line) { return std::regex_match(line, form); });
    }

    SaveFolder own_game;
    std::optional<dev::Stage> stage;
    dev::Player* player = nullptr;
    DevWords words;
    std::string before = "?", heard, last;
    double said_at = 0;
};

TEST(EachWord, does_what_it_says) {
    std::set<std::string, std::less<>> tried(std::begin(WITHOUT_EFFECT), std::end(WITHOUT_EFFECT)), opened;
    std::optional<Trials> trials(std::in_place);  // while it goes on, it hears all that is printed
    std::string faults;
    for (const Try& row : TRIES) {
        const double t0 = clocks::steady();
        faults += trials->play(row);
        if (clocks::steady() - t0 > 0.5)
            std::fprintf(stderr, "SLOW %.2f %s | %s\n", clocks::steady() - t0, row.before, row.words);
        for (const auto& [name, text] : words_of(row.words)) {
            tried.insert(name);
            if (name == "open") opened.insert(text);
        }
    }
    trials.reset();
    if (!faults.empty()) ADD_FAILURE() << faults;
    for (const dev::Word& word : dev::all_words())
        EXPECT_TRUE(tried.contains(word.name)) << "nobody tries " << word.name;
    for (const std::string_view window : dev::openers())
        EXPECT_TRUE(opened.contains(window)) << "nobody tries open=" << window;
}

TEST(Lines, a_rally_is_shared_among_three) {
    std::vector<int> soldiers;
    for (const RallyRow& row : dev::rally_rows(7200)) soldiers.push_back(row.n0);
    EXPECT_EQ(soldiers, (std::vector<int>{3240, 2376, 1584}));
}

}  // namespace
