#pragma once

#include <functional>
#include <set>
#include <string>

#include "controller/role.h"

struct ImageURLStruct;
namespace engine {
class Sprite;
}  // namespace engine
namespace buzz {
class Jid;
}

namespace roles {

// The players' pictures. A screen gets a sprite at once; the picture comes into it from a file, from a known address,
// or, once the server has been asked, through the view's own update. A player's id is the text of a JID.
class Pictures : private Role {
public:
    explicit Pictures(const Basics& basics);

    // It shows the default icon until there is a picture, which then is fitted into the icon's size.
    engine::Ref<engine::Sprite> getSpriteForId(const std::string& id);
    // The sprite lives until the download ends or is cancelled.
    void updateAvatarWithDownloadedImage(const std::string& url, engine::Ref<engine::Sprite> sprite);
    // The same from a file; null when there is none. `name` is the node of a JID.
    engine::Ref<engine::Sprite> getAvatarImageFromCacheWithName(const std::string& name);

    void getImageURLForID(const std::string& id);  // asks the server
    // Tells every open view that may show the player.
    void spreadPicture(const std::string& id, const std::string& url);

    // These fetch a Facebook picture ahead of time.
    void getPlayerAvatarImageForId(const buzz::Jid& jid);
    void addToFacebookAvatarImageQueue(const std::string& id);

    static std::string getFacebookURLForID(const std::string& id);  // 70 pixels; "fb_12@domain" counts as "12"
    static std::string getFBURLFor(const std::string& facebookId);  // 100 pixels
    static std::string getFbImageLinkForMainPlayer();               // "" without a Facebook account

    // Marks the picture of a player who has left as stale. Its file stays for the result.
    void removePlayerAvatarImageForFbId(const std::string& id);

private:
    void findFace(const std::string& id, const engine::Ref<engine::Sprite>& sprite);
    // A file that is no picture is removed, or nobody would look for a better one.
    void openFace(const std::string& file, engine::Ref<engine::Sprite> sprite, std::function<void()> whenNone);
    // Asks the server, unless there is a file: bots' and guests' pictures are on their cards, others have an address.
    void retriveYarvelPlayerAvatarImageForId(const std::string& id);
    void onGetImageURLSuccess(const ImageURLStruct& answer);
    std::string knownPictureUrl(const std::string& id) const;
    void rememberPictureUrl(const std::string& id, const std::string& url);

    void forgetStrangers();

    // Players by the nodes of their JIDs, as below. A card may come without a picture, and whoever hears of a card asks
    // for the picture again. So a card is asked for once, until the player leaves the table or the login ends.
    std::set<std::string> cardsAskedFor_;
    // Players whose card has been asked for since the last table was let go. With the next table go the pictures of the
    // strangers among them.
    std::set<std::string> facesOfTable_;
    engine::PictureOpener files_;
};

}  // namespace roles
