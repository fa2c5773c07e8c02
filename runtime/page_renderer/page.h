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

// One page of the game's, in a window of its own on our display. It does what comes over its line, and tells there what
// the page does. It ends when either end closes the line.
namespace engine {

class Page {
public:
    // Both files become its own. `ended` may delete it.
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
    // `then` gets null when the script fails or the page goes.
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
    // While the page asks the player something, one step back leads to the page itself.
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
    std::string address_;  // of the page that is here; the view may already name the next one
    PageSize size_;
    float shrinking_ = 1;
    Owned<WebKitOptionMenu> openChoices_;
    std::deque<Question> questions_;  // the first one has been sent to the game
    bool isVisit_ = false;            // it was the game that asked for the next navigation
    bool isHere_ = false;             // the page that was asked for last, or its beginning
    bool hasPage_ = false;            // the same, or a page before it
    bool isTouched_ = false;          // by the player, since the last entry in its history
    bool hasGuests_ = false;          // frames of other sites
    int secondsOfSilence_ = 0;
    unsigned scripts_ = 0;
    unsigned asked_ = 0;  // the number of the one whose answer the game waits for
};

}  // namespace engine
