#pragma once

#include "protocol/account/content.h"
#include "protocol/xmpp_listener_task.h"

// Pushes that list files and pictures to download before they are needed. The listeners run on the XMPP thread as long
// as the player is logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class ContentDownloadListenerTask : public buzz::XmppListenerTask<ContentDownloadStruct> {
public:
    ContentDownloadListenerTask() : XmppListenerTask("yarvel:iq:downloadcontent") {}

private:
    ContentDownloadStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class QuestionURLListenerTask : public buzz::XmppListenerTask<QuestionURLStruct> {
public:
    QuestionURLListenerTask() : XmppListenerTask("yarvel:iq:imagelink", buzz::MessageSubject::Game) {}

private:
    QuestionURLStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class TournamentImageQuestionsUrlsPrefetchTask : public buzz::XmppListenerTask<TournamentImageQuestionsUrlStruct> {
public:
    TournamentImageQuestionsUrlsPrefetchTask()
        : XmppListenerTask("yarvel:iq:broadcast:tournamentprefetchimageurls", buzz::MessageSubject::Game) {}

private:
    TournamentImageQuestionsUrlStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
