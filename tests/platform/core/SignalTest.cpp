#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "platform/core/Signal.h"

namespace platform {
namespace {

struct Listener {
    explicit Listener(std::string name, std::vector<std::string>& calls)
        : name(std::move(name)), calls(calls) {}
    void Hear() { calls.push_back(name); }
    void HearOther() { calls.push_back(name + " other"); }
    std::string name;
    std::vector<std::string>& calls;
};

/// Can be destroyed while references to it exist, as components can.
struct Mortal : Object {
    void End() { MarkDestroyed(); }
};

void FreeFunction() {}

class SignalTest : public testing::Test {
protected:
    std::vector<std::string> Raise() {
        calls.clear();
        signal.Raise();
        return calls;
    }
    void Add(const std::string& name) {
        signal.Add([this, name] { calls.push_back(name); });
    }

    using Calls = std::vector<std::string>;
    Calls calls;
    Signal<> signal;
};

TEST(ActionTest, EqualsWhatCallsTheSame) {
    std::vector<std::string> calls;
    Listener a("a", calls), b("b", calls);
    auto closure = [] {};
    Action<> ofClosure = closure;

    EXPECT_EQ(Action<>(&a, &Listener::Hear), Action<>(&a, &Listener::Hear));
    EXPECT_NE(Action<>(&a, &Listener::Hear), Action<>(&b, &Listener::Hear));
    EXPECT_NE(Action<>(&a, &Listener::Hear), Action<>(&a, &Listener::HearOther));
    EXPECT_EQ(Action<>(&FreeFunction), Action<>(FreeFunction));
    EXPECT_EQ(ofClosure, Action<>(ofClosure));
    EXPECT_NE(ofClosure, Action<>(closure));
    EXPECT_EQ(Action<>(), Action<>(nullptr));
    EXPECT_FALSE(Action<>(std::function<void()>()));
}

TEST(ActionTest, MayReplaceItselfWhileItRuns) {
    std::string heard;
    Action<> action;
    action = [&action, &heard, text = std::string("a text long enough to live on the heap")] {
        action = nullptr;
        heard = text;
    };
    action();
    EXPECT_EQ(heard, "a text long enough to live on the heap");
}

TEST_F(SignalTest, CallsInTheOrderOfAddingAndRemovesTheLastEqual) {
    Listener listener("listener", calls);
    signal.Add(&listener, &Listener::Hear);
    Add("closure");
    signal.Add(&listener, &Listener::Hear);
    EXPECT_EQ(Raise(), (Calls{"listener", "closure", "listener"}));

    EXPECT_TRUE(signal.Remove(&listener, &Listener::Hear));
    EXPECT_EQ(Raise(), (Calls{"listener", "closure"}));
    EXPECT_TRUE(signal.Remove(&listener, &Listener::Hear));
    EXPECT_FALSE(signal.Remove(&listener, &Listener::Hear));
    EXPECT_EQ(Raise(), Calls{"closure"});
}

TEST_F(SignalTest, AHandlerMayChangeTheListThatIsWalked) {
    Connection self, later;
    self = signal.Add([&] {
        calls.push_back("once");
        self.Disconnect();
        later.Disconnect();
        for (int i = 0; i < 20; ++i) Add("new");  // enough to make the list move
    });
    later = signal.Add([&] { calls.push_back("later"); });
    Add("last");

    EXPECT_EQ(Raise(), (Calls{"once", "last"}));
    EXPECT_EQ(Raise().size(), 21u);
}

TEST_F(SignalTest, AHandlerMayDestroyTheSignal) {
    auto doomed = std::make_unique<Signal<>>();
    doomed->Add([&] {
        doomed.reset();
        calls.push_back("first");
    });
    doomed->Add([&] { calls.push_back("second"); });
    doomed->Raise();
    EXPECT_EQ(calls, Calls{"first"});
}

TEST_F(SignalTest, LetsGoOfWhatARemovedHandlerHeld) {
    auto held = std::make_shared<int>();
    Connection connection;
    connection = signal.Add([&connection, held] { connection.Disconnect(); });
    EXPECT_EQ(held.use_count(), 2);
    signal.Raise();
    EXPECT_EQ(held.use_count(), 1);
    EXPECT_TRUE(signal.IsEmpty());
}

TEST_F(SignalTest, LetsGoOfListenersThatAreDestroyed) {
    auto held = std::make_shared<int>();
    Ref<Mortal> listener = new Mortal;
    signal.Add(listener.Get(), [this, held] { calls.push_back("heard"); });
    EXPECT_EQ(Raise(), Calls{"heard"});
    listener->End();
    EXPECT_TRUE(signal.IsEmpty());
    EXPECT_EQ(Raise(), Calls{});
    EXPECT_EQ(held.use_count(), 1);

    for (int i = 0; i < 1000; ++i) {  // connections must be cleaned up even if the signal is never raised
        Ref<Mortal> passerBy = new Mortal;
        signal.Add(passerBy.Get(), [held] {});
    }
    EXPECT_LT(held.use_count(), 10);
}

TEST_F(SignalTest, ConnectionsEndWithTheirOwnerAndOutliveTheSignal) {
    ScopedConnection orphan;
    {
        ScopedConnection scoped = signal.Add([this] { calls.push_back("scoped"); });
        EXPECT_EQ(Raise(), Calls{"scoped"});
        Signal<> shortLived;
        orphan = shortLived.Add([] {});
    }
    EXPECT_EQ(Raise(), Calls{});
    orphan.Disconnect();
}

TEST_F(SignalTest, ACopyStartsWithoutListeners) {
    Add("original");
    auto copy = signal;
    EXPECT_TRUE(copy.IsEmpty());
    copy = signal;
    EXPECT_TRUE(copy.IsEmpty());
    EXPECT_FALSE(signal.IsEmpty());
}

TEST_F(SignalTest, AnExceptionLeavesTheListInOrder) {
    auto throwing = signal.Add([] { throw std::runtime_error("stop"); });
    Add("next");
    EXPECT_THROW(signal.Raise(), std::runtime_error);
    throwing.Disconnect();
    EXPECT_EQ(Raise(), Calls{"next"});
}

TEST_F(SignalTest, ALoggedRaiseReachesEverybody) {
    LogCapture log;
    signal.Add([] { throw std::runtime_error("stop"); });
    Add("next");
    signal.RaiseLogged("Error here: ");
    EXPECT_EQ(calls, Calls{"next"});
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error here: stop"));
}

TEST(SignalThreadsTest, AddingRemovingAndRaisingMeet) {
    Signal<> signal;
    std::atomic<int> calls{0};
    constexpr int Rounds = 500;
    auto subscribe = [&] {
        for (int i = 0; i < Rounds; ++i) {
            Action<> handler = [&] { ++calls; };
            signal.Add(handler);
            ScopedConnection second = signal.Add([&] { ++calls; });
            EXPECT_TRUE(signal.Remove(handler));
        }
    };
    auto raise = [&] {
        for (int i = 0; i < Rounds; ++i) signal.Raise();
    };
    std::vector<std::jthread> threads;
    for (int i = 0; i < 3; ++i) threads.emplace_back(subscribe);
    threads.emplace_back(raise);
    threads.emplace_back(raise);
    threads.clear();

    EXPECT_TRUE(signal.IsEmpty());
    calls = 0;
    signal.Raise();
    EXPECT_EQ(calls, 0);
}

}  // namespace
}  // namespace platform
