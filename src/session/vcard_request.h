#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

// Players' cards, with name and picture. The task works on a copy of the card, on the XMPP thread, and hands it to the
// main thread.

// A player's card: what is asked or stored, and then also what the server answers.
struct VCardInfoStrt {
    std::string avatar_path;  // the folder for the picture, with a "/" at its end; once there is one, its file
    std::string raw_picture;  // to store; goes before `photo`
    std::string photo;        // to store, as Base64
    std::string nickname;
    std::string fb_id;   // whose card it is
    std::string domain;  // where that player lives, if not here
};

namespace buzz {

// Reads or stores a card. The picture that comes with the answer is written to its file on the XMPP thread, before the
// callback gets the record.
class GetVcardInfoTask : public XmppNotifierTask<VCardInfoStrt> {
public:
    GetVcardInfoTask() : XmppNotifierTask("quobi:game:vcards") {}
    // RESULT_BAD_STATE once the task has started.
    XmppResult SendGetVcard(VCardInfoStrt card, const Jid& to);
    XmppResult SendSetVcard(VCardInfoStrt card, const Jid& to);

private:
    VCardInfoStrt ExtractFromPacket(bool ok, const XmlElement& iq) override;

    VCardInfoStrt card_;
    bool stores_ = false;
};

}  // namespace buzz
