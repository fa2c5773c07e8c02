#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/widgets/scroll_area.h"

// A single line of text that the player can edit. Editing starts with a tap or startEditing(). It ends with the return
// key, with a touch outside the box, or when the box is disabled, hidden or removed from the stage. Only one box is
// edited at a time, and this box receives the typed text.
namespace engine {

class EditBox;

// Receives the events of an edit box. The delegate is usually the layer that contains the box, and the box does not own
// it.
class EditBoxDelegate {
public:
    virtual void onEditingBegan(EditBox&) {}
    // Called after each change by the player.
    virtual void onTextChanged(EditBox&, const std::string& /*text*/) {}
    virtual void onEditingEnded(EditBox&) {}
    // Called after onEditingEnded().
    virtual void onReturnPressed(EditBox&) {}

protected:
    ~EditBoxDelegate() = default;
};

class EditBox : public Node, public TextInputTarget {
public:
    EditBox(Size size, Ref<NineSlice> background);
    ~EditBox() override;

    void setDelegate(EditBoxDelegate* delegate) { delegate_ = delegate; }

    // Replaces line breaks with spaces. Ignores the maximum length, and does not notify the delegate.
    void setString(const std::string& text);
    const std::string& string() const { return text_; }
    // By default the text is white and the placeholder is grey. setFont() sets the font of both.
    void setFont(const std::string& file, float size);
    void setTextColor(Color color);
    void setPlaceholder(const std::string& text);
    void setPlaceholderFont(const std::string& file, float size);
    void setPlaceholderColor(Color color);
    // Limits how many characters can be typed. 0 = no limit.
    void setMaxLength(int characters) { maxLength_ = characters; }

    // Sets a function that can change typed or pasted text. The maximum length is applied to its result.
    void setInputFilter(std::function<std::string(std::string)> filter) { inputFilter_ = std::move(filter); }

    // Options for the on-screen keyboard of a phone. They have no effect here, because a hardware keyboard does not
    // need them.
    enum class ReturnKey { Default, Done, Send, Search, Go };
    void setReturnKey(ReturnKey) {}
    void setInitialCapitals(bool) {}

    void startEditing();
    bool isEditing() const { return isEditing_; }
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }

    void setVisible(bool visible) override;
    void setContentSize(Size size) override;
    void onLeaveStage() override;

private:
    void onTextTyped(std::string_view text) override;
    void onEditKeyPressed(EditKey key) override;
    void onTouchBegan(Vec2 worldPoint) override;

    void onTextChanged();
    void insert(std::string text);
    void erase(std::size_t from, std::size_t to);
    std::size_t caretOffsetBefore(std::size_t caret) const;
    std::size_t caretOffsetAfter(std::size_t caret) const;
    void endEditingSilently();
    void endEditing();
    template <typename... Arguments>
    void notifyDelegate(void (EditBoxDelegate::*event)(EditBox&, Arguments...), Arguments... arguments);
    void updateContent();

    Weak<EditBoxDelegate> delegate_;
    Ref<NineSlice> background_;
    Ref<ScrollContainer> textArea_;
    Ref<Label> label_;
    Ref<Label> placeholderLabel_;
    Ref<Node> caretNode_;
    std::string text_;
    std::size_t caretOffset_ = 0;  // byte offset in text_
    int maxLength_ = 0;
    std::function<std::string(std::string)> inputFilter_ = std::identity();
    bool isEditing_ = false;
    bool enabled_ = true;
};

}  // namespace engine
