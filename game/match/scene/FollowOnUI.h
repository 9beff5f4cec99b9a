#pragma once

#include "game/avatar/PlayerBoneHolder.h"

/// Keeps its object, a part of the screen's UI, over a place of the running match.
class FollowOnUI : public rt::Component {
public:
    // The last of these that is set counts.
    rt::Vec3 targetPos;
    rt::Ref<rt::Object> target;
    rt::Ref<Common::PlayerBoneHolder> headTarget;

private:
    void LateUpdate() override;
};
