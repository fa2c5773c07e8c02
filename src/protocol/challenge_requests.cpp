#include "protocol/challenge_requests.h"

using buzz::XmlElement;

namespace game_tasks {

void GameChallengeTask::SendGameChallenge(const buzz::Jid& table, const std::vector<std::string>& friends) {
    XmlElement& query = MakeQuery(buzz::STR_SET, table);
    for (const std::string& id : friends) {
        XmlElement& user = query.AddElement("user");
        user.AddElement("id", id);
        user.AddElement("source", "Facebook");
    }
}

}  // namespace game_tasks
