/*
 * Fills the alliance window and sends the player to one of its pages. Without an alliance he gets
 * the ways to join one; otherwise a row of tabs stands above the chosen page. Pressing a tab
 * writes the remembered page and renews the body, which runs alliance_window() again from the top.
 * The button that leads to a place on the map is shared with other pages.
 */
#include "base/format.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/guide.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"

namespace {

enum class Page : std::uint8_t { members, war, technologies, shop, gifts };

// The group gives tag and name, as in "Альянс [ABC] Волки". Without it the alliance view still
// gives the tag, and with neither the bare word is left.
std::string title(const AllianceGroup& group, const AllianceView& alliance) {
    if (!group.empty()) return text::filled("Альянс [%s] %s", group.tag, group.name);
    return alliance.id.empty() ? "Альянс" : text::filled("Альянс [%s]", alliance.tag);
}

// A count of 3 gives "Война (3)"; zero or less leaves the caption alone.
std::string counted(const char* caption, int n) {
    return n > 0 ? text::filled("%s (%d)", caption, n) : caption;
}

void add_tabs(Body& body, Page& page) {
    const AllianceView& alliance = body.shell.net.alliance();
    Row& tabs = body.add(UI::hbox({}, 8));
    const auto add = [&](Page to, const char* name, const std::string& caption) {
        Button& tab = tabs.add(UI::expand(UI::button(
            caption,
            [&body, &page, to] {
                // page refers to the value remembered by the body, so the choice is still there
                // when the window is filled again.
                page = to;
                body.renew();
            },
            24)));
        tab.set_name(name);
        if (page == to) UI::style_button(tab, "gold");
    };
    add(Page::members, "tab_members", "Участники");
    add(Page::war, "tab_war", counted("Война", alarms(alliance.war_log, body.game.now())));
    add(Page::technologies, "tab_technologies", "Исследования");
    add(Page::shop, "tab_shop", "Магазин");
    add(Page::gifts, "tab_gifts", counted("Подарки", alliance.gifts));
}

void add_page(Body& body, Page page) {
    switch (page) {
        case Page::members:
            return add_members(body);
        case Page::war:
            return add_war(body);
        case Page::technologies:
            return add_technologies(body);
        case Page::shop:
            return add_shop(body);
        case Page::gifts:
            return add_gifts(body);
    }
}

}  // namespace

void alliance_window(Body& body) {
    Net& net = body.shell.net;
    body.renew_on(net.alliance_changed);
    body.set_title(title(net.group(), net.alliance()));
    // Either source is enough to count as a member, since one may know of the alliance while the
    // other is still empty.
    if (net.group().empty() && net.alliance().id.empty()) return add_ways_in(body);
    Page& page = body.remember("alliance_page", Page::members);
    add_tabs(body, page);
    add_page(body, page);
}

std::unique_ptr<Button> map_button(Body& body, Vec2 cell, MapName map) {
    // Callers must expect null: a cell on another map cannot be shown from here.
    if (map != body.game.map_id) return nullptr;
    auto button = UI::button(
        "На карте",
        [&body, cell] {
            // Looked up before the windows close, so that body is not needed for it afterwards.
            Guide& guide = body.shell.guide;
            body.shell.windows.close_all();
            guide.focus_map(cell);
        },
        22, 160);
    button->set_align(Align::END, Align::CENTER);
    return button;
}
