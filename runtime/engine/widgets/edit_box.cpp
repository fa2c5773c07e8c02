#include "engine/widgets/edit_box.h"

#include <algorithm>

#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/text/text_layout.h"

namespace engine {
namespace {

constexpr float kMargin = 12;
constexpr float kCaretWidth = 2;
constexpr float kCaretGap = 1;

std::string asOneLine(std::string text) {
    text = validText(text);
    std::erase(text, '\r');
    std::ranges::replace(text, '\n', ' ');
    return text;
}

bool beginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

// Returns the first `count` characters of a text in valid UTF-8.
std::string characters(const std::string& text, std::ptrdiff_t count) {
    const auto end = std::ranges::find_if(text, [&](char byte) { return beginsCharacter(byte) && count-- <= 0; });
    return {text.begin(), end};
}

Action blinkForEver(Node& caret) {
    const auto show = [&caret](bool shown) { return call([&caret, shown] { caret.setVisible(shown); }); };
    return forever(sequence(show(true), wait(0.5f), show(false), wait(0.5f)));
}

}  // namespace

EditBox::EditBox(Size size, Ref<NineSlice> background)
    : background_(std::move(background)),
      view_(create<ScrollStrip>(Size{}, Size{}, ScrollArea::Direction::None)),
      label_(create<Label>()),
      placeholder_(create<Label>()),
      caretLine_(create<ColorLayer>(colors::white, Size{kCaretWidth, 0})) {
    setAnchor({0.5f, 0.5f});
    if (background_) addChild(background_, -1);
    addChild(view_);
    for (const auto& part : {label_, placeholder_}) {
        part->setAnchor({0, 0.5f});
        view_->addChild(part);
    }
    view_->addChild(caretLine_);
    placeholder_->setTextColor(colors::grey);
    setContentSize(size);

    auto touches = create<TouchListener>();
    touches->swallows = true;
    touches->began = [this](Touch& touch) { return enabled_ && covers(touch.location()); };
    touches->ended = [this](Touch& touch) {
        if (covers(touch.location())) edit();
    };
    addListener(touches);
}

EditBox::~EditBox() = default;

void EditBox::setContentSize(Size size) {
    Node::setContentSize(size);
    if (background_) {
        background_->setContentSize(size);
        background_->setPosition(at(0.5f, 0.5f));
    }
    view_->setContentSize({std::max(size.width - 2 * kMargin, 0.0f), size.height});
    view_->setPosition({kMargin, 0});
    show();
}

void EditBox::setString(const std::string& text) {
    text_ = asOneLine(text);
    caret_ = text_.size();
    show();
}

void EditBox::setFont(const std::string& file, float size) {
    label_->setFont(file, size);
    placeholder_->setFont(file, size);
    show();
}

void EditBox::setTextColor(Color color) {
    label_->setTextColor(color);
    caretLine_->setColor(color);
}

void EditBox::setPlaceholder(const std::string& text) { placeholder_->setString(text); }
void EditBox::setPlaceholderFont(const std::string& file, float size) { placeholder_->setFont(file, size); }
void EditBox::setPlaceholderColor(Color color) { placeholder_->setTextColor(color); }

void EditBox::edit() {
    if (edited_ || !enabled_ || !isVisible() || !isOnStage()) return;
    if (auto* other = dynamic_cast<EditBox*>(director().input().textTaker())) other->endEditing();
    director().input().setTextTaker(this);
    edited_ = true;
    caret_ = text_.size();
    show();
    tell(&EditBoxDelegate::editingBegan);
}

void EditBox::stopEditing() {
    edited_ = false;
    if (director().input().textTaker() == this) director().input().setTextTaker(nullptr);
    show();
}

void EditBox::endEditing() {
    if (!edited_) return;
    stopEditing();
    tell(&EditBoxDelegate::editingEnded);
}

template <typename... Arguments>
void EditBox::tell(void (EditBoxDelegate::*what)(EditBox&, Arguments...), Arguments... arguments) {
    const Ref<EditBox> kept = this;
    const auto held = delegate_.hold();
    if (delegate_) (delegate_.get()->*what)(*this, arguments...);
}

void EditBox::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!enabled) endEditing();
}

void EditBox::setVisible(bool visible) {
    Node::setVisible(visible);
    if (!visible) endEditing();
}

void EditBox::leave() {
    if (edited_) stopEditing();
    Node::leave();
}

void EditBox::touchBeganAt(Vec2 worldPoint) {
    if (!covers(worldPoint)) endEditing();
}

void EditBox::typed(std::string_view text) {
    // Ends the editing if an ancestor of the box has been hidden, because the box is not notified of that.
    if (!isShown()) return endEditing();
    std::string added = asOneLine(reader_(std::string(text)));
    std::erase_if(added, [](unsigned char byte) { return byte < ' ' || byte == 0x7F; });
    if (maxLength_ > 0) added = characters(added, maxLength_ - std::ranges::count_if(text_, beginsCharacter));
    if (!added.empty()) insert(std::move(added));
}

void EditBox::changed() {
    show();
    // Passes a copy, because the delegate may call setString().
    const std::string text = text_;
    tell<const std::string&>(&EditBoxDelegate::textChanged, text);
}

void EditBox::insert(std::string text) {
    text_.insert(caret_, text);
    caret_ += text.size();
    changed();
}

void EditBox::erase(std::size_t from, std::size_t to) {
    if (from == to) return;
    text_.erase(from, to - from);
    caret_ = from;
    changed();
}

std::size_t EditBox::stopBefore(std::size_t caret) const {
    const auto stops = caretStops(text_);
    const auto here = std::ranges::lower_bound(stops, caret);
    return here == stops.begin() ? 0 : *std::prev(here);
}

std::size_t EditBox::stopAfter(std::size_t caret) const {
    const auto stops = caretStops(text_);
    const auto next = std::ranges::upper_bound(stops, caret);
    return next == stops.end() ? text_.size() : *next;
}

void EditBox::pressed(EditKey key) {
    if (!isShown()) return endEditing();
    const Ref<EditBox> kept = this;
    switch (key) {
        case EditKey::Return:
            endEditing();
            return tell(&EditBoxDelegate::returnPressed);
        case EditKey::Backspace:
            return erase(stopBefore(caret_), caret_);
        case EditKey::Delete:
            return erase(caret_, stopAfter(caret_));
        case EditKey::Left:
            caret_ = stopBefore(caret_);
            break;
        case EditKey::Right:
            caret_ = stopAfter(caret_);
            break;
        case EditKey::Home:
            caret_ = 0;
            break;
        case EditKey::End:
            caret_ = text_.size();
            break;
    }
    show();
}

void EditBox::show() {
    label_->setString(text_);
    placeholder_->setVisible(text_.empty());
    const float middle = height() / 2;
    const float caret = label_->caretPosition(caret_);
    // Scrolls the text so that the caret is visible. Shows the beginning of the text when the box is not edited.
    const float view = std::max(view_->width() - kCaretWidth - kCaretGap, 0.0f);
    const float hidden = std::clamp(-label_->x(), std::max(caret - view, 0.0f), caret);
    const float start = edited_ ? -std::min(hidden, std::max(label_->width() - view, 0.0f)) : 0;
    label_->setPosition({start, middle});
    placeholder_->setPosition({0, middle});

    const float tall = label_->lineHeight() * 1.1f;
    caretLine_->setContentSize({kCaretWidth, tall});
    caretLine_->setPosition({start + caret + kCaretGap, middle - tall / 2});
    caretLine_->stopActions();
    caretLine_->setVisible(edited_);
    if (edited_) caretLine_->run(blinkForEver(*caretLine_));
}

}  // namespace engine
