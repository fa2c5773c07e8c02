#pragma once

#include "controller/base/analytics.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/fact_and_legend_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/player_pictures.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/entry/account_deletion.h"
#include "controller/entry/config_loader.h"
#include "controller/entry/deep_links.h"
#include "controller/entry/session_events.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/overlays/pop_up_queue.h"
#include "controller/play/invitations.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/seat_manager.h"
#include "controller/play/table_events.h"
#include "controller/play/tournaments.h"
#include "controller/screens/screen_factory.h"
#include "controller/social/chat.h"
#include "controller/social/friends.h"
#include "controller/social/head_to_head.h"
#include "controller/social/leaderboards.h"
#include "controller/social/nearby_party_discovery.h"
#include "controller/social/sharing.h"

namespace roles {

// The roles of the controller, grouped by layer. Each role gets references to the roles that it calls. The members are
// constructed from top to bottom, so a role can only use the roles above it.
//
// Screens reach single roles through GameController. Most functions that only SessionRelay or another role calls are
// private members of a role, and the role declares these callers as friends.
struct AllRoles {
    explicit AllRoles(ScreenFactory screens) : screen(std::move(screens)) {}
    AllRoles(const AllRoles&) = delete;

    // Roles in base/
    CurrentScreen screen;
    CurrentTable table;
    OwnPlayer me;
    GameConfig config;
    Analytics analytics;

    // Roles in overlays/
    Banners banners{screen};
    Dialogs dialogs{screen, me, config, banners};
    Panels panels{screen, dialogs};
    PopUpQueue popUpQueue{screen, table, me, dialogs, panels};
    const CommonRoles commonRoles{screen, table, me, config, banners, dialogs, panels, popUpQueue};

    // Roles in content/
    PlayerPictures playerPictures{commonRoles};
    FactAndLegendFiles factAndLegendFiles{commonRoles};
    NativeAds nativeAds{commonRoles};
    TournamentContent tournamentContent{commonRoles};
    QuestionMedia questionMedia{commonRoles};

    // Roles in economy/
    Wallet wallet{commonRoles};
    Store store{commonRoles};
    Inventory inventory{commonRoles, wallet};
    Achievements achievements{commonRoles, wallet};
    Ads ads{commonRoles};
    AdminMessages adminMessages{commonRoles, store, inventory};

    // Roles in social/
    Friends friends{commonRoles, playerPictures};
    Leaderboards leaderboards{commonRoles, friends};
    HeadToHead headToHead{commonRoles, friends, leaderboards};
    Chat chat{commonRoles};
    Sharing sharing{commonRoles};
    NearbyPartyDiscovery nearbyPartyDiscovery{commonRoles};

    // Roles in flow/
    SignIn signIn{commonRoles};
    Navigation navigation{commonRoles, inventory, ads};

    // Roles in play/
    Profiles profiles{commonRoles, navigation};
    SeatManager seatManager{commonRoles, navigation, store};
    Invitations invitations{commonRoles, navigation, seatManager};
    Party party{commonRoles, seatManager, chat, nearbyPartyDiscovery};
    Questions questions{commonRoles, navigation, seatManager, wallet};
    Tournaments tournaments{commonRoles, navigation, seatManager, tournamentContent, adminMessages};
    TableEvents tableEvents{commonRoles, navigation, profiles, invitations,    seatManager,
                            party,       questions,  wallet,   playerPictures, nearbyPartyDiscovery};

    // Roles in entry/
    AccountDeletion accountDeletion{commonRoles};
    DeepLinks deepLinks{commonRoles, navigation,   accountDeletion, seatManager,  party,  tournaments,
                        store,       achievements, adminMessages,   leaderboards, sharing};
    ConfigLoader configLoader{commonRoles, factAndLegendFiles, tournamentContent, inventory, ads, tournaments};
    SessionEvents sessionEvents{commonRoles, signIn,       navigation, configLoader, seatManager,
                                invitations, leaderboards, inventory,  achievements};
};

}  // namespace roles
