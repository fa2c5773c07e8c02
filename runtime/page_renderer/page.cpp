#include "page.h"

#include <gdk/gdkkeysyms.h>
#include <glib-unix.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <bit>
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
constexpr float kMaxShrinkFactor = 2.5f;
constexpr int kMaxUnresponsiveSeconds = 8;
// WebKit reports a script or a style sheet only after all of it has arrived. So the time limit of a page that may be
// waiting for one is multiplied by this factor.
constexpr int kTimeFactorForScripts = 3;
// No real web page needs a longer URL, but scripts can create one.
constexpr std::size_t kMaxUrlLength = 64 << 10;
// The key under which a history entry stores the shrink factor of its page, as the bits of a float.
constexpr char kShrinkFactorKey[] = "shrink factor";
// Marks the history entries that were added after input of the player.
constexpr char kBackStepMark[] = "step";

guint toGdkKey(EditKey key) {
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

guint16 hardwareKeycodeOf(guint key) {
    g_autofree GdkKeymapKey* codes = nullptr;
    gint count = 0;
    gdk_keymap_get_entries_for_keyval(gdk_keymap_get_for_display(gdk_display_get_default()), key, &codes, &count);
    return static_cast<guint16>(count > 0 ? codes[0].keycode : 0);
}

GdkEventType toGdkEventType(PageTouch::Phase phase) {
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

gboolean rejectRequest() { return true; }

// Continues without a password if the server requests one. The server then answers with an error.
gboolean rejectAuthentication(WebKitWebView*, WebKitAuthenticationRequest* request) {
    webkit_authentication_request_authenticate(request, nullptr);
    return true;
}

std::string originOf(const std::string& url) {
    g_autoptr(WebKitSecurityOrigin) origin = webkit_security_origin_new_for_uri(url.c_str());
    g_autofree char* text = webkit_security_origin_to_string(origin);
    return text ? text : "";
}

// Allows the video player to start without a tap.
void allowWithAutoplay(WebKitPolicyDecision* decision) {
    g_autoptr(WebKitWebsitePolicies) policies =
        webkit_website_policies_new_with_policies("autoplay", WEBKIT_AUTOPLAY_ALLOW, nullptr);
    webkit_policy_decision_use_with_policies(decision, policies);
}

std::string asText(JSCValue* value) {
    g_autofree char* text = jsc_value_to_string(value);
    return text;
}

}  // namespace

Page::Page(std::unique_ptr<Browser> browser, int connection, int pictureDescriptor, std::function<void(Page&)> onEnded)
    : browser_(std::move(browser)),
      connectionDescriptor_(connection),
      pictureDescriptor_(pictureDescriptor),
      onEnded_(std::move(onEnded)),
      connectionWatchId_(
          g_unix_fd_add(connection, static_cast<GIOCondition>(G_IO_IN | G_IO_HUP), &Page::onConnectionReadable, this)),
      checkTimerId_(g_timeout_add_seconds(1, &Page::checkEverySecond, this)),
      window_(gtk_window_new(GTK_WINDOW_POPUP)),
      view_(browser_->view()),
      picture_(GTK_WIDGET(view_), pictureDescriptor, [this](const PictureUpdate& update) { sendEvent(update); }),
      receiveBuffer_(kMaxMessageBytes, 0) {
    auto* content = webkit_web_view_get_user_content_manager(view_);
    webkit_user_content_manager_register_script_message_handler_in_world(content, "width", kScriptWorld);
    for (const char* text :
         {kLimitVideoPreloadScript, kPauseHiddenVideosScript, kShowDateFormatScript, kSubmitInSameWindowScript}) {
        g_autoptr(WebKitUserScript) script = webkit_user_script_new_for_world(
            text, WEBKIT_USER_CONTENT_INJECT_ALL_FRAMES, WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START, kScriptWorld,
            nullptr, nullptr);
        webkit_user_content_manager_add_script(content, script);
    }
    g_autoptr(WebKitUserStyleSheet) style =
        webkit_user_style_sheet_new("::-webkit-scrollbar { display: none }", WEBKIT_USER_CONTENT_INJECT_ALL_FRAMES,
                                    WEBKIT_USER_STYLE_LEVEL_USER, nullptr, nullptr);
    webkit_user_content_manager_add_style_sheet(content, style);
    connectSignal<&Page::onPageWidthReported>(content, "script-message-received::width", this);

    g_autoptr(WebKitInputMethodContext) inputMethod =
        createInputMethodContext([this](bool hasFocus) { sendEvent(TextFieldFocusChanged{hasFocus}); });
    webkit_web_view_set_input_method_context(view_, inputMethod);
    connectSignal<&Page::onDecidePolicy>(view_, "decide-policy", this);
    connectSignal<&Page::onLoadChanged>(view_, "load-changed", this);
    connectSignal<&Page::onResourceLoadStarted>(view_, "resource-load-started", this);
    connectSignal<&Page::onLoadProgress>(view_, "notify::estimated-load-progress", this);
    connectSignal<&Page::onLoadFailed>(view_, "load-failed", this);
    connectSignal<&Page::onCertificateError>(view_, "load-failed-with-tls-errors", this);
    connectSignal<&Page::onProcessTerminated>(view_, "web-process-terminated", this);
    connectSignal<&Page::onHistoryChanged>(webkit_web_view_get_back_forward_list(view_), "changed", this);
    connectSignal<&Page::onShowOptionMenu>(view_, "show-option-menu", this);
    connectSignal<&Page::onCreateWindow>(view_, "create", this);
    connectSignal<&Page::onScriptDialog>(view_, "script-dialog", this);
    g_signal_connect(view_, "authenticate", G_CALLBACK(rejectAuthentication), nullptr);
    for (const char* signalName : {"context-menu", "print", "run-file-chooser", "run-color-chooser",
                                   "show-notification", "permission-request"}) {
        g_signal_connect(view_, signalName, G_CALLBACK(rejectRequest), nullptr);
    }
    gtk_container_add(GTK_CONTAINER(window_), GTK_WIDGET(view_));
    gtk_widget_show(GTK_WIDGET(view_));
}

Page::~Page() {
    g_cancellable_cancel(scriptCancellation_.get());
    g_source_remove(connectionWatchId_);
    g_source_remove(checkTimerId_);
    g_signal_handlers_disconnect_by_data(webkit_web_view_get_user_content_manager(view_), this);
    g_signal_handlers_disconnect_by_data(webkit_web_view_get_back_forward_list(view_), this);
    g_signal_handlers_disconnect_by_data(view_, this);
    gtk_widget_destroy(window_);
    close(connectionDescriptor_);
    close(pictureDescriptor_);
}

void Page::setVisible(bool isVisible) {
    // kPauseHiddenVideosScript does not stop the sounds that scripts of a hidden page create. So the page is muted,
    // too.
    webkit_web_view_set_is_muted(view_, !isVisible);
    gtk_widget_set_visible(window_, isVisible);
}

// ---- Connection to the game

gboolean Page::onConnectionReadable(int connection, GIOCondition, gpointer self) {
    auto& page = *static_cast<Page*>(self);
    const ssize_t receivedBytes =
        recv(connection, page.receiveBuffer_.data(), page.receiveBuffer_.size(), MSG_DONTWAIT);
    if (receivedBytes < 0 && errno == EAGAIN) return true;
    const auto command =
        receivedBytes > 0
            ? deserialize<PageCommand>({page.receiveBuffer_.data(), static_cast<std::size_t>(receivedBytes)})
            : std::nullopt;
    if (command) {
        std::visit([&](const auto& what) { page.executeCommand(what); }, *command);
    } else {
        page.onEnded_(page);
    }
    return true;
}

void Page::sendEvent(const PageEvent& event) {
    const std::string bytes = serialize(event);
    if (send(connectionDescriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT) < 0) closeConnection();
}

// Only shuts down the connection, because the caller may still use this page. The page is deleted when
// onConnectionReadable finds the connection closed.
void Page::closeConnection() { shutdown(connectionDescriptor_, SHUT_RDWR); }

// ---- Commands from the game

void Page::executeCommand(const PageSize& size) {
    size_ = size;
    PageDialog::setScale(size.scale);
    webkit_web_view_set_zoom_level(view_, size.scale / shrinkFactor_);
    gtk_widget_set_size_request(GTK_WIDGET(view_), size.width, size.height);
    gtk_window_resize(GTK_WINDOW(window_), size.width, size.height);
    if (!picture_.resize(size.width, size.height)) closeConnection();
    // The page is muted while the game is in the background. The window must stay hidden during that time.
    gtk_widget_set_visible(window_, !webkit_web_view_get_is_muted(view_));
}

void Page::executeCommand(const PageLoadRequest& request) {
    caCertificatesFile_ = request.caCertificatesFile;
    maxSecondsWithoutProgress_ = request.maxSecondsWithoutProgress;
    loadUrl(request.url.c_str());
}

void Page::loadUrl(const char* url) {
    isNextNavigationFromGame_ = true;
    webkit_web_view_load_uri(view_, url);
}

void Page::executeCommand(const PageBackRequest& request) {
    if (shownOptionMenu_) return runScript("optionMenu.click()", nullptr, kScriptWorld, [](JSCValue*) {});
    PageDialog(view_).cancel();
    // While the player goes back, the page may add history entries. They must not count as back steps, so clear this
    // flag.
    hasInputSinceHistoryEntry_ = false;
    int historyOffset = 0;
    while (countAvailableBackSteps(historyOffset) > request.remainingBackSteps) --historyOffset;
    if (historyOffset == 0 && isAnyPageShown_) return sendPageShownEvent();
    // Usually onDecidePolicy resets this flag. But if a page is shown, going back may change only its URL, and WebKit
    // then does not call onDecidePolicy. The flag would stay set, and the page's next navigation would be allowed
    // without asking the game. So the flag is set only if no page is shown.
    isNextNavigationFromGame_ = !isAnyPageShown_;
    auto* item = webkit_back_forward_list_get_nth_item(webkit_web_view_get_back_forward_list(view_), historyOffset);
    webkit_web_view_go_to_back_forward_list_item(view_, item);
}

void Page::executeCommand(const NavigationDecision& decision) {
    if (pendingNavigations_.empty()) return;
    const PendingNavigation navigation = std::move(pendingNavigations_.front());
    pendingNavigations_.pop_front();
    if (decision.isAllowed) {
        webkit_policy_decision_use(navigation.decision.get());
    } else {
        webkit_policy_decision_ignore(navigation.decision.get());
    }
    if (!pendingNavigations_.empty()) sendEvent(pendingNavigations_.front().request);
}

void Page::executeCommand(const PageTouch& touch) {
    if (PageDialog dialog(view_); dialog.isOpen()) {
        if (dialog.pressTouchedButton(touch)) sendPageShownEvent();
        return;
    }
    g_autoptr(GdkEvent) event = gdk_event_new(toGdkEventType(touch.phase));
    event->touch.x = event->touch.x_root = touch.position.x;
    event->touch.y = event->touch.y_root = touch.position.y;
    event->touch.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->touch.sequence = reinterpret_cast<GdkEventSequence*>(this);
    // Otherwise a drag would select text instead of scrolling the page.
    event->touch.emulating_pointer = false;
    dispatchInput(event);
}

void Page::executeCommand(const PageScroll& scroll) {
    g_autoptr(GdkEvent) event = gdk_event_new(GDK_SCROLL);
    event->scroll.x = event->scroll.x_root = scroll.position.x;
    event->scroll.y = event->scroll.y_root = scroll.position.y;
    event->scroll.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->scroll.direction = GDK_SCROLL_SMOOTH;
    // Converts pixels to scroll steps. GTK calculates the size of a step from the height of the view in this way.
    event->scroll.delta_y = scroll.deltaY / std::pow(gtk_widget_get_allocated_height(GTK_WIDGET(view_)), 2.0 / 3);
    dispatchInput(event);
}

void Page::executeCommand(const PageTextInput& text) {
    g_signal_emit_by_name(webkit_web_view_get_input_method_context(view_), "committed", text.text.c_str());
    // Many pages read a text field only after a key was released.
    dispatchInput(GDK_KEY_RELEASE, GDK_KEY_VoidSymbol);
}

void Page::executeCommand(const PageKeyPress& key) {
    for (const GdkEventType type : {GDK_KEY_PRESS, GDK_KEY_RELEASE}) dispatchInput(type, toGdkKey(key.key));
}

void Page::dispatchInput(GdkEventType type, guint key) {
    g_autoptr(GdkEvent) event = gdk_event_new(type);
    event->key.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->key.keyval = key;
    event->key.hardware_keycode = hardwareKeycodeOf(key);
    dispatchInput(event);
}

void Page::dispatchInput(GdkEvent* event) {
    event->any.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(GTK_WIDGET(view_))));
    event->any.send_event = true;
    hasInputSinceHistoryEntry_ = true;
    GdkSeat* seat = gdk_display_get_default_seat(gdk_display_get_default());
    const bool isKey = event->type == GDK_KEY_PRESS || event->type == GDK_KEY_RELEASE;
    gdk_event_set_device(event, isKey ? gdk_seat_get_keyboard(seat) : gdk_seat_get_pointer(seat));
    // Some pages check a field after each letter. Error dialogs would interrupt the player's typing, so all keys except
    // the return key disable them.
    PageDialog::allowFormErrors(view_, !isKey || event->key.keyval == GDK_KEY_Return);
    gtk_widget_event(GTK_WIDGET(view_), event);
}

void Page::executeCommand(const PageScript& script) {
    // Skips the script if another site has been loaded since the game requested the script. The check is safe because
    // no page can change its own origin.
    const std::string body = "if (location.origin !== askedOrigin) return '';\n" + script.code;
    if (script.wantsResult) awaitedScriptId_ = ++lastScriptId_;
    const auto onResult = [this, scriptId = script.wantsResult ? lastScriptId_ : 0](JSCValue* result) {
        if (scriptId) sendScriptResult(scriptId, result ? asText(result) : "");
    };
    GVariantDict arguments;
    g_variant_dict_init(&arguments, nullptr);
    g_variant_dict_insert(&arguments, "askedOrigin", "s", originOf(script.url).c_str());
    runScript(body, g_variant_dict_end(&arguments), nullptr, onResult);
}

void Page::sendScriptResult(unsigned scriptId, const std::string& resultText) {
    const auto send = [this, scriptId, resultText] {
        if (awaitedScriptId_ != scriptId) return;
        awaitedScriptId_ = 0;
        sendEvent(ScriptResult{resultText});
    };
    runScript("return new Promise(done => requestAnimationFrame(() => setTimeout(done)))", nullptr, kScriptWorld,
              [this, send](JSCValue*) { picture_.callWhenPictureSent(send); });
}

void Page::runScript(const std::string& functionBody, GVariant* arguments, const char* scriptWorld,
                     std::function<void(JSCValue*)> onResult) {
    using Then = std::function<void(JSCValue*)>;
    const auto onFinished = [](GObject* view, GAsyncResult* result, gpointer data) {
        const std::unique_ptr<Then> onResult(static_cast<Then*>(data));
        g_autoptr(GError) error = nullptr;
        g_autoptr(JSCValue) value =
            webkit_web_view_call_async_javascript_function_finish(WEBKIT_WEB_VIEW(view), result, &error);
        if (!g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED)) (*onResult)(value);
    };
    webkit_web_view_call_async_javascript_function(view_, functionBody.c_str(), -1, arguments, scriptWorld, nullptr,
                                                   scriptCancellation_.get(), onFinished,
                                                   new Then(std::move(onResult)));
}

// ---- Events of the page

gboolean Page::checkEverySecond(gpointer self) {
    auto& page = *static_cast<Page*>(self);
    // A page that waits for the game's decision, or for the player to close a dialog, neither responds nor loads. It
    // must not be ended.
    if (!page.pendingNavigations_.empty() || PageDialog(page.view_).isOpen()) return true;
    page.checkResponsiveness();
    page.checkLoadProgress();
    return true;
}

// Ends a page with an endless script. The browser engine itself notices such a script only when the player touches the
// page.
void Page::checkResponsiveness() {
    if (!isAnyPageShown_) return;
    if (unresponsiveSeconds_ == kMaxUnresponsiveSeconds) webkit_web_view_terminate_web_process(view_);
    if (unresponsiveSeconds_++ == 0) {
        runScript("", nullptr, kScriptWorld, [this](JSCValue*) { unresponsiveSeconds_ = 0; });
    }
}

// Stops the load of a page that shows nothing and receives no data, for example because the device has changed to
// another network. The browser engine itself would wait for many minutes. A page that the player can already read
// continues to load. The answer to a form has no time limit: the server may have accepted the form, for example a
// payment, and after an error the player might send it again.
void Page::checkLoadProgress() {
    const int maxSeconds = maxSecondsWithoutProgress_ * (isRequestedPageShown_ ? kTimeFactorForScripts : 1);
    if (!isLoading_ || ++secondsWithoutProgress_ < maxSeconds) return;
    secondsWithoutProgress_ = 0;
    if (!isRequestedPageShown_) return giveUpLoading();
    // A page draws nothing while the game is in the background.
    if (!gtk_widget_get_visible(window_)) return;
    runScript(kFindContentScript, nullptr, kScriptWorld, [this](JSCValue* result) {
        const std::string content = result ? asText(result) : "drawn";
        if (content.empty()) giveUpLoading();
        // The engine draws the text when it no longer waits for the rest, such as a style sheet.
        if (content == "text") webkit_web_view_stop_loading(view_);
    });
}

void Page::giveUpLoading() {
    if (isLoadingFormAnswer_) return;
    hasTimedOut_ = !isRequestedPageShown_;  // onLoadFailed() then reports the failure.
    webkit_web_view_stop_loading(view_);
    if (isRequestedPageShown_) reportEmptyPage();
}

// Reports an empty page, which has already replaced the previous page, as a failure. Without a URL, the game does not
// return to the empty page.
void Page::reportEmptyPage() {
    isRequestedPageShown_ = isAnyPageShown_ = false;
    const std::string url = std::exchange(shownUrl_, "");
    sendPageShownEvent();
    sendEvent(PageLoadFailed{url});
}

// An answer with an error status counts as a page, because it may tell the player why a payment was declined. It only
// counts as a failure if it is empty.
void Page::onLoadFinished() {
    WebKitURIResponse* response = webkit_web_resource_get_response(webkit_web_view_get_main_resource(view_));
    if (!response || webkit_uri_response_get_status_code(response) < 400) return sendEvent(PageLoaded{});
    runScript("return document.body?.innerHTML.trim() === ''", nullptr, kScriptWorld, [this](JSCValue* isEmpty) {
        if (!isEmpty || !isRequestedPageShown_) return;  // Another page is being loaded.
        jsc_value_to_boolean(isEmpty) ? reportEmptyPage() : sendEvent(PageLoaded{});
    });
}

// Saves the shrink factor of the current page before another URL is loaded, or reads the saved factor when the player
// returns to a page. The browser engine restores the scroll position of that page, which is right only with the same
// zoom as before. The factor is stored in the page's history entry.
void Page::updateSavedShrinkFactor(bool isReturn) {
    // On a return, this is already the entry of the page to which the player returns. Otherwise it is still the entry
    // of the page that the player leaves.
    auto* entry = webkit_back_forward_list_get_current_item(webkit_web_view_get_back_forward_list(view_));
    savedShrinkFactor_.reset();
    if (isReturn) {
        const int bits = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(entry), kShrinkFactorKey));
        savedShrinkFactor_ = std::max(1.0f, std::bit_cast<float>(bits));
    } else if (!webkit_web_view_is_loading(view_)) {  // The factor is final only after loading.
        g_object_set_data(G_OBJECT(entry), kShrinkFactorKey, GINT_TO_POINTER(std::bit_cast<int>(shrinkFactor_)));
    }
}

gboolean Page::onDecidePolicy(WebKitPolicyDecision* decision, WebKitPolicyDecisionType decisionType) {
    if (decisionType == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION) return false;
    if (decisionType == WEBKIT_POLICY_DECISION_TYPE_RESPONSE)
        return onDecideResponsePolicy(WEBKIT_RESPONSE_POLICY_DECISION(decision));
    auto* action = webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
    WebKitURIRequest* request = webkit_navigation_action_get_request(action);
    const std::string url = webkit_uri_request_get_uri(request);
    updateSavedShrinkFactor(webkit_navigation_action_get_navigation_type(action) ==
                            WEBKIT_NAVIGATION_TYPE_BACK_FORWARD);
    if (url.size() > kMaxUrlLength) return webkit_policy_decision_ignore(decision), true;
    if (std::exchange(isNextNavigationFromGame_, false) || url.starts_with("about:")) {
        if (url.starts_with(kVideoPlayerUrl)) {
            allowWithAutoplay(decision);
        } else {
            webkit_policy_decision_use(decision);
        }
        return true;
    }
    pendingNavigations_.push_back({{url, webkit_navigation_action_is_redirect(action) != 0, hasForeignFrames_}, {}});
    pendingNavigations_.back().decision.reset(WEBKIT_POLICY_DECISION(g_object_ref(decision)));
    if (pendingNavigations_.size() == 1) sendEvent(pendingNavigations_.front().request);
    return true;
}

// There is only one window. So a page that should open in a new window replaces the current page. A new window is
// ignored if it has no URL, or if a script requests it without input of the player.
GtkWidget* Page::onCreateWindow(WebKitNavigationAction* action) {
    WebKitURIRequest* request = webkit_navigation_action_get_request(action);
    const std::string url = webkit_uri_request_get_uri(request);
    const bool hasAddress = !url.empty() && !url.starts_with("about:");
    if (!hasAddress || !hasInputSinceHistoryEntry_) return nullptr;
    updateSavedShrinkFactor(false);
    webkit_web_view_load_request(view_, request);
    return nullptr;
}

// If the server returns a file that the browser engine cannot show, the previous page stays.
gboolean Page::onDecideResponsePolicy(WebKitResponsePolicyDecision* decision) {
    WebKitURIResponse* response = webkit_response_policy_decision_get_response(decision);
    const bool isPage = webkit_response_policy_decision_is_main_frame_main_resource(decision);
    if (!isPage && originOf(webkit_uri_response_get_uri(response)) != originOf(shownUrl_)) {
        hasForeignFrames_ = true;
    }
    if (webkit_response_policy_decision_is_mime_type_supported(decision)) {
        // Set the zoom here already, because onLoadChanged() often runs only after the scroll position has been
        // restored.
        if (isPage && savedShrinkFactor_) webkit_web_view_set_zoom_level(view_, size_.scale / *savedShrinkFactor_);
        return false;
    }
    webkit_policy_decision_ignore(WEBKIT_POLICY_DECISION(decision));
    if (isPage && isAnyPageShown_) sendEvent(PageLoadFailed{webkit_uri_response_get_uri(response)});
    return true;
}

void Page::onResourceLoadStarted(WebKitWebResource* resource, WebKitURIRequest* request) {
    if (resource != webkit_web_view_get_main_resource(view_)) return;
    const char* method = webkit_uri_request_get_http_method(request);
    isLoadingFormAnswer_ = method && std::string_view(method) == "POST";
}

void Page::onLoadChanged(WebKitLoadEvent event) {
    isLoading_ = event != WEBKIT_LOAD_FINISHED;
    secondsWithoutProgress_ = 0;
    if (event == WEBKIT_LOAD_STARTED) isRequestedPageShown_ = hasTimedOut_ = false;
    if (event == WEBKIT_LOAD_COMMITTED) {
        isRequestedPageShown_ = isAnyPageShown_ = true;
        hasForeignFrames_ = false;
        shownOptionMenu_.reset();
        for (PendingNavigation& navigation : pendingNavigations_) navigation.request.mayBeFromOtherSite = true;
        unresponsiveSeconds_ = 0;
        // If the game still waits for the result of a script in the previous page, it receives an empty result.
        if (std::exchange(awaitedScriptId_, 0)) sendEvent(ScriptResult{});
        shrinkFactor_ = savedShrinkFactor_.value_or(1);
        webkit_web_view_set_zoom_level(view_, size_.scale / shrinkFactor_);
        // Measures the width of the page. This must come after the zoom was set. A page that was shrunk during an
        // earlier visit is not measured again: it may always be a little wider than its window, and each return would
        // then shrink it further.
        if (shrinkFactor_ == 1) runScript(kReportWidthScript, nullptr, kScriptWorld, [](JSCValue*) {});
        shownUrl_ = webkit_web_view_get_uri(view_);
        sendPageShownEvent();
    }
    if (event == WEBKIT_LOAD_FINISHED && isRequestedPageShown_) onLoadFinished();
}

// Keeps the previous page instead of showing the error page of the browser engine. A link may lead to something that is
// not a web page, such as an empty response. This function reports that only if no page is shown yet.
gboolean Page::onLoadFailed(WebKitLoadEvent, const char* url, GError* error) {
    const bool isCancelled = g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED);
    const bool isGivenUp = (error->domain == WEBKIT_POLICY_ERROR && isAnyPageShown_) ||
                           (isCancelled && !std::exchange(hasTimedOut_, false));
    if (isGivenUp || isRequestedPageShown_) return true;
    // When a certificate is rejected, WebKit closes the connection to the server. That may cancel the request for the
    // next page, so repeat this request.
    const bool isLost = g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED);
    if (isLost) {
        loadUrl(url);
    } else {
        sendEvent(PageLoadFailed{url});
    }
    return true;
}

gboolean Page::onCertificateError(const char* url, GTlsCertificate* certificate, GTlsCertificateFlags) {
    g_autoptr(GUri) uri = g_uri_parse(url, G_URI_FLAGS_NONE, nullptr);
    if (uri && browser_->acceptCertificateIfTrusted(certificate, g_uri_get_host(uri), caCertificatesFile_)) {
        loadUrl(url);
    } else {
        sendEvent(PageLoadFailed{url});
    }
    return true;
}

// Marks a new history entry that follows input of the player. Also reports the new URL, because it may change while the
// page stays the same. While another site is being loaded, the current history entry already belongs to that site. So a
// URL of another site is not reported here.
void Page::onHistoryChanged(WebKitBackForwardListItem* added, gpointer) {
    if (added && std::exchange(hasInputSinceHistoryEntry_, false))
        g_object_set_data(G_OBJECT(added), kBackStepMark, this);
    auto* item = webkit_back_forward_list_get_current_item(webkit_web_view_get_back_forward_list(view_));
    const std::string url = item ? webkit_back_forward_list_item_get_uri(item) : "";
    if (!item || originOf(url) != originOf(shownUrl_)) return;
    shownUrl_ = url;
    sendPageShownEvent(shownOptionMenu_ != nullptr);
}

// Counts only the history entries that were added after input of the player. Otherwise a page that redirects, or that
// fills its history by script, could prevent the player from leaving.
int Page::countAvailableBackSteps(int fromHistoryOffset) const {
    auto* list = webkit_web_view_get_back_forward_list(view_);
    int steps = 0;
    for (; webkit_back_forward_list_get_nth_item(list, fromHistoryOffset - 1); --fromHistoryOffset) {
        if (g_object_get_data(G_OBJECT(webkit_back_forward_list_get_nth_item(list, fromHistoryOffset)), kBackStepMark))
            ++steps;
    }
    return steps;
}

void Page::onProcessTerminated(WebKitWebProcessTerminationReason) {
    isLoading_ = isRequestedPageShown_ = isAnyPageShown_ = false;
    awaitedScriptId_ = 0;
    sendEvent(PageCrashed{});
}

void Page::sendPageShownEvent(bool hasOpenDialog) {
    if (shownUrl_.size() <= kMaxUrlLength)
        sendEvent(PageShown{shownUrl_, countAvailableBackSteps() + (hasOpenDialog ? 1 : 0)});
}

// Shows only the messages and confirmation dialogs of the page. A dialog that asks for a text is cancelled. A dialog
// that asks whether to leave the page is answered with yes.
gboolean Page::onScriptDialog(WebKitScriptDialog* dialog) {
    const WebKitScriptDialogType type = webkit_script_dialog_get_dialog_type(dialog);
    const bool asksToLeavePage = type == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM;
    if (asksToLeavePage) webkit_script_dialog_confirm_set_confirmed(dialog, true);
    if (asksToLeavePage || type == WEBKIT_SCRIPT_DIALOG_PROMPT) return true;
    // If the player's input may have opened the dialog, the back key closes the dialog. Otherwise the back key leaves
    // the page, because the page could open new dialogs without end.
    sendPageShownEvent(hasInputSinceHistoryEntry_);
    return false;
}

gboolean Page::onShowOptionMenu(WebKitOptionMenu* menu, GdkEvent*, GdkRectangle*) {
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
    runScript(kShowOptionMenuScript, g_variant_dict_end(&arguments), kScriptWorld, [this](JSCValue* result) {
        const Owned<WebKitOptionMenu> menu = std::move(shownOptionMenu_);
        if (!menu) return;  // Another page has been loaded.
        const int choice = result ? jsc_value_to_int32(result) : -1;
        if (choice < 0) {
            webkit_option_menu_close(menu.get());
        } else {
            webkit_option_menu_activate_item(menu.get(), static_cast<guint>(choice));
        }
        sendPageShownEvent();
    });
    shownOptionMenu_.reset(WEBKIT_OPTION_MENU(g_object_ref(menu)));
    sendPageShownEvent(true);
    return true;
}

void Page::onPageWidthReported(WebKitJavascriptResult* result) {
    const auto width = static_cast<float>(jsc_value_to_double(webkit_javascript_result_get_js_value(result)));
    const float shrinking = std::min(width * size_.scale / static_cast<float>(size_.width), kMaxShrinkFactor);
    if (!(shrinking > shrinkFactor_ * 1.01f)) return;
    shrinkFactor_ = shrinking;
    webkit_web_view_set_zoom_level(view_, size_.scale / shrinkFactor_);
}

}  // namespace engine
