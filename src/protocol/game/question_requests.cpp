#include "protocol/game/question_requests.h"

using buzz::XmlElement;

namespace game_tasks {

std::string YarvelSelectAnswerTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    return ok ? QueryElement(iq).TextNamed("answer") : "";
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
    if (!ok) return {.error = QueryElement(iq).TextNamed("error")};
    return {.questionId = QueryElement(iq).TextNamed("questionid")};
}

QuestionFeedbackNotifierStruct QuestionFeedbackNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = QueryElement(iq).TextNamed("error")};
    return {.table = buzz::Jid(QueryElement(iq).TextNamed("table"))};
}

}  // namespace game_tasks
