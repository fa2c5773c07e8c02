/*
 * Builds the list of friends who are asked for energy, and reads the replies about video rewards
 * and achievements. The outcome of asking friends is not read here, since that task declares no
 * ExtractFromPacket of its own.
 */
#include "protocol/store/reward_requests.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

RewardForVideoStruct GetRewardForVideoNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // After a failure the record is empty; `error` is filled only from a reply that counts as
    // successful.
    if (!ok) return {};
    return {.amount = QueryElement(iq).TextNamed("amount"), .error = QueryElement(iq).TextNamed("error")};
}

void ShareViaRewardTask::sendInviteeList(const buzz::Jid& game_server, const std::vector<EnergyRewardStruct>& friends,
                                         const std::string& image) {
    XmlElement& query = MakeQuery(buzz::STR_SET, game_server);
    // Only the ID of each friend is sent, not the name or picture.
    for (const EnergyRewardStruct& invited : friends) query.AddElement("friend", invited.id);
    // Without a picture the element is left out instead of being sent empty.
    if (!image.empty()) query.AddElement("imageurl", image);
}

AchievementsStruct GetAllAchievementsTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error occurred while retrieving achievement list")};
    return {.achievements = buzz::ReadAllNamed(QueryElement(iq), "achievement", [](const XmlElement& element) {
                // The shared reader creates the record, so it has to run before the four fields
                // that this list adds.
                AchievementsInfoStruct achievement = buzz::ReadAchievement(element);
                achievement.lock = element.TextNamed("lock");
                achievement.profile_url = element.TextNamed("profile_url");
                achievement.progress_numerator = element.TextNamed("progress_numerator");
                achievement.progress_denominator = element.TextNamed("progress_denominator");
                return achievement;
            })};
}

}  // namespace game_tasks
