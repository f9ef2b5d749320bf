#pragma once

#include <cassert>
#include <utility>

/// A value that is mostly absent, and lies elsewhere when it is there: for large parts of small records.
/// Copies are copies of the value. Whoever only hands it on needs no more than the type's name.
template <class T>
class Boxed {
  public:
    Boxed() = default;
    Boxed(T value) { emplace(std::move(value)); }
    Boxed(const Boxed& other) : deeds_(other.deeds_), value_(other ? deeds_->copy(other.value_) : nullptr) {}
    Boxed(Boxed&& other) noexcept : deeds_(other.deeds_), value_(std::exchange(other.value_, nullptr)) {}
    Boxed& operator=(Boxed other) noexcept {
        std::swap(deeds_, other.deeds_);
        std::swap(value_, other.value_);
        return *this;
    }
    ~Boxed() { reset(); }

    T& emplace(T value = {}) {
        static constexpr Deeds DEEDS{[](const T* original) { return new T(*original); },
                                     [](const T* gone) { delete gone; }};
        T* const made = new T(std::move(value));
        reset();
        deeds_ = &DEEDS;
        value_ = made;
        return *made;
    }
    void reset() {
        if (T* const gone = std::exchange(value_, nullptr)) deeds_->destroy(gone);
    }

    bool has_value() const { return value_ != nullptr; }
    explicit operator bool() const { return has_value(); }

    T& operator*() { return assert(value_), *value_; }
    const T& operator*() const { return assert(value_), *value_; }
    T* operator->() { return assert(value_), value_; }
    const T* operator->() const { return assert(value_), value_; }

    friend bool operator==(const Boxed& a, const Boxed& b) {
        return a.value_ && b.value_ ? *a.value_ == *b.value_ : a.value_ == b.value_;
    }

  private:
    /// What needs the whole type, known from the moment at which there is a value.
    struct Deeds {
        T* (*copy)(const T*);
        void (*destroy)(const T*);
    };

    const Deeds* deeds_ = nullptr;
    T* value_ = nullptr;
};
