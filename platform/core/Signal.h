#pragma once

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

#include "platform/core/Action.h"
#include "platform/core/EngineLog.h"

namespace platform {

/// A lock for a few instructions: one byte, never held while foreign code runs.
class SpinLock {
public:
    void lock() {
        while (flag.test_and_set(std::memory_order_acquire)) {
            while (flag.test(std::memory_order_relaxed)) {
            }
        }
    }
    void unlock() { flag.clear(std::memory_order_release); }

private:
    std::atomic_flag flag;
};

/// One handler's place in a signal. Forgetting it changes nothing; the handler stays.
class Connection {
public:
    Connection() = default;
    explicit Connection(std::weak_ptr<std::atomic<bool>> connected) : connected(std::move(connected)) {}

    /// The handler is not called any more. Works from any thread, and after the signal is gone.
    void Disconnect() {
        if (auto flag = connected.lock()) flag->store(false, std::memory_order_release);
        connected.reset();
    }
    bool IsConnected() const {
        auto flag = connected.lock();
        return flag && flag->load(std::memory_order_acquire);
    }

private:
    std::weak_ptr<std::atomic<bool>> connected;
};

/// Disconnects when it goes: a field for whoever must not be called after its end.
class ScopedConnection {
public:
    ScopedConnection() = default;
    ScopedConnection(Connection connection) : connection(std::move(connection)) {}
    ScopedConnection(ScopedConnection&& other) noexcept
        : connection(std::exchange(other.connection, Connection())) {}
    ScopedConnection& operator=(ScopedConnection&& other) noexcept {
        if (this == &other) return *this;
        connection.Disconnect();
        connection = std::exchange(other.connection, Connection());
        return *this;
    }
    ~ScopedConnection() { connection.Disconnect(); }
    void Disconnect() { connection.Disconnect(); }

private:
    Connection connection;
};

/// An ordered list of handlers. A raise calls those that were there when it began and have not been
/// removed meanwhile, so a handler may remove itself, add others or destroy the signal. Adding and
/// removing is safe from any thread. Costs three words and no allocation until somebody listens.
template <class... Args>
class Signal {
public:
    using Handler = Action<Args...>;

    Signal() = default;
    Signal(const Signal&) {}  ///< subscribers belong to the one they subscribed to
    Signal& operator=(const Signal&) { return *this; }
    ~Signal() { Clear(); }

    Connection Add(Handler handler) {
        if (!handler) return {};
        auto entry = std::make_shared<Entry>(std::move(handler));
        std::shared_ptr<List> target;
        {
            std::lock_guard hold(lock);
            if (!list) list = std::make_shared<List>();
            target = list;
        }
        Entries removed;
        std::lock_guard hold(target->lock);
        if (target->entries.size() == target->entries.capacity()) removed = target->TakeRemoved();
        target->entries.push_back(entry);
        return Connection(std::shared_ptr<std::atomic<bool>>(entry, &entry->connected));
    }
    /// Scene objects and components hear nothing any more once they are destroyed, and leave no trace here:
    /// they need not disconnect. See Action.
    template <class T, class Function>
    Connection Add(T* listener, Function function) {
        return Add(Handler(listener, std::move(function)));
    }

    /// Removes the handler that was added last among the equal ones; false when there is none.
    bool Remove(const Handler& handler) {
        auto target = Current();
        if (!target) return false;
        Entries removed;
        std::lock_guard hold(target->lock);
        for (auto at = target->entries.rbegin(); at != target->entries.rend(); ++at) {
            if (!(*at)->connected || !((*at)->handler == handler)) continue;
            (*at)->connected = false;
            removed = target->TakeRemoved();
            return true;
        }
        return false;
    }
    template <class T, class Method>
    bool Remove(T* listener, Method method) {
        return Remove(Handler(listener, method));
    }

    void Clear() {
        std::shared_ptr<List> old;
        {
            std::lock_guard hold(lock);
            old.swap(list);
        }
        if (!old) return;
        std::lock_guard hold(old->lock);
        for (auto& entry : old->entries) entry->connected = false;
    }

    /// What a handler throws ends the raise and reaches the caller.
    template <class... Given>
    void Raise(Given&&... args) const {
        ForEach([&](const Handler& handler) { handler(args...); });
    }
    /// For what everybody must hear: what a handler throws is logged behind the words, and the others go on.
    template <class... Given>
    void RaiseLogged(std::string_view words, Given&&... args) const {
        ForEach([&](const Handler& handler) { RunLogged([&] { handler(args...); }, words); });
    }

    bool IsEmpty() const {
        auto current = Current();
        if (!current) return true;
        std::lock_guard hold(current->lock);
        return std::none_of(current->entries.begin(), current->entries.end(),
                            [](auto& entry) { return entry->IsWanted(); });
    }

private:
    struct Entry {
        explicit Entry(Handler handler) : handler(std::move(handler)) {}
        /// Neither removed nor made with somebody who is destroyed.
        bool IsWanted() const { return connected.load(std::memory_order_acquire) && !handler.IsInert(); }

        Handler handler;
        std::atomic<bool> connected{true};
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    struct List {
        SpinLock lock;
        Entries entries;
        int walks = 0;

        /// What was removed leaves the list unless somebody walks it. The caller lets go of it after
        /// unlocking, for a handler's end can run anything.
        Entries TakeRemoved() {
            if (walks > 0) return {};
            auto living = std::stable_partition(entries.begin(), entries.end(),
                                                [](auto& entry) { return entry->IsWanted(); });
            Entries removed(std::make_move_iterator(living), std::make_move_iterator(entries.end()));
            entries.erase(living, entries.end());
            return removed;
        }
    };

    struct Walk {
        explicit Walk(List& list) : list(list) {
            std::lock_guard hold(list.lock);
            count = list.entries.size();
            ++list.walks;
        }
        ~Walk() {
            Entries removed;
            std::lock_guard hold(list.lock);
            --list.walks;
            if (metRemoved) removed = list.TakeRemoved();
        }
        std::shared_ptr<Entry> At(size_t index) const {
            std::lock_guard hold(list.lock);
            return list.entries[index];
        }
        List& list;
        size_t count = 0;
        bool metRemoved = false;
    };

    template <class Call>
    void ForEach(Call call) const {
        auto current = Current();
        if (!current) return;
        Walk walk(*current);
        for (size_t i = 0; i < walk.count; ++i) {
            auto entry = walk.At(i);
            if (entry->IsWanted()) call(entry->handler);
            if (!entry->IsWanted()) walk.metRemoved = true;
        }
    }

    std::shared_ptr<List> Current() const {
        std::lock_guard hold(lock);
        return list;
    }

    mutable SpinLock lock;
    std::shared_ptr<List> list;
};

}  // namespace platform
