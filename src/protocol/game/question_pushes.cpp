#include "protocol/game/question_pushes.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

namespace {

YarvelQuestion ReadPushedQuestion(const XmlElement& element, const XmlElement& iq) {
    YarvelQuestion question = buzz::ReadQuestion(element);
    question.sender = buzz::BareSenderJid(iq);
    question.debugInfo = element.TextNamed("debug_info");
    return question;
}

}  // namespace

YarvelQuestion QuestionListenerTask::ExtractFromPacket(const XmlElement& iq) {
    YarvelQuestion question = ReadPushedQuestion(QueryElement(iq), iq);
    question.previousAnswer = QueryElement(iq).TextNamed("prev_ans");
    return question;
}

YarvelQuestionListStruct QuestionListListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    const auto read_question = [&iq](const XmlElement& question) { return ReadPushedQuestion(question, iq); };
    return {
        .questions = buzz::ReadAllNamed(query, "question_list", read_question),
        .replacesEarlierQuestions = buzz::FlagNamed(query, "fresh_list"),
        .questionIntervalSeconds = buzz::NumberNamed<std::int64_t>(query, "scheduled_question_time") / 1000,
    };
}

YarvelAnswer AnswerListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& player = buzz::ChildNamed(buzz::ChildNamed(QueryElement(iq), "answer"), "player");
    return {
        .sender = buzz::BareSenderJid(iq),
        .player = buzz::ReadTablePlayer(player),
        .correct = buzz::FlagNamed(player, "correct"),
        .time = buzz::NumberNamed(player, "time"),
    };
}

}  // namespace game_tasks
