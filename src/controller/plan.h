#pragma once

#include "controller/base/analytics.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/content_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/pictures.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/entry/account_deletion.h"
#include "controller/entry/configuring.h"
#include "controller/entry/connection.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/news.h"
#include "controller/overlays/panels.h"
#include "controller/play/invitations.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/table_events.h"
#include "controller/play/tournaments.h"
#include "controller/screens/screen_factory.h"
#include "controller/social/chat.h"
#include "controller/social/friends.h"
#include "controller/social/head_to_head.h"
#include "controller/social/leaderboards.h"
#include "controller/social/nearby.h"
#include "controller/social/sharing.h"

namespace roles {

// All roles of the controller, grouped by layer. Each role gets references to the roles that it calls. The members are
// constructed from top to bottom, so a role can only use the roles above it.
//
// Screens reach single roles through GameController. Functions that only SessionRelay or another role may call are
// private members of a role, and the role declares these callers as friends.
struct Plan {
    explicit Plan(ScreenFactory screens) : screen(std::move(screens)) {}
    Plan(const Plan&) = delete;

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
    News news{screen, table, me, dialogs, panels};
    const Basics basics{screen, table, me, config, banners, dialogs, panels, news};

    // Roles in content/
    Pictures pictures{basics};
    ContentFiles contentFiles{basics};
    NativeAds nativeAds{basics};
    TournamentContent tournamentContent{basics};
    QuestionMedia questionMedia{basics};

    // Roles in economy/
    Wallet wallet{basics};
    Store store{basics};
    Inventory inventory{basics, wallet};
    Achievements achievements{basics, wallet};
    Ads ads{basics};
    AdminMessages adminMessages{basics, store, inventory};

    // Roles in social/
    Friends friends{basics, pictures};
    Leaderboards leaderboards{basics, friends};
    HeadToHead headToHead{basics, friends, leaderboards};
    Chat chat{basics};
    Sharing sharing{basics};
    Nearby nearby{basics};

    // Roles in flow/
    SignIn signIn{basics};
    Navigation navigation{basics, inventory, ads};

    // Roles in play/
    Profiles profiles{basics, navigation};
    Joining joining{basics, navigation, store};
    Invitations invitations{basics, navigation, joining};
    Party party{basics, joining, chat, nearby};
    Questions questions{basics, navigation};
    Tournaments tournaments{basics, navigation, joining, tournamentContent, adminMessages};
    TableEvents tableEvents{basics, navigation, profiles, invitations, joining,
                            party,  questions,  wallet,   pictures,    nearby};

    // Roles in entry/
    AccountDeletion accountDeletion{basics};
    DeepLinks deepLinks{basics, navigation,   accountDeletion, joining,      party,  tournaments,
                        store,  achievements, adminMessages,   leaderboards, sharing};
    Configuring configuring{basics, contentFiles, tournamentContent, inventory, ads, tournaments};
    Connection connection{basics,      signIn,       navigation, configuring, joining,
                          invitations, leaderboards, inventory,  achievements};
};

}  // namespace roles
