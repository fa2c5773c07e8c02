#pragma once

#include <string>
#include <vector>

#include "protocol/game/answers.h"
#include "protocol/xmpp_notifier_task.h"

// What the player does with a question: answers, likes, reports, and the notice of its media. Each task lives on the
// XMPP thread until its reply, whose record goes to the main thread.

namespace game_tasks {

// Answers a question. The reply repeats the answer; how good it was comes as a push.
class YarvelSelectAnswerTask : public buzz::XmppNotifierTask<std::string> {
public:
    YarvelSelectAnswerTask() : XmppNotifierTask("yarvel:iq:answer") {}
    void selectAnswer(const buzz::Jid& table, const std::string& answer, const std::string& question) {
        MakeQuery(buzz::STR_SET, table, {{"answer", answer}, {"id", question}});
    }

private:
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Hands in the answers that the player gave while there was no connection.
class AnswersListNotifierTask : public buzz::XmppNotifierTask<YarvelSelectAnswerListStruct> {
public:
    AnswersListNotifierTask() : XmppNotifierTask("yarvel:iq:offlineanswerslist") {}
    void notifySelectedAnswers(const buzz::Jid& table, const std::vector<YarvelSelectAnswerInfoStruct>& answers);

private:
    YarvelSelectAnswerListStruct ExtractFromPacket(bool, const buzz::XmlElement&) override { return {}; }
};

// Tells that the picture or video of a question is here.
class MediaDownloadNotifierTask : public buzz::XmppNotifierTask<MediaDownloadStruct> {
public:
    MediaDownloadNotifierTask() : XmppNotifierTask("yarvel:iq:questionmediadownloaded") {}
    void MediaDownloadNotifier(const buzz::Jid& table, const std::string& question) {
        MakeQuery(buzz::STR_SET, table, {{"questionid", question}});
    }

private:
    MediaDownloadStruct ExtractFromPacket(bool, const buzz::XmlElement&) override { return {}; }
};

// Reports a question, to be looked at by the makers of the game.
class ScreenShotNotifierTask : public buzz::XmppNotifierTask<ScreenShotNotifierStruct> {
public:
    ScreenShotNotifierTask() : XmppNotifierTask("yarvel:iq:questionScreenShot") {}
    void sendScreenShotQuesTionID(const buzz::Jid& game_server, const std::string& question) {
        MakeQuery(buzz::STR_SET, game_server, {{"questionid", question}});
    }

private:
    ScreenShotNotifierStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class QuestionFeedbackNotifierTask : public buzz::XmppNotifierTask<QuestionFeedbackNotifierStruct> {
public:
    QuestionFeedbackNotifierTask() : XmppNotifierTask("yarvel:iq:answerfeedback") {}
    // `feedback` is "1" when the player likes the question, "2" when not.
    void sendFeedback(const buzz::Jid& table, const std::string& question, const std::string& feedback) {
        MakeQuery(buzz::STR_SET, table, {{"questionid", question}, {"feedback", feedback}});
    }

private:
    QuestionFeedbackNotifierStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
