#include "session/vcard_request.h"

#include <algorithm>
#include <utility>

#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "talk/base64.h"

namespace buzz {

namespace {

constexpr std::string_view kPictureExtensions[] = {".png", ".jpg"};

// Returns whether a picture may be saved under this name. The name contains external data, so it must not lead to
// another folder or to one of the game's own files.
bool IsSafePictureName(std::string_view name) {
    return !name.starts_with('.') && name.find('/') == std::string_view::npos && !quobi::isReservedFileName(name);
}

bool IsValidExtension(std::string_view type) {
    return std::all_of(type.begin(), type.end(), [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
    });
}

std::string MakePictureName(const std::string& player) {
    for (const std::string_view type : kPictureExtensions) {
        if (player.find(type) != std::string::npos) return player;
    }
    return player + ".jpg";
}

std::string MakeOwnPictureName(std::string user, const std::string& type) {
    for (const std::string_view old_type : kPictureExtensions) {
        const std::size_t at = user.find(old_type);
        if (at == std::string::npos) continue;
        user.erase(at, old_type.size());
        break;
    }
    return user + "." + type;
}

// Saves the picture, which is Base64 text, and adds the file's name to the card's path. If the picture cannot be saved,
// the existing file and the card do not change.
void SavePicture(VCardInfoStrt& card, const std::string& name, const std::string& picture) {
    const std::optional<std::string> decoded = talk_base::Base64Decode(picture);
    const bool usable = IsSafePictureName(name) && decoded && !decoded->empty();
    if (usable && quobi::replaceFile(card.avatar_path + name, *decoded)) {
        card.avatar_path += name;
    } else {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GetVcardInfoTask", "Could not keep the picture %s",
                                            name.c_str());
    }
}

}  // namespace

XmppResult GetVcardInfoTask::SendGetVcard(VCardInfoStrt card, const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    XmlElement& query = MakeQuery(STR_GET, to);
    if (!card.domain.empty()) query.AddElement("domain", card.domain);
    query.AddElement("fb_id", card.fb_id);
    // The reply may contain a large picture, which takes minutes on a slow connection. A time-out would end the login.
    set_timeout_seconds(0);
    card_ = std::move(card);
    is_upload_instead_of_download_ = false;
    return RESULT_OK;
}

XmppResult GetVcardInfoTask::SendSetVcard(VCardInfoStrt card, const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    XmlElement& vcard = MakeQuery(STR_SET, to, {{"fb_id", card.fb_id}}).AddElement("vcard");
    XmlElement& photo = vcard.AddElement("PHOTO");
    photo.AddElement("TYPE", "png");
    photo.AddElement("BINVAL", card.raw_picture.empty() ? card.photo : talk_base::Base64Encode(card.raw_picture));
    if (!card.nickname.empty()) vcard.AddElement("NICKNAME", card.nickname);
    card_ = std::move(card);
    is_upload_instead_of_download_ = true;
    return RESULT_OK;
}

VCardInfoStrt GetVcardInfoTask::ExtractFromPacket(bool, const XmlElement& iq) {
    VCardInfoStrt card = card_;
    const XmlElement& query = QueryElement(iq);
    if (is_upload_instead_of_download_) {
        const XmlElement& photo = ChildNamed(ChildNamed(query, "vcard"), "PHOTO");
        const std::string& picture = photo.TextNamed("BINVAL");
        const std::string& type = photo.TextNamed("TYPE");
        const std::string user = Jid(iq.Attr(QN_TO)).node();
        if (!picture.empty() && IsValidExtension(type)) {
            SavePicture(card, MakeOwnPictureName(user, type), picture);
        }
    } else {
        card.nickname = TextNamed(query, "NICKNAME", card.nickname);
        const std::string& picture = query.TextNamed("vcard");
        if (!picture.empty()) SavePicture(card, MakePictureName(card.fb_id), picture);
    }
    return card;
}

}  // namespace buzz
