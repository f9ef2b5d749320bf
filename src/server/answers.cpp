#include "server/answers.h"

#include <cassert>

namespace {

struct Listed {
    std::string_view name, method, part;
};
constexpr Listed ALL[] = {
#define REQUEST(id, ...) {request::id.name, request::id.method, request::id.part},
#define QUESTION REQUEST
#include "protocol/requests.def"
#undef QUESTION
#undef REQUEST
};

/// The first argument, where it is a text.
std::string first_word(std::string_view arguments) {
    json::Reader in(arguments, {.form = Form::wire, .foreign = true, .depth = 8});
    std::string word;
    bool is_first = true;
    in.list([&] {
        std::string_view text;
        if (!std::exchange(is_first, false) || in.kind() != json::Reader::Kind::text) return in.skip();
        if (!in.text(text)) return false;
        word = text;
        return true;
    });
    return word;
}

}  // namespace

void Answers::add(Offer offer) {
    assert(!offer_of(offer.method, offer.part));  // one request, one answer
    offers_.push_back(std::move(offer));
}

const Answers::Offer* Answers::offer_of(std::string_view method, std::string_view part) const {
    for (const Offer& offer : offers_)
        if (offer.method == method && offer.part == part) return &offer;
    return nullptr;
}

const Answers::Offer* Answers::find(std::string_view method, std::string_view arguments) const {
    const Offer* const special = offer_of(method, first_word(arguments));
    return special ? special : offer_of(method, "");
}

bool Answers::knows(std::string_view method) const {
    return std::ranges::any_of(offers_, [&](const Offer& offer) { return offer.method == method; });
}

std::vector<std::string_view> Answers::missing() const {
    std::vector<std::string_view> names;
    for (const Listed& each : ALL)
        if (!offer_of(each.method, each.part)) names.push_back(each.name);
    return names;
}
