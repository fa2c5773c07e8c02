#pragma once

#include <webkit2/webkit2.h>

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "browser.h"
#include "engine/web/page_protocol.h"
#include "page_picture.h"

// Runs one web page of the game, in its own window on the virtual display. Executes the commands that the game sends
// over the page's connection, and sends the events of the page to the game. The page ends when either side closes the
// connection.
namespace engine {

class Page {
public:
    // The page closes both descriptors at its end. `onEnded` may delete the page.
    Page(std::unique_ptr<Browser> browser, int connection, int pictureDescriptor, std::function<void(Page&)> onEnded);
    ~Page();
    Page(const Page&) = delete;
    Page& operator=(const Page&) = delete;

    void setVisible(bool isVisible);

private:
    struct PendingNavigation {
        NavigationRequest request;
        Owned<WebKitPolicyDecision> decision;
    };

    static gboolean onConnectionReadable(int, GIOCondition, gpointer page);
    static gboolean checkEverySecond(gpointer page);
    void checkResponsiveness();
    void checkLoadProgress();
    void giveUpLoading();
    void reportEmptyPage();
    void sendEvent(const PageEvent& event);
    void closeConnection();

    void executeCommand(const PageSize& size);
    void executeCommand(const PageLoadRequest& request);
    void executeCommand(const PageBackRequest& request);
    void executeCommand(const NavigationDecision& decision);
    void executeCommand(const PageTouch& touch);
    void executeCommand(const PageScroll& scroll);
    void executeCommand(const PageTextInput& text);
    void executeCommand(const PageKeyPress& key);
    void executeCommand(const PageScript& script);
    void executeCommand(const PictureUpdateAcknowledged&) { picture_.onUpdateAcknowledged(); }

    void loadUrl(const char* url);
    void dispatchInput(GdkEventType type, guint key);
    void dispatchInput(GdkEvent* event);
    // `onResult` receives null if the script fails or another page is loaded.
    void runScript(const std::string& functionBody, GVariant* arguments, const char* scriptWorld,
                   std::function<void(JSCValue*)> onResult);
    void sendScriptResult(unsigned scriptId, const std::string& resultText);

    gboolean onDecidePolicy(WebKitPolicyDecision* decision, WebKitPolicyDecisionType decisionType);
    void updateSavedShrinkFactor(bool isReturn);
    GtkWidget* onCreateWindow(WebKitNavigationAction* action);
    gboolean onDecideResponsePolicy(WebKitResponsePolicyDecision* decision);
    void onResourceLoadStarted(WebKitWebResource* resource, WebKitURIRequest* request);
    void onLoadChanged(WebKitLoadEvent event);
    void onLoadFinished();
    void onLoadProgress(GParamSpec*) { secondsWithoutProgress_ = 0; }
    gboolean onLoadFailed(WebKitLoadEvent event, const char* url, GError* error);
    gboolean onCertificateError(const char* url, GTlsCertificate* certificate, GTlsCertificateFlags errors);
    void onHistoryChanged(WebKitBackForwardListItem* added, gpointer removed);
    int countAvailableBackSteps(int fromHistoryOffset = 0) const;
    void onProcessTerminated(WebKitWebProcessTerminationReason);
    gboolean onScriptDialog(WebKitScriptDialog* dialog);
    gboolean onShowOptionMenu(WebKitOptionMenu* menu, GdkEvent*, GdkRectangle*);
    void onPageWidthReported(WebKitJavascriptResult* result);
    // Sends the URL and the number of back steps. If `hasOpenDialog` is true, there is one more back step, which closes
    // the page's dialog or list.
    void sendPageShownEvent(bool hasOpenDialog = false);

    std::unique_ptr<Browser> browser_;
    int connectionDescriptor_;
    int pictureDescriptor_;
    std::function<void(Page&)> onEnded_;
    unsigned connectionWatchId_;
    unsigned checkTimerId_;
    GtkWidget* window_;
    WebKitWebView* view_;
    PagePicture picture_;
    Owned<GCancellable> scriptCancellation_{g_cancellable_new()};
    std::string receiveBuffer_;
    std::string caCertificatesFile_;
    int maxSecondsWithoutProgress_ = PageLoadRequest().maxSecondsWithoutProgress;
    int secondsWithoutProgress_ = 0;
    bool isLoading_ = false;
    bool hasTimedOut_ = false;          // whether the current load is being stopped because it receives no data
    bool isLoadingFormAnswer_ = false;  // whether the current page was requested by a form with POST
    // The URL of the page that is shown. The URL of `view_` may already be that of the next page.
    std::string shownUrl_;
    PageSize size_;
    float shrinkFactor_ = 1;
    std::optional<float> savedShrinkFactor_;  // of the page to which the player returns
    Owned<WebKitOptionMenu> shownOptionMenu_;
    std::deque<PendingNavigation> pendingNavigations_;  // only the first one has been sent to the game
    bool isNextNavigationFromGame_ = false;   // whether the next navigation is allowed without asking the game
    bool isRequestedPageShown_ = false;       // whether the page that was requested last is shown, at least in part
    bool isAnyPageShown_ = false;             // whether any page is shown: the requested one or the previous one
    bool hasInputSinceHistoryEntry_ = false;  // whether there was input since the last new history entry or step back
    bool hasForeignFrames_ = false;           // whether the page contains frames of other sites
    int unresponsiveSeconds_ = 0;
    unsigned lastScriptId_ = 0;
    unsigned awaitedScriptId_ = 0;  // the ID of the script whose result the game waits for, or 0
};

}  // namespace engine
