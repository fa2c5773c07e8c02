#pragma once

#include <string>
#include <vector>

#include "platform/threads/main_thread_dispatcher.h"
#include "session/friend_store.h"
#include "session/session_pushes.h"
#include "session/spare/gift_messages.h"
#include "session/spare/social_requests.h"
#include "session/spare/theme_tasks.h"
#include "talk/sigslot.h"

class CJabber;

// Requests and events of the session that the game does not use: promoted games, invitations, gifts, themes, prepared
// chat messages, and leaderboards. Also stores the friends of the current login. The public `On...` functions receive
// the results of the tasks in this folder and may be called on any thread, except OnLeaderBoardReceived(). All other
// public members belong to the main thread, including the signals.
class SpareMessages : public sigslot::has_slots<> {
public:
    explicit SpareMessages(CJabber& session);  // The session must outlive this object.

    void SetNotifyUrlVadiViro(const std::string& url);
    void StartSinglePing();  // The login ends if there is no reply.
    void InitPresence();
    void TrackLocationAndLogin();  // Requests the device's location and logs in, unless a login still exists.
    void GetPromotionalGames();
    void SendFacebookInvitation(const std::string& player, const std::string& request_id);  // Logs the result.
    void SendFacebookInvitation(const std::vector<std::string>& players, const std::string& request_id);

    using Text = const std::string&;

    void OnVCardSet() { main_thread_.emit(SignalVCardSet); }
    void OnVCardError(const buzz::Jid& player, bool flag) { main_thread_.emit(SignalVCardError, player, flag); }
    void OnBuddyVCardUpdated(const buzz::Jid& player, Text first, Text second, Text third, bool flag) {
        main_thread_.emit(SignalBuddyVCardUpdated, player, first, second, third, flag);
    }
    sigslot::signal<> SignalVCardSet;
    sigslot::signal<const buzz::Jid&, bool> SignalVCardError;
    sigslot::signal<const buzz::Jid&, Text, Text, Text, bool> SignalBuddyVCardUpdated;

    void OnGamePromotionsError(Text error) { main_thread_.emit(SignalGamePromotionsError, error); }
    void OnGamePromotionsSuccess(const std::vector<PromotionalGame>& games) {
        main_thread_.emit(SignalGamePromotions, games);
    }
    void OnFacebookInvitationSuccess(Text request_id) { main_thread_.emit(SignalFacebookInvitationSent, request_id); }
    void OnFacebookInvitationError(Text request_id) { main_thread_.emit(SignalFacebookInvitationError, request_id); }
    sigslot::signal<Text> SignalGamePromotionsError;
    sigslot::signal<const std::vector<PromotionalGame>&> SignalGamePromotions;
    sigslot::signal<Text> SignalFacebookInvitationSent, SignalFacebookInvitationError;

    void OnBuyGiftItemReceived(Text cost) { main_thread_.emit(SignalBuyGiftItemReceived, cost); }
    void OnBuyGiftItemError(Text error) { main_thread_.emit(SignalBuyGiftItemError, error); }
    void OnBuyGiftItemSuccess(const GiftInfo& gift) { main_thread_.emit(SignalBuyGiftItemSuccess, gift); }
    void OnGetGiftStoreHashError(Text error) { main_thread_.emit(SignalGiftStoreHashError, error); }
    void OnGetGiftStoreHashSuccess(Text hash) { main_thread_.emit(SignalGiftStoreHash, hash); }
    void OnGetGiftStoreItemsError(Text error) { main_thread_.emit(SignalGiftStoreItemsError, error); }
    void OnGetGiftStoreItemsSuccess(Text hash, const VirtualGiftStore& store) {
        main_thread_.emit(SignalGiftStoreItems, hash, store);
    }
    void OnGiftItemReceived(Text index, Text to, Text from) {
        main_thread_.emit(SignalGiftItemReceived, index, to, from);
    }
    sigslot::signal<Text> SignalBuyGiftItemReceived, SignalBuyGiftItemError;
    sigslot::signal<const GiftInfo&> SignalBuyGiftItemSuccess;
    sigslot::signal<Text> SignalGiftStoreHashError, SignalGiftStoreHash, SignalGiftStoreItemsError;
    sigslot::signal<Text, const VirtualGiftStore&> SignalGiftStoreItems;
    sigslot::signal<Text, Text, Text> SignalGiftItemReceived;

    void OnChatActionSuccess(const GameChatActionStruct& action) { main_thread_.emit(SignalChatActionSuccess, action); }
    void OnChatActionError(const GameChatActionStruct& action) { main_thread_.emit(SignalChatActionError, action); }
    void OnGetPdmsError(Text error) { main_thread_.emit(SignalPdmsError, error); }
    void OnGetPdmsSuccess(const GamePdmsStruct& texts) { main_thread_.emit(SignalPdms, texts); }
    sigslot::signal<const GameChatActionStruct&> SignalChatActionSuccess, SignalChatActionError;
    sigslot::signal<Text> SignalPdmsError;
    sigslot::signal<const GamePdmsStruct&> SignalPdms;

    void OnGetThemeStoreHashError(Text error) { main_thread_.emit(SignalThemeStoreHashError, error); }
    void OnGetThemeStoreHashSuccess(Text hash) { main_thread_.emit(SignalThemeStoreHash, hash); }
    void OnGetThemeStoreItemsError(Text error) { main_thread_.emit(SignalThemeStoreItemsError, error); }
    void OnGetThemeStoreItemsSuccess(Text hash, const VirtualThemeStore& store) {
        main_thread_.emit(SignalThemeStoreItems, hash, store);
    }
    void OnPurchaseThemeError(const VirtualTheme& theme) { main_thread_.emit(SignalPurchaseThemeError, theme); }
    void OnPurchaseThemeSuccess(const VirtualTheme& theme) { main_thread_.emit(SignalPurchaseThemeSuccess, theme); }
    void OnFeaturedThemeReceived(const VirtualTheme& theme) { main_thread_.emit(SignalFeaturedTheme, theme); }
    sigslot::signal<Text> SignalThemeStoreHashError, SignalThemeStoreHash, SignalThemeStoreItemsError;
    sigslot::signal<Text, const VirtualThemeStore&> SignalThemeStoreItems;
    sigslot::signal<const VirtualTheme&> SignalPurchaseThemeError, SignalPurchaseThemeSuccess, SignalFeaturedTheme;

    // Adds the players of the leaderboard to the friends.
    void OnLeaderBoardReceived(bool ok, const LeaderBoardInfo& leaders);
    sigslot::signal<const CFriendStore::Friends&> SignalFriendsLeaderBoard, SignalStoreFriendList;
    sigslot::signal<const CFriendStore::Friend&> SignalFriendStatus;  // emitted if OnFriendsList() changes the status

    // These functions return the players that the server has sent in this login.
    CFriendStore::Friends GetFriendList() const { return friends_.GetFriendList(); }
    CFriendStore::Friends GetFriendsLeaderBoard() const { return friends_.GetFriendsLeaderBoard(); }

private:
    void SendInvitation(const std::vector<std::string>& players, const std::string& request_id, bool logs_outcome);

    void OnPingFailed();

    void OnFriendsList(const std::vector<FriendInfo>& friends, bool end);
    void ClearFriends(int, int, bool) { friends_.ClearStore(); }

    CJabber& session_;
    CFriendStore friends_;
    const quobi::MainThreadDispatcher main_thread_;
};
