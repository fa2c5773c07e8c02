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

// Loads the pictures of players. A screen gets a sprite with the default icon at once. The picture replaces the icon
// when it has been loaded from a file or a known URL. If the server must first be asked for the URL, the open views are
// updated when the URL arrives. The id of a player is the text of their JID.
class PlayerPictures : private Role {
public:
    explicit PlayerPictures(const CommonRoles& commonRoles);

    // Returns a sprite that shows the default icon until the picture is loaded. The picture is scaled to the icon's
    // size.
    engine::Ref<engine::Sprite> getSpriteForId(const std::string& id);
    // Downloads the picture and shows it in the sprite. Keeps the sprite alive until the download ends or is cancelled.
    void updateAvatarWithDownloadedImage(const std::string& url, engine::Ref<engine::Sprite> sprite);
    // Returns a sprite with the player's cached picture, or null if there is no file. `name` is the node of the JID.
    engine::Ref<engine::Sprite> getAvatarImageFromCacheWithName(const std::string& name);

    void getImageURLForID(const std::string& id);  // requests the URL from the server
    // Updates the player's picture in the running scene, and in some of the open panels and banners.
    void updatePictureInViews(const std::string& playerId, const std::string& url);

    // These download a Facebook picture to the cache, before a view needs it.
    void getPlayerAvatarImageForId(const buzz::Jid& jid);
    void addToFacebookAvatarImageQueue(const std::string& id);

    // Returns the URL of a picture that is 70 pixels wide. For the account "12", `id` is "12" or "fb_12@domain".
    static std::string getFacebookURLForID(const std::string& id);
    static std::string getFBURLFor(const std::string& facebookId);  // 100 pixels wide
    static std::string getFbImageLinkForMainPlayer();               // "" if no Facebook account is saved

    // Called when a player has left. Their vCard can then be requested again. Keeps the picture's file, because the
    // result screen shows it. `id` is the node of the JID.
    void removePlayerAvatarImageForFbId(const std::string& id);

private:
    void loadPlayerPicture(const std::string& id, const engine::Ref<engine::Sprite>& sprite);
    // Shows the picture from the file. If the file is not a valid picture, deletes it and calls `onInvalidFile`, which
    // can load the picture from another source.
    void openPictureFile(const std::string& file, engine::Ref<engine::Sprite> sprite,
                         std::function<void()> onInvalidFile);
    // Requests the picture from the server if necessary. The picture of a bot or a guest is part of their vCard. For
    // other players, the server returns a URL.
    void retriveYarvelPlayerAvatarImageForId(const std::string& id);
    void onGetImageURLSuccess(const ImageURLStruct& answer);
    std::string knownPictureUrl(const std::string& playerId) const;
    void savePictureUrl(const std::string& playerId, const std::string& url);

    void deletePicturesOfNonFriends();

    // Players whose vCard has been requested, by the node of their JID. A vCard is requested again only after its
    // player or the local player has left the table, or after a logout. Without this limit, a vCard without a picture
    // would be requested forever, because each vCard that arrives makes the views ask for the picture again.
    std::set<std::string> requestedVcards_;
    // Players whose vCard has been requested since the previous table was left. When the current table is left, their
    // pictures are deleted, except the local player's own picture and those of friends.
    std::set<std::string> vcardsRequestedAtTable_;
    engine::PictureLoader pictureLoader_;
};

}  // namespace roles
