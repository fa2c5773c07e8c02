#pragma once

#include <string_view>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_loads.h"

// What a dialog shows in its panel, and the little that it may ask of the frame around it. The frame owns its one
// content. Nearly any call of the controller can end both, so a handler makes that call last. Main thread only.

class DialogFrame {
public:
    virtual engine::NineSlice& getBackground() const = 0;
    // An empty panel in the middle of the screen, in place of the one before and all that was on it.
    virtual engine::NineSlice& replacePanel(std::string_view picture, engine::Size size) = 0;
    virtual QuobiLabel& getMessageLabel() = 0;
    // The kind's picture, hidden unless somebody shows it. It lies beside the panel, in the screen's space.
    virtual engine::Sprite& icon() const = 0;

    virtual void showCancelButton() = 0;
    // Among the nodes of the screen.
    virtual void setDepth(int z) = 0;

protected:
    ~DialogFrame() = default;
};

class DialogContent : public engine::Object {
public:
    // Where that closes the dialog: a last chance to save what was entered. False keeps the dialog.
    virtual bool touchedOutside() { return true; }
    // Begins to go, and says how many seconds that takes.
    virtual float closing() { return 0; }

    void cancelDownloads() { pendingDownloads_.cancelAll(); }

protected:
    explicit DialogContent(const char* breadcrumb = "") : pendingDownloads_(breadcrumb) {}

    PictureLoads pendingDownloads_;
};
