#pragma once

#include <string>
#include <vector>

#include "protocol/game/answers.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about questions, for example to send the player's answers and feedback. Each task runs on the XMPP thread
// until the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

// Answers a question. The reply only repeats the answer. The server sends the result later as a push.
class YarvelSelectAnswerTask : public buzz::XmppNotifierTask<std::string> {
public:
    YarvelSelectAnswerTask() : XmppNotifierTask("yarvel:iq:answer") {}
    void selectAnswer(const buzz::Jid& table, const std::string& answer, const std::string& question_id) {
        MakeQuery(buzz::STR_SET, table, {{"answer", answer}, {"id", question_id}});
    }

private:
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Sends the answers that may have been lost with the connection to the server.
class AnswersListNotifierTask : public buzz::XmppNotifierTask<YarvelSelectAnswerListStruct> {
public:
    AnswersListNotifierTask() : XmppNotifierTask("yarvel:iq:offlineanswerslist") {}
    void notifySelectedAnswers(const buzz::Jid& table, const std::vector<YarvelSelectAnswerInfoStruct>& answers);

private:
    YarvelSelectAnswerListStruct ExtractFromPacket(bool, const buzz::XmlElement&) override { return {}; }
};

// Reports that the media of a question have been downloaded: its picture and, if it has one, its video.
class MediaDownloadNotifierTask : public buzz::XmppNotifierTask<MediaDownloadStruct> {
public:
    MediaDownloadNotifierTask() : XmppNotifierTask("yarvel:iq:questionmediadownloaded") {}
    void MediaDownloadNotifier(const buzz::Jid& table, const std::string& question_id) {
        MakeQuery(buzz::STR_SET, table, {{"questionid", question_id}});
    }

private:
    MediaDownloadStruct ExtractFromPacket(bool, const buzz::XmlElement&) override { return {}; }
};

// Reports that the player has shared a question.
class ScreenShotNotifierTask : public buzz::XmppNotifierTask<ScreenShotNotifierStruct> {
public:
    ScreenShotNotifierTask() : XmppNotifierTask("yarvel:iq:questionScreenShot") {}
    void sendScreenShotQuesTionID(const buzz::Jid& game_server, const std::string& question_id) {
        MakeQuery(buzz::STR_SET, game_server, {{"questionid", question_id}});
    }

private:
    ScreenShotNotifierStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class QuestionFeedbackNotifierTask : public buzz::XmppNotifierTask<QuestionFeedbackNotifierStruct> {
public:
    QuestionFeedbackNotifierTask() : XmppNotifierTask("yarvel:iq:answerfeedback") {}
    // `feedback` is "1" if the player likes the question.
    void sendFeedback(const buzz::Jid& table, const std::string& question_id, const std::string& feedback) {
        MakeQuery(buzz::STR_SET, table, {{"questionid", question_id}, {"feedback", feedback}});
    }

private:
    QuestionFeedbackNotifierStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
