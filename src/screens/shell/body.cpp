#include "screens/shell/body.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "game/state.h"
#include "kingdom/kingdom.h"
#include "kit/containers.h"
#include "screens/shell/window_layer.h"

Body::Body(Shell& shell) : Column(12), shell(shell), game(shell.game) {}

double Body::now() const { return std::max(game.sys_time(), static_cast<double>(game.last_seen)); }

std::map<std::string, std::any>& Body::remembered() const { return shell.windows.remembered_; }

void Body::begin() {
    look_ = {};
    stale_ = has_news_ = false;
    ends_.clear();
    sources_.clear();
    object_ = {};
    signature_ = {};
}

void Body::renew_at(double second) {
    if (second > now()) ends_.push_back(second);
}

void Body::renew_with(Id object) {
    object_ = object;
    object_seen_ = std::numeric_limits<std::uint64_t>::max();  // what has happened until now is seen
    has_object_changed();
}

bool Body::has_object_changed() {
    if (object_.empty() || !game.kingdom) return false;
    const MapObjects::Changes changes = game.kingdom->objects.changes_since(object_seen_);
    return changes.all || std::ranges::count(changes.ids, object_) > 0;
}

std::unique_ptr<Label> Body::countdown(std::string prefix, double end, double size, const Colour& color,
                                       bool hhmm) {
    renew_at(end);
    return UI::label(
        [this, prefix = std::move(prefix), end, hhmm] {
            const double left = end - now();
            return prefix + (hhmm ? fmt_hhmm(left) : text::fmt_time(left));
        },
        size, color);
}

std::unique_ptr<ProgressBar> Body::time_bar(double start, double end, double w, double h) {
    renew_at(end);
    return UI::bar([this, start, end] { return (now() - start) / std::max(1.0, end - start); }, w, h);
}

void Body::close() { shell.windows.close(*this); }

std::string fmt_hhmm(double seconds) {
    const int minutes = std::max(0, static_cast<int>(std::ceil(seconds / 60)));
    return text::filled("%02d:%02d", minutes / 60, minutes % 60);
}

std::string mmss(double seconds) {
    const int whole = std::max(0, static_cast<int>(std::ceil(seconds)));
    return text::filled("%02d:%02d", whole / 60, whole % 60);
}
