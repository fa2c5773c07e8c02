/*
 * Operates list views on a TestStage as a user would, with taps, drags, swipes and the mouse
 * wheel, and checks scroll offsets, requested rows and reported taps. FriendList is the layer, the
 * data source and the delegate in one, and its vectors and callbacks let a test change the data or
 * interfere while the list is working. Vertical offsets are negative at the top and rise to 0 at
 * the end: ten rows of 50 points in a view of 120 begin at 120 - 500 = -380. After a change of the
 * row heights, reload() must be called before the list follows them.
 */
#include "engine/widgets/list_view.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/test_stage.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/menu.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FriendList : Layer, ListSource, ListDelegate {
    int rowCount(ListView&) override { return static_cast<int>(heights.size()); }
    // at() throws for an index without a row, so a list that works with an outdated row count
    // fails the test.
    Size rowSize(ListView&, int index) override { return {200, heights.at(index)}; }
    Ref<ListRow> makeRow(ListView& list, int index) override {
        // The request is recorded first, so that it counts even if no row is returned. The
        // callback comes before the row is made and may reload the list in the middle of its own
        // request.
        requestedRows.push_back(index);
        if (onRowRequested) onRowRequested(index);
        if (index == missingRow) return nullptr;
        // A row that has left the view is preferred to a new one. It comes back with its old name
        // and children.
        auto row = list.takeReusableRow();
        return row ? row : create<ListRow>();
    }
    void onRowTapped(ListView& list, ListRow& row) override {
        tappedRows.push_back(row.index());
        if (onListTapped) onListTapped(list);
    }

    std::vector<float> heights = std::vector<float>(10, 50);
    std::vector<int> requestedRows;
    std::vector<int> tappedRows;
    int missingRow = -1;
    std::function<void(int)> onRowRequested;
    std::function<void(ListView&)> onListTapped;
};

// The list view has 200 x 120 points, at (100, 100). It shows two of its ten rows and a part of the third.
struct ListViewTest : testing::Test {
    ListViewTest() {
        list->setPosition({100, 100});
        list->setDelegate(friends.get());
        friends->addChild(list);
        stage.show(friends);
    }
    std::vector<int> takeRequestedRows() { return std::exchange(friends->requestedRows, {}); }
    // Returns a point in the list view, `distance` points below its top edge.
    static Vec2 pointBelowTop(float distance) { return {150, 220 - distance}; }
    // Moves the finger up by 60 points in three steps of 1/30 second. `secondsHeld` lets it rest
    // before it is lifted, which takes away the momentum.
    void swipe(float secondsHeld = 0) {
        stage.touch(pointBelowTop(110));
        for (const float distance : {90.0f, 70.0f, 50.0f}) {
            stage.moveTouch(pointBelowTop(distance));
            stage.step(1.0f / 30);
        }
        stage.run(secondsHeld);
        stage.endTouch(pointBelowTop(50));
    }

    TestStage stage;
    // Must be declared before `list`, whose initializer passes it on as the data source.
    Ref<FriendList> friends = create<FriendList>();
    Ref<ListView> list = create<ListView>(friends.get(), Size{200, 120});
};

TEST_F(ListViewTest, ContinuesScrollingOnlyIfTheFingerIsLiftedWhileMoving) {
    const auto distanceAfterSwipe = [this](float secondsHeld) {
        list->setOffset(list->minOffset());
        swipe(secondsHeld);
        stage.run(1);
        return list->offset().y - list->minOffset().y;
    };
    // After a rest, the list stays where the finger has left it, 60 points down. Without the rest
    // it glides on to about 300.
    EXPECT_EQ(distanceAfterSwipe(0.3f), 60);
    EXPECT_NEAR(distanceAfterSwipe(0), 300, 20);
    friends->heights.resize(5);
    list->reload();
    // Five rows are 250 points high, so the glide ends at the last row, after 250 - 120 = 130
    // points.
    EXPECT_EQ(distanceAfterSwipe(0), 130);
}

TEST_F(ListViewTest, TapOnAScrollingListStopsTheListWithoutSelectingARow) {
    friends->heights = {2000};
    list->reload();
    int presses = 0;
    auto button = create<MenuItem>(nullptr, [&] { ++presses; });
    button->setContentSize({100, 2000});
    // The position is the center of the button, so it covers the right half of the row. The first
    // point, 50 points from the left edge, hits the bare row, and the second, at 150, hits the
    // button.
    button->setPosition({150, 1000});
    list->row(0)->addChild(create<Menu>(button));
    for (const Vec2 point : {pointBelowTop(60), pointBelowTop(60) + Vec2{100, 0}}) {
        swipe();
        // Long enough for the list to be gliding and too short for it to come to rest.
        stage.run(0.2f);
        const Vec2 stoppedAt = list->offset();
        stage.tap(point);
        stage.run(1);
        EXPECT_EQ(list->offset(), stoppedAt);
        // The list is at rest now, so the same tap counts: on the row in the first round and on
        // the button in the second.
        stage.tap(point);
    }
    EXPECT_THAT(friends->tappedRows, ElementsAre(0)) << "only the second tap selects a row";
    EXPECT_EQ(presses, 1);
}

TEST_F(ListViewTest, MouseWheelScrollsOnlyTheFrontmostListUnderThePointer) {
    const auto cover = create<ListView>(friends.get(), Size{200, 60});
    // Covers the lower half of the first list. A point 100 below the top edge lies in both lists,
    // and a point 10 below it lies in the first one alone.
    cover->setPosition({100, 100});
    friends->addChild(cover);
    const auto scrolled = [](const ListView& view) { return view.offset().y - view.minOffset().y; };
    director().input().onWheelTurned(pointBelowTop(100), 30);
    director().input().onWheelTurned({500, 500}, 30);
    EXPECT_EQ(scrolled(*cover), 30);
    EXPECT_EQ(scrolled(*list), 0);
    // The wheel cannot scroll past the last row, however far it is turned.
    director().input().onWheelTurned(pointBelowTop(10), 9000);
    EXPECT_EQ(list->offset(), list->maxOffset());
}

TEST_F(ListViewTest, RequestsOnlyVisibleRowsAndReusesThem) {
    EXPECT_THAT(takeRequestedRows(), ElementsAre(0, 1, 2)) << "requested when the list enters the stage";
    EXPECT_EQ(list->innerSize(), Size(200, 500));
    EXPECT_EQ(list->offset().y, list->minOffset().y);
    // The origin of a row is its lower left corner. Row 0 hangs from the top edge at 220 and is 50
    // high, so it starts at 170.
    EXPECT_EQ(list->row(0)->toWorld(Vec2{}), Vec2(100, 170));
    EXPECT_EQ(list->row(3), nullptr);

    const Ref<Node> first = list->row(0);
    first->setName("first");
    // The view now shows the points 50 to 170 of the content, which are the rows 1 to 3. Row 0 has
    // left it, and its node becomes row 3.
    list->setOffset({0, -330});
    EXPECT_THAT(takeRequestedRows(), ElementsAre(3)) << "after scrolling down by 50 points";
    EXPECT_EQ(list->row(0), nullptr);
    EXPECT_EQ(list->row(3)->name(), "first") << "the row is reused unchanged";
    EXPECT_EQ(list->row(3)->contentSize(), Size(200, 50));

    list->reload();
    EXPECT_THAT(takeRequestedRows(), ElementsAre(0, 1, 2));
    EXPECT_EQ(list->offset().y, list->minOffset().y);

    friends->missingRow = 1;
    list->updateRow(1);
    EXPECT_THAT(takeRequestedRows(), ElementsAre(1));
    // A source may return no row. The list then leaves a gap and must not keep the old row.
    EXPECT_EQ(list->row(1), nullptr);
    // Row 7 is out of view. It is requested when it comes into view, so updating it now does
    // nothing.
    list->updateRow(7);
    EXPECT_THAT(takeRequestedRows(), IsEmpty());
}

TEST_F(ListViewTest, LimitsTheScrollOffsetToItsRows) {
    EXPECT_EQ(list->minOffset(), Vec2(0, -380));
    list->setOffset({30, 70});
    EXPECT_EQ(list->offset(), Vec2(0, 0));
    list->setOffset({0, -1000});
    EXPECT_EQ(list->offset(), Vec2(0, -380));
    list->scrollTo({0, -100});
    stage.step();
    // The animated scrolling is still under way after this step and has arrived after the next
    // one.
    stage.step(0.1f);
    EXPECT_GT(list->offset().y, -380);
    stage.step(0.1f);
    EXPECT_EQ(list->offset(), Vec2(0, -100));

    list->setOffset({0, -330});
    // The lower left corner stays, so the top edge rises to 100 + 220 = 320. Row 1 was at the top
    // and must move up with it. The view then covers the points 50 to 270, which reach into row 5.
    list->setContentSize({200, 220});
    EXPECT_EQ(list->row(1)->toWorld(Vec2{0, 50}), Vec2(100, 320)) << "the first visible row must stay at the top";
    EXPECT_NE(list->row(5), nullptr);

    friends->heights = {30, 40};
    list->reload();
    EXPECT_EQ(list->row(0)->toWorld(Vec2{0, 30}), Vec2(100, 320))
        << "rows that do not fill the list must be at its top";
    // The two rows are 70 points high in a view of 220. Even an explicit offset must not pull them
    // down from the top edge.
    list->setOffset({0, 0});
    EXPECT_EQ(list->row(0)->toWorld(Vec2{0, 30}), Vec2(100, 320));
}

TEST_F(ListViewTest, HorizontalListStartsWithItsFirstRowOnTheLeft) {
    auto row = create<ListView>(friends.get(), Size{450, 50}, ScrollArea::Direction::Horizontal);
    friends->addChild(row);
    EXPECT_EQ(row->innerSize(), Size(2000, 50));
    EXPECT_EQ(row->row(2)->position(), Vec2(400, 0));
    EXPECT_EQ(row->row(3), nullptr);
    // Limited to 450 - 2000 = -1550, where the last row ends at the right edge.
    row->setOffset({-2000, 0});
    EXPECT_EQ(row->offset(), Vec2(-1550, 0));
    EXPECT_NE(row->row(9), nullptr);
}

TEST_F(ListViewTest, ReportsTheTappedRow) {
    stage.tap(pointBelowTop(60));
    EXPECT_THAT(friends->tappedRows, ElementsAre(1));
    // Moves 5 points, too few for scrolling, but across the border between the rows 0 and 1 at 50.
    // Neither row counts as tapped.
    stage.drag(pointBelowTop(48), pointBelowTop(53));
    EXPECT_THAT(friends->tappedRows, ElementsAre(1)) << "the touch began on another row";
    // The next two taps miss the list, one 10 points below its lower edge and one 10 points above
    // its upper edge.
    stage.tap(pointBelowTop(130));
    stage.tap(pointBelowTop(-10));
    list->setTouchable(false);
    stage.tap(pointBelowTop(60));
    EXPECT_THAT(friends->tappedRows, ElementsAre(1));
}

TEST_F(ListViewTest, FollowsTheFingerAndSpringsBackWhenDraggedPastItsEnd) {
    stage.touch(pointBelowTop(100));
    // 9 points are still too few to start scrolling. They are not lost: at 40 the finger has moved
    // 60 points since it touched, and the offset is -380 + 60 = -320.
    stage.moveTouch(pointBelowTop(91));
    EXPECT_EQ(list->offset().y, -380);
    stage.moveTouch(pointBelowTop(40));
    EXPECT_EQ(list->offset().y, -320);
    stage.moveTouch(pointBelowTop(160));
    EXPECT_EQ(list->offset().y, -440) << "a list can be dragged past its end";
    stage.endTouch(pointBelowTop(160));
    stage.run(0.3f);
    EXPECT_EQ(list->offset().y, -380);
    EXPECT_THAT(friends->tappedRows, IsEmpty());

    list->setBounces(false);
    stage.drag(pointBelowTop(10), pointBelowTop(90));
    EXPECT_EQ(list->offset().y, -380);

    // The list is removed during a drag.
    list->setBounces(true);
    stage.touch(pointBelowTop(10));
    stage.moveTouch(pointBelowTop(90));
    // The list is 80 points past its end at this moment. No time passes before the check, so the
    // removal itself must bring the offset back, without the springing animation.
    list->removeFromParent(Node::CleanUp::No);
    friends->addChild(list);
    EXPECT_EQ(list->offset().y, -380);
}

TEST_F(ListViewTest, DraggingTheListCancelsTheTapOnAButtonInARow) {
    int taps = 0;
    auto button = create<MenuItem>(nullptr, [&] { ++taps; });
    button->setContentSize({200, 40});
    button->setPosition({100, 25});
    auto menu = create<Menu>(button);
    // Forwards the touches to the menu, as rows do that are covered by buttons. The menu's own listener would swallow
    // the touches, so that the list could not be dragged.
    menu->removeListeners();
    auto forward = create<TouchListener>();
    forward->began = [&](Touch& touch) { return menu->onTouchBegan(touch); };
    forward->ended = [&](Touch& touch) { menu->onTouchEnded(touch); };
    forward->cancelled = [&](Touch& touch) { menu->onTouchCancelled(touch); };
    menu->addListener(forward);
    list->row(0)->addChild(menu);

    stage.touch(pointBelowTop(20));
    EXPECT_TRUE(button->isPressed());
    // 15 points are enough for scrolling. The list then takes the touch for itself, so the button
    // is released without a tap, and the offset becomes -380 + 15 = -365.
    stage.moveTouch(pointBelowTop(5));
    EXPECT_FALSE(button->isPressed());
    stage.endTouch(pointBelowTop(5));
    EXPECT_EQ(taps, 0);
    EXPECT_EQ(list->offset().y, -365);

    // The row leaves the view and is shown again. Its button must still work.
    list->setOffset({0, 0});
    list->reload();
    // The reused row with the button may come back as any of the three visible rows. Each of them
    // is tapped at the same height, and exactly one tap must reach the button.
    for (int i = 0; i < 3; ++i) stage.tap(pointBelowTop(20 + 50.0f * static_cast<float>(i)));
    EXPECT_EQ(taps, 1);
}

TEST_F(ListViewTest, ReloadingCancelsTouchesInReusedRows) {
    friends->heights.resize(1);
    list->reload();
    int taps = 0;
    auto button = create<MenuItem>(nullptr, [&] { ++taps; });
    // The button covers the left half of the row and the check box the right half, so the loop
    // below tests both with the same steps.
    button->setContentSize({100, 50});
    button->setPosition({50, 25});
    auto check = create<CheckBox>(CheckBoxPictures{}, [&](CheckBox&, bool) { ++taps; });
    check->setContentSize({100, 50});
    check->setPosition({150, 25});
    list->row(0)->addChild(create<Menu>(button));
    list->row(0)->addChild(check);
    for (const Vec2 point : {TestStage::centerOf(*button), TestStage::centerOf(*check)}) {
        stage.touch(point);
        EXPECT_EQ(button->isPressed(), point == TestStage::centerOf(*button));
        // The row keeps its children when it is reused. A touch that began before must be
        // cancelled, or lifting the finger would press a button that now belongs to other data.
        // The tap that follows must work as usual.
        list->reload();
        EXPECT_TRUE(check->isOnStage()) << "the row is reused, perhaps for another friend";
        EXPECT_FALSE(button->isPressed());
        stage.endTouch(point);
        EXPECT_EQ(std::exchange(taps, 0), 0);
        stage.tap(point);
        EXPECT_EQ(std::exchange(taps, 0), 1);
    }
}

TEST_F(ListViewTest, RequestsNoRowsFromItsDataSourceWhenRemovedDuringADrag) {
    stage.touch(pointBelowTop(10));
    stage.moveTouch(pointBelowTop(110));
    // Discards the requests that the drag itself has caused, so that the next check sees those of
    // the removal alone.
    takeRequestedRows();
    list->removeFromParent();
    EXPECT_THAT(takeRequestedRows(), IsEmpty()) << "the source may have released its data already";
    friends->addChild(list);
    // The drag had scrolled the list by 100 points. When it enters the stage again, it starts at
    // the top and requests its rows anew.
    EXPECT_EQ(list->offset(), list->minOffset());
    EXPECT_NE(list->row(2), nullptr);
}

TEST_F(ListViewTest, RowsOutOfViewAreDestroyedWithTheList) {
    // Removing a row pauses its actions. They end when the list leaves the stage. Otherwise the reference that this
    // action captures would keep all nodes alive.
    list->row(0)->run(sequence(wait(10), call([held = friends] {})));
    friends->heights.resize(1);
    list->reload();
    // A weak reference does not keep the layer alive. Once the test has dropped its own references
    // and the stage shows another layer, it must be gone.
    const Weak<FriendList> left = friends;
    friends = nullptr;
    list = nullptr;
    stage.show(create<Layer>());
    EXPECT_FALSE(left);
}

TEST_F(ListViewTest, CanBeReloadedOrRemovedInItsCallbacks) {
    friends->onListTapped = [&](ListView& touched) {
        friends->heights.resize(1);
        // The reload happens while the list is still handling the tap on row 1, a row that no
        // longer exists afterwards.
        touched.reload();
    };
    stage.tap(pointBelowTop(60));
    EXPECT_EQ(list->row(1), nullptr);
    EXPECT_NE(list->row(0), nullptr);

    friends->onListTapped = {};
    friends->heights.assign(4, 50);
    friends->onRowRequested = [&](int) {
        friends->onRowRequested = {};
        friends->heights.resize(1);
        list->reload();
    };
    // The first row request reloads the list again, now with one row instead of four. The outer
    // reload must notice this, because asking for the height of row 1 would throw.
    list->reload();
    stage.step();
    EXPECT_NE(list->row(0), nullptr);
    EXPECT_EQ(list->innerSize().height, 50);

    friends->onListTapped = [&](ListView& touched) {
        touched.removeFromParent();
        // Drops the last reference outside the list itself, so the list must keep itself alive
        // until it has finished handling the tap.
        list = nullptr;
    };
    stage.tap(pointBelowTop(20));
    EXPECT_EQ(list, nullptr);
}

TEST_F(ListViewTest, ShowsNoRowsAfterItsDataSourceIsDestroyed) {
    // The source is destroyed at the end of this statement. The list must notice this and show
    // nothing, instead of using a dangling pointer when it is reloaded or scrolled.
    auto other = create<ListView>(create<FriendList>().get(), Size{200, 120});
    friends->addChild(other);
    other->reload();
    other->setOffset({0, 10});
    EXPECT_EQ(other->row(0), nullptr);
}

TEST(ScrollContainer, ScrollsItsChildrenUnlessScrollingIsDisabled) {
    TestStage stage;
    auto strip = create<ScrollContainer>(Size{100, 50}, Size{300, 50});
    auto tile = create<Node>();
    strip->addChild(tile, 0, 7);
    stage.show(create<Layer>());
    mainLayer()->addChild(strip);
    // The container behaves like a plain node: its children are found directly in it by their tag,
    // even though they scroll.
    EXPECT_EQ(strip->child(7), tile.get());
    EXPECT_THAT(strip->children(), ElementsAre(tile));
    EXPECT_EQ(strip->offset(), Vec2());
    stage.drag({50, 25}, {10, 25});
    EXPECT_EQ(tile->toWorld(Vec2{}), Vec2(-40, 0));

    // A container that cannot be scrolled leaves all touches to the nodes behind it.
    auto still = create<ScrollContainer>(Size{100, 50}, Size{300, 50}, ScrollArea::Direction::None);
    mainLayer()->addChild(still);
    stage.drag({50, 25}, {10, 25});
    EXPECT_EQ(still->offset(), Vec2());
    // The container in front ignores the drag, so the strip behind it moves by another 40 points,
    // from -40 to -80.
    EXPECT_EQ(strip->offset(), Vec2(-80, 0));
}

}  // namespace
}  // namespace engine
