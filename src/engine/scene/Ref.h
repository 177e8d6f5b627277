// Checked references: they read as none once their target is destroyed, or handed out anew by a pool.
//
// Every object that can be referred to has a number of its own, and under that number a count of lives. A reference
// remembers the count; the count moves on when the target's life ends, and the reference no longer fits. It is as small
// as two pointers, so that a callback which holds one needs no memory of its own.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>

class Referable {
public:
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    bool isAlive() const { return alive; }

protected:
    // What a reference remembers of its target.
    struct Ticket {
        uint32_t number = 0;
        uint32_t life = 1;  // nobody, number 0, never gets that far
        bool operator==(const Ticket&) const = default;
    };

    Referable();
    ~Referable();

    void endLife();                               // every reference reads as none, now and later
    void expireReferences() { ++lives[number]; }  // references taken so far read as none
    Ticket ticket() const { return {number, lives[number]}; }

private:
    template <class Target>
    friend class Ref;

    inline static uint32_t livesOfNobody = 0;
    inline static uint32_t* lives = &livesOfNobody;  // by number; moves when it has to grow

    uint32_t number;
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
        ticket = static_cast<const Referable*>(object)->ticket();  // it may have one of its own
    }
    Ref(Target& object) : Ref(&object) {}
    template <class Derived>
    requires(!std::same_as<Derived, Target> && std::convertible_to<Derived*, Target*>) Ref(const Ref<Derived>& other)
        : Ref(static_cast<Target*>(other.get())) {}

    Target* get() const { return *this ? target : nullptr; }
    Target* operator->() const { return get(); }
    Target& operator*() const { return *get(); }
    explicit operator bool() const { return Referable::lives[ticket.number] == ticket.life; }

    friend bool operator==(const Ref& left, const Ref& right) { return left.get() == right.get(); }
    friend bool operator==(const Ref& left, const Target* right) { return left.get() == right; }

private:
    Target* target = nullptr;
    Referable::Ticket ticket;  // Component::renew finds it behind the target
};
