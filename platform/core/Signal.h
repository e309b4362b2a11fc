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

/// A mutex of one byte that waits in a loop. Hold it only for a few instructions, never during a callback.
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

/// Returned by Signal::Add() to disconnect the handler later. The handler stays connected when this object is
/// destroyed, see ScopedConnection.
class Connection {
public:
    Connection() = default;
    explicit Connection(std::weak_ptr<std::atomic<bool>> connected) : connected(std::move(connected)) {}

    /// Removes the handler from its signal. Any thread may call this, even after the signal is destroyed.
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

/// Disconnects the handler in its destructor. Use it as a member of objects that connect their own methods.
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

/// An event: a list of handlers that Raise() calls in the order in which they were added. A handler may
/// remove itself or others, add handlers, or destroy the signal. Handlers that are added during a raise are
/// called from the next one on. Any thread may add and remove handlers. A signal without handlers allocates
/// no memory.
template <class... Args>
class Signal {
public:
    using Handler = Action<Args...>;

    Signal() = default;
    Signal(const Signal&) {}  ///< a copy begins without handlers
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
    /// Connects a method of the listener. Scene objects and components needn't disconnect: their handlers are
    /// removed when they are destroyed. Other listeners must disconnect before that.
    template <class T, class Function>
    Connection Add(T* listener, Function function) {
        return Add(Handler(listener, std::move(function)));
    }

    /// Removes the handler that equals the given one, or the newest of several. Returns false if there is
    /// none.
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

    /// Calls all handlers. If one throws, the caller gets the exception and the remaining handlers aren't
    /// called.
    template <class... Given>
    void Raise(Given&&... args) const {
        ForEach([&](const Handler& handler) { handler(args...); });
    }
    /// Calls all handlers, even if some throw. Their exceptions are logged, each with `words` in front.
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
        /// False when the handler was removed or its listener is destroyed.
        bool IsWanted() const { return connected.load(std::memory_order_acquire) && !handler.IsInert(); }

        Handler handler;
        std::atomic<bool> connected{true};
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    struct List {
        SpinLock lock;
        Entries entries;
        int walks = 0;  ///< number of Raise() calls that are running

        /// Takes the removed handlers out of the list and returns them, or none while a raise is running. The
        /// caller must destroy them after unlocking, because the destructor of a handler can run any code.
        Entries TakeRemoved() {
            if (walks > 0) return {};
            auto living = std::stable_partition(entries.begin(), entries.end(),
                                                [](auto& entry) { return entry->IsWanted(); });
            Entries removed(std::make_move_iterator(living), std::make_move_iterator(entries.end()));
            entries.erase(living, entries.end());
            return removed;
        }
    };

    /// A running raise. While there is one, no entry leaves the list, so indices stay valid.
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
