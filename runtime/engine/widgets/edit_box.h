#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/pictures/nine_slice.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/widgets/scroll_area.h"

// One line of text to type into. A tap or edit() begins; return, a touch elsewhere, disabling, hiding or
// leaving the stage ends. One box at a time is edited. It is the Input's text taker meanwhile.
namespace engine {

class EditBox;

// Implemented by a layer beside its base class; not owned.
class EditBoxDelegate {
public:
    virtual void editingBegan(EditBox&) {}
    // After each change by typing.
    virtual void textChanged(EditBox&, const std::string& /*text*/) {}
    virtual void editingEnded(EditBox&) {}
    // After editingEnded, with the final text.
    virtual void returnPressed(EditBox&) {}

protected:
    ~EditBoxDelegate() = default;
};

class EditBox : public Node, public TextTaker {
public:
    EditBox(Size size, Ref<NineSlice> background);
    ~EditBox() override;

    void setDelegate(EditBoxDelegate* delegate) { delegate_ = delegate; }

    // Taken whole, only that line breaks become blanks; reported to no one.
    void setString(const std::string& text);
    const std::string& string() const { return text_; }
    // Their fonts and colours, unless set here: white text, and a grey placeholder in the same font.
    void setFont(const std::string& file, float size);
    void setTextColor(Color color);
    void setPlaceholder(const std::string& text);
    void setPlaceholderFont(const std::string& file, float size);
    void setPlaceholderColor(Color color);
    // How many characters can be typed; 0 = any number.
    void setMaxLength(int characters) { maxLength_ = characters; }

    // What comes in at once, a letter or all that is pasted, passes through it before its length counts.
    void setReader(std::function<std::string(std::string)> reader) { reader_ = std::move(reader); }

    // For the keyboard of a phone; a real one has no use for them, so they do nothing.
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
    std::size_t caret_ = 0;  // in bytes
    int maxLength_ = 0;
    std::function<std::string(std::string)> reader_ = std::identity();
    bool edited_ = false;
    bool enabled_ = true;
};

}  // namespace engine
