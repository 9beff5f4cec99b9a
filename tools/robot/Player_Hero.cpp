// He chooses his hero, and goes to the locker room once.

#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/GameProgress.h"
#include "runtime/draw/Camera.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

// Handles the two scenes that concern the hero's looks: the choice of a nation and a man, and the
// locker room. LookAfterHero picks the step by the scene and tells whether it did something;
// hasDressed keeps him from going to the locker a second time.
void Player::ChooseHero() {
    if (rt::Object::FindInScenes("SelectRole/SelectRoleSimple1")) {
        TapAnotherOf("SelectRole/SelectRoleSimple1/Panel/List");
        session.PictureOnce("nation");
        TapIfThere("Confirm", 0.1f);
    } else if (rt::Object::FindInScenes("SelectRole/Tip")) {
        session.PictureOnce("candidates");
        if (chance.Int(0, 2)) TapIfThere("Others", 1.5f);
        const rt::Object* man =
            rt::Object::FindInScenes(rt::Format("moveObject/AllRoles/{0}", chance.Int(1, 6)));
        // The man is a figure in the scene and not a button, so the tap is aimed at a point 1.4
        // above his position, turned into pixels of the screen.
        const rt::Vec3 chest =
            rt::Camera::Main()->WorldToPixels(man->Place().Position() + rt::Vec3{0, 1.4f, 0});
        hand.Tap({chest.x, chest.y});
        ++taps;
    }
}

void Player::ChangeHair() {
    TapAnotherOf("Locker/Floor/Items");
    session.PictureOnce("new_hair");
    TapIfThere("Close", 0.1f);
}

// Holds on a career poster after the first scene while he has not been to the locker and the way
// there exists.
bool Player::WantsToDress() const {
    return !hasDressed && WindowName().starts_with("MatchInfo") && GameProgress::RawProgress() > firstScene &&
           !PZ::CurrentMode().DailyChallenge && rt::Object::FindInScenes("Tour/Edges/Hero/Locker");
}

bool Player::LookAfterHero() {
    const std::string scenes = SceneNames();
    // The scenes go before the button: once inside, he must finish there even though hasDressed is
    // already set.
    if (scenes.find("SelectRole") != std::string::npos)
        ChooseHero();
    else if (scenes.find("locker_room") != std::string::npos)
        ChangeHair();
    else if (!hasDressed && TapIfThere("Locker", 0.5f))
        hasDressed = true;
    else
        return false;
    return true;
}

}   // namespace robot
