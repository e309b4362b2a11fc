#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/PropertyTree.h"
#include "sdk/util/Semaphore.h"

using namespace Veltrane;

namespace {

std::shared_ptr<PropertyTree> DiagnosticsWith(std::string throwExceptions) {
    auto tree = std::make_shared<PropertyTree>();
    tree->AddProperty("throwExceptions", std::move(throwExceptions));
    return tree;
}

/// The switch holds for the whole program, so each test puts it back.
class ExceptionsTest : public testing::Test {
protected:
    ~ExceptionsTest() override { Exceptions::Initialize(nullptr); }
};

TEST_F(ExceptionsTest, TheDiagnosticsSwitchDecides) {
    for (auto on : {"true", "True", "TRUE"}) {
        Exceptions::Initialize(DiagnosticsWith(on));
        EXPECT_TRUE(Exceptions::ThrowsExceptions()) << on;
    }
    for (auto off : {"false", "False", "1", "yes", ""}) {
        Exceptions::Initialize(DiagnosticsWith(off));
        EXPECT_FALSE(Exceptions::ThrowsExceptions()) << off;
    }
    Exceptions::Initialize(nullptr);
    EXPECT_TRUE(Exceptions::ThrowsExceptions());
    Exceptions::Initialize(DiagnosticsWith("false"));
    Exceptions::Initialize(std::make_shared<PropertyTree>());
    EXPECT_TRUE(Exceptions::ThrowsExceptions());
}

TEST_F(ExceptionsTest, FollowsTheConfigurationThatItWasGivenLast) {
    auto before = DiagnosticsWith("false"), current = DiagnosticsWith("false");
    Exceptions::Initialize(before);
    Exceptions::Initialize(current);
    before->AddOrUpdateProperty("throwExceptions", "true");
    EXPECT_FALSE(Exceptions::ThrowsExceptions());
    current->AddOrUpdateProperty("throwExceptions", "true");
    EXPECT_TRUE(Exceptions::ThrowsExceptions());
}

TEST_F(ExceptionsTest, ASemaphoreReleasedTooOftenIsAProgrammingError) {
    Semaphore semaphore;
    int locked = 0, unlocked = 0;
    semaphore.Locked.Add([&] { ++locked; });
    semaphore.Unlocked.Add([&] { ++unlocked; });
    semaphore.Raise();
    semaphore.Raise();
    semaphore.Release();
    EXPECT_TRUE(semaphore.IsLocked());
    semaphore.Release();
    EXPECT_TRUE(semaphore.IsUnlocked());

    Exceptions::Initialize(DiagnosticsWith("true"));
    EXPECT_THROW(semaphore.Release(), std::runtime_error);

    Exceptions::Initialize(DiagnosticsWith("false"));
    std::string told;
    ScopedConnection listener = Exceptions::WouldThrow().Add([&](auto& error) { told = error.what(); });
    LogCapture log;
    semaphore.Release();
    EXPECT_EQ(told, "Semaphore exception: Value is 0 when trying to release");
    EXPECT_TRUE(log.Has(LogLevel::Error, "Exception has not been thrown! " + told));
    EXPECT_EQ(semaphore.Value(), 0);
    EXPECT_EQ(locked, 1);
    EXPECT_EQ(unlocked, 1);
}

}  // namespace
