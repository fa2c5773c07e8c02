#pragma once

#include "protocol/account/content.h"
#include "protocol/xmpp_notifier_task.h"

namespace game_tasks {

// Reports that the game has downloaded a file that the server had announced.
class ContentDownloadNotifierTask : public buzz::XmppNotifierTask<ContentInfo> {
public:
    ContentDownloadNotifierTask() : XmppNotifierTask("yarvel:iq:notifycontentdownload") {}
    void notifyDownload(const buzz::Jid& game_server, const std::string& url, const std::string& id) {
        MakeQuery(buzz::STR_SET, game_server, {{"url", url}, {"id", id}});
    }

private:
    ContentInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
