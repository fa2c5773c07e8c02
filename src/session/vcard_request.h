#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

// Requests for the cards (vCards) of players, which contain a name and a picture. The task works on its own copy of the
// card on the XMPP thread, and passes this copy to the main thread.

// A player's card. Contains the data of the request, and later also the data of the reply.
struct VCardInfoStrt {
    // The folder for the picture, ending with "/". After the picture has been saved, the path of its file.
    std::string avatar_path;
    std::string raw_picture;  // the picture to upload, as binary data; if it is empty, `photo` is uploaded
    std::string photo;        // the picture to upload, as Base64
    std::string nickname;
    std::string fb_id;   // id of the player who owns the card
    std::string domain;  // domain of the player's account; may be empty
};

namespace buzz {

// Requests or uploads a card. The picture in the reply is saved to a file on the XMPP thread, before the callback
// receives the card.
class GetVcardInfoTask : public XmppNotifierTask<VCardInfoStrt> {
public:
    GetVcardInfoTask() : XmppNotifierTask("quobi:game:vcards") {}
    // These functions return RESULT_BAD_STATE if the task has already started.
    XmppResult SendGetVcard(VCardInfoStrt card, const Jid& to);
    XmppResult SendSetVcard(VCardInfoStrt card, const Jid& to);

private:
    VCardInfoStrt ExtractFromPacket(bool ok, const XmlElement& iq) override;

    VCardInfoStrt card_;
    bool is_upload_instead_of_download_ = false;
};

}  // namespace buzz
