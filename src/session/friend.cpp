/*
 * Creates player records and changes their names and statuses.
 */
#include "session/friend.h"

#include <utility>

CFriend::CFriend(std::string name, std::string id, const std::string& jid, std::string status)
    : name_(std::move(name)), id_(std::move(id)), jid_(jid), online_status_(std::move(status)) {}

void CFriend::SetFriendName(const std::string& name) {
    if (!name.empty()) name_ = name;
}

// std::exchange returns the old status, so a change from "offline" to "online" gives false.
bool CFriend::setStatus(const std::string& status) { return std::exchange(online_status_, status) == status; }
