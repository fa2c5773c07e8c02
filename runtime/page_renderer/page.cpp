#include "page.h"

#include <gdk/gdkkeysyms.h>
#include <glib-unix.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "page_dialog.h"
#include "page_scripts.h"
#include "signal.h"
#include "typing.h"

namespace engine {
namespace {

// The maximum factor by which a wide page is scaled down to fit into the view. With a higher factor, its text would be
// too small to read.
constexpr float kMostShrinking = 2.5f;
constexpr int kMostSecondsOfSilence = 8;
// No real web page needs a longer URL, but scripts can create one.
constexpr std::size_t kLongestAddress = 64 << 10;
// Marks the history entries that were added after input of the player.
constexpr char kIsStep[] = "step";

guint keyFor(EditKey key) {
    switch (key) {
        case EditKey::Return:
            return GDK_KEY_Return;
        case EditKey::Backspace:
            return GDK_KEY_BackSpace;
        case EditKey::Delete:
            return GDK_KEY_Delete;
        case EditKey::Left:
            return GDK_KEY_Left;
        case EditKey::Right:
            return GDK_KEY_Right;
        case EditKey::Home:
            return GDK_KEY_Home;
        case EditKey::End:
            return GDK_KEY_End;
    }
    return GDK_KEY_VoidSymbol;
}

guint16 codeOf(guint key) {
    g_autofree GdkKeymapKey* codes = nullptr;
    gint count = 0;
    gdk_keymap_get_entries_for_keyval(gdk_keymap_get_for_display(gdk_display_get_default()), key, &codes, &count);
    return static_cast<guint16>(count > 0 ? codes[0].keycode : 0);
}

GdkEventType typeFor(PageTouch::Phase phase) {
    switch (phase) {
        case PageTouch::Phase::Began:
            return GDK_TOUCH_BEGIN;
        case PageTouch::Phase::Moved:
            return GDK_TOUCH_UPDATE;
        case PageTouch::Phase::Ended:
            return GDK_TOUCH_END;
        case PageTouch::Phase::Cancelled:
            return GDK_TOUCH_CANCEL;
    }
    return GDK_NOTHING;
}

gboolean refuse() { return true; }

// Continues without a password if the server requests one. The player then sees the error page of the server.
gboolean giveNoPassword(WebKitWebView*, WebKitAuthenticationRequest* request) {
    webkit_authentication_request_authenticate(request, nullptr);
    return true;
}

std::string originOf(const std::string& address) {
    g_autoptr(WebKitSecurityOrigin) origin = webkit_security_origin_new_for_uri(address.c_str());
    g_autofree char* text = webkit_security_origin_to_string(origin);
    return text ? text : "";
}

// Allows the video player to start without a tap. On all other pages, videos wait for a tap.
void playAtOnce(WebKitPolicyDecision* decision) {
    g_autoptr(WebKitWebsitePolicies) policies =
        webkit_website_policies_new_with_policies("autoplay", WEBKIT_AUTOPLAY_ALLOW, nullptr);
    webkit_policy_decision_use_with_policies(decision, policies);
}

std::string asText(JSCValue* value) {
    g_autofree char* text = jsc_value_to_string(value);
    return text;
}

}  // namespace

Page::Page(std::unique_ptr<Browser> browser, int line, int picture, std::function<void(Page&)> ended)
    : browser_(std::move(browser)),
      line_(line),
      file_(picture),
      ended_(std::move(ended)),
      hearing_(g_unix_fd_add(line, static_cast<GIOCondition>(G_IO_IN | G_IO_HUP), &Page::hear, this)),
      watching_(g_timeout_add_seconds(1, &Page::watch, this)),
      window_(gtk_window_new(GTK_WINDOW_POPUP)),
      view_(browser_->view()),
      picture_(GTK_WIDGET(view_), picture, [this](const PictureNews& news) { tell(news); }),
      bytes_(kLongestMessage, 0) {
    auto* content = webkit_web_view_get_user_content_manager(view_);
    webkit_user_content_manager_register_script_message_handler_in_world(content, "width", kOurWorld);
    for (const char* text : {kDownloadAsFilmsPlay, kPauseFilms, kTellFormat, kTellMistake, kSendHere}) {
        g_autoptr(WebKitUserScript) script =
            webkit_user_script_new_for_world(text, WEBKIT_USER_CONTENT_INJECT_ALL_FRAMES,
                                             WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START, kOurWorld, nullptr, nullptr);
        webkit_user_content_manager_add_script(content, script);
    }
    g_autoptr(WebKitUserStyleSheet) style =
        webkit_user_style_sheet_new("::-webkit-scrollbar { display: none }", WEBKIT_USER_CONTENT_INJECT_ALL_FRAMES,
                                    WEBKIT_USER_STYLE_LEVEL_USER, nullptr, nullptr);
    webkit_user_content_manager_add_style_sheet(content, style);
    connect<&Page::widthTold>(content, "script-message-received::width", this);

    g_autoptr(WebKitInputMethodContext) typing = newTyping([this](bool begins) { tell(PageTyping{begins}); });
    webkit_web_view_set_input_method_context(view_, typing);
    connect<&Page::decide>(view_, "decide-policy", this);
    connect<&Page::loadChanged>(view_, "load-changed", this);
    connect<&Page::loadFailed>(view_, "load-failed", this);
    connect<&Page::certificateFailed>(view_, "load-failed-with-tls-errors", this);
    connect<&Page::died>(view_, "web-process-terminated", this);
    connect<&Page::historyChanged>(webkit_web_view_get_back_forward_list(view_), "changed", this);
    connect<&Page::offerChoices>(view_, "show-option-menu", this);
    connect<&Page::openWindow>(view_, "create", this);
    connect<&Page::answerDialog>(view_, "script-dialog", this);
    g_signal_connect(view_, "authenticate", G_CALLBACK(giveNoPassword), nullptr);
    for (const char* wish : {"context-menu", "print", "run-file-chooser", "run-color-chooser", "show-notification",
                             "permission-request"}) {
        g_signal_connect(view_, wish, G_CALLBACK(refuse), nullptr);
    }
    gtk_container_add(GTK_CONTAINER(window_), GTK_WIDGET(view_));
    gtk_widget_show(GTK_WIDGET(view_));
}

Page::~Page() {
    g_cancellable_cancel(calls_.get());
    g_source_remove(hearing_);
    g_source_remove(watching_);
    g_signal_handlers_disconnect_by_data(webkit_web_view_get_user_content_manager(view_), this);
    g_signal_handlers_disconnect_by_data(webkit_web_view_get_back_forward_list(view_), this);
    g_signal_handlers_disconnect_by_data(view_, this);
    gtk_widget_destroy(window_);
    close(line_);
    close(file_);
}

void Page::setSeen(bool seen) {
    // A script pauses the videos of a hidden page, but not the sounds that the page plays by script. So the page is
    // muted, too.
    webkit_web_view_set_is_muted(view_, !seen);
    gtk_widget_set_visible(window_, seen);
}

// ---- Connection to the game

gboolean Page::hear(int line, GIOCondition, gpointer self) {
    auto& page = *static_cast<Page*>(self);
    const ssize_t heard = recv(line, page.bytes_.data(), page.bytes_.size(), MSG_DONTWAIT);
    if (heard < 0 && errno == EAGAIN) return true;
    const auto order =
        heard > 0 ? unpacked<PageOrder>({page.bytes_.data(), static_cast<std::size_t>(heard)}) : std::nullopt;
    if (order) {
        std::visit([&](const auto& what) { page.obey(what); }, *order);
    } else {
        page.ended_(page);
    }
    return true;
}

void Page::tell(const PageNews& news) {
    const std::string bytes = packed(news);
    if (send(line_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT) < 0) end();
}

// Only shuts down the connection, because the caller may still use this page. The page is deleted when
// onConnectionReadable finds the connection closed.
void Page::end() { shutdown(line_, SHUT_RDWR); }

// ---- Commands from the game

void Page::obey(const PageSize& view) {
    size_ = view;
    PageDialog::setScale(view.scale);
    webkit_web_view_set_zoom_level(view_, view.scale / shrinking_);
    gtk_widget_set_size_request(GTK_WIDGET(view_), view.width, view.height);
    gtk_window_resize(GTK_WINDOW(window_), view.width, view.height);
    if (!picture_.resize(view.width, view.height)) end();
    // The page is muted while the phone is in the background. The window must stay hidden during that time.
    gtk_widget_set_visible(window_, !webkit_web_view_get_is_muted(view_));
}

void Page::obey(const PageVisit& visit) {
    roots_ = visit.roots;
    load(visit.address.c_str());
}

void Page::load(const char* address) {
    isVisit_ = true;
    webkit_web_view_load_uri(view_, address);
}

void Page::obey(const PageReturn& way) {
    if (openChoices_) return call("listOfChoices.click()", nullptr, kOurWorld, [](JSCValue*) {});
    PageDialog(view_).cancel();
    // The page may add history entries while the player leaves it. They must not count as back steps.
    isTouched_ = false;
    int place = 0;
    while (stepsBack(place) > way.steps) --place;
    if (place == 0 && hasPage_) return tellPlace();
    // If a page is shown, going back sometimes changes only its URL. WebKit then does not call onDecidePolicy, which
    // resets this flag. So the flag is set only if no page is shown. Otherwise the next navigation of the page would be
    // allowed without asking the game.
    isVisit_ = !hasPage_;
    auto* item = webkit_back_forward_list_get_nth_item(webkit_web_view_get_back_forward_list(view_), place);
    webkit_web_view_go_to_back_forward_list_item(view_, item);
}

void Page::obey(const PageVerdict& verdict) {
    if (questions_.empty()) return;
    const Question question = std::move(questions_.front());
    questions_.pop_front();
    if (verdict.mayGo) {
        webkit_policy_decision_use(question.decision.get());
    } else {
        webkit_policy_decision_ignore(question.decision.get());
    }
    if (!questions_.empty()) tell(questions_.front().words);
}

void Page::obey(const PageTouch& touch) {
    if (PageDialog dialog(view_); dialog.isOpen()) {
        if (dialog.hear(touch)) tellPlace();
        return;
    }
    g_autoptr(GdkEvent) event = gdk_event_new(typeFor(touch.phase));
    event->touch.x = event->touch.x_root = touch.place.x;
    event->touch.y = event->touch.y_root = touch.place.y;
    event->touch.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->touch.sequence = reinterpret_cast<GdkEventSequence*>(this);
    // Otherwise a drag would select text instead of scrolling the page.
    event->touch.emulating_pointer = false;
    deliver(event);
}

void Page::obey(const PageWheel& wheel) {
    g_autoptr(GdkEvent) event = gdk_event_new(GDK_SCROLL);
    event->scroll.x = event->scroll.x_root = wheel.place.x;
    event->scroll.y = event->scroll.y_root = wheel.place.y;
    event->scroll.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->scroll.direction = GDK_SCROLL_SMOOTH;
    // Converts pixels to scroll steps. GTK calculates the size of a step from the height of the view in this way.
    event->scroll.delta_y = wheel.down / std::pow(gtk_widget_get_allocated_height(GTK_WIDGET(view_)), 2.0 / 3);
    deliver(event);
}

void Page::obey(const PageText& text) {
    g_signal_emit_by_name(webkit_web_view_get_input_method_context(view_), "committed", text.text.c_str());
    // Many pages read a text field only after a key was released.
    deliver(GDK_KEY_RELEASE, GDK_KEY_VoidSymbol);
}

void Page::obey(const PageKey& key) {
    for (const GdkEventType type : {GDK_KEY_PRESS, GDK_KEY_RELEASE}) deliver(type, keyFor(key.key));
}

void Page::deliver(GdkEventType type, guint key) {
    g_autoptr(GdkEvent) event = gdk_event_new(type);
    event->key.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->key.keyval = key;
    event->key.hardware_keycode = codeOf(key);
    deliver(event);
}

void Page::deliver(GdkEvent* event) {
    event->any.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(GTK_WIDGET(view_))));
    event->any.send_event = true;
    isTouched_ = true;
    GdkSeat* seat = gdk_display_get_default_seat(gdk_display_get_default());
    const bool isKey = event->type == GDK_KEY_PRESS || event->type == GDK_KEY_RELEASE;
    gdk_event_set_device(event, isKey ? gdk_seat_get_keyboard(seat) : gdk_seat_get_pointer(seat));
    gtk_widget_event(GTK_WIDGET(view_), event);
}

void Page::obey(const PageScript& script) {
    // Skips the script if another site has been loaded since the game requested the script. The check is safe because
    // no page can change its own origin.
    const std::string body = "if (location.origin !== askedOrigin) return '';\n" + script.text;
    if (script.isAsked) asked_ = ++scripts_;
    const auto answered = [this, number = script.isAsked ? scripts_ : 0](JSCValue* answer) {
        if (number) reply(number, answer ? asText(answer) : "");
    };
    GVariantDict arguments;
    g_variant_dict_init(&arguments, nullptr);
    g_variant_dict_insert(&arguments, "askedOrigin", "s", originOf(script.address).c_str());
    call(body, g_variant_dict_end(&arguments), nullptr, answered);
}

void Page::reply(unsigned number, const std::string& text) {
    const auto send = [this, number, text] {
        if (asked_ != number) return;
        asked_ = 0;
        tell(PageReply{text});
    };
    call("return new Promise(done => requestAnimationFrame(() => setTimeout(done)))", nullptr, kOurWorld,
         [this, send](JSCValue*) { picture_.whenShown(send); });
}

void Page::call(const std::string& body, GVariant* arguments, const char* world, std::function<void(JSCValue*)> then) {
    using Then = std::function<void(JSCValue*)>;
    const auto answered = [](GObject* view, GAsyncResult* result, gpointer data) {
        const std::unique_ptr<Then> then(static_cast<Then*>(data));
        g_autoptr(GError) error = nullptr;
        g_autoptr(JSCValue) value =
            webkit_web_view_call_async_javascript_function_finish(WEBKIT_WEB_VIEW(view), result, &error);
        if (!g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED)) (*then)(value);
    };
    webkit_web_view_call_async_javascript_function(view_, body.c_str(), -1, arguments, world, nullptr, calls_.get(),
                                                   answered, new Then(std::move(then)));
}

// ---- Events of the page

// Ends a page with an endless script. The browser engine itself notices such a script only when the player touches the
// page.
gboolean Page::watch(gpointer self) {
    auto& page = *static_cast<Page*>(self);
    // A page that waits for the game's decision, or for the player to close a dialog, does not respond either. It must
    // not be ended.
    const bool waits = !page.questions_.empty() || PageDialog(page.view_).isOpen();
    if (!page.hasPage_ || waits) return true;
    if (page.secondsOfSilence_ == kMostSecondsOfSilence) webkit_web_view_terminate_web_process(page.view_);
    if (page.secondsOfSilence_++ == 0) {
        page.call("", nullptr, kOurWorld, [&page](JSCValue*) { page.secondsOfSilence_ = 0; });
    }
    return true;
}

gboolean Page::decide(WebKitPolicyDecision* decision, WebKitPolicyDecisionType kind) {
    if (kind == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION) return false;
    if (kind == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) return decideAnswer(WEBKIT_RESPONSE_POLICY_DECISION(decision));
    auto* action = webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
    WebKitURIRequest* request = webkit_navigation_action_get_request(action);
    const std::string address = webkit_uri_request_get_uri(request);
    if (address.size() > kLongestAddress) return webkit_policy_decision_ignore(decision), true;
    if (std::exchange(isVisit_, false) || address.starts_with("about:")) {
        if (address == kPlayer) {
            playAtOnce(decision);
        } else {
            webkit_policy_decision_use(decision);
        }
        return true;
    }
    questions_.push_back({{address, webkit_navigation_action_is_redirect(action) != 0, hasGuests_}, {}});
    questions_.back().decision.reset(WEBKIT_POLICY_DECISION(g_object_ref(decision)));
    if (questions_.size() == 1) tell(questions_.front().words);
    return true;
}

// There is only one window. So a page that should open in a new window replaces the current page. A new window that a
// script requests without input of the player is ignored.
GtkWidget* Page::openWindow(WebKitNavigationAction* action) {
    WebKitURIRequest* request = webkit_navigation_action_get_request(action);
    const std::string address = webkit_uri_request_get_uri(request);
    const bool hasAddress = !address.empty() && !address.starts_with("about:");
    if (hasAddress && isTouched_) webkit_web_view_load_request(view_, request);
    return nullptr;
}

// If the server returns an error, or a file that is not a web page, the previous page stays.
gboolean Page::decideAnswer(WebKitResponsePolicyDecision* decision) {
    WebKitURIResponse* response = webkit_response_policy_decision_get_response(decision);
    const bool isPage = webkit_response_policy_decision_is_main_frame_main_resource(decision);
    if (!isPage && originOf(webkit_uri_response_get_uri(response)) != originOf(address_)) {
        hasGuests_ = true;
    }
    const bool isRefusal = isPage && webkit_uri_response_get_status_code(response) >= 400;
    if (!isRefusal && webkit_response_policy_decision_is_mime_type_supported(decision)) return false;
    webkit_policy_decision_ignore(WEBKIT_POLICY_DECISION(decision));
    if (isPage && hasPage_) tell(PageFailed{webkit_uri_response_get_uri(response)});
    return true;
}

void Page::loadChanged(WebKitLoadEvent event) {
    if (event == WEBKIT_LOAD_STARTED) isHere_ = false;
    if (event == WEBKIT_LOAD_COMMITTED) {
        isHere_ = hasPage_ = true;
        hasGuests_ = false;
        openChoices_.reset();
        for (Question& question : questions_) question.words.mayBeAGuests = true;
        // The scripts of the previous page can no longer return a result. So the game receives an empty one.
        secondsOfSilence_ = 0;
        if (std::exchange(asked_, 0)) tell(PageReply{});
        shrinking_ = 1;
        webkit_web_view_set_zoom_level(view_, size_.scale);
        // The script must run after the zoom was reset. Otherwise it would measure the width with the old zoom.
        call(kTellWidth, nullptr, kOurWorld, [](JSCValue*) {});
        address_ = webkit_web_view_get_uri(view_);
        tellPlace();
    }
    if (event == WEBKIT_LOAD_FINISHED && isHere_) tell(PageLoaded{});
}

// Keeps the previous page instead of showing the error page of the browser engine. A link may lead to something that is
// not a web page, such as an empty response. This is reported as a failure only if no page is shown yet.
gboolean Page::loadFailed(WebKitLoadEvent, const char* address, GError* error) {
    const bool isGivenUp = (error->domain == WEBKIT_POLICY_ERROR && hasPage_) ||
                           g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED);
    if (isGivenUp || isHere_) return true;
    // When a certificate is rejected, WebKit closes the connection to the server. That may cancel the request for the
    // next page, so load this page again.
    const bool isLost = g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED);
    if (isLost) {
        load(address);
    } else {
        tell(PageFailed{address});
    }
    return true;
}

gboolean Page::certificateFailed(const char* address, GTlsCertificate* certificate, GTlsCertificateFlags) {
    g_autoptr(GUri) uri = g_uri_parse(address, G_URI_FLAGS_NONE, nullptr);
    if (uri && browser_->trust(certificate, g_uri_get_host(uri), roots_)) {
        load(address);
    } else {
        tell(PageFailed{address});
    }
    return true;
}

// Reports the new URL after a script of the page has changed it. While another site is being loaded, the current
// history entry already belongs to that site. So a URL of another site is ignored here.
void Page::historyChanged(WebKitBackForwardListItem* added, gpointer) {
    if (added && std::exchange(isTouched_, false)) g_object_set_data(G_OBJECT(added), kIsStep, this);
    auto* item = webkit_back_forward_list_get_current_item(webkit_web_view_get_back_forward_list(view_));
    const std::string address = item ? webkit_back_forward_list_item_get_uri(item) : "";
    if (!item || originOf(address) != originOf(address_)) return;
    address_ = address;
    tellPlace(openChoices_ != nullptr);
}

// Counts only the history entries that were added after input of the player. Otherwise a page that redirects, or that
// fills its history by script, could prevent the player from leaving.
int Page::stepsBack(int place) const {
    auto* list = webkit_web_view_get_back_forward_list(view_);
    int steps = 0;
    for (; webkit_back_forward_list_get_nth_item(list, place - 1); --place) {
        if (g_object_get_data(G_OBJECT(webkit_back_forward_list_get_nth_item(list, place)), kIsStep)) ++steps;
    }
    return steps;
}

void Page::died(WebKitWebProcessTerminationReason) {
    isHere_ = hasPage_ = false;
    asked_ = 0;
    tell(PageDied{});
}

void Page::tellPlace(bool isAsking) {
    if (address_.size() <= kLongestAddress) tell(PageShown{address_, stepsBack() + (isAsking ? 1 : 0)});
}

// Shows only the messages and confirmation dialogs of the page. A dialog that asks for a text is cancelled. A dialog
// that asks whether to leave the page is answered with yes.
gboolean Page::answerDialog(WebKitScriptDialog* dialog) {
    const WebKitScriptDialogType type = webkit_script_dialog_get_dialog_type(dialog);
    const bool isFarewell = type == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM;
    if (isFarewell) webkit_script_dialog_confirm_set_confirmed(dialog, true);
    if (isFarewell || type == WEBKIT_SCRIPT_DIALOG_PROMPT) return true;
    // If the player's input has opened the dialog, the back key closes the dialog. Otherwise the back key leaves the
    // page, because the page could open new dialogs without end.
    tellPlace(isTouched_);
    return false;
}

gboolean Page::offerChoices(WebKitOptionMenu* menu, GdkEvent*, GdkRectangle*) {
    std::string choices;
    for (guint i = 0; i < webkit_option_menu_get_n_items(menu); ++i) {
        WebKitOptionMenuItem* item = webkit_option_menu_get_item(menu, i);
        choices += i > 0 ? "\n" : "";
        choices += webkit_option_menu_item_is_group_label(item) ? '#'
                   : !webkit_option_menu_item_is_enabled(item)  ? '-'
                   : webkit_option_menu_item_is_selected(item)  ? '*'
                                                                : ' ';
        choices += webkit_option_menu_item_get_label(item);
    }
    GVariantDict arguments;
    g_variant_dict_init(&arguments, nullptr);
    g_variant_dict_insert(&arguments, "choices", "s", choices.c_str());
    call(kOfferChoices, g_variant_dict_end(&arguments), kOurWorld, [this](JSCValue* answer) {
        const Owned<WebKitOptionMenu> menu = std::move(openChoices_);
        if (!menu) return;  // Another page has been loaded.
        const int choice = answer ? jsc_value_to_int32(answer) : -1;
        if (choice < 0) {
            webkit_option_menu_close(menu.get());
        } else {
            webkit_option_menu_activate_item(menu.get(), static_cast<guint>(choice));
        }
        tellPlace();
    });
    openChoices_.reset(WEBKIT_OPTION_MENU(g_object_ref(menu)));
    tellPlace(true);
    return true;
}

void Page::widthTold(WebKitJavascriptResult* result) {
    const auto width = static_cast<float>(jsc_value_to_double(webkit_javascript_result_get_js_value(result)));
    const float shrinking = std::min(width * size_.scale / static_cast<float>(size_.width), kMostShrinking);
    if (!(shrinking > shrinking_ * 1.01f)) return;
    shrinking_ = shrinking;
    webkit_web_view_set_zoom_level(view_, size_.scale / shrinking_);
}

}  // namespace engine
