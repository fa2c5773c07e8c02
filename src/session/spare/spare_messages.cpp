/*
 * Runs the session's extra requests and keeps the friends of the current login. A request method
 * passes a function to StartNotifierTask, which creates the task, sets its callback and starts it.
 * The callbacks are bound to the main thread dispatcher and call the public `On...` functions,
 * which emit the signals. Leaderboards and friend lists fill friends_, and a logout empties it.
 */
#include "session/spare/spare_messages.h"

#include <cstdint>
#include <memory>

#include "platform/device/device_helper.h"
#include "platform/device/location_manager.h"
#include "platform/log.h"
#include "platform/text/read_number.h"
#include "protocol/login_context.h"
#include "session/jabber.h"
#include "session/spare/ping_out_task.h"

namespace {

void LogInvitation(bool sent) {
    quobi::Log::getInstance()->writeLog(
        sent ? 8 : 1, sent ? "Fb Invite Successfully sent" : "Problem faced while sending fb invite", "\t");
}

}  // namespace

SpareMessages::SpareMessages(CJabber& session) : session_(session) {
    // Friends arrive during a login and are dropped at logout, so the next login starts with an
    // empty store.
    session_.SignalFriendsList.connect(this, &SpareMessages::OnFriendsList);
    session_.SignalLoggedOut.connect(this, &SpareMessages::ClearFriends);
}

void SpareMessages::SetNotifyUrlVadiViro(const std::string& url) { session_.GetSettings().notify_url = url; }

void SpareMessages::StartSinglePing() {
    session_.StartNotifierTask([this] {
        auto* ping = new buzz::PingOutTask(CJabber::getXmppClient());
        ping->SignalPingFailed.connect(this, &SpareMessages::OnPingFailed);
        ping->Start();
    });
}

// Treats a failed ping like a request that got no reply. There is no request to name, hence the
// null pointer.
void SpareMessages::OnPingFailed() { buzz::login_context().on_request_timeout(nullptr); }

void SpareMessages::InitPresence() { session_.SetPresence(); }

void SpareMessages::TrackLocationAndLogin() {
    if (session_.isMainThreadActive()) return;
    // The success flag is ignored, so the login goes ahead even if the location could not be
    // found. The location and network type must be in the settings before DoNormalLogin() is
    // called.
    const auto log_in = [this](bool, const std::string& latitude, const std::string& longitude) {
        buzz::XmppClientSettings& settings = session_.GetSettings();
        settings.location = {latitude, longitude};
        settings.network_type = quobi::DeviceHelper::getInstance()->getNetworkType();
        session_.DoNormalLogin();
    };
    quobi::LocationManager::getInstance()->getLocation(main_thread_.bindToOwner(log_in), false);
}

void SpareMessages::GetPromotionalGames() {
    // The server and platform are copied at the time of the call, so the function does not read
    // them from the session when it runs.
    session_.StartNotifierTask([this, to = session_.getBaseServer(), platform = session_.GetSettings().platform] {
        auto* request = new buzz::GamePromotionsTask;
        // The callback is set before Start(), so that it is in place when the answer comes.
        request->callback =
            main_thread_.bindToOwner([this](bool ok, std::unique_ptr<std::vector<PromotionalGame>> games) {
                if (ok) {
                    OnGamePromotionsSuccess(*games);
                } else {
                    // A failure is reported with this fixed text, and the list in `games` is not
                    // used.
                    OnGamePromotionsError("Error");
                }
            });
        request->GetPromotionalGames(to, platform);
        request->Start();
    });
}

void SpareMessages::SendFacebookInvitation(const std::string& player, const std::string& request_id) {
    SendInvitation({player}, request_id, true);
}

void SpareMessages::SendFacebookInvitation(const std::vector<std::string>& players, const std::string& request_id) {
    SendInvitation(players, request_id, false);
}

void SpareMessages::SendInvitation(const std::vector<std::string>& players, const std::string& request_id,
                                   bool logs_outcome) {
    // Captures copies of the players and the id, because the caller's references may no longer be
    // valid when the function runs.
    session_.StartNotifierTask([this, players, request_id, logs_outcome, to = session_.getGameServer()] {
        auto* request = new buzz::FacebookInvitationTask;
        request->callback = main_thread_.bindToOwner([this, logs_outcome](bool ok, std::unique_ptr<std::string> id) {
            if (logs_outcome) LogInvitation(ok);
            if (ok) {
                OnFacebookInvitationSuccess(*id);
            } else {
                // The task returns its stored id for a rejected request too, so the error signal
                // can say which invitation failed.
                OnFacebookInvitationError(*id);
            }
        });
        request->SendFacebookInvitation(players, request_id, to);
        request->Start();
    });
}

void SpareMessages::OnLeaderBoardReceived(bool ok, const LeaderBoardInfo& answer) {
    // A failed request leaves the stored friends as they are and emits nothing.
    if (!ok) return;
    for (const LeaderInfoStruct& leader : answer.leaders) {
        // Compares only the part of the Jid before the domain with the login name. The player's
        // own entry is stored as CurrentUser, without money or level.
        if (buzz::Jid(leader.user).node() == session_.GetSettings().user) {
            friends_.AddFriend(std::make_shared<CurrentUser>(leader.name, leader.user, leader.user, ""));
            continue;
        }
        // The leaderboard gives one identifier, which serves as both ids of the friend. It says
        // nothing about presence, so the player starts as offline.
        auto player = std::make_shared<CFriend>(leader.name, leader.user, leader.user, "offline");
        // Money is read as 64 bits, since an amount such as 3000000000 does not fit into a signed
        // 32-bit integer. The level uses the default type.
        player->setMoney(quobi::readNumber<std::int64_t>(leader.money));
        player->setLevel(quobi::readNumber(leader.level));
        friends_.AddFriend(player);
    }
    // Emitted once after the loop, so receivers see the complete lists. These signals are emitted
    // directly and not through the dispatcher, which is why this function belongs to the main
    // thread.
    SignalFriendsLeaderBoard(GetFriendsLeaderBoard());
    SignalStoreFriendList(GetFriendList());
}

void SpareMessages::OnFriendsList(const std::vector<FriendInfo>& friends, bool) {
    for (const FriendInfo& news : friends) {
        // A player who is already stored keeps the existing name and Jabber id, and only the
        // status is updated.
        CFriendStore::Friend player = friends_.GetFriend(news.fb_id);
        if (!player) {
            // The login name only has to contain the id: the name "fb123" matches the id "123",
            // and that entry is skipped as the player's own.
            const bool is_me = session_.GetSettings().user.find(news.fb_id) != std::string::npos;
            if (news.fb_id.empty() || is_me) continue;
            player = friends_.AddFriend(std::make_shared<CFriend>(news.name, news.fb_id, news.jabber_id, "offline"));
        }
        if (!player->setStatus(news.status)) SignalFriendStatus(player);
    }
}
