/*
 * Logs the player in to Facebook through the agent, stores the token and account id, and tells the
 * sign-in flow how it ended. The download of invitable friends is a chain: each reply adds its
 * contacts to one shared list and either requests the next page or hands the list over. A fetch
 * number ties each reply to the call that started its chain.
 */
#include "social/spare/facebook_handler_yarvel.h"

#include "controller/flow/sign_in.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "java/spare/facebook_agent.h"
#include "platform/settings_keys.h"
#include "platform/text/json_helper.h"
#include "session/friend.h"

using engine::FacebookAgent;
using quobi::readTextMember;

namespace {

// Returns the member, or a null value if there is no such member. So a path of nested members can be read without a
// check for each level.
const rapidjson::Value& memberOrNull(const rapidjson::Value& value, const char* name) {
    // Static, because a reference to it is returned. If "picture" is missing in makeContact, the
    // inner call returns this null value, and the outer call, given something that is not an
    // object, returns it again.
    static const rapidjson::Value none;
    return value.IsObject() && value.HasMember(name) ? value[name] : none;
}

std::shared_ptr<CFriend> makeContact(const rapidjson::Value& entry) {
    auto contact = std::make_shared<CFriend>(readTextMember(entry, "name"), readTextMember(entry, "id"), "", "offline");
    contact->setImageLink(readTextMember(memberOrNull(memberOrNull(entry, "picture"), "data"), "url"));
    return contact;
}

// Returns an empty text if this is the last page.
std::string nextPageCursor(const rapidjson::Value& page) {
    // The last page can still carry an "after" cursor, so the presence of "next" decides whether
    // to go on.
    const rapidjson::Value& paging = memberOrNull(page, "paging");
    return paging.IsObject() && paging.HasMember("next") ? readTextMember(memberOrNull(paging, "cursors"), "after")
                                                         : "";
}

void saveAccount(const std::string& accessToken, const std::string& userId) {
    engine::protectedStore().set(keys::kFacebookToken, accessToken);
    engine::settings().setText(keys::kFacebookAccountId, userId);
}

void finishLogin() {
    const FacebookAgent& agent = FacebookAgent::instance();
    if (agent.isLoggedIn()) {
        saveAccount(agent.accessToken(), agent.userId());
    } else {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error, "Error Logging into Facebook", 3);
    }
    // Runs after success and failure alike, so sign-in gets an answer either way. After a success
    // the account is already saved at this point.
    controller().signIn().socialLoginDone(agent.isLoggedIn());
}

}  // namespace

FacebookHandlerYarvel* FacebookHandlerYarvel::sharedInstance() {
    static FacebookHandlerYarvel handler;
    return &handler;
}

void FacebookHandlerYarvel::doLogin() {
    FacebookAgent::instance().login("public_profile,email,user_friends",
                                    [](int, const std::string&) { finishLogin(); });
}

void FacebookHandlerYarvel::doLogOut() {
    FacebookAgent::instance().logout();
    // Overwrites both stored values with empty texts.
    saveAccount("", "");
}

void FacebookHandlerYarvel::fetchInvitableFriends(FriendsHandler onFetched) {
    // Returns before anything is changed, so a download that is already running goes on with its
    // own callback.
    if (!FacebookAgent::instance().isLoggedIn()) return;
    onFetched_ = std::move(onFetched);
    fetchedFriends_.clear();
    // Must come before the request, whose callback captures the number. If fetch 1 is still
    // waiting when a second call raises the number to 2, the late reply of fetch 1 no longer
    // matches and is dropped. Later pages keep the number of their chain.
    ++latestFetchNumber_;
    fetchInvitableFriends(std::string());
}

void FacebookHandlerYarvel::fetchInvitableFriends(const std::string& cursor) {
    FacebookAgent::Request request{
        "/me/invitable_friends", "GET", {{"access_token", engine::protectedStore().get(keys::kFacebookToken)}}};
    if (!cursor.empty()) request.parameters["after"] = cursor;
    FacebookAgent::instance().callGraph(std::move(request),
                                        [this, fetch = latestFetchNumber_](int, const std::string& reply) {
                                            if (fetch == latestFetchNumber_) onInvitableFriendsRetrieved(reply);
                                        });
}

void FacebookHandlerYarvel::onInvitableFriendsRetrieved(const std::string& reply) {
    const rapidjson::Document page = quobi::parseJson(reply);
    // A reply without a "data" array adds nobody, and one without "paging" ends the chain, so the
    // friends from earlier pages are still delivered.
    if (const rapidjson::Value& entries = memberOrNull(page, "data"); entries.IsArray()) {
        for (const rapidjson::Value& entry : entries.GetArray()) {
            if (!readTextMember(entry, "id").empty()) fetchedFriends_.push_back(makeContact(entry));
        }
    }
    if (const std::string cursor = nextPageCursor(page); !cursor.empty()) return fetchInvitableFriends(cursor);

    // The members are cleared before the call, because the callback may start a new download.
    const FriendsHandler onFetched = std::exchange(onFetched_, nullptr);
    Friends friends = std::exchange(fetchedFriends_, {});
    if (onFetched) onFetched(std::move(friends));
}
