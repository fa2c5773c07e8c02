#pragma once

#include <webkit2/webkit2.h>

#include <vector>

#include "engine/web/page_protocol.h"

// A dialog that a page has opened with the JavaScript functions confirm() or alert(). GTK shows the dialog inside the
// page's view, so it is part of the page's picture. But touches do not reach the dialog automatically, so Page passes
// them to pressTouchedButton.
namespace engine {

class PageDialog {
public:
    // Finds the dialog that is open in the view, if there is one.
    explicit PageDialog(WebKitWebView* view);
    // Sets the scale of all dialogs. It should be the scale of the page.
    static void setScale(float scale);
    // Makes pages show the errors of a form with alert(), unless allowFormErrors has disabled this. Called once.
    static void showFormErrors();
    // Allows the next of these alerts, or prevents them.
    static void allowFormErrors(WebKitWebView* view, bool isAllowed);

    bool isOpen() const { return !buttons_.empty(); }
    // Returns true if the touch has pressed a button, which closes the dialog.
    bool pressTouchedButton(const PageTouch& touch);
    void cancel();

private:
    WebKitWebView* view_;
    std::vector<GtkWidget*> buttons_;  // the first one cancels the dialog
};

}  // namespace engine
