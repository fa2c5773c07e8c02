#include "page_dialog.h"

#include <string>

namespace engine {
namespace {

void collectButtons(GtkWidget* widget, gpointer buttons) {
    if (GTK_IS_BUTTON(widget)) {
        static_cast<std::vector<GtkWidget*>*>(buttons)->push_back(widget);
    } else if (GTK_IS_CONTAINER(widget)) {
        gtk_container_forall(GTK_CONTAINER(widget), collectButtons, buttons);
    }
}

}  // namespace

PageDialog::PageDialog(WebKitWebView* view) : view_(view) { collectButtons(GTK_WIDGET(view), &buttons_); }

// The style applies to all GTK widgets, but these dialogs are the only ones that the player sees.
void PageDialog::setScale(float scale) {
    static GtkCssProvider* const style = [] {
        GtkCssProvider* provider = gtk_css_provider_new();
        gtk_style_context_add_provider_for_screen(gdk_screen_get_default(), GTK_STYLE_PROVIDER(provider),
                                                  GTK_STYLE_PROVIDER_PRIORITY_APPLICATION);
        return provider;
    }();
    const std::string fontSize = std::to_string(static_cast<int>(16 * scale)) + "px";
    // The text of a dialog cannot be scrolled, so it needs a minimum height.
    const std::string css = "* { font-size: " + fontSize + " } scrolledwindow { min-height: 5em }";
    gtk_css_provider_load_from_data(style, css.c_str(), -1, nullptr);
}

bool PageDialog::pressTouchedButton(const PageTouch& touch) {
    if (touch.phase != PageTouch::Phase::Ended) return false;
    for (GtkWidget* button : buttons_) {
        int x = -1, y = -1;
        gtk_widget_translate_coordinates(GTK_WIDGET(view_), button, static_cast<int>(touch.position.x),
                                         static_cast<int>(touch.position.y), &x, &y);
        const bool isInside = x >= 0 && y >= 0 && x < gtk_widget_get_allocated_width(button) &&
                              y < gtk_widget_get_allocated_height(button);
        if (isInside) return gtk_button_clicked(GTK_BUTTON(button)), true;
    }
    return false;
}

void PageDialog::cancel() {
    if (isOpen()) gtk_button_clicked(GTK_BUTTON(buttons_.front()));
}

}  // namespace engine
