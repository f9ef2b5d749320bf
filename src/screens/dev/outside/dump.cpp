/*
 * Gathers what can be tapped and what the game holds into one plain structure and writes it as
 * JSON. The controls are walked from the topmost layer down, the open window gives its scrolling,
 * and the map or the city gives the places of what stands there. Positions on the canvas are
 * multiplied by its scale to become pixels of the window, while the holes of the display and its
 * safe area are taken as they are. Without a running game the places and marches stay empty.
 */
#include "screens/dev/outside/dump.h"

#include "base/format.h"
#include "base/text.h"
#include "engine/device.h"
#include "engine/scroll_area.h"
#include "engine/slider.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "kingdom/kingdom.h"

namespace {

using Pixel = std::array<int, 2>;
using Area = std::array<int, 4>;  ///< x, y, width, height

// One thing on the screen with its place, already in pixels of the window and cut to whole ones.
struct Part {
    std::string kind, text;
    int layer = 0;
    int x = 0, y = 0;    ///< of its middle
    int x0 = 0, x1 = 0;  ///< its left and right edges

    // The keys are strings of their own: renaming a member leaves the JSON as it was, while
    // another key changes what tools have to read.
    static constexpr Fields fields{field("kind", &Part::kind),   field("text", &Part::text),
                                   field("layer", &Part::layer), field("x", &Part::x),
                                   field("y", &Part::y),         field("x0", &Part::x0),
                                   field("x1", &Part::x1)};
};

// `v` and `max` are in units of the canvas but `rect` is in pixels, so whoever compares them
// multiplies by `k`: with k = 1.5 an offset of 40 is 60 pixels.
struct Scrolled {
    double v = 0;  ///< how far, in units of the canvas
    int max = 0;
    double k = 1;  ///< pixels in a unit
    Pixel rect{};  ///< its top and bottom

    static constexpr Fields fields{field("v", &Scrolled::v), field("max", &Scrolled::max),
                                   field("k", &Scrolled::k), field("rect", &Scrolled::rect)};
};

struct Place {
    Id id;
    std::string_view kind;
    std::optional<Id> sub;
    int x = 0, y = 0;

    static constexpr Fields fields{field("id", &Place::id), field("kind", &Place::kind),
                                   field("sub", &Place::sub), field("x", &Place::x), field("y", &Place::y)};
};

struct OwnMarch {
    Id id;
    MarchPhase phase{};
    Vec2 to, end;
    std::int64_t arrive_in = 0;
    // Views a string literal out of the table in world_of, so nothing has to keep it alive.
    std::string_view event;

    static constexpr Fields fields{field("id", &OwnMarch::id),
                                   field("phase", &OwnMarch::phase),
                                   field("to", &OwnMarch::to),
                                   field("end", &OwnMarch::end),
                                   field("arrive_in", &OwnMarch::arrive_in),
                                   field("event", &OwnMarch::event)};

    friend bool operator==(const OwnMarch&, const OwnMarch&) = default;
};

// Tells where the march is at this moment, whereas an own march tells its goal, its end and the
// time that is left.
struct StrangeMarch {
    Id uid, id;
    MarchPhase phase{};
    Vec2 pos;
    std::string name;

    static constexpr Fields fields{field("uid", &StrangeMarch::uid), field("id", &StrangeMarch::id),
                                   field("phase", &StrangeMarch::phase), field("pos", &StrangeMarch::pos),
                                   field("name", &StrangeMarch::name)};

    friend bool operator==(const StrangeMarch&, const StrangeMarch&) = default;
};

struct Around {
    Vec2 home;
    std::vector<OwnMarch> marches;
    std::vector<StrangeMarch> others;

    static constexpr Fields fields{field("home", &Around::home), field("marches", &Around::marches),
                                   field("others", &Around::others)};
};

struct HudPart {
    std::string n;
    int x = 0, y = 0, w = 0, h = 0;
    int dx = 0;  ///< by how much it makes room for a hole

    static constexpr Fields fields{field("n", &HudPart::n), field("x", &HudPart::x),
                                   field("y", &HudPart::y), field("w", &HudPart::w),
                                   field("h", &HudPart::h), field("dx", &HudPart::dx)};

    friend bool operator==(const HudPart&, const HudPart&) = default;
};

// `raw` and `safe` are pixels of the window, as x, y, width and height. Only `pad` is left in its
// own unit.
struct Cut {
    std::vector<Area> raw;  ///< the holes
    Area safe{};
    double pad = 0;  ///< in dp
    std::vector<HudPart> hud;

    static constexpr Fields fields{field("raw", &Cut::raw), field("safe", &Cut::safe),
                                   field("pad", &Cut::pad), field("hud", &Cut::hud)};
};

// dump() names most of these members in its initializer, which C++ accepts only in the order of
// their declaration. Whoever moves one here has to move it there too.
struct Dump {
    std::string_view screen;
    std::string window, win;
    Scrolled scroll;
    std::vector<Part> items;
    OrderedMap<BuildingId, Pixel> city;
    std::vector<Place> map;
    Resources res;
    Army troops, wounded;
    OrderedMap<BuildingId, int> buildings;
    std::vector<BuildEntry> build_queue;
    std::vector<TrainEntry> train_queue;
    std::size_t marches = 0;
    OrderedMap<Speedup, int> speedups;
    int chapter = 0;
    Race race = Race::none;
    Around world;
    Cut cut;

    static constexpr Fields fields{field("screen", &Dump::screen),
                                   field("window", &Dump::window),
                                   field("win", &Dump::win),
                                   field("scroll", &Dump::scroll),
                                   field("items", &Dump::items),
                                   field("city", &Dump::city),
                                   field("map", &Dump::map),
                                   field("res", &Dump::res),
                                   field("troops", &Dump::troops),
                                   field("wounded", &Dump::wounded),
                                   field("buildings", &Dump::buildings),
                                   field("build_queue", &Dump::build_queue),
                                   field("train_queue", &Dump::train_queue),
                                   field("marches", &Dump::marches),
                                   field("speedups", &Dump::speedups),
                                   field("chapter", &Dump::chapter),
                                   field("race", &Dump::race),
                                   field("world", &Dump::world),
                                   field("cut", &Dump::cut)};
};

// Cuts towards zero and does not round: 12.9 becomes 12, and -0.5 becomes 0.
int whole(double value) { return static_cast<int>(value); }

// Goes through the control before its children and skips everything beneath a hidden one. Each
// label leaves a space behind it, which Parts::add trims at the end.
void add_texts(const Control& control, std::string& text) {
    if (!control.visible()) return;
    if (const auto* const label = dynamic_cast<const Label*>(&control)) text += label->text() + " ";
    for (const auto& child : control.children()) add_texts(*child, text);
}

// The cast is needed because std::isalpha is undefined for negative values other than EOF.
bool has_letters(std::string_view text) {
    return std::ranges::any_of(text,
                               [](char c) { return std::isalpha(static_cast<unsigned char>(c)) || c < 0; });
}

/// Many a picture that can be pressed has its name beside it, and on it at most a number.
std::string text_of(const Button& button) {
    // A button's own text wins, and nothing around it is looked at.
    if (!button.text().empty()) return button.text();
    std::string text;
    add_texts(button, text);
    if (has_letters(text) || !button.parent()) return text;
    std::string beside;
    // Only the direct neighbours are asked. A button that shows "3" beside a label "Barracks" is
    // told as "Barracks", and its number is dropped.
    for (const auto& sibling : button.parent()->children()) {
        if (sibling.get() == &button) continue;
        // With a second button beside it nobody could tell whose name the labels are, so what was
        // gathered from them is given up.
        if (dynamic_cast<const Button*>(sibling.get())) return text;
        add_texts(*sibling, beside);
    }
    return beside.empty() ? text : beside;
}

/// Whatever can be tapped, the topmost first.
class Parts {
  public:
    // The whole walk happens here, so `found` is complete as soon as the object exists. The layers
    // come with the topmost last and are therefore taken from the end.
    Parts(App& app, double pixels) : pixels_(pixels) {
        const std::vector<Control*> layers = app.controls.layers();
        for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
            // Every part found beneath this layer carries its order, so it has to be set before
            // the visit.
            depth_ = (*layer)->item().order();
            visit(**layer);
        }
    }
    std::vector<Part> found;

  private:
    // The first kind that fits decides: a button is told as a button even if it also has `on_tap`,
    // and a slider with `on_tap` is told as "tap". The children are visited in any case, so a
    // button within something that can be tapped is told as well, after it.
    void visit(Control& control) {
        if (!control.visible()) return;
        if (const auto* const button = dynamic_cast<Button*>(&control))
            add(control, button->enabled() ? "button" : "disabled", text_of(*button));
        else if (control.on_tap)
            add_tap(control);
        else if (const auto* const slider = dynamic_cast<Slider*>(&control))
            add(control, "slider", text::filled("%d/%d", whole(slider->value()), whole(slider->max_value())));
        // Later children lie above earlier ones, so they are visited first, as the layers are.
        const auto& children = control.children();
        for (auto child = children.rbegin(); child != children.rend(); ++child) visit(**child);
    }
    void add_tap(Control& control) {
        std::string text;
        add_texts(control, text);
        add(control, "tap", text);
    }
    void add(const Control& control, const char* kind, std::string_view text) {
        const Rect place = control.on_canvas();
        // Scaled first and cut afterwards, so that the error stays below one pixel. From 10 to 50
        // on the canvas with a scale of 1.5 gives x0 = 15, x = 45 and x1 = 75.
        found.push_back({.kind = kind,
                         .text = text::trim(text),
                         .layer = depth_,
                         .x = whole(place.center().x * pixels_),
                         .y = whole(place.center().y * pixels_),
                         .x0 = whole(place.left * pixels_),
                         .x1 = whole(place.right * pixels_)});
    }

    const double pixels_;
    int depth_ = 0;
};

// Tells of the first scroll area of the window that is shown and leaves out further ones. Without
// a window or such an area the offset, the limit and the edges stay 0, and only the scale is set.
Scrolled scrolled(const WindowLayer& windows, double pixels) {
    Scrolled scroll{.k = pixels};
    if (!windows.is_open()) return scroll;
    for (const ScrollArea* const area : windows.window()->all<ScrollArea>()) {
        if (!area->shown()) continue;
        const Rect place = area->on_canvas();
        scroll.v = area->offset();
        scroll.max = whole(area->max_offset());
        scroll.rect = {whole(place.top * pixels), whole(place.bottom * pixels)};
        break;
    }
    return scroll;
}

/// What stands within the window, in the order of the map.
std::vector<Place> places(const MapView& map, const GameState& game, Vec2 window, double pixels) {
    std::vector<Place> found;
    const auto pixel = [&](Vec2 cell) { return map.to_canvas(cell) * pixels; };
    // The cells that are seen may reach beyond the window, so each object is tested again by its
    // pixel.
    for (const MapObject* const object : game.kingdom->objects.in(map.seen_cells())) {
        const Vec2 at = pixel(object->at());
        // The left and top edges belong to the window, the right and bottom ones do not: in a
        // width of 1080 the last pixel is 1079.
        if (at.x < 0 || at.y < 0 || at.x >= window.x || at.y >= window.y) continue;
        // What the player has not revealed yet is not given away to the tools either.
        if (!rules::is_revealed(game, object->at())) continue;
        found.push_back({object->id, name_of(object->kind), object->sub, whole(at.x), whole(at.y)});
    }
    const Vec2 home = pixel(game.home_pos());
    // The own city is added last and without the tests above, so its position may be negative or
    // beyond the window. A tool can reckon from it where other cells are.
    found.push_back({"home"_id, "home", {}, whole(home.x), whole(home.y)});
    return found;
}

Around world_of(const GameState& game, std::span<const OtherMarch> others) {
    // The names stand in the order of the event's values, since the value is the index. A new
    // event needs its name here, or at() throws.
    constexpr std::array EVENTS{"none", "arrive", "home", "work_end"};
    Around world{.home = game.home_pos()};
    for (const March& march : game.marches) {
        // Own marches are reckoned with the clock of the game, those of others below with the
        // system time.
        const auto [seconds, event] = rules::phase_eta(march, game.now());
        world.marches.push_back({march.id, march.phase, march.to, rules::march_end(march), seconds,
                                 EVENTS.at(static_cast<std::size_t>(event))});
    }
    for (const OtherMarch& march : others)
        world.others.push_back(
            {march.uid, march.id, march.phase, rules::place_of(march, game.sys_time()), march.name});
    return world;
}

// Turns edges into a corner and a size. The numbers are taken as they come, so the caller has to
// hand in pixels.
Area area(const Rect& rect) {
    return {whole(rect.left), whole(rect.top), whole(rect.width()), whole(rect.height())};
}

Cut cut_of(const HudRoot& hud, Vec2 window, double pixels) {
    const Sides& safe = device().safe_area;
    // The sides are margins, so the right and bottom ones are taken off the window. With 1080 by
    // 2400 and only a top margin of 80 this gives 0, 80, 1080, 2320.
    Cut cut{.safe = area({safe.left, safe.top, window.x - safe.right, window.y - safe.bottom}),
            .pad = hud.pad()};
    for (const Rect& hole : device().cutouts) cut.raw.push_back(area(hole));
    for (const auto& child : hud.children()) {
        // A part without width takes no room, so it cannot get into the way of a hole.
        if (!child->visible() || child->size().x <= 0) continue;
        const Rect place = child->on_canvas();
        cut.hud.push_back({child->name(), whole(place.left * pixels), whole(place.top * pixels),
                           whole(place.width() * pixels), whole(place.height() * pixels),
                           whole(hud.moved_aside(*child) * pixels)});
    }
    return cut;
}

}  // namespace

std::string dev::dump(App& app, MainScreen& screen) {
    Shell& shell = screen.parts();
    const GameState& game = screen.game;
    const Vec2 window{static_cast<double>(app.window.width()), static_cast<double>(app.window.height())};
    const double pixels = app.canvas.scale();
    // All that can be told without a city or a land is filled in at once, so that a tool can also
    // tap its way through whatever is shown before a game begins.
    Dump dump{.screen = shell.outlook.on_map() ? "map" : "city",
              .window = shell.windows.title(),
              .win = text::filled("(%d, %d)", app.window.width(), app.window.height()),
              .scroll = scrolled(shell.windows, pixels),
              .items = Parts(app, pixels).found,
              .res = game.resources,
              .troops = game.troops,
              .wounded = game.wounded,
              .buildings = game.buildings,
              .build_queue = game.build_queue,
              .train_queue = game.train_queue,
              .marches = game.marches.size(),
              .speedups = game.speedups,
              .chapter = game.chapter,
              .race = game.race,
              .cut = cut_of(shell.hud, window, pixels)};
    // Everything below asks for the kingdom or the city of a game, so this return has to stay
    // before it.
    if (!game.has_game()) return json::text(dump);
    // Only the view that is shown gives its places. The other list stays empty, which keeps tools
    // from tapping what is not there.
    if (shell.outlook.on_map()) {
        dump.map = places(screen.map_view(), game, window, pixels);
    } else {
        for (const city::Standing& building : screen.city_view().buildings()) {
            const Vec2 at = screen.city_view().on_canvas(building.key) * pixels;
            dump.city[building.key] = {whole(at.x), whole(at.y)};
        }
    }
    dump.world = world_of(game, shell.net.others());
    return json::text(dump);
}
