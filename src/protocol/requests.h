#pragma once

#include "game/march/report.h"
#include "game/progress/ruler.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "protocol/alliance.h"
#include "protocol/season.h"
#include "protocol/social.h"

// Answers that only a request has.

/// Who holds a gate or a holy site, and with what.
struct SiteAnswer {
    bool ok = true;
    std::string text, err;
    std::optional<GateStatus> gate;  ///< one of these, unless it is refused
    std::optional<HolyStatus> holy;

    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);
};

/// The live view, or why there is none.
struct LiveAnswer {
    bool ok = true;
    std::string text, err;
    LiveView view;

    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);
};

struct ReportAnswer {
    bool ok = true;
    std::string text, err;
    std::optional<Report> report;

    /// The text for one that the kingdom no longer has.
    static constexpr const char* GONE = "Отчёт уже удалён";

    static constexpr Fields fields{
        field("ok", &ReportAnswer::ok), field("text", &ReportAnswer::text, omit_empty),
        field("err", &ReportAnswer::err, omit_empty), field("rep", &ReportAnswer::report)};
};

/// The player's city stands on the map of the war now, beside those of his camp.
struct WarMoveAnswer : Reply {
    Id camp;

    static constexpr Fields fields{
        field("ok", &WarMoveAnswer::ok), field("text", &WarMoveAnswer::text, omit_empty),
        field("err", &WarMoveAnswer::err, omit_empty), field("camp", &WarMoveAnswer::camp, omit_empty)};
};

/// The heads themselves come as a message of their own.
struct HeadsAnswer {
    bool ok = true;
    std::string text, err;
    int version = 0;

    static constexpr Fields fields{
        field("ok", &HeadsAnswer::ok), field("text", &HeadsAnswer::text, omit_empty),
        field("err", &HeadsAnswer::err, omit_empty), field("rv", &HeadsAnswer::version)};
};

struct ProfileAnswer {
    bool ok = true;
    std::string text, err;
    std::optional<PublicProfile> profile;

    static constexpr Fields fields{
        field("ok", &ProfileAnswer::ok), field("text", &ProfileAnswer::text, omit_empty),
        field("err", &ProfileAnswer::err, omit_empty), field("p", &ProfileAnswer::profile)};
};

/// A line of `protocol/requests.def`.
///
///     Task<Reply> answer = net.ask(request::rename, "Анна");
template <class Signature>
struct Request;
template <class TheAnswer, class... Args>
struct Request<TheAnswer(Args...)> {
    using Answer = TheAnswer;
    using Arguments = std::tuple<Args...>;

    std::string_view name;
    std::string_view method;
    std::string_view part = {};  ///< the first argument of a method that does several things
    bool changes = true;         ///< the player's state follows the answer, and its text as a toast

    /// As the client sends them.
    std::string arguments_text(const Arguments& arguments) const {
        std::string text = json::text(arguments, Form::wire);
        if (!part.empty())
            text = "[\"" + std::string(part) + (sizeof...(Args) ? "\"," : "\"") + text.substr(1);
        return text;
    }

    /// What a client has sent, after `part`. A stranger's words make nothing new: an id that nobody has ever
    /// used becomes "?", which is nobody's. The empty one can have a meaning. Unknown heroes are left out.
    [[nodiscard]] std::optional<json::Fault> read(std::string_view text, Arguments& arguments) const {
        json::Reader in(text, {.form = Form::wire, .foreign = true, .depth = 8});
        std::size_t place = 0, skipped = part.empty() ? 0 : 1;
        in.list([&] {
            if (skipped > 0) return --skipped, in.skip();
            return place < sizeof...(Args) ? read_argument(in, arguments, place++) : in.skip();
        });
        return in.finish();
    }

    /// The answer as the client got it. One that makes no sense is a refusal.
    Answer answer(const json::Raw& result) const {
        Answer read;
        if (!json::parse(result.text, read, {.form = Form::wire})) return read;
        read = {};
        read.ok = false;
        return read;
    }

  private:
    static bool read_argument(json::Reader& in, Arguments& arguments, std::size_t place) {
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            bool good = false;
            static_cast<void>(((I == place && (good = read_one(in, std::get<I>(arguments)), true)) || ...));
            return good;
        }
        (std::index_sequence_for<Args...>{});
    }
    template <class T>
    static bool read_one(json::Reader& in, T& value) {
        if constexpr (std::is_same_v<T, Id>) {
            std::string_view text;
            if (!in.text(text)) return false;
            value = Id::known(text).value_or("?"_id);
            return true;
        } else if constexpr (std::is_same_v<T, std::vector<HeroId>>) {
            return in.list([&] {
                std::string_view text;
                if (!in.text(text)) return false;
                if (const auto hero = HeroId::known(text)) value.push_back(*hero);
                return true;
            });
        } else {
            return json::read(in, value);
        }
    }
};

namespace request {

#define REQUEST(id, signature, ...) inline constexpr Request<signature> id{#id, __VA_ARGS__};
#define QUESTION(id, signature, wire_name) inline constexpr Request<signature> id{#id, wire_name, {}, false};
#include "protocol/requests.def"
#undef QUESTION
#undef REQUEST

}  // namespace request
