#pragma once

#include <bit>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

/// A map that keeps the order in which its keys came: players see that order, and battles depend on it.
/// A plain row of pairs, with a small hash table of places beside it once it grows.
template <class Key, class Value>
class OrderedMap {
  public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> pairs) {
        for (const auto& [key, value] : pairs) (*this)[key] = value;
    }

    iterator begin() { return pairs_.begin(); }
    iterator end() { return pairs_.end(); }
    const_iterator begin() const { return pairs_.begin(); }
    const_iterator end() const { return pairs_.end(); }

    bool empty() const { return pairs_.empty(); }
    std::size_t size() const { return pairs_.size(); }
    void reserve(std::size_t count) { pairs_.reserve(count); }
    void clear() {
        pairs_.clear();
        index_.clear();
    }

    /// The value of a key, or null.
    Value* find(const Key& key) {
        const std::size_t at = place(key);
        return at == NOWHERE ? nullptr : &pairs_[at].second;
    }
    const Value* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }

    bool contains(const Key& key) const { return place(key) != NOWHERE; }

    /// The value of a key, or what to take when there is none.
    Value get(const Key& key, Value otherwise = {}) const {
        const Value* value = find(key);
        return value ? *value : otherwise;
    }

    const Value& at(const Key& key) const {
        const Value* value = find(key);
        assert(value);
        return *value;
    }

    /// The value of a key; a new key goes to the end.
    Value& operator[](const Key& key) {
        const std::size_t at = place(key);
        if (at != NOWHERE) return pairs_[at].second;
        pairs_.emplace_back(key, Value{});
        if (pairs_.size() * 2 > index_.size())
            reindex();
        else
            enter(pairs_.size() - 1);
        return pairs_.back().second;
    }

    /// Takes a key out; the others keep their order. Tells whether it was there.
    bool erase(const Key& key) {
        const std::size_t at = place(key);
        if (at == NOWHERE) return false;
        pairs_.erase(pairs_.begin() + static_cast<std::ptrdiff_t>(at));
        reindex();
        return true;
    }

    template <class Test>
    std::size_t erase_if(Test test) {
        const std::size_t erased = std::erase_if(pairs_, test);
        if (erased) reindex();
        return erased;
    }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.pairs_ == b.pairs_; }

  private:
    static constexpr std::size_t NOWHERE = static_cast<std::size_t>(-1);
    static constexpr std::size_t PLAIN_SIZE = 16;

    std::size_t place(const Key& key) const {
        if (index_.empty()) {
            for (std::size_t i = 0; i < pairs_.size(); ++i)
                if (pairs_[i].first == key) return i;
            return NOWHERE;
        }
        for (std::size_t slot = first_slot(key); index_[slot] != 0; slot = next_slot(slot))
            if (pairs_[index_[slot] - 1].first == key) return index_[slot] - 1;
        return NOWHERE;
    }

    std::size_t first_slot(const Key& key) const {
        const std::uint64_t mixed = std::hash<Key>{}(key)*0x9E3779B97F4A7C15ull;
        return static_cast<std::size_t>(mixed >> 32) & (index_.size() - 1);
    }
    std::size_t next_slot(std::size_t slot) const { return (slot + 1) & (index_.size() - 1); }

    void enter(std::size_t at) {
        std::size_t slot = first_slot(pairs_[at].first);
        while (index_[slot] != 0) slot = next_slot(slot);
        index_[slot] = static_cast<std::uint32_t>(at + 1);
    }

    void reindex() {
        index_.clear();
        if (pairs_.size() <= PLAIN_SIZE) return;
        index_.resize(std::bit_ceil(pairs_.size() * 4));
        for (std::size_t i = 0; i < pairs_.size(); ++i) enter(i);
    }

    std::vector<value_type> pairs_;
    std::vector<std::uint32_t> index_;  ///< places in `pairs_`, counted from 1; empty while there are few
};
