#include "protocol/requests.h"

#include "protocol/messages.h"

namespace {

/// Writes the refusal, or what the player asked for, as one object.
template <class Whole, class... Content>
void write_one_of(json::Writer& out, const Whole& answer, const Content*... content) {
    const bool written = ((content ? (json::write(out, *content), true) : false) || ...);
    if (!written) json::write(out, Reply{answer.ok, answer.text, answer.err});
}

struct KindOfSite {
    ObjectKind kind = ObjectKind::gate;
    static constexpr Fields fields{field("kind", &KindOfSite::kind)};
};

/// Reads an object of which a few words say what it is.
bool read_reply(json::Reader& in, std::string& whole, Reply& reply) {
    if (!in.raw(whole)) return false;
    if (const auto fault = json::parse(whole, reply, {.form = Form::wire})) return in.refuse(fault->text());
    return true;
}

template <class T>
bool read_content(json::Reader& in, const std::string& whole, T& content) {
    const auto fault = json::parse(whole, content, {.form = Form::wire});
    return !fault || in.refuse(fault->text());
}

}  // namespace

void SiteAnswer::write_json(json::Writer& out) const {
    write_one_of(out, *this, gate ? &*gate : nullptr, holy ? &*holy : nullptr);
}

bool SiteAnswer::read_json(json::Reader& in) {
    std::string whole;
    Reply reply;
    if (!read_reply(in, whole, reply)) return false;
    *this = {reply.ok, reply.text, reply.err, {}, {}};
    if (!ok) return true;
    KindOfSite site;
    if (!read_content(in, whole, site)) return false;
    return site.kind == ObjectKind::holy ? read_content(in, whole, holy.emplace())
                                         : read_content(in, whole, gate.emplace());
}

/// The same text as comes by itself.
void LiveAnswer::write_json(json::Writer& out) const {
    if (ok) return out.raw(message_text(view));
    json::write(out, Reply{ok, text, err});
}

bool LiveAnswer::read_json(json::Reader& in) {
    std::string whole;
    Reply reply;
    if (!read_reply(in, whole, reply)) return false;
    *this = {reply.ok, reply.text, reply.err, {}};
    return !ok || read_content(in, whole, view);
}
