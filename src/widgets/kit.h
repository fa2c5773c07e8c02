#pragma once

// Includes what nearly every screen needs: the engine, the fonts, colours and sounds of the game, and the functions
// that create and place nodes. Include the larger widgets separately:
//   pictures/   PictureDownloads, RoundPicture, Mask, emoticons
//   panels/     SlidePanel, TitleBar, TabPair, ProductList, IconButton, PublishNearbyCheckBox, AchievementBanner
//   players/    currentGame and other queries about the current game; YarvelPageView, the strip of player pictures
//   readouts/   EnergyBar, CoinDisplay, PlayerBadge, PlayerCountBadge
//   scenery/    the sky, DriftingClouds, Road, CloudCurtain, InfiniteParallaxNode
//   web/        WebViewLayer, openWebView
//   actions/    actions that the server names, reports to the sponsor and to the analytics

#include "engine/engine.h"
#include "widgets/kit/asset_manager.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/motions.h"
#include "widgets/kit/node_helpers.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/kit/style.h"
#include "widgets/kit/texts.h"
#include "widgets/kit/touches.h"
