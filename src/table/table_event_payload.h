#pragma once

#include <memory>
#include <utility>
#include <variant>

#include "protocol/game/bids.h"
#include "protocol/game/questions.h"
#include "protocol/game/results.h"
#include "protocol/game/tables.h"
#include "protocol/social/players.h"
#include "table/yarvel_player.h"

using CPPLeaveTableReceived = SeatUpdate;

// The data of an event, for example a question, or nothing if the event has no data. The data is shared, so it stays
// valid while the event waits in a queue, even if the model changes or is destroyed.
//
//     if (const auto question = event.payload.as<YarvelQuestion>()) ...
class TableEventPayload {
public:
    TableEventPayload() = default;
    template <class Record>
    TableEventPayload(std::shared_ptr<Record> record) : record_(std::shared_ptr<const Record>(std::move(record))) {}
    template <class Record>
    TableEventPayload(std::unique_ptr<Record> record) : record_(std::shared_ptr<const Record>(std::move(record))) {}

    // Returns null if the payload is empty or has another type.
    template <class Record>
    std::shared_ptr<const Record> as() const {
        const auto* record = std::get_if<std::shared_ptr<const Record>>(&record_);
        return record ? *record : nullptr;
    }

private:
    template <class... Records>
    using OneOf = std::variant<std::monostate, std::shared_ptr<const Records>...>;

    OneOf<ActivatePlayerStruct, CPPLeaveTableReceived, CPPPlayerInfo, YarvelAnswer, YarvelBidReceived,
          YarvelBiddingCategory, YarvelFinalCategories, YarvelGameInfo, YarvelGameResult, YarvelPlayer,
          YarvelPlayerStruct, YarvelQuestion, YarvelRoundResultStruct, YarvelTableUpdate, YarvelTournamentRoundResult>
        record_;
};
