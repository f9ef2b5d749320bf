#pragma once

#include <bitset>

#include "base/json_reader.h"
#include "content/kinds.h"

/// Rows with an `id`, in the order of their file, each found by its id at once. The file has them as a list,
/// or as a map from the id to the rest; there, notes for its readers may stand under "_".
template <class Row>
class Table {
  public:
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }
    auto begin() { return rows_.begin(); }
    auto end() { return rows_.end(); }
    bool empty() const { return rows_.empty(); }
    std::size_t size() const { return rows_.size(); }
    const Row& operator[](std::size_t place) const { return rows_[place]; }

    /// The row with that id, or null.
    const Row* find(Id id) const {
        const std::size_t place = id.number() < places_.size() ? places_[id.number()] : 0;
        return place == 0 ? nullptr : &rows_[place - 1];
    }
    const Row& at(Id id) const {
        const Row* row = find(id);
        assert(row);
        return *row;
    }
    bool contains(Id id) const { return find(id) != nullptr; }

    bool read_json(json::Reader& in) {
        *this = {};
        if (in.kind() == json::Reader::Kind::list)
            return in.list([&] {
                const char* const start = in.here();
                Row row;
                return json::read(in, row) && add(in, std::move(row), start);
            });
        return in.object([&](std::string_view key) {
            if (key == "_") return in.skip();
            const char* const start = in.here();
            Row row;
            row.id = decltype(row.id)(key);
            return json::read(in, row) && add(in, std::move(row), start);
        });
    }

  private:
    bool add(json::Reader& in, Row row, const char* start) {
        const std::size_t number = row.id.number();
        if (number == 0) return in.refuse("пустой id", start);
        if (row.id.is_object()) return in.refuse("такие id бывают только у объектов карты", start);
        if (contains(row.id)) return in.refuse("id «" + std::string(row.id.text()) + "» уже был", start);
        if (places_.size() <= number) places_.resize(number + 1);
        rows_.push_back(std::move(row));
        places_[number] = static_cast<std::uint16_t>(rows_.size());
        return true;
    }

    std::vector<Row> rows_;
    std::vector<std::uint16_t> places_;  ///< by the number of the id, counted from 1
};

/// A value for each kind; what the file leaves out has its default.
template <NamedEnum Kind, class T>
class ByKind {
  public:
    const T& operator[](Kind kind) const { return values_[static_cast<std::size_t>(kind)]; }
    T& operator[](Kind kind) { return values_[static_cast<std::size_t>(kind)]; }

    bool read_json(json::Reader& in) {
        Kinds seen;
        return read_values(in, seen);
    }

  protected:
    using Kinds = std::bitset<names_of<Kind>.size()>;

    bool read_values(json::Reader& in, Kinds& seen) {
        values_ = {};
        return in.object([&](std::string_view key) {
            Kind kind{};
            if (!json::from_text(in, key, kind)) return false;
            const auto place = static_cast<std::size_t>(kind);
            if (seen[place]) return in.refuse_again(key);
            seen.set(place);
            return json::read(in, values_[place]);
        });
    }

  private:
    std::array<T, names_of<Kind>.size()> values_{};
};

/// A value for each kind, none left out.
template <NamedEnum Kind, class T>
class EachKind : public ByKind<Kind, T> {
  public:
    bool read_json(json::Reader& in) {
        const char* const start = in.here();
        typename ByKind<Kind, T>::Kinds seen;
        if (!this->read_values(in, seen)) return false;
        for (std::size_t i = 0; i < seen.size(); ++i)
            if (const std::string name = names_of<Kind>[i]; !seen[i] && !name.empty())
                return in.refuse("нет ключа «" + name + "»", start);
        return true;
    }
};

/// Values by level, from 1 on without gaps. The file has them as a list, or as a map with the keys "1", "2",
/// …
template <class T>
class ByLevel {
  public:
    auto begin() const { return values_.begin(); }
    auto end() const { return values_.end(); }
    auto begin() { return values_.begin(); }
    auto end() { return values_.end(); }
    bool empty() const { return values_.empty(); }
    /// The highest level.
    int top() const { return static_cast<int>(values_.size()); }

    /// The value of that level, or null.
    const T* find(int level) const {
        return level >= 1 && level <= top() ? &values_[static_cast<std::size_t>(level - 1)] : nullptr;
    }
    const T& at(int level) const {
        assert(find(level));
        return *find(level);
    }
    /// For levels that were stored before the tables changed: the nearest one that they know.
    const T& nearest(int level) const { return at(std::clamp(level, 1, top())); }

    bool read_json(json::Reader& in) {
        if (in.kind() == json::Reader::Kind::list) return json::read(in, values_);
        values_.clear();
        return in.object([&](std::string_view key) {
            const std::string next = std::to_string(values_.size() + 1);
            return key == next ? json::read(in, values_.emplace_back())
                               : in.refuse("здесь нужен ключ «" + next + "»");
        });
    }

  private:
    std::vector<T> values_;
};

/// From one number to another: `[4, 8]`.
template <class Number>
struct Range {
    Number from = 0, to = 0;
    static constexpr auto row = std::tuple{&Range::from, &Range::to};
};
