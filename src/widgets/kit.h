#pragma once

// What nearly every screen needs: the engine, the game's fonts, colours and sounds, and the words in which a screen
// is built. The larger widgets are included one by one:
//   pictures/   PictureLoads, RoundPicture, Mask, emoticons
//   panels/     SlidePanel, TitleBar, TabPair, ProductList, IconButton, NearbyRow, AchievementBanner
//   players/    currentGame and what else screens ask about it; YarvelPageView, the strip of those at the table
//   readouts/   EnergyReadout, CoinReadout, PlayerBadge, PlayerCountBadge
//   scenery/    sky, DriftingClouds, Road, CloudCurtain, InfiniteParallaxNode
//   web/        WebViewLayer, openWebView
//   errands/    action words, impressions and other reports

#include "engine/engine.h"
#include "widgets/kit/asset_manager.h"
#include "widgets/kit/building.h"
#include "widgets/kit/lists.h"
#include "widgets/kit/motions.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/kit/style.h"
#include "widgets/kit/texts.h"
#include "widgets/kit/touches.h"
