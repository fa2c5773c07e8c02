#pragma once

// The kinds of messages that a MessageDialog shows.
enum class POPUP_TYPE {
    Message,
    Error,
    LoggedOut,
    Connecting,
    ShortNotice,
    NetworkRetry,
    BuyCoins,
    LateJoin,
    Confirm,
    RateUs,
    OneButton,
};
