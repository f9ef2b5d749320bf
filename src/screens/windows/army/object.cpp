#include "base/format.h"
#include "content/object_traits.h"
#include "game/march/actions.h"
#include "game/march/deeds.h"
#include "game/march/marches.h"
#include "game/march/sending.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kit/gfx.h"
#include "kit/ui.h"
#include "mapview/bridges.h"
#include "mapview/gates.h"
#include "mapview/kingdom_map.h"
#include "mapview/object_look.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"
#include "screens/windows/alliance/site_buttons.h"
#include "screens/windows/army/card_places.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/object_page.h"
#include "screens/windows/army/order_button.h"
#include "screens/windows/army/parts.h"

namespace {

constexpr double PICTURE = 300, CARD_PICTURE = 130;

/// A gate as the map draws it, on a piece of ground or over its river.
class GatePicture : public Control {
  public:
    GatePicture(const GameState& game, Id id) : ground_(&item()), gate_(&item()) {
        constexpr double CELLS = 9.5, TILE = 48, SCALE = PICTURE / (CELLS * TILE);
        constexpr Vec2 MIDDLE{150, 175};
        set_min_size({PICTURE, PICTURE});
        clip_content();
        for (const WaterLine& line : game.kingdom->terrain().lines())
            for (const Bridge& bridge : line.bridges) {
                if (bridge.id != id) continue;
                for (Item* const part : {&ground_, &gate_}) {
                    part->set_scale(SCALE);
                    part->set_position(MIDDLE - bridge.p * (TILE * SCALE));
                }
                if (bridge.kind == GateKind::bridge2) {
                    add_river(bridge, TILE);
                    draw_bridge(gate_, bridge, TILE);
                }
                draw_gate(gate_, gate_look(game, bridge, game.kingdom->objects.find(id)), TILE);
            }
    }

  protected:
    void draw(Item& back, Vec2 size) override {
        back.draw_rect({0, 0, size.x, size.y}, {0.24F, 0.3F, 0.18F, 0.9F});
    }

  private:
    void add_river(const Bridge& bridge, double tile) {
        constexpr double WIDTH = 2.5, REACH = 8;  // cells
        const Vec2 way = (bridge.b - bridge.a).normalised().normal() * REACH;
        const Vec2 line[] = {(bridge.p - way) * tile, (bridge.p + way) * tile};
        river_ = Gfx::water_strip(line, WIDTH * tile);
        river_.set_parent(&ground_);
    }

    Item ground_, gate_, river_;
};

std::unique_ptr<Control> picture_of(const GameState& game, const MapObject& object, double size) {
    if (object.kind == ObjectKind::gate) return std::make_unique<GatePicture>(game, object.id);
    return UI::image(object_picture(object, game.sys_time()), {size, size});
}

void send_scouts(Body& body, Id object) {
    GameState& game = body.game;
    const Call sent =
        action::send_march(game, MarchTarget(object), Army(), OrNone<HeroId>(), MarchKind::scout);
    if (!sent) return body.shell.toasts.show(sent.text);
    const MapObject* const city = rules::obj(game, object);
    body.shell.toasts.show(
        text::filled("Разведчики вышли к городу «%s»", city ? rules::obj_name(*city) : ""));
    body.close();
}

/// The player's own march that still gathers there.
Id gathers_there(const GameState& game, Id object) {
    for (const March& march : game.marches)
        if (march.target.object == object && march.phase == MarchPhase::work && march.gather) return march.id;
    return {};
}

/// What marches that are out could do there instead of a new one.
struct Selected {
    std::vector<Id> marches;
    std::optional<rules::MarchDeed> deed;
};

void add_buttons(const ObjectPage& page, const ObjectOrder& order, const Selected& selected) {
    Body& body = page.body;
    const Id id = page.object.id;
    // A card grows with them.
    Control& row = page.lines.add(page.is_card ? std::unique_ptr<Control>(UI::hbox({}, 14))
                                               : std::make_unique<Flow>(Vec2{14, 10}));
    const auto open = [&shell = body.shell, id, kind = order.kind] {
        shell.windows.open(window::march, id, kind, Vec2());
    };
    if (page.object.kind == ObjectKind::player || page.object.kind == ObjectKind::ai) {
        Button& scout = row.add(UI::button(
            "Разведать", [&body, id] { send_scouts(body, id); }, 24, 220));
        scout.set_name("scout");
        UI::why(scout, rules::march_block(body.game, id, Army(), HeroId(), MarchKind::scout));
    }
    if (selected.deed) {
        OrderButton send = order_button(
            body, {selected.marches, id, selected.deed->kind, std::string(selected.deed->caption)});
        row.add(std::move(send.button)).set_name("send_selected");
        row.add(UI::button("Новый отряд", open, 24, 200)).set_name("go");
        if (const std::string fear = warning_text(send.warning); !fear.empty())
            page.say(fear, warning_colour(send.warning)).set_name("strong_warn");
    } else if (const Id march = gathers_there(body.game, id); !march.empty()) {
        const auto recall = [&body, march] {
            const Call called = action::recall(body.game, march);
            if (!called) body.shell.toasts.show(called.text);
            body.close();
        };
        row.add(UI::yellow_button("Отозвать", recall, 26, 260)).set_name("gather_recall");
    } else {
        row.add(UI::gold_button(order.caption, open, 28, 300)).set_name("go");
    }
    if (traits_of(page.object.kind).takes_rallies && !body.game.is_offline() && !body.game.alliance.empty())
        row.add(rally_button(body, id, "Сбор альянса"));
}

/// A card beside the target leaves the map, and the marches on it, to be seen.
void make_card(Body& body, const MapObject& object) {
    constexpr double LEAST_WIDTH = 640, EDGE = 10, FROM_QUEUE = 12;
    // A band walks on, but its card stays.
    const Vec2 cell = body.keep("cell", object.position_at(body.game.sys_time()));
    body.set_card({LEAST_WIDTH, [&shell = body.shell, cell](Vec2 card, Vec2 screen) {
                       double right = screen.x - EDGE;
                       const Control* const queue = shell.hud.find("queue_box");
                       if (queue && queue->shown() && queue->size().x > 0)
                           right = std::min(right, queue->on_canvas().left - FROM_QUEUE);
                       return card_places::beside(shell.map.to_canvas(cell), card, screen, right);
                   }});
    body.add(UI::title(text::filled("%s, ур. %d", rules::obj_name(object), std::max(1, object.level)), 26));
}

}  // namespace

Label& ObjectPage::say(std::string text, const Colour& colour) const {
    return lines.add(UI::text_line(std::move(text), colour));
}

void ObjectPage::add_army(const Army& army, Race race) const { lines.add(UI::army_lines(army, race)); }

void object_window(Body& body, Id id, std::vector<Id> selected) {
    GameState& game = body.game;
    body.set_compact({1180, 0});
    body.renew_with(id);
    const MapObject* const object = rules::obj(game, id);
    if (!object) {
        body.add(UI::text_line("Здесь больше ничего нет."));
        return;
    }
    const bool is_card =
        !selected.empty() && (object->kind == ObjectKind::camp || object->kind == ObjectKind::roam);
    body.set_title(rules::obj_name(*object));
    if (is_card) make_card(body, *object);
    Row& row = body.add(UI::hbox({}, is_card ? 16 : 28));
    row.add(picture_of(game, *object, is_card ? CARD_PICTURE : PICTURE))
        .set_align(Align::BEGIN, Align::CENTER);
    Column& lines = row.add(UI::expand(UI::vbox({}, 10)));
    lines.set_align(Align::FILL, Align::CENTER);
    const ObjectPage page{body, *object, lines, is_card};
    const int away = math::to_int(math::round(object->at().distance(game.home_pos())));
    page.say(text::filled("Клетка %d, %d · от города %s", static_cast<int>(object->x),
                          static_cast<int>(object->y), text::counted(away, "клетка", "клетки", "клеток")),
             UI::DIM);
    const std::optional<ObjectOrder> order = tell_object(page);
    if (!order) return;
    if (!rules::obj_alive(*object)) {
        lines.add(body.countdown("Пусто. Вернётся через ", static_cast<double>(object->respawn_at)));
        return;
    }
    if (object->expire_at > 0)
        lines
            .add(body.countdown("Исчезнет через ", static_cast<double>(object->expire_at), 22, UI::DIM, true))
            .set_name("expire_line");
    const auto deed = selected.empty() ? std::nullopt : rules::march_deed(game, *object);
    add_buttons(page, *order, {std::move(selected), deed});
}
