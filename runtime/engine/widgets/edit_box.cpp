/*
 * Implements a text field with one line, a blinking caret and a delegate that is told about
 * editing and changes. While a box is edited, it is the text input target of the director's input,
 * which must be given up when the editing ends. Typed text and edit keys change text_ and
 * caretOffset_, a byte offset into the UTF-8 text, and updateContent() then derives the labels,
 * the scroll position and the caret from them. Changes by the player notify the delegate, but
 * setString() does not.
 */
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

// Removes '\r' before it replaces '\n', so that "a\r\nb" becomes "a b" with one space. The
// functions that count characters rely on the valid UTF-8 that this returns.
std::string toSingleLine(std::string text) {
    text = toValidUtf8(text);
    std::erase(text, '\r');
    std::ranges::replace(text, '\n', ' ');
    return text;
}

// In UTF-8, the bytes after the first byte of a character have the form 10xxxxxx. Counting the
// other bytes therefore counts code points: "é" has two bytes but counts once.
bool beginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

// Returns the first `count` characters of a text in valid UTF-8.
std::string firstCharacters(const std::string& text, std::ptrdiff_t count) {
    // Lowers `count` at first bytes only, so the cut never splits a character. For "aéb" and a
    // count of 2, the search stops at "b" and returns "aé". A count of zero or less returns an
    // empty string.
    const auto end = std::ranges::find_if(text, [&](char byte) { return beginsCharacter(byte) && count-- <= 0; });
    return {text.begin(), end};
}

Action blinkForEver(Node& caret) {
    const auto show = [&caret](bool shown) { return call([&caret, shown] { caret.setVisible(shown); }); };
    return repeatForever(sequence(show(true), wait(0.5f), show(false), wait(0.5f)));
}

}  // namespace

EditBox::EditBox(Size size, Ref<NineSlice> background)
    : background_(std::move(background)),
      textArea_(create<ScrollContainer>(Size{}, Size{}, ScrollArea::Direction::None)),
      label_(create<Label>()),
      placeholderLabel_(create<Label>()),
      caretNode_(create<ColorLayer>(colors::white, Size{kCaretWidth, 0})) {
    setAnchor({0.5f, 0.5f});
    if (background_) addChild(background_, -1);
    addChild(textArea_);
    for (const auto& part : {label_, placeholderLabel_}) {
        part->setAnchor({0, 0.5f});
        textArea_->addChild(part);
    }
    textArea_->addChild(caretNode_);
    placeholderLabel_->setTextColor(colors::grey);
    setContentSize(size);

    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [this](Touch& touch) { return enabled_ && containsPoint(touch.location()); };
    touches->ended = [this](Touch& touch) {
        if (containsPoint(touch.location())) startEditing();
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
    textArea_->setContentSize({std::max(size.width - 2 * kMargin, 0.0f), size.height});
    textArea_->setPosition({kMargin, 0});
    updateContent();
}

void EditBox::setString(const std::string& text) {
    text_ = toSingleLine(text);
    // Moves the caret to the end, because its old offset may lie beyond the new text.
    caretOffset_ = text_.size();
    updateContent();
}

void EditBox::setFont(const std::string& file, float size) {
    label_->setFont(file, size);
    placeholderLabel_->setFont(file, size);
    updateContent();
}

void EditBox::setTextColor(Color color) {
    label_->setTextColor(color);
    caretNode_->setColor(color);
}

void EditBox::setPlaceholder(const std::string& text) { placeholderLabel_->setString(text); }
void EditBox::setPlaceholderFont(const std::string& file, float size) { placeholderLabel_->setFont(file, size); }
void EditBox::setPlaceholderColor(Color color) { placeholderLabel_->setTextColor(color); }

void EditBox::startEditing() {
    if (isEditing_ || !enabled_ || !isVisible() || !isOnStage()) return;
    // Ends the editing of the other box while it is still the input target. Otherwise it would
    // keep its caret and its delegate would not hear that the editing ended.
    if (auto* other = dynamic_cast<EditBox*>(director().input().textInputTarget())) other->endEditing();
    director().input().setTextInputTarget(this);
    isEditing_ = true;
    caretOffset_ = text_.size();
    updateContent();
    notifyDelegate(&EditBoxDelegate::onEditingBegan);
}

void EditBox::endEditingSilently() {
    isEditing_ = false;
    // Clears the target only if it is still this box, so that a new target is not lost.
    if (director().input().textInputTarget() == this) director().input().setTextInputTarget(nullptr);
    updateContent();
}

void EditBox::endEditing() {
    if (!isEditing_) return;
    // Resets the state before the delegate is notified, so that a call of endEditing() from the
    // delegate returns at once.
    endEditingSilently();
    notifyDelegate(&EditBoxDelegate::onEditingEnded);
}

template <typename... Arguments>
void EditBox::notifyDelegate(void (EditBoxDelegate::*event)(EditBox&, Arguments...), Arguments... arguments) {
    // Keeps the box alive until the call returns, even if the delegate removes it from the scene.
    const Ref<EditBox> kept = this;
    const auto held = delegate_.lock();
    if (delegate_) (delegate_.get()->*event)(*this, arguments...);
}

void EditBox::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!enabled) endEditing();
}

void EditBox::setVisible(bool visible) {
    Node::setVisible(visible);
    if (!visible) endEditing();
}

void EditBox::onLeaveStage() {
    // Here the delegate does not receive onEditingEnded, unlike in the other ways to end the
    // editing.
    if (isEditing_) endEditingSilently();
    Node::onLeaveStage();
}

void EditBox::onTouchBegan(Vec2 worldPoint) {
    if (!containsPoint(worldPoint)) endEditing();
}

void EditBox::onTextTyped(std::string_view text) {
    // Ends the editing if an ancestor of the box has been hidden, because the box is not notified of that.
    if (!isVisibleInTree()) return endEditing();
    // Converts the text after the filter has run, so that line breaks from the filter are replaced
    // too.
    std::string added = toSingleLine(inputFilter_(std::string(text)));
    // The byte must be unsigned. As a signed char, each byte of a non-ASCII character would be
    // negative and would be erased as a control character.
    std::erase_if(added, [](unsigned char byte) { return byte < ' ' || byte == 0x7F; });
    // Keeps as many characters as still fit: with a maximum of 10 and 8 characters in the box, the
    // first 2. The difference can be negative, since setString() does not apply the maximum; then
    // nothing is added.
    if (maxLength_ > 0) added = firstCharacters(added, maxLength_ - std::ranges::count_if(text_, beginsCharacter));
    if (!added.empty()) insert(std::move(added));
}

void EditBox::onTextChanged() {
    updateContent();
    // Passes a copy, because the delegate may call setString().
    const std::string text = text_;
    // The argument type is given explicitly, because the compiler would deduce std::string from
    // `text` but const std::string& from the event.
    notifyDelegate<const std::string&>(&EditBoxDelegate::onTextChanged, text);
}

void EditBox::insert(std::string text) {
    text_.insert(caretOffset_, text);
    caretOffset_ += text.size();
    onTextChanged();
}

void EditBox::erase(std::size_t from, std::size_t to) {
    // Backspace at the beginning and Delete at the end arrive here with an empty range, and the
    // delegate is not notified.
    if (from == to) return;
    text_.erase(from, to - from);
    caretOffset_ = from;
    onTextChanged();
}

std::size_t EditBox::caretOffsetBefore(std::size_t caret) const {
    const auto stops = caretOffsets(text_);
    // The search needs the stops in ascending order. With the stops 0, 1 and 3, a caret at 3 moves
    // to 1, and a caret at 0 stays there.
    const auto here = std::ranges::lower_bound(stops, caret);
    return here == stops.begin() ? 0 : *std::prev(here);
}

std::size_t EditBox::caretOffsetAfter(std::size_t caret) const {
    const auto stops = caretOffsets(text_);
    const auto next = std::ranges::upper_bound(stops, caret);
    return next == stops.end() ? text_.size() : *next;
}

void EditBox::onEditKeyPressed(EditKey key) {
    if (!isVisibleInTree()) return endEditing();
    // The delegate may release the box in onEditingEnded, but the Return key still needs it for
    // the second notification.
    const Ref<EditBox> kept = this;
    switch (key) {
        case EditKey::Return:
            endEditing();
            return notifyDelegate(&EditBoxDelegate::onReturnPressed);
        case EditKey::Backspace:
            return erase(caretOffsetBefore(caretOffset_), caretOffset_);
        case EditKey::Delete:
            return erase(caretOffset_, caretOffsetAfter(caretOffset_));
        case EditKey::Left:
            caretOffset_ = caretOffsetBefore(caretOffset_);
            break;
        case EditKey::Right:
            caretOffset_ = caretOffsetAfter(caretOffset_);
            break;
        case EditKey::Home:
            caretOffset_ = 0;
            break;
        case EditKey::End:
            caretOffset_ = text_.size();
            break;
    }
    updateContent();
}

void EditBox::updateContent() {
    label_->setString(text_);
    placeholderLabel_->setVisible(text_.empty());
    const float middle = height() / 2;
    const float caret = label_->caretPosition(caretOffset_);
    // Scrolls the text so that the caret is visible. Shows the beginning of the text when the box is not edited.
    const float view = std::max(textArea_->width() - kCaretWidth - kCaretGap, 0.0f);
    // Starts from the previous scroll distance and changes it only as far as the caret requires.
    // With a view of 100, a caret at 250 allows 150 to 250, so an unscrolled text moves by 150. If
    // the caret then goes back to 200, the range is 100 to 200 and the text stays still.
    const float hidden = std::clamp(-label_->x(), std::max(caret - view, 0.0f), caret);
    // Limits the distance to the part of the text that does not fit, so that no gap opens at the
    // right after characters are erased.
    const float start = isEditing_ ? -std::min(hidden, std::max(label_->width() - view, 0.0f)) : 0;
    label_->setPosition({start, middle});
    placeholderLabel_->setPosition({0, middle});

    const float tall = label_->lineHeight() * 1.1f;
    caretNode_->setContentSize({kCaretWidth, tall});
    caretNode_->setPosition({start + caret + kCaretGap, middle - tall / 2});
    // Stops the previous endless blinking, since each update starts a new one. The caret may have
    // been in its hidden phase, so its visibility is set again afterwards.
    caretNode_->stopActions();
    caretNode_->setVisible(isEditing_);
    if (isEditing_) caretNode_->run(blinkForEver(*caretNode_));
}

}  // namespace engine
