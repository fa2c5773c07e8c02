#include "engine/core/object.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/scene/stage.h"

namespace engine {
namespace {

struct Thing : Object {
    explicit Thing(bool usable = true, Ref<Thing>* keptBy = nullptr) : usable_(usable) {
        if (keptBy) *keptBy = this;
    }
    ~Thing() override {
        deleted_on = std::this_thread::get_id();
        // A new reference during the destruction must not delete the object a second time.
        const Ref<Thing> passing = this;
    }
    bool init() override { return usable_; }

    inline static std::thread::id deleted_on;

private:
    bool usable_;
};

TEST(Objects, LiveWhileOwnedAndAreForgottenAfterwards) {
    Stage stage;
    Ref<Thing> keeper;
    Weak<Thing> weak;
    {
        const auto thing = create<Thing>(true, &keeper);
        weak = thing;
        EXPECT_EQ(keeper, thing);
    }
    EXPECT_TRUE(weak);
    keeper = nullptr;
    EXPECT_FALSE(weak);
    EXPECT_FALSE(create<Thing>(false));
}

TEST(Objects, DieOnTheMainThreadWhereverTheLastReferenceFalls) {
    Stage stage;
    auto thing = create<Thing>();
    const Weak<Thing> weak = thing;
    Thing::deleted_on = {};
    std::thread([last = std::move(thing)]() mutable { last = nullptr; }).join();
    EXPECT_TRUE(weak);
    stage.step();
    EXPECT_FALSE(weak);
    EXPECT_EQ(Thing::deleted_on, std::this_thread::get_id());
}

TEST(Objects, CanBeFoundAgainWhileTheirLastReferenceIsOnItsWay) {
    Stage stage;
    auto thing = create<Thing>();
    const Weak<Thing> weak = thing;
    std::thread([last = std::move(thing)]() mutable { last = nullptr; }).join();
    Ref<Thing> again = weak.get();
    stage.step();
    EXPECT_TRUE(weak);
    again = nullptr;
    EXPECT_FALSE(weak);
}

TEST(Objects, BehindAnInterfaceAreRememberedToo) {
    struct Source {
        virtual ~Source() = default;
        virtual int rows() { return 3; }
    };
    struct Panel : Node, Source {};
    Stage stage;
    auto panel = create<Panel>();
    const Weak<Source> source = static_cast<Source*>(panel.get());
    EXPECT_EQ(source->rows(), 3);
    panel = nullptr;
    EXPECT_FALSE(source);
}

}  // namespace
}  // namespace engine
