#include "base/chip_picture.h"
#include "content/heroes.h"
#include "engine/frame_detail.h"
#include "engine/scroll_area.h"
#include "engine/text_field.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/progress/activity.h"
#include "game/progress/rookie.h"
#include "kingdom/forest.h"
#include "kit/scale.h"
#include "nav/way_finder.h"
#include "screens/dev/words/deeds.h"
#include "screens/windows/season/arena_replay.h"
#include "staging/land.h"
#include "staging/states/parts.h"
#include "tests/screens/word_trials.h"

// What each word of a developer does.

namespace {

using staging::BOW;
using staging::FOOT;

constexpr const char *HOME = "race=humans", *ONLINE = "race=humans helpn=0",
                     *TOWN = "race=humans setup=grown", *MAP_OF_TOWN = "race=humans setup=grown screen=map",
                     *AT_EDGE = "race=humans setup=grown edgego=out screen=map",
                     *BEATEN = "race=humans setup=defeat_mana", *GATHERING = "race=humans setup=column",
                     *RINGS = "race=humans mapv=2", *PAINTED = "race=humans mapv=2 kseed=4242 screen=map",
                     *LARGE = "race=humans mapv=2 razmer=600 screen=map",
                     *PLAIN = "race=humans mapv=2 razmer=600 splat=plain";

SessionRules way(const BegunClient& s) {
    SessionRules rules;
    dev::act(DevWords(s.words), rules);
    return rules;
}
/// What the kingdom was asked.
std::string asked(BegunClient& s) {
    std::string all;
    for (const auto& [method, arguments] : s.stage.kingdom.asked) all += method + ' ' + arguments + '\n';
    return all;
}
std::string scrolled(BegunClient& s) {
    Control* const window = s.player.windows().window();
    return window ? shown(window->all<ScrollArea>().front()->offset()) : "";
}
auto burning(const Kingdom& land) {
    return std::ranges::count_if(land.objects.of(ObjectKind::player),
                                 [](const MapObject* city) { return city->burns_until > 0; });
}
bool looks_elsewhere(BegunClient& s, double far) {
    return s.map.seen_cells().center().distance(s.game.home_pos()) > far;
}
/// One between two others.
std::string fight_in_field(BegunClient& s) {
    FightView fight;
    fight.name = "Мира";
    fight.enemy.name = "Грумм";
    fight.in_field = true;
    fight.groups_a = {{.initial = 30}};
    fight.groups_b = {{.initial = 20}};
    fight.frames.resize(1);
    s.stage.kingdom.seen.fights = {fight};
    return lines(s);
}
/// The line to the kingdom is cut.
std::string photo_of_lost_line(BegunClient& s) {
    s.stage.kingdom.cut();
    return shown(files::exists(s.folder.path + "/lost.png"));
}
/// It is there, but the kingdom says nothing any more.
std::string silence(BegunClient& s) {
    if (std::exchange(s.stage.kingdom.world_after, 60) < 60) s.stage.kingdom.cut(), s.stage.kingdom.mend();
    return lines(s);
}
/// Whether something of about that colour is drawn in the middle of the screen.
bool has_colour(BegunClient& s, Pixel colour) {
    constexpr int NEAR = 40, ENOUGH = 20;
    const Picture picture = s.app.canvas.picture();
    int count = 0;
    for (int y = picture.height() / 4; y < picture.height() * 3 / 4; ++y)
        for (int x = picture.width() / 4; x < picture.width() * 3 / 4; ++x) {
            const Pixel& at = picture.at(x, y);
            count += std::abs(at.r - colour.r) < NEAR && std::abs(at.g - colour.g) < NEAR &&
                     std::abs(at.b - colour.b) < NEAR;
        }
    return count > ENOUGH;
}
std::string door_of_gate(BegunClient& s) {
    s.map.center_on(s.object("pass1_0").at());
    return shown(has_colour(s, {51, 255, 77}));
}

const Try THE_DEVICE[] = {
    {HOME, "dpi=640", "100", SEEN(std::round(UI::dp(30)))},
    {HOME, "cutout=-120,0,120,80", "120", SEEN(std::round(device().safe_area.right / s.app.canvas.scale()))},
    {"race=humans dpi=420", "edgepad=200", "200", SEEN(s.shell.hud.pad())},
    {HOME, "soundlog=1", "%sSOUND horn%s", [](BegunClient& s) { return s.game.sound("horn"), lines(s); }},
    {HOME, "pace", "30", SEEN(s.app.frames_at_most())},
    {"race=humans pace", "cap=20", "20", SEEN(s.app.frames_at_most())},
    {"race=humans pace", "hz60", "60", SEEN(s.listener.display_rate())},
    {"race=humans arena", "arenahz=60", "60", SEEN(s.listener.display_rate())},
    {HOME, "perfres=400x225", "0.25", SEEN(most_frame_detail)},
};

const Try THE_WAY_TO_A_KINGDOM[] = {
    {HOME, "local=7400", "7400", SEEN(way(s).stand_port)},
    {HOME, "name=Анна", "Анна", SEEN(way(s).name)},
    {HOME, "kingdom=elves", "elves", SEEN(way(s).comes_as)},
    {HOME, "worldwait=7", "7", SEEN(way(s).world_wait)},
    {HOME, "pingidle=7", "7", SEEN(way(s).ping_idle)},
    {HOME, "pingbps=7", "7", SEEN(way(s).bytes_per_second)},
    {HOME, "pingwait=7", "7", SEEN(way(s).ping_wait)},
    {"name=Анна", "offline=1", "yes", SEEN(dev::play_alone(DevWords(s.words)))},
    {HOME, "stand", "yes", SEEN(dev::need_others(DevWords(s.words)))},
    {HOME, "nointro=1", "no", SEEN(dev::tell_story(DevWords(s.words)))},
    {ONLINE, "relogin", "relogin 2: вошёл за %d мс", &lines, 20},
    {ONLINE, "nonetshot=@/lost.png", "yes", &photo_of_lost_line, 15},
    {ONLINE, "nonetretry worldwait=1", "%sNONET нажато «Повторить»: world ждём %.1f с", &silence, 20},
    {ONLINE, "movetrace", "MOVETRACE ready screen=city home=%d,%d cam=%d,%d vortex=false fire=-"},
    {ONLINE, "wardemo=home", R"(debug ["th",10])", &asked},
    {ONLINE, "fieldgo=Анна", "fieldgo: отряда Анна нет", &lines, 40},
    {HOME, "ringplay=1", "RINGPLAY: только стенд (local=порт)"},
};

const Try THE_GAME[] = {
    {"", "race=orcs", "orcs", SEEN(s.game.race)},
    {"offline=1", "fresh race=orcs", "orcs", SEEN(s.game.race)},
    {HOME, "seed=5", "5", SEEN(s.game.world_seed)},
    {HOME, "mapv=2", "2", SEEN(s.land().map_v())},
    {HOME, "mapv=2", "dev: святыни %w (%d, %d), %w (%d, %d)%s"},
    {HOME, "mapv=2", "mapv=2: кольцевая карта, зерно %d, замок (%d, %d), целей %d"},
    {RINGS, "kseed=7", "7", SEEN(s.land().seed())},
    {RINGS, "razmer=300", "300", SEEN(s.land().size())},
    {RINGS, "pole=1", "yes", SEEN(s.land().forest() != nullptr)},
    {RINGS, "homei=9", "95,208", SEEN(s.game.home_pos())},
    {RINGS, "gateown=pass1_0:ТЕГ", "ТЕГ", SEEN(s.object("pass1_0").tag)},
    {RINGS, "gatehit=pass1_0", "yes", SEEN(s.object("pass1_0").hit_at > 0)},
    {RINGS, "holyown=holy_land_humans", "ЛИС", SEEN(s.object("holy_land_humans").tag)},
    {ONLINE, "gateal=1", "dev_gate_al", SEEN(s.game.alliance)},
    {HOME, "rookie=4", "4", SEEN(rules::account_day(s.game))},
    {HOME, "actpts=41", "45", SEEN(rules::activity_points(s.game))},
    {"race=humans actpts=41", "actgot=0,1", "yes", SEEN(s.game.daily.activity->opened.has(1))},
    {HOME, "cosm", "2", SEEN(s.game.daily.cosmetics.size())},
    {HOME, "setup=alliances", "g-qa", SEEN(s.game.alliance)},
    {HOME, "setup=allyances", "%ssetup=allyances: nobody knows that%s"},
    {"race=humans setup=surround", "go=1", "attack", SEEN(s.march().kind)},
    {"race=humans setup=wall_burn", "burnn=5", "4", SEEN(burning(s.land()))},
    {HOME, "reveal", "yes", SEEN(s.game.fog.is_open(0))},
    {ONLINE, "reveal", "yes", SEEN(s.game.fog.is_open(0))},
    {"race=humans setup=fight", "settle", "no", SEEN(!s.game.marches.empty() && s.march().fight)},
    {HOME, "resv=100,200", "200", SEEN(s.game.resources[Resource::wood])},
    {HOME, "wounded=30", "30", SEEN(s.game.wounded[FOOT])},
    {"race=humans setup=grown wounded=30", "healgo", "30", SEEN(s.game.heal_queue.troops.get(FOOT))},
    {HOME, "queues=2", "2", SEEN(s.game.queues_max)},
    {HOME, "blv=sawmill:3,nothing:2,wall", "3", SEEN(rules::building_level(s.game, "sawmill"))},
    {TOWN, "build=farm", "farm", SEEN(s.game.build_queue.empty() ? Id() : Id(s.game.build_queue[0].key))},
    {HOME, "build=farm,farm", "build=farm: %w"},
};

const Try THE_VIEW[] = {
    {HOME, "fxlow=1", "yes", SEEN(s.map.fx_low())},
    {HOME, "citycut=shadows", "CITYCUT shadows"},
    {HOME, "citycut=sprites", "no", SEEN(s.player.city().buildings().front().sprite->visible())},
    {HOME, "levelup=1", "yes", SEEN(s.player.seen("ThLevelup") != nullptr)},
    {HOME, "levelup=farm", "2", SEEN(rules::building_level(s.game, "farm"))},
    {"race=humans levelup=1", "blv=town_hall:10", "no", SEEN(s.player.seen("ThLevelup") != nullptr)},
    {HOME, "thup=11", "yes", SEEN(s.player.reads("10 уровень"))},
    {HOME, "intro", "yes", SEEN(s.player.seen("skip_intro") != nullptr)},
    {HOME, "screen=map", "yes", SEEN(s.shell.outlook.on_map())},
    {HOME, "focus=40,50", "40,50", SEEN(s.map.seen_cells().center())},
    {MAP_OF_TOWN, "zoom=0.5", "0.5", SEEN(s.map.zoom())},
    {HOME, "helpn=3", "3", SEEN(s.shell.net.alliance().help)},
    {HOME, "builders", "yes", SEEN(s.player.seen("free_builder") != nullptr)},
    {HOME, "goto=scout", "Туман войны", &title},
    {HOME, "setup=received", "yes", SEEN(s.player.reads("Сундук 80 очков"))},
    {HOME, "setup=approach", "TRACE scene=Атака справа id=%w"},
    {"race=humans screen=map", "setup=wall_move", "yes", SEEN(looks_elsewhere(s, 5))},
    {HOME, "setup=z305", "z305: атака 6 %w", &lines, 60},
    {HOME, "setup=rally_rep", "DEVRALLY report ready", &lines, 130},
};

const Try THE_PAINTED_GROUND[] = {
    {PAINTED, "paint=art", "art", SEEN(LandPaint::tried)},
    {PAINTED, "paint=0", "no", SEEN(s.map.ground_paint().set() != nullptr)},
    {HOME, "paintnet=http://127.0.0.1:9", "http://127.0.0.1:9/", SEEN(s.map.ground_server()->url())},
    {HOME, "paintunsafe", "yes", SEEN(s.map.ground_server()->tried().takes_any_certificate)},
    {HOME, "paintbytes=9000", "9000", SEEN(s.map.ground_server()->tried().bytes_in_a_frame)},
    {PAINTED, "paintram=1", "yes", SEEN(s.map.ground_paint().held().pictures < 5)},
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
};

const Try THE_MAP[] = {
    {HOME, "bosspose=2", "2", SEEN(s.map.trials().boss_pose.value_or(0))},
    {HOME, "homek=0.3", "0.3", SEEN(s.map.trials().least_at_home)},
    {MAP_OF_TOWN, "facade=1", "FACADE t=%.1f fronts=0 free=100%%"},
    {AT_EDGE, "facade=1 facaderect=1", "FACADE t=%.1f fronts=%n free=%d%%"},
    {PAINTED, "gatedbg=1", "yes", &door_of_gate},
    {MAP_OF_TOWN, "namelog=1", "NAMES 10s place=%d layout=%d zoom=%.3f cam_x=%.1f", &lines, 11},
    {MAP_OF_TOWN, "basemark=1", "yes", SEEN(has_colour(s, {255, 48, 48}))},
    {"race=humans setup=landsel screen=map", "trace=1", "TRACE id=%w x=%.1f y=%.1f"},
    {"race=humans setup=fight", "trace=1", "TRACEX x=%.1f y=%.1f enemy=%w"},
    {"race=humans setup=raid_full screen=map", "trace=1", "WALLGAP %.1f%s", &lines, 20},
    {"race=humans setup=landsel screen=map", "orderdrag=1", "ORDERDRAG %w → %w: %w · %d кл."},
    {MAP_OF_TOWN, "panx=9", "yes", SEEN(looks_elsewhere(s, 5))},
    {"race=humans setup=landsel", "track", "yes",
     SEEN(s.map.seen_cells().center().distance(rules::march_pos(s.game, s.march())) < 0.5)},
};

const Try WINDOWS[] = {
    {TOWN, "open=army", "Войска%s", &title},
    {TOWN, "open=heroes", "Командиры", &title},
    {TOWN, "open=talents", "yes", SEEN(s.player.reads("Таланты"))},
    {TOWN, "open=profile", "Профиль правителя", &title},
    {TOWN, "open=avatar", "Аватар и рамка", &title},
    {TOWN, "open=rename", "Сменить имя", &title},
    {TOWN, "open=quests", "Задания%s", &title},
    {TOWN, "open=daily", "Дела дня", &title},
    {"race=humans open=daily", "actpeek=0", "yes", SEEN(s.player.seen("chest_details") != nullptr)},
    {HOME, "open=speedup", "Ускорение%s", &title},
    {HOME, "open=sp_al", "Ускорение%s", &title},
    {HOME, "open=sp_noal", "Ускорение%s", &title},
    {TOWN, "open=sp_train", "Ускорение%s", &title},
    {"race=humans setup=grown wounded=30", "open=sp_heal", "Ускорение%s", &title},
    {TOWN, "open=city_q", "200", SEEN(s.game.train_queue.empty() ? 0 : s.game.train_queue[0].count)},
    {TOWN, "open=reports", "Отчёты%s", &title},
    {BEATEN, "open=report", "%w", &title},
    {BEATEN, "openrep=1", "%w", &title},
    {"race=humans setup=defeat_mana openrep=1", "course", "yes", SEEN(s.player.reads("Ход боя ▴"))},
    {TOWN, "open=march_mana", "Поход%s", &title},
    {"race=humans open=march_mana", "inf=70", "70", SEEN(s.game.troops[FOOT])},
    {"race=humans open=march_mana", "army=infantry:2:500,archer:1:300", "300", SEEN(s.game.troops[BOW])},
    {TOWN, "open=rally", "Сбор на бегемота: %w", &title},
    {TOWN, "open=march_ai", "Поход%s", &title},
    {TOWN, "open=target", "%w", &title},
    {GATHERING, "open=gatherview", "work",
     SEEN(rules::march_by_id(s.game, s.map.selection().front())->phase)},
    {GATHERING, "open=gatherask", "yes", SEEN(s.player.reads("Прервать сбор?"))},
    {GATHERING, "open=gathernode", "%w", &title},
    {"race=humans setup=landsel", "open=info", "yes", SEEN(s.player.windows().is_open())},
    {TOWN, "open=herosplash", "yes", SEEN(s.player.reads("НОВЫЙ ГЕРОЙ"))},
    {"race=humans open=herosplash", "owned", "no", SEEN(s.player.reads("НОВЫЙ ГЕРОЙ"))},
    {TOWN, "open=chest", "yes", SEEN(s.player.reads("Сундук 20 очков"))},
    {TOWN, "open=summon", "Призыв%s", &title},
    {TOWN, "open=shop", "Магазин", &title},
    {TOWN, "open=items", "Предметы%s", &title},
    {TOWN, "open=settings", "Настройки%s", &title},
    {TOWN, "open=rookie", "Путь новичка%s", &title},
    {TOWN, "open=events", "События%s", &title},
    {TOWN, "open=expedition", "События%s", &title},
    {TOWN, "open=pass", "yes", SEEN(s.player.reads("Сезон 1 · уровень 12 из 30"))},
    {TOWN, "open=war", "События%s", &title},
    {TOWN, "open=event", "События%s", &title, 10},
    {TOWN, "open=ranks", "yes", SEEN(s.player.reads("Ураг 1"))},
    {"race=humans open=ranks", "board=arena", "yes", SEEN(s.player.reads("1600"))},
    {TOWN, "open=chat", "yes", SEEN(s.player.reads("А склеп за горой кто-нибудь уже разбил?"))},
    {TOWN, "open=chat", "2", SEEN(s.shell.net.chat_notes.unread(ChatRoom::alliance))},
    {"race=humans open=chat", "room=alliance", "0", SEEN(s.shell.net.chat_notes.unread(ChatRoom::alliance))},
    {"race=humans open=chat", "type=Иду_к_вам", "Иду к вам",
     SEEN(s.player.seen<TextField>("chat_text")->text())},
    {"race=humans open=chat", "kb=300", "yes",
     SEEN(s.player.seen("chat_panel")->on_canvas() ==
          Rect{0, 0, s.app.canvas.size().x, s.app.canvas.size().y})},
    {"race=humans open=daily", "scroll=100", "100", &scrolled},
};

const Try LINES[] = {
    {HOME, "fpslog",
     "FPS t=%.1f frames=%.1f max_fps=%d engine_fps=%d scr=city battle=false wall=false "
     "warm=%d/%dus(%s)"},
    {"race=humans setup=fight", "fpslog", "FPS %s battle=true wall=false warm=%n/%nus(%w)"},
    {HOME, "perf", "FRAME tree_max=%.1f draw_max=%.1f slow=%d slow_tick=%d tick_max=%.1f"},
    {HOME, "perf",
     "PERF scr=city max_fps=%d battle=false fps=%d proc=%.1f map_draw=%.1f max_draw=%.1f"
     " rcpu=%.1f rgpu=%.1f calls=%d prims=%d items=%d vram=%dM"},
    {HOME, "perf",
     "MEM static=%dM chunks=%d badges=%d paint_tex=%s water_quads=%d chunk_draw=%d/%dms nav_maps=%d"},
    {"race=humans setup=fight", "perf", "PROF ms/кадр: %sfxb.face=%sfxp.figs=%sfxp.nums=%.2f%s"},
    {"race=humans paintnet=http://127.0.0.1:9", "perf",
     "PAINT got=0 conns=%n step_max=%.2f frame_max=%.2f read_max=0 busy=false"},
    {MAP_OF_TOWN, "perf=1", "PERF fog_bake %d×%d куски %d мкс",
     [](BegunClient& s) { return staging::reveal_all(s.game), lines(s); }},
    {MAP_OF_TOWN, "perfskip", "no", SEEN(s.app.canvas.world().visible())},
    {HOME, "perfnoui", "no", SEEN(s.player.seen("nav_bottom") != nullptr)},
    {ONLINE, "fxlog=1", "FXFIELD Мира против Грумм: 30 / 20 бойцов, кадров 1", &fight_in_field},
    {TOWN, "fwlog open=march_ai", "FWARN us=%d wall_ms=%d wins=%d runs=5 each=[%d]"},
    {HOME, "memfly memnav", "MEMFLY nav route=%d за %d мс nav_maps=1"},
    {HOME, "memfly memz=0.9", "0.9", SEEN(s.map.zoom())},
    {HOME, "memfly memidle=1",
     "MEMFLY done static=%dM max_chunks=%d chunks=%d badges=%d paint_tex=%s water_quads=%d "
     "chunk_draw=%d/%dms",
     &lines, 40},
    {TOWN, "fxfly", "FXFLY fightfly tex=%.1f static=%.1f за %d мс, бой шёл: %w", &lines, 500},
    {HOME, "fx3=8", "FX3 конец: маршей %n", &lines, 12},
    {"race=humans mapv=2 kseed=4242", "paintopen panwait=0",
     R"(PAINTOPEN {"paint_on":%w,"load_ms":%n,"loaded":%d,"frames_ms":[%w],"max_ms":%s})"},
    {HOME, "paintpan panwait=1",
     "PAN k_mostu кадров=%d кс=%.1f макс_кадр=%.1f"
     " мс static=%dM tex=%dM video=%dM зум=1.00 chunks=%d badges=%d paint_tex=%s water_quads=%d "
     "chunk_draw=%d/%dms",
     &lines, 30},
    {HOME, "paintpan panwait=1 panat=40:50 panz=0.8 panstep=1", "PAN at_40_50_0.8 кадров=1%d %s"},
    {HOME, "paintpan panwait=1 panat=40:50 panshot=@", "yes",
     SEEN(files::exists(s.folder.path + "/at_40_50_1.0.png"))},
    {HOME, "paintpan panwait=1 panat=40:50 panquit", "no", SEEN(!s.player.has_ended)},
    {HOME, "paintpan panreveal=1", "yes", SEEN(s.game.fog.is_open(0))},
    {HOME, "paintpan paintobjs", "OBJS [{%s"},
    {HOME, "paintpan paintpath scoutx=50 scouty=60", "PATH home (%d, %d) -> (50, 60): [[%w]]"},
    {PAINTED, "paintpan panwait=0 occwalk=165:76,172:76 occsec=3 occshots=2 occzooms=0.6",
     "OCC зум=0.6 кадр=1 клетка=172.0:76.0 отрезков=%n кусков=%n кадров=%n кс=%.1f", &lines, 8},
    {HOME, "paintpan occwalk=40:50,48:50 occroute=1", "OCCROUTE [[40,50],%s[48,50]]"},
    {HOME, "paintpan occwalk=40:50 occobjs=0:0:240:240", R"(OCCOBJ [["%w","%s",%s,%s]%s])"},
};

const Try ARMIES[] = {
    {HOME, "arena", "yes", SEEN(arena::layer(s.app.controls) != nullptr)},
    {"race=humans arena", "at=900", "yes",
     SEEN(s.player.button("К арене") && s.player.reads("Ураг Кровавый"))},
    {TOWN, "navgo", "navgo: %w %w (%d, %d), объектов на прямой %n, отправлен true"},
    {TOWN, "navto=nothing", "navgo: цели нет"},
    {TOWN, "edgego=back edgedirs=0,4 edgein=4.5",
     "edgego back: 2 отрядов, приход через 4.5 с (точно — через %.2f с)"},
    {"race=humans setup=grown edgego=back", "edgefar=4", "yes",
     SEEN(s.march().to.distance(s.game.home_pos()) > 6)},
    {TOWN, "edgego=out", "edgego out: 8 отрядов, приход через 0.0 с (точно — через 0.00 с)"},
    {TOWN, "edgego=objback", "edgego objback: от %w %w (%d, %d) домой, путь [(%d, %d)%s]"},
    {TOWN, "edgego=fight", "edgego fight: %d отрядов, приход через 6.0 с"},
    {TOWN, "edgego=redirect", "edgego redirect: из (%d, %d) на %w (%d, %d), путь [%s]"},
};

const Try THE_END[] = {
    {HOME, "fieldbench=3",
     R"(FIELDBENCH {"mask_ms":[%n,%n,%n],"digest_4242":"%w","digest_1":"%w","digest_7":"%w",)"
     R"("decor_ms":%s,"decor_n":%n,"grid_off_ms":%s,"grid_on_ms":%s,)"
     R"("path_off":{%s,"fail":0},"path_on":{%s,"fail":0},"n":3})"},
    {HOME, "hierbench=60 hsize=240",
     R"(HIERBENCH {"size":240,%s"mask_adopt":true,%s"graph_nodes":%n,"hier_n":60,%s"full_n":%n,%s)"
     R"("hier_used":%n,"hier_ids_ms":%s,"smooth_all_ms":%n,"smooth_max_ms":%s})"},
    {HOME, "shot=@/a.png", "yes", SEEN(files::exists(s.folder.path + "/a.png"))},
    {"", "shot=@/people.png", "yes", SEEN(files::exists(s.folder.path + "/people.png"))},
    {"", "shot=@/late.png wait=3", "yes", SEEN(s.player.has_ended&& s.seconds > 4), 8},
    {"", "shot=@/b shots=1,2", "yes", SEEN(files::exists(s.folder.path + "/b_2.png"))},
    {"race=humans shot=@/c shots=1", "shotmap", "yes", SEEN(s.shell.outlook.on_map())},
    {"", "shot=@/nowhere/a.png", "%sthere is no picture%w"},
    {"", "shot", "%sthere is no picture%w"},
};

/// Known, so that nobody wonders why they do nothing.
constexpr std::string_view WITHOUT_EFFECT[] = {"fwsync", "chunkkeep", "paintpads", "paintfg"};

struct Subject {
    const char* name;
    std::span<const Try> tries;
};
void PrintTo(const Subject& subject, std::ostream* to) { *to << subject.name; }

const Subject SUBJECTS[] = {{"the_device", THE_DEVICE},
                            {"the_way_to_a_kingdom", THE_WAY_TO_A_KINGDOM},
                            {"the_game", THE_GAME},
                            {"the_view", THE_VIEW},
                            {"the_painted_ground", THE_PAINTED_GROUND},
                            {"the_map", THE_MAP},
                            {"windows", WINDOWS},
                            {"lines", LINES},
                            {"armies", ARMIES},
                            {"the_end", THE_END}};

struct EachWord : testing::TestWithParam<Subject> {};

TEST_P(EachWord, does_what_it_says) {
    use_data(Data::load("data"));
    const std::string faults = faults_of(GetParam().tries);
    EXPECT_TRUE(faults.empty()) << faults;
}

INSTANTIATE_TEST_SUITE_P(Of, EachWord, testing::ValuesIn(SUBJECTS),
                         [](const auto& subject) { return std::string(subject.param.name); });

TEST(AllWords, are_tried) {
    std::set<std::string, std::less<>> tried(std::begin(WITHOUT_EFFECT), std::end(WITHOUT_EFFECT)), opened;
    for (const Subject& subject : SUBJECTS)
        for (const Try& one : subject.tries) {
            const DevWords words(text::split(one.words, " "));
            for (const auto& [name, text] : words) tried.insert(name);
            opened.insert(words.text("open"));
        }
    for (const dev::Word& word : dev::all_words())
        EXPECT_TRUE(tried.contains(word.name)) << "nobody tries " << word.name;
    for (const std::string_view window : dev::openers())
        EXPECT_TRUE(opened.contains(window)) << "nobody tries open=" << window;
}

}  // namespace
