#include "table/spare/awaited_responses.h"

bool responseReceived(IncomingNetworkEvent::Type news, OutgoingNetworkEvent::Type request) {
    using Incoming = IncomingNetworkEvent::Type;
    using Outgoing = OutgoingNetworkEvent::Type;
    if (news == Incoming::Urgent || news == Incoming::UrgentFailed) return true;
    switch (request) {
        case Outgoing::Bid:
            return true;
        case Outgoing::PlayerInfo:
            return news == Incoming::PlayerInfo || news == Incoming::PlayerInfoFailed;
        case Outgoing::Gift:
            return news == Incoming::GiftBought || news == Incoming::GiftFailed;
        case Outgoing::Theme:
            return news == Incoming::ThemeBought || news == Incoming::ThemeFailed;
        case Outgoing::Answer:
            return news == Incoming::AnswerTaken || news == Incoming::AnswerFailed;
        case Outgoing::Leave:
            return news == Incoming::LeaveConfirmed || news == Incoming::LeaveFailed;
        default:
            return false;
    }
}
