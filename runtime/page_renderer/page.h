#pragma once

#include <webkit2/webkit2.h>

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "browser.h"
#include "engine/web/page_talk.h"
#include "page_picture.h"

// Runs one web page of the game, in its own window on the virtual display. Executes the commands that the game sends
// over the page's connection, and sends the events of the page to the game. The page ends when either side closes the
// connection.
namespace engine {

class Page {
public:
    // The page closes both descriptors at its end. `onEnded` may delete the page.
    Page(std::unique_ptr<Browser> browser, int line, int picture, std::function<void(Page&)> ended);
    ~Page();
    Page(const Page&) = delete;
    Page& operator=(const Page&) = delete;

    void setSeen(bool seen);

private:
    struct Question {
        PageQuestion words;
        Owned<WebKitPolicyDecision> decision;
    };

    static gboolean hear(int, GIOCondition, gpointer page);
    static gboolean watch(gpointer page);
    void tell(const PageNews& news);
    void end();

    void obey(const PageSize& view);
    void obey(const PageVisit& visit);
    void obey(const PageReturn& way);
    void obey(const PageVerdict& verdict);
    void obey(const PageTouch& touch);
    void obey(const PageWheel& wheel);
    void obey(const PageText& text);
    void obey(const PageKey& key);
    void obey(const PageScript& script);
    void obey(const PictureTaken&) { picture_.taken(); }

    void load(const char* address);
    void deliver(GdkEventType type, guint key);
    void deliver(GdkEvent* event);
    // `onResult` receives null if the script fails or another page is loaded.
    void call(const std::string& body, GVariant* arguments, const char* world, std::function<void(JSCValue*)> then);
    void reply(unsigned number, const std::string& text);

    gboolean decide(WebKitPolicyDecision* decision, WebKitPolicyDecisionType kind);
    GtkWidget* openWindow(WebKitNavigationAction* action);
    gboolean decideAnswer(WebKitResponsePolicyDecision* decision);
    void loadChanged(WebKitLoadEvent event);
    gboolean loadFailed(WebKitLoadEvent event, const char* address, GError* error);
    gboolean certificateFailed(const char* address, GTlsCertificate* certificate, GTlsCertificateFlags errors);
    void historyChanged(WebKitBackForwardListItem* added, gpointer removed);
    int stepsBack(int place = 0) const;
    void died(WebKitWebProcessTerminationReason);
    gboolean answerDialog(WebKitScriptDialog* dialog);
    gboolean offerChoices(WebKitOptionMenu* menu, GdkEvent*, GdkRectangle*);
    void widthTold(WebKitJavascriptResult* result);
    // Sends the URL and the number of back steps. While the page shows a dialog or a list, there is one more back step,
    // which closes the dialog and returns to the page.
    void tellPlace(bool isAsking = false);

    std::unique_ptr<Browser> browser_;
    int line_;
    int file_;
    std::function<void(Page&)> ended_;
    unsigned hearing_;
    unsigned watching_;
    GtkWidget* window_;
    WebKitWebView* view_;
    PagePicture picture_;
    Owned<GCancellable> calls_{g_cancellable_new()};
    std::string bytes_;
    std::string roots_;
    // The URL of the page that is shown. The URL of `view_` may already be that of the next page.
    std::string address_;
    PageSize size_;
    float shrinking_ = 1;
    Owned<WebKitOptionMenu> openChoices_;
    std::deque<Question> questions_;  // only the first one has been sent to the game
    bool isVisit_ = false;            // whether the game has requested the next navigation
    bool isHere_ = false;             // whether the page that was requested last is shown, at least in part
    bool hasPage_ = false;            // whether any page is shown: the requested one or the previous one
    bool isTouched_ = false;          // whether there was input since the last new history entry
    bool hasGuests_ = false;          // whether the page contains frames of other sites
    int secondsOfSilence_ = 0;
    unsigned scripts_ = 0;
    unsigned asked_ = 0;  // the number of the script whose result the game waits for, or 0
};

}  // namespace engine
