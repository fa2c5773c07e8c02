#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/widgets/scroll_area.h"

// A single line of text that the player can edit. Editing starts with a tap or startEditing(). It ends with the return
// key, a touch outside the box, or when the box is disabled, hidden or removed from the stage. Only one box is edited
// at a time, and this box receives all keyboard input.
namespace engine {

class EditBox;

// Receives the events of an edit box. The delegate is usually the layer that contains the box, and the box does not own
// it.
class EditBoxDelegate {
public:
    virtual void editingBegan(EditBox&) {}
    // Called after each change by the player.
    virtual void textChanged(EditBox&, const std::string& /*text*/) {}
    virtual void editingEnded(EditBox&) {}
    // Called after onEditingEnded().
    virtual void returnPressed(EditBox&) {}

protected:
    ~EditBoxDelegate() = default;
};

class EditBox : public Node, public TextTaker {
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
    void setReader(std::function<std::string(std::string)> reader) { reader_ = std::move(reader); }

    // Options for the on-screen keyboard of a phone. They have no effect on a desktop computer, because a hardware
    // keyboard does not need them.
    enum class ReturnKey { Default, Done, Send, Search, Go };
    void setReturnKey(ReturnKey) {}
    void setInitialCapitals(bool) {}

    void edit();
    bool isEdited() const { return edited_; }
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }

    void setVisible(bool visible) override;
    void setContentSize(Size size) override;
    void leave() override;

private:
    void typed(std::string_view text) override;
    void pressed(EditKey key) override;
    void touchBeganAt(Vec2 worldPoint) override;

    void changed();
    void insert(std::string text);
    void erase(std::size_t from, std::size_t to);
    std::size_t stopBefore(std::size_t caret) const;
    std::size_t stopAfter(std::size_t caret) const;
    void stopEditing();
    void endEditing();
    template <typename... Arguments>
    void tell(void (EditBoxDelegate::*what)(EditBox&, Arguments...), Arguments... arguments);
    void show();

    Weak<EditBoxDelegate> delegate_;
    Ref<NineSlice> background_;
    Ref<ScrollStrip> view_;
    Ref<Label> label_;
    Ref<Label> placeholder_;
    Ref<Node> caretLine_;
    std::string text_;
    std::size_t caret_ = 0;  // byte offset in text_
    int maxLength_ = 0;
    std::function<std::string(std::string)> reader_ = std::identity();
    bool edited_ = false;
    bool enabled_ = true;
};

}  // namespace engine
