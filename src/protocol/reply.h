#pragma once

#include <string>

#include "base/json_reader.h"

/// How a request to the kingdom ended. Answers that carry more have these fields, too.
struct Reply {
    bool ok = true;
    std::string text;  ///< for the player: a refusal, or what has happened
    std::string err;   ///< a short word for programs

    explicit operator bool() const { return ok; }
    static Reply refused(std::string why = {}) { return {false, std::move(why), {}}; }
    static Reply done(std::string text = {}) { return {true, std::move(text), {}}; }

    static constexpr Fields fields{field("ok", &Reply::ok), field("text", &Reply::text, omit_empty),
                                   field("err", &Reply::err, omit_empty)};
};

/// A value that travels as its text, so that whoever sends it to many writes it once.
template <class T>
struct Written : json::Raw {
    Written() = default;
    explicit Written(const T& value, Form form = Form::wire) : Raw{json::text(value, form)} {}
    explicit Written(json::Raw written) : Raw(std::move(written)) {}

    /// Fills a value; answers the fault if there is one.
    [[nodiscard]] std::optional<json::Fault> read(T& value) const {
        return json::parse(text, value, {.form = Form::wire});
    }

    bool empty() const { return text == "null"; }
    void write_json(json::Writer& out) const { out.raw(text); }
    bool read_json(json::Reader& in) { return in.raw(text); }
};
