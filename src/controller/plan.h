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

// The plan of the controller: its roles by their floors, each given those that it calls. They are made from top to
// bottom, so a role can only know those above it. Screens get single roles from GameController; what only the session
// or another role may call is private there, behind the line that makes it a friend.
struct Plan {
    explicit Plan(ScreenFactory screens) : screen(std::move(screens)) {}
    Plan(const Plan&) = delete;

    // base/
    CurrentScreen screen;
    CurrentTable table;
    OwnPlayer me;
    GameConfig config;
    Analytics analytics;

    // overlays/
    Banners banners{screen};
    Dialogs dialogs{screen, me, config, banners};
    Panels panels{screen, dialogs};
    News news{screen, table, me, dialogs, panels};
    const Basics basics{screen, table, me, config, banners, dialogs, panels, news};

    // content/
    Pictures pictures{basics};
    ContentFiles contentFiles{basics};
    NativeAds nativeAds{basics};
    TournamentContent tournamentContent{basics};
    QuestionMedia questionMedia{basics};

    // economy/
    Wallet wallet{basics};
    Store store{basics};
    Inventory inventory{basics, wallet};
    Achievements achievements{basics, wallet};
    Ads ads{basics};
    AdminMessages adminMessages{basics, store, inventory};

    // social/
    Friends friends{basics, pictures};
    Leaderboards leaderboards{basics, friends};
    HeadToHead headToHead{basics, friends, leaderboards};
    Chat chat{basics};
    Sharing sharing{basics};
    Nearby nearby{basics};

    // flow/
    SignIn signIn{basics};
    Navigation navigation{basics, inventory, ads};

    // play/
    Profiles profiles{basics, navigation};
    Joining joining{basics, navigation, store};
    Invitations invitations{basics, navigation, joining};
    Party party{basics, joining, chat, nearby};
    Questions questions{basics, navigation};
    Tournaments tournaments{basics, navigation, joining, tournamentContent, adminMessages};
    TableEvents tableEvents{basics, navigation, profiles, invitations, joining,
                            party,  questions,  wallet,   pictures,    nearby};

    // entry/
    AccountDeletion accountDeletion{basics};
    DeepLinks deepLinks{basics, navigation,   accountDeletion, joining,      party,  tournaments,
                        store,  achievements, adminMessages,   leaderboards, sharing};
    Configuring configuring{basics, contentFiles, tournamentContent, inventory, ads, tournaments};
    Connection connection{basics,      signIn,       navigation, configuring, joining,
                          invitations, leaderboards, inventory,  achievements};
};

}  // namespace roles
