/*
 * Builds a panel with a list, a time bar and two buttons over a dimmed layer. The constructor
 * assembles the nodes once, and entering the stage starts the movement, the bar and the countdown.
 * The list asks the panel for its rows, which come from names_, while taps and the invite button
 * write to invitedNames. The close button and the end of the bar both lead to slideOut, which
 * takes the panel off its parent.
 */
#include "friends_panel.h"

using namespace engine;

namespace example {
namespace {

constexpr char kFont[] = "fonts/Lato-Bold.ttf";
constexpr float kRowHeight = 90;
constexpr int kNameTag = 1;

Ref<Node> makeRoundAvatar(const std::string& file, float radius) {
    std::vector<Vec2> circle;
    for (int i = 0; i < 60; ++i) {
        // 60 steps of 0.10472 rad make 6.2832, one full turn, so the polygon closes without a
        // repeated point.
        const float angle = static_cast<float>(i) * 0.10472f;
        circle.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    auto mask = create<ClippingNode>(create<Polygon>(circle, colors::white, 2, colors::white));
    auto picture = Sprite::fromFile(file);
    // The width alone decides the scale: for radius 35, a picture 140 wide gets 70 / 140 = 0.5.
    picture->setScale(2 * radius / picture->width());
    mask->addChild(picture);
    return mask;
}

}  // namespace

FriendsPanel::FriendsPanel(std::vector<std::string> names) : names_(std::move(names)) {
    addChild(create<ColorLayer>(colors::black.withAlpha(160)));

    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [](Touch&) { return true; };
    addListener(touches);

    panel_ = NineSlice::fromFrame("panel.png");
    panel_->setContentSize({560, 700});
    addChild(panel_);

    auto title = create<Label>("Your friends", kFont, 40);
    title->setPosition(panel_->at(0.5f, 0.93f));
    panel_->addChild(title);

    list_ = create<ListView>(this, Size{500, 450});
    list_->setPosition({30, 150});
    list_->setDelegate(this);
    panel_->addChild(list_);

    timeBar_ = create<ProgressNode>(Sprite::fromFrame("bar.png"));
    timeBar_->setPosition({panel_->width() / 2, list_->y() - 25});
    timeBar_->setPercentage(100);
    panel_->addChild(timeBar_);

    auto invite = create<MenuItem>(Sprite::fromFrame("button.png"), [this] { invitedNames = names_; });
    auto close = create<MenuItem>(Sprite::fromFrame("close.png"), [this] { slideOut(); });
    auto menu = create<Menu>(invite, close);
    menu->setPosition(panel_->at(0.5f, 0.08f));
    menu->alignInRow(40);
    panel_->addChild(menu);
}

void FriendsPanel::onEnterStage() {
    Layer::onEnterStage();
    const Vec2 middle = visibleSize().at(0.5f, 0.5f);
    // Starts below the visible area, at y = -700, so that the whole panel can slide up into view.
    panel_->setPosition({middle.x, -panel_->height()});
    panel_->run(easeOut(moveTo(0.25f, middle), 0.4f));
    // The bar's 10 s and the initial secondsLeft run separately, so they must be changed together.
    timeBar_->run(sequence(progressTo(10, 0), call([this] { slideOut(); })));
    schedule(&FriendsPanel::countDown, 1);
}

void FriendsPanel::countDown() {
    // The seventh call takes secondsLeft from 4 to 3. Testing for equality starts the blinking
    // just once, for the last 3 s.
    if (--secondsLeft == 3) timeBar_->run(blink(3, 6));
}

void FriendsPanel::slideOut() {
    panel_->run(sequence(moveBy(0.25f, {0, -visibleSize().height}), call([this] { removeFromParent(); })));
}

int FriendsPanel::rowCount(ListView&) { return static_cast<int>(names_.size()); }

Size FriendsPanel::rowSize(ListView& list, int) { return {list.width(), kRowHeight}; }

Ref<ListRow> FriendsPanel::makeRow(ListView& list, int index) {
    auto row = list.takeReusableRow();
    if (!row) {
        row = create<ListRow>();
        auto avatar = makeRoundAvatar("defaultplayericon.png", 35);
        avatar->setPosition({50, kRowHeight / 2});
        row->addChild(avatar);
        auto name = create<Label>("", kFont, 28);
        name->setAnchor({0, 0.5f});
        name->setPosition({110, kRowHeight / 2});
        row->addChild(name, 0, kNameTag);
    }
    // Set for new and reused rows alike, because a reused row still shows the name of an earlier
    // index.
    row->child<Label>(kNameTag)->setString(names_[index]);
    return row;
}

void FriendsPanel::onRowTapped(ListView&, ListRow& row) { invitedNames = {names_[row.index()]}; }

}  // namespace example
