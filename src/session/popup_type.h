#pragma once

// The kinds of the game's dialogs. The numbers between are kinds that nothing shows.
enum class POPUP_TYPE {
    Message,
    Error = 2,
    LoggedOut,
    Connecting,
    Profile,
    PartyInfo,
    ShortNotice,
    NetworkRetry,
    BuyCoins,
    LateJoin = 11,
    Confirm = 14,
    RateUs,
    OneButton,
    Login,
    GuestName = 19,
};
