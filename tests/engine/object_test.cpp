/*
 * Checks when a reference-counted object dies and on which thread. The tests hold TestObject
 * through Ref and watch it through Weak, which has to turn false exactly when the object is gone.
 * Releasing the last Ref on the main thread destroys the object at once, while a release on
 * another thread leaves it alive until stage.step().
 */
#include "engine/core/object.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/scene/test_stage.h"

namespace engine {
namespace {

struct TestObject : Object {
    explicit TestObject(bool isUsable = true, Ref<TestObject>* owner = nullptr) : isUsable_(isUsable) {
        if (owner) *owner = this;
    }
    ~TestObject() override {
        // Static, because the test reads it after the object itself is gone.
        deletionThread = std::this_thread::get_id();
        // A new reference during the destruction must not delete the object a second time.
        const Ref<TestObject> passing = this;
    }
    bool init() override { return isUsable_; }

    inline static std::thread::id deletionThread;

private:
    bool isUsable_;
};

TEST(Object, IsDestroyedWithItsLastReference) {
    TestStage stage;
    Ref<TestObject> owner;
    Weak<TestObject> weak;
    {
        const auto object = create<TestObject>(true, &owner);
        weak = object;
        EXPECT_EQ(owner, object);
    }
    EXPECT_TRUE(weak);
    owner = nullptr;
    EXPECT_FALSE(weak);
    // When init() returns false, create() gives back a null reference.
    EXPECT_FALSE(create<TestObject>(false));
}

TEST(Object, IsDestroyedOnTheMainThreadWhenAnotherThreadReleasesIt) {
    TestStage stage;
    auto object = create<TestObject>();
    const Weak<TestObject> weak = object;
    TestObject::deletionThread = {};
    // The move makes the lambda the only owner, and join() makes sure the release has happened
    // before the checks.
    std::thread([last = std::move(object)]() mutable { last = nullptr; }).join();
    EXPECT_TRUE(weak);
    stage.step();
    EXPECT_FALSE(weak);
    EXPECT_EQ(TestObject::deletionThread, std::this_thread::get_id());
}

TEST(Object, IsNotDestroyedIfReferencedAgainBeforeItsPendingDestruction) {
    TestStage stage;
    auto object = create<TestObject>();
    const Weak<TestObject> weak = object;
    std::thread([last = std::move(object)]() mutable { last = nullptr; }).join();
    // The destruction is pending but not done, so the weak reference can still hand out the
    // object, and the step has to notice the new owner.
    Ref<TestObject> again = weak.get();
    stage.step();
    EXPECT_TRUE(weak);
    again = nullptr;
    EXPECT_FALSE(weak);
}

TEST(Object, WeakReferenceToAnInterfaceExpiresWithTheObject) {
    struct Source {
        virtual ~Source() = default;
        virtual int rows() { return 3; }
    };
    struct Panel : Node, Source {};
    TestStage stage;
    auto panel = create<Panel>();
    const Weak<Source> source = static_cast<Source*>(panel.get());
    EXPECT_EQ(source->rows(), 3);
    panel = nullptr;
    EXPECT_FALSE(source);
}

}  // namespace
}  // namespace engine
