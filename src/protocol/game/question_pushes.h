#pragma once

#include "protocol/game/questions.h"
#include "protocol/xmpp_listener_task.h"

// Pushes with single questions, lists of questions, and the players' answers. The listeners run on the XMPP thread as
// long as the player is logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class QuestionListenerTask : public buzz::XmppListenerTask<YarvelQuestion> {
public:
    QuestionListenerTask() : XmppListenerTask("yarvel:iq:question", buzz::MessageSubject::Game) {}

private:
    YarvelQuestion ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class QuestionListListenerTask : public buzz::XmppListenerTask<YarvelQuestionListStruct> {
public:
    QuestionListListenerTask() : XmppListenerTask("yarvel:iq:questionlist", buzz::MessageSubject::Game) {}

private:
    YarvelQuestionListStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class AnswerListenerTask : public buzz::XmppListenerTask<YarvelAnswer> {
public:
    AnswerListenerTask() : XmppListenerTask("yarvel:iq:processanswer", buzz::MessageSubject::Game) {}

private:
    YarvelAnswer ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
