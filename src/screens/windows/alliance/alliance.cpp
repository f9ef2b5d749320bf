#include "base/format.h"
#include "net/net.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"

namespace {

std::string title(const AllianceGroup& group, const AllianceView& alliance) {
    if (!group.empty()) return text::filled("Альянс [%s] %s", group.tag, group.name);
    return alliance.id.empty() ? "Альянс" : text::filled("Альянс [%s]", alliance.tag);
}

}  // namespace

void alliance_window(Body& body) {
    Net& net = body.shell.net;
    body.renew_on(net.alliance_changed);
    body.set_title(title(net.group(), net.alliance()));
    if (net.group().empty() && net.alliance().id.empty())
        add_ways_in(body);
    else
        add_members(body);
}
