#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/files.h"
#include "engine/scene/stage.h"
#include "engine/web/web_view.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu.h"
#include "engine/widgets/page_view.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Widgets : testing::Test {
    Widgets() {
        setShippedFolder(TEST_DATA "/../../assets");
        stage.show(root);
    }

    static Ref<Node> box(float width, float height) {
        auto node = create<Node>();
        node->setContentSize({width, height});
        return node;
    }
    std::vector<std::string> take() { return std::exchange(story, {}); }

    Stage stage;
    Ref<Layer> root = create<Layer>();
    std::vector<std::string> story;
};

TEST_F(Widgets, MenusActivateTheItemThatATouchEndsOn) {
    auto first = create<MenuItem>(box(100, 40), [&] { story.push_back("first"); });
    auto second = create<MenuItem>(box(60, 40), [&](MenuItem& item) { story.push_back(item.name()); });
    second->setName("second");
    auto menu = create<Menu>(first, second);
    menu->setPosition({300, 300});
    menu->alignInRow(20);
    root->addChild(menu);
    EXPECT_EQ(first->position(), Vec2(-40, 0));
    EXPECT_EQ(second->position(), Vec2(60, 0));

    int behind = 0;
    auto listener = create<TouchListener>();
    listener->began = [&](Touch&) { return ++behind > 0; };
    root->addListener(listener);

    stage.tap({355, 300});
    EXPECT_THAT(take(), ElementsAre("second"));
    EXPECT_EQ(behind, 0);
    stage.touch({255, 300});
    EXPECT_TRUE(first->isPressed());
    stage.move({355, 300});
    EXPECT_FALSE(first->isPressed());
    stage.lift({355, 300});
    EXPECT_THAT(take(), IsEmpty());

    first->setEnabled(false);
    stage.tap({255, 300});
    first->activate();
    menu->setEnabled(false);
    stage.tap({355, 300});
    menu->setEnabled(true);
    menu->setVisible(false);
    stage.tap({355, 300});
    EXPECT_THAT(take(), IsEmpty());
    EXPECT_EQ(behind, 3);
}

TEST_F(Widgets, MenuItemsShowThePictureOfTheirState) {
    auto normal = box(100, 40), pressed = box(90, 30), label = box(10, 10);
    auto item = create<MenuItem>(normal, pressed, [] {});
    item->addChild(label);
    EXPECT_EQ(item->contentSize(), Size(100, 40));
    item->setPressed(true);
    EXPECT_TRUE(pressed->isVisible() && !normal->isVisible());
    item->setEnabled(false);
    EXPECT_TRUE(normal->isVisible() && !pressed->isVisible()) << "there is none for disabled items";

    item->setContentSize({200, 80});
    auto other = box(50, 50);
    other->setAnchor({0.5f, 0.5f});
    item->setNormalPicture(other);
    EXPECT_EQ(item->contentSize(), Size(50, 50));
    EXPECT_EQ(other->bounds(), Rect(0, 0, 50, 50));
    EXPECT_EQ(normal->parent(), nullptr);
    EXPECT_EQ(item->children().back(), label) << "pictures lie behind what the caller adds";

    item->setColor(colors::grey);
    EXPECT_EQ(other->color(), colors::grey);
    EXPECT_EQ(label->color(), colors::white);
    item->setNormalPicture(box(50, 50));
    EXPECT_EQ(item->normalPicture()->color(), colors::white);
}

TEST_F(Widgets, CheckBoxesMayBeSetBackByTheirHandler) {
    bool allowed = true;
    auto check = create<CheckBox>(CheckBoxPictures{}, [&](CheckBox& tapped, bool selected) {
        story.push_back(selected ? "on" : "off");
        if (!allowed) tapped.setSelected(!selected);
    });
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
    EXPECT_THAT(take(), ElementsAre("on", "off"));
}

struct Writer : EditBoxDelegate, Object {
    explicit Writer(std::vector<std::string>& story) : story(story) {}
    void editingBegan(EditBox& box) override { story.push_back(box.name() + " began"); }
    void textChanged(EditBox&, const std::string& text) override { story.push_back(text); }
    void editingEnded(EditBox& box) override { story.push_back(box.name() + " ended"); }
    void returnPressed(EditBox& box) override { story.push_back("return " + box.string()); }
    std::vector<std::string>& story;
};

struct EditBoxes : Widgets {
    Ref<EditBox> add(const std::string& name, Vec2 position) {
        auto edit = create<EditBox>(Size{200, 40}, nullptr);
        edit->setPosition(position);
        edit->setDelegate(writer.get());
        edit->setName(name);
        root->addChild(edit);
        return edit;
    }
    void press(EditKey key) { director().input().pressed(key); }

    Ref<Writer> writer = create<Writer>(story);
    Ref<EditBox> name = add("name", {200, 200});
};

TEST_F(EditBoxes, ReportWhatIsTyped) {
    stage.type("nobody listens");
    stage.tap({200, 200});
    stage.type("Zo");
    stage.type("ë");
    stage.pressReturn();
    EXPECT_THAT(take(), ElementsAre("name began", "Zo", "Zoë", "name ended", "return Zoë"));
    EXPECT_FALSE(name->isEdited());
    name->setString("set by\r\nthe game");
    EXPECT_EQ(name->string(), "set by the game");
    EXPECT_THAT(take(), IsEmpty());
}

TEST_F(EditBoxes, EndByATouchElsewhereWhichGoesItsWay) {
    auto code = add("code", {200, 400});
    name->edit();
    stage.tap({200, 200});
    EXPECT_TRUE(name->isEdited());
    stage.tap({200, 400});
    EXPECT_THAT(take(), ElementsAre("name began", "name ended", "code began"));
    name->edit();
    name->setEnabled(false);
    EXPECT_THAT(take(), ElementsAre("code ended", "name began", "name ended"));
    name->setEnabled(true);
    name->edit();
    name->setVisible(false);
    name->setVisible(true);
    name->edit();
    take();
    root->setVisible(false);
    stage.type("into a hidden panel");
    EXPECT_THAT(take(), ElementsAre("name ended"));
    EXPECT_EQ(name->string(), "");
    root->setVisible(true);
    name->edit();
    take();
    name->leave();
    name->leave();
    EXPECT_FALSE(name->isEdited());
    EXPECT_EQ(director().input().textTaker(), nullptr);
    EXPECT_THAT(take(), IsEmpty()) << "leaving the stage is reported to no one";
}

TEST_F(EditBoxes, CountCharactersAndStepOverWholeOnes) {
    name->setMaxLength(4);
    name->edit();
    stage.type("äöü\nß");
    EXPECT_EQ(name->string(), "äöü ");
    stage.type("x");
    press(EditKey::Backspace);
    stage.type("👍🏽");
    EXPECT_EQ(name->string(), "äöü👍") << "no room for its colour";
    name->setMaxLength(0);
    name->setString("a👩‍🚀b");
    press(EditKey::Left);
    press(EditKey::Backspace);
    EXPECT_EQ(name->string(), "ab");
    press(EditKey::Home);
    press(EditKey::Delete);
    press(EditKey::Delete);
    press(EditKey::Delete);
    press(EditKey::Left);
    EXPECT_EQ(name->string(), "");
}

TEST_F(EditBoxes, MayBeRemovedByTheirDelegate) {
    struct Remover : EditBoxDelegate, Object {
        void editingEnded(EditBox& box) override { box.removeFromParent(); }
    };
    auto remover = create<Remover>();
    name->setDelegate(remover.get());
    name->edit();
    name = nullptr;
    const std::size_t before = root->children().size();
    stage.pressReturn();
    EXPECT_EQ(root->children().size(), before - 1);
}

TEST_F(Widgets, PageViewsTurnTheirPages) {
    auto view = create<PageView>();
    view->setContentSize({500, 100});
    view->setPageTurned([&](PageView& turned) { story.push_back("page " + std::to_string(turned.pageIndex())); });
    root->addChild(view);
    std::vector<Ref<Node>> pages;
    for (int i = 0; i < 3; ++i) {
        pages.push_back(box(500, 100));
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
    EXPECT_THAT(take(), ElementsAre("page 2"));

    view->removePage(pages[0]);
    EXPECT_EQ(view->pageIndex(), 1);
    view->removePage(pages[2]);
    EXPECT_EQ(view->pageIndex(), 0);
    EXPECT_EQ(pages[1]->position(), Vec2());
    view->removePage(pages[1]);
    EXPECT_EQ(view->pageIndex(), 0);
    view->scrollToPage(1);
    stage.run(0.2f);
    EXPECT_THAT(take(), IsEmpty());
}

}  // namespace
}  // namespace engine
