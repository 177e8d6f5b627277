// Checked references: they read as none once their target is destroyed, or handed out anew by a pool.
//
// Every object that can be referred to owns a life cell, which stays where it is for the whole run. A reference
// remembers the cell's count; the count moves on when the target's life ends, and the reference no longer fits.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>

struct LifeCell {
    uint64_t count = 0;
    LifeCell* nextFree = nullptr;
};

class Referable {
public:
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    bool isAlive() const { return alive; }

protected:
    Referable();
    ~Referable();

    void endLife();                       // every reference reads as none, now and later
    void expireReferences() { ++cell->count; }  // references taken so far read as none

private:
    template <class Target>
    friend class Ref;

    LifeCell* cell;
    bool alive = true;
};

template <class Target>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(Target* object) {
        if (!object || !object->isAlive()) return;
        target = object;
        cell = object->cell;
        count = cell->count;
    }
    Ref(Target& object) : Ref(&object) {}
    template <class Derived>
        requires(!std::same_as<Derived, Target> && std::convertible_to<Derived*, Target*>)
    Ref(const Ref<Derived>& other) : Ref(static_cast<Target*>(other.get())) {}

    Target* get() const { return cell->count == count ? target : nullptr; }
    Target* operator->() const { return get(); }
    Target& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

    friend bool operator==(const Ref& left, const Ref& right) { return left.get() == right.get(); }
    friend bool operator==(const Ref& left, const Target* right) { return left.get() == right; }

private:
    inline static const LifeCell none{};

    Target* target = nullptr;
    const LifeCell* cell = &none;
    uint64_t count = 0;
};
