#pragma once

#include "game/gamedata/looks/ProfilePicInfo.h"
#include "runtime/ui/UiImage.h"

namespace Srv {
class ProfilePicInfo;
}

/// Shows a player's portrait on a raw image: its own, or the first one below it. What was there stays until
/// the new picture comes, and an image without any picture is not drawn.
class ProfilePic : public rt::Component {
public:
    static void Describe(rt::Fields<ProfilePic>& saved);

    /// Whom the server describes, else whom `picInfo` does, else the hero: of the career (`instance` 0) or of
    /// the champion road. `forceDefault`: as himself, also while he plays as a collected player.
    void Refresh(const Srv::ProfilePicInfo* srvinfo = nullptr, bool forceDefault = false,
                 const ProfilePicInfo* picInfo = nullptr, int instance = 0);
    void SetImage(std::shared_ptr<rt::Texture> texture);

private:
    void Created() override;
    rt::UiRawImage* Image();

    rt::Ref<rt::UiRawImage> rawImage;
    rt::Ref<rt::Object> placeholder;   // shows while there is no picture; may be none
    bool wholePic = false;
    int requests = 0;   // a row of a list is used again: only the answer to the latest counts
};
