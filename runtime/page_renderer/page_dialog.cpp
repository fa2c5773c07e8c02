#include "page_dialog.h"

#include <string>

#include "page_scripts.h"

namespace engine {
namespace {

constexpr int kMaxLineLength = 36;  // characters
constexpr char kHidesFormErrors[] = "hides form errors";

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
    // The title is hidden, because it contains the URL of the page, which can be wider than the screen. Without a
    // title, a dialog with a short text needs a minimum width, so that its buttons are wide enough. The text of a
    // dialog cannot be scrolled, so it needs a minimum height.
    const std::string css =
        "* { font-size: " + fontSize + " } .title { font-size: 0 } scrolledwindow { min-width: 18em; min-height: 5em }";
    gtk_css_provider_load_from_data(style, css.c_str(), -1, nullptr);
}

// When a form contains an invalid value, WebKit shows the reason in a GTK popover. The player cannot see the popover,
// because it is not part of the page's picture. So this function makes the page show the same text with alert().
void PageDialog::showFormErrors() {
    const auto onWidgetShown = [](GSignalInvocationHint*, guint, const GValue* arguments, gpointer) -> gboolean {
        gpointer widget = g_value_get_object(arguments);
        // Limits the length of the lines in a dialog. Otherwise WebKit would make the dialog too low for a long text,
        // and the end of the text would be cut off.
        if (GTK_IS_LABEL(widget)) gtk_label_set_max_width_chars(GTK_LABEL(widget), kMaxLineLength);
        if (!GTK_IS_POPOVER(widget)) return true;
        GtkWidget* view = gtk_popover_get_relative_to(GTK_POPOVER(widget));
        if (g_object_get_data(G_OBJECT(view), kHidesFormErrors)) return true;
        // The alert takes the focus from the form. Some pages then check the form again, so the alert would return each
        // time the player closes it. The player's next touch or return key allows the next alert.
        allowFormErrors(WEBKIT_WEB_VIEW(view), false);
        const char* reason = gtk_label_get_text(GTK_LABEL(gtk_bin_get_child(GTK_BIN(widget))));
        webkit_web_view_call_async_javascript_function(WEBKIT_WEB_VIEW(view), "alert(reason)", -1,
                                                       g_variant_new_parsed("{'reason': <%s>}", reason), kScriptWorld,
                                                       nullptr, nullptr, nullptr, nullptr);
        return true;
    };
    g_type_class_ref(GTK_TYPE_WIDGET);  // The signal exists only after this class has been loaded.
    g_signal_add_emission_hook(g_signal_lookup("show", GTK_TYPE_WIDGET), 0, onWidgetShown, nullptr, nullptr);
}

void PageDialog::allowFormErrors(WebKitWebView* view, bool isAllowed) {
    g_object_set_data(G_OBJECT(view), kHidesFormErrors, GINT_TO_POINTER(!isAllowed));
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
