/*
 * Checks how menus, check boxes, edit boxes and page views react to touches, typed text, keys and
 * changes made by the program. The tests place widgets under a root layer on a test stage and
 * drive them through the stage or by direct calls. Handlers and delegates append short strings to
 * a shared list, which the tests take and compare. Since taking empties the list, each comparison
 * covers what happened since the previous one, and an empty list proves that nothing was reported.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/files.h"
#include "engine/scene/test_stage.h"
#include "engine/web/web_view.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu.h"
#include "engine/widgets/page_view.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Members are constructed in the order of their declaration, so the stage exists before the root
// layer and outlives it. The constructor's body runs after both and can show the root.
struct Widgets : testing::Test {
    Widgets() {
        setAssetsFolder(TEST_DATA "/../../assets");
        stage.show(root);
    }

    static Ref<Node> makeBox(float width, float height) {
        auto node = create<Node>();
        node->setContentSize({width, height});
        return node;
    }
    std::vector<std::string> takeEvents() { return std::exchange(events, {}); }

    TestStage stage;
    Ref<Layer> root = create<Layer>();
    std::vector<std::string> events;
};

// Checks which touches a menu takes and which it lets through to a listener on the root. The row
// is 100 + 20 + 60 = 180 wide and centred on the menu, so the first item covers -90 to 10 and the
// second 30 to 90. With the menu at 300, x = 255 hits the first and x = 355 the second.
TEST_F(Widgets, MenuActivatesAnItemOnlyWhenTheTouchBeginsAndEndsThere) {
    auto first = create<MenuItem>(makeBox(100, 40), [&] { events.push_back("first"); });
    auto second = create<MenuItem>(makeBox(60, 40), [&](MenuItem& item) { events.push_back(item.name()); });
    second->setName("second");
    auto menu = create<Menu>(first, second);
    menu->setPosition({300, 300});
    menu->alignInRow(20);
    root->addChild(menu);
    EXPECT_EQ(first->position(), Vec2(-40, 0));
    EXPECT_EQ(second->position(), Vec2(60, 0));

    int behind = 0;
    auto listener = create<TouchListener>();
    // Returns true for any touch, because the counter is raised before it is compared, and so
    // counts the touches that get past the menu.
    listener->began = [&](Touch&) { return ++behind > 0; };
    root->addListener(listener);

    stage.tap({355, 300});
    EXPECT_THAT(takeEvents(), ElementsAre("second"));
    EXPECT_EQ(behind, 0);
    stage.touch({255, 300});
    EXPECT_TRUE(first->isPressed());
    // The finger slides from the first item to the second. Neither may be activated, as the touch
    // began on one and ended on the other.
    stage.moveTouch({355, 300});
    EXPECT_FALSE(first->isPressed());
    stage.endTouch({355, 300});
    EXPECT_THAT(takeEvents(), IsEmpty());

    first->setEnabled(false);
    stage.tap({255, 300});
    // A disabled item must ignore a direct call too, not just touches.
    first->activate();
    menu->setEnabled(false);
    stage.tap({355, 300});
    menu->setEnabled(true);
    menu->setVisible(false);
    stage.tap({355, 300});
    EXPECT_THAT(takeEvents(), IsEmpty());
    // One touch each got past the disabled item, the disabled menu and the hidden menu. The
    // earlier touches were taken by the menu.
    EXPECT_EQ(behind, 3);
}

TEST_F(Widgets, MenuItemShowsThePictureOfItsState) {
    auto normal = makeBox(100, 40), pressed = makeBox(90, 30), label = makeBox(10, 10);
    auto item = create<MenuItem>(normal, pressed, [] {});
    item->addChild(label);
    EXPECT_EQ(item->contentSize(), Size(100, 40));
    item->setPressed(true);
    EXPECT_TRUE(pressed->isVisible() && !normal->isVisible());
    // The item is still pressed here, so this also shows that the disabled state has precedence
    // over the pressed one.
    item->setEnabled(false);
    EXPECT_TRUE(normal->isVisible() && !pressed->isVisible())
        << "without a picture for the disabled state, the normal picture is shown";

    item->setContentSize({200, 80});
    auto other = makeBox(50, 50);
    // The new picture has a centred anchor, yet its bounds must start at 0, 0: the item has to
    // allow for the anchor when it places a picture. It also takes over the picture's size,
    // dropping the 200 by 80 set before.
    other->setAnchor({0.5f, 0.5f});
    item->setNormalPicture(other);
    EXPECT_EQ(item->contentSize(), Size(50, 50));
    EXPECT_EQ(other->bounds(), Rect(0, 0, 50, 50));
    EXPECT_EQ(normal->parent(), nullptr);
    EXPECT_EQ(item->children().back(), label) << "pictures must be behind the nodes that the caller adds";

    item->setColor(colors::grey);
    EXPECT_EQ(other->color(), colors::grey);
    EXPECT_EQ(label->color(), colors::white);
    // A colour goes to the pictures present when it is set, so a replacement keeps its own white.
    item->setNormalPicture(makeBox(50, 50));
    EXPECT_EQ(item->normalPicture()->color(), colors::white);
}

// The handler runs after the box has changed and gets the new state. Calling setSelected() in it
// must not call it again, which is why the second tap records a single "off" although the box ends
// up selected.
TEST_F(Widgets, CheckBoxHandlerCanUndoTheSelection) {
    bool allowed = true;
    auto check = create<CheckBox>(CheckBoxPictures{}, [&](CheckBox& tapped, bool selected) {
        events.push_back(selected ? "on" : "off");
        if (!allowed) tapped.setSelected(!selected);
    });
    // Without pictures the box has no size of its own to be touched on, so the test sets one.
    check->setContentSize({40, 40});
    check->setPosition({100, 100});
    root->addChild(check);
    stage.tap({100, 100});
    EXPECT_TRUE(check->isSelected());
    allowed = false;
    stage.tap({100, 100});
    EXPECT_TRUE(check->isSelected());
    check->setSelected(false);
    check->setEnabled(false);
    stage.tap({100, 100});
    stage.drag({100, 100}, {200, 200});
    EXPECT_FALSE(check->isSelected());
    EXPECT_THAT(takeEvents(), ElementsAre("on", "off"));
}

// Writes into the vector of its creator, which must outlive it. Text changes are recorded as the
// bare text, the other events with a word that tells them apart.
struct EventRecorder : EditBoxDelegate, Object {
    explicit EventRecorder(std::vector<std::string>& events) : events(events) {}
    void onEditingBegan(EditBox& box) override { events.push_back(box.name() + " began"); }
    void onTextChanged(EditBox&, const std::string& text) override { events.push_back(text); }
    void onEditingEnded(EditBox& box) override { events.push_back(box.name() + " ended"); }
    void onReturnPressed(EditBox& box) override { events.push_back("return " + box.string()); }
    std::vector<std::string>& events;
};

// The base class provides events and root before the members here are set up. The recorder must
// stay declared before name, because addEditBox() passes it on as the delegate.
struct EditBoxTest : Widgets {
    Ref<EditBox> addEditBox(const std::string& name, Vec2 position) {
        auto edit = create<EditBox>(Size{200, 40}, nullptr);
        edit->setPosition(position);
        edit->setDelegate(recorder.get());
        edit->setName(name);
        root->addChild(edit);
        return edit;
    }
    void press(EditKey key) { director().input().onEditKeyPressed(key); }

    Ref<EventRecorder> recorder = create<EventRecorder>(events);
    Ref<EditBox> name = addEditBox("name", {200, 200});
};

// Each change reports the whole text and not just the added part, hence "Zo" and then "Zoë".
// Return ends editing before it is reported. Text set by the program is not reported, and its line
// break of two characters becomes one space.
TEST_F(EditBoxTest, ReportsTypedTextToItsDelegate) {
    stage.type("nobody listens");
    stage.tap({200, 200});
    stage.type("Zo");
    stage.type("ë");
    stage.pressReturn();
    EXPECT_THAT(takeEvents(), ElementsAre("name began", "Zo", "Zoë", "name ended", "return Zoë"));
    EXPECT_FALSE(name->isEditing());
    name->setString("set by\r\nthe game");
    EXPECT_EQ(name->string(), "set by the game");
    EXPECT_THAT(takeEvents(), IsEmpty());
}

TEST_F(EditBoxTest, EndsEditingAfterATouchElsewhereOrWhenHidden) {
    auto code = addEditBox("code", {200, 400});
    name->startEditing();
    // A touch on the box being edited must neither end nor restart editing, so it adds no event to
    // the list below.
    stage.tap({200, 200});
    EXPECT_TRUE(name->isEditing());
    stage.tap({200, 400});
    EXPECT_THAT(takeEvents(), ElementsAre("name began", "name ended", "code began"));
    name->startEditing();
    name->setEnabled(false);
    EXPECT_THAT(takeEvents(), ElementsAre("code ended", "name began", "name ended"));
    name->setEnabled(true);
    name->startEditing();
    name->setVisible(false);
    name->setVisible(true);
    name->startEditing();
    takeEvents();
    // Here a parent is hidden and the box itself is not told, yet editing must end and the typed
    // text must be dropped.
    root->setVisible(false);
    stage.type("into a hidden panel");
    EXPECT_THAT(takeEvents(), ElementsAre("name ended"));
    EXPECT_EQ(name->string(), "");
    root->setVisible(true);
    name->startEditing();
    takeEvents();
    name->onLeaveStage();
    // A second call must do no harm, although editing has already ended.
    name->onLeaveStage();
    EXPECT_FALSE(name->isEditing());
    EXPECT_EQ(director().input().textInputTarget(), nullptr);
    EXPECT_THAT(takeEvents(), IsEmpty()) << "leaving the stage must not be reported";
}

// The maximum length counts code points: the line break becomes a space and fills the fourth
// place, so "ß" and "x" are refused. Once the space is deleted, the thumb fits but its skin
// colour, a second code point, does not. Deleting works on whole visible characters instead, so
// one Backspace removes the astronaut, which consists of three code points.
TEST_F(EditBoxTest, CountsAndDeletesWholeCharacters) {
    name->setMaxLength(4);
    name->startEditing();
    stage.type("äöü\nß");
    EXPECT_EQ(name->string(), "äöü ");
    stage.type("x");
    press(EditKey::Backspace);
    stage.type("👍🏽");
    EXPECT_EQ(name->string(), "äöü👍") << "the skin colour of the emoji exceeds the maximum length";
    // Zero means no limit, as the next text has five code points and is kept.
    name->setMaxLength(0);
    name->setString("a👩‍🚀b");
    press(EditKey::Left);
    press(EditKey::Backspace);
    EXPECT_EQ(name->string(), "ab");
    press(EditKey::Home);
    press(EditKey::Delete);
    press(EditKey::Delete);
    // Two deletions have emptied the text. The third one and the step to the left must do nothing.
    press(EditKey::Delete);
    press(EditKey::Left);
    EXPECT_EQ(name->string(), "");
}

TEST_F(EditBoxTest, CanBeRemovedByItsDelegateWhenEditingEnds) {
    struct Remover : EditBoxDelegate, Object {
        void onEditingEnded(EditBox& box) override { box.removeFromParent(); }
    };
    auto remover = create<Remover>();
    name->setDelegate(remover.get());
    name->startEditing();
    // Gives up the fixture's reference, so that the box is removed from its parent during its own
    // callback with no help from the test to keep it alive.
    name = nullptr;
    const std::size_t before = root->children().size();
    stage.pressReturn();
    EXPECT_EQ(root->children().size(), before - 1);
}

// Pages lie side by side and are moved themselves, so the current one is at 0, 0. The index
// changes when the scroll arrives, which also happens while the view is hidden, and page 1 is
// passed without a report.
TEST_F(Widgets, PageViewScrollsToAPageAndReportsTheChange) {
    auto view = create<PageView>();
    view->setContentSize({500, 100});
    view->setPageChangedHandler(
        [&](PageView& turned) { events.push_back("page " + std::to_string(turned.pageIndex())); });
    root->addChild(view);
    std::vector<Ref<Node>> pages;
    for (int i = 0; i < 3; ++i) {
        pages.push_back(makeBox(500, 100));
        view->addPage(pages.back());
    }
    EXPECT_EQ(pages[1]->position(), Vec2(500, 0));
    view->setVisible(false);
    view->scrollToPage(2);
    stage.step();
    stage.step(0.09f);
    EXPECT_EQ(view->pageIndex(), 0);
    stage.step(0.02f);
    EXPECT_EQ(pages[2]->position(), Vec2());
    EXPECT_THAT(takeEvents(), ElementsAre("page 2"));

    // Removing a page before the current one lowers the index from 2 to 1, while the same page
    // stays current. Removing the current last page moves to the one before it. Neither is
    // reported.
    view->removePage(pages[0]);
    EXPECT_EQ(view->pageIndex(), 1);
    view->removePage(pages[2]);
    EXPECT_EQ(view->pageIndex(), 0);
    EXPECT_EQ(pages[1]->position(), Vec2());
    view->removePage(pages[1]);
    EXPECT_EQ(view->pageIndex(), 0);
    // With no pages left, the request must be ignored and the index stays 0.
    view->scrollToPage(1);
    stage.run(0.2f);
    EXPECT_THAT(takeEvents(), IsEmpty());
}

}  // namespace
}  // namespace engine
