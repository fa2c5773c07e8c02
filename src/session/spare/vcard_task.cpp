#include "session/spare/vcard_task.h"

#include "xmpp/spare/constants.h"

namespace buzz {

XmppResult VCardTask::SendGet(const Jid& player) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakePacket(STR_GET, player.BareJid()).AddElement(QN_VCARD);
    is_upload_ = false;
    return RESULT_OK;
}

XmppResult VCardTask::SendSet(const VCardInfoStrt& card) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    XmlElement& vcard = MakePacket(STR_SET, JID_EMPTY).AddElement(QN_VCARD);
    if (!card.nickname.empty()) vcard.AddElement(QN_VCARD_NICKNAME, card.nickname);
    is_upload_ = true;
    return RESULT_OK;
}

void VCardTask::DeliverRecord(bool ok, const XmlElement&) {
    if (ok && is_upload_) SignalVCardSet();
}

}  // namespace buzz
