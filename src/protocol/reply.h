#pragma once

#include <memory>
#include <string>

#include "base/json_reader.h"

/// How a request to the kingdom ended. Answers that carry more have these fields, too.
struct Reply {
    bool ok = true;
    std::string text;  ///< for the player: a refusal, or what has happened
    std::string err;   ///< a short word for programs

    /// Such words. The last one is the client's own, when it has heard nothing.
    static constexpr const char *NOT_HERE = "нет входа", *NOT_ALLOWED = "нельзя", *TOO_OFTEN = "часто",
                                *NO_ANSWER = "нет ответа";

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

/// A list that many messages have in common. A copy shares it, and it is written once for all of them.
template <class Item>
class SharedList {
  public:
    SharedList() = default;
    SharedList(std::vector<Item> items) : inside_(std::make_shared<Inside>(Inside{std::move(items), {}})) {}
    SharedList(std::initializer_list<Item> items) : SharedList(std::vector(items)) {}

    operator const std::vector<Item>&() const { return items(); }
    auto begin() const { return items().begin(); }
    auto end() const { return items().end(); }
    std::size_t size() const { return items().size(); }
    bool empty() const { return items().empty(); }
    const Item& operator[](std::size_t place) const { return items()[place]; }

    void write_json(json::Writer& out) const {
        if (!inside_) return out.raw("[]");
        if (inside_->text.empty()) inside_->text = json::text(inside_->items, Form::wire);
        out.raw(inside_->text);
    }
    bool read_json(json::Reader& in) {
        std::vector<Item> items;
        const bool good = json::read(in, items);
        *this = std::move(items);
        return good;
    }

    friend bool operator==(const SharedList& a, const SharedList& b) { return a.items() == b.items(); }

  private:
    struct Inside {
        std::vector<Item> items;
        std::string text;
    };
    const std::vector<Item>& items() const {
        static const std::vector<Item> NONE;
        return inside_ ? inside_->items : NONE;
    }

    std::shared_ptr<Inside> inside_;
};
