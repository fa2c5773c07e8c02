#include "protocol/game/question_requests.h"

using buzz::XmlElement;

namespace game_tasks {

std::string YarvelSelectAnswerTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    return ok ? Query(iq).TextNamed("answer") : "";
}

void AnswersListNotifierTask::notifySelectedAnswers(const buzz::Jid& table,
                                                    const std::vector<YarvelSelectAnswerInfoStruct>& answers) {
    XmlElement& query = MakeQuery(buzz::STR_SET, table);
    for (const YarvelSelectAnswerInfoStruct& answer : answers) {
        XmlElement& data = query.AddElement("offline_data");
        data.AddElement("question_id", answer.questionId);
        data.AddElement("answer", answer.answer);
    }
}

ScreenShotNotifierStruct ScreenShotNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = Query(iq).TextNamed("error")};
    return {.questionId = Query(iq).TextNamed("questionid")};
}

QuestionFeedbackNotifierStruct QuestionFeedbackNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = Query(iq).TextNamed("error")};
    return {.table = buzz::Jid(Query(iq).TextNamed("table"))};
}

}  // namespace game_tasks
