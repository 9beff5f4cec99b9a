#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

void Player::OpenCloudWindow() {
    ReachMap();
    TapInTurn({"Settings", "Login"});
    TapIfThere("SignIn", 1.5f);   // only the first time
}

void Player::PlayAndRestore(int matches) {
    PlayCareer(matches);
    OpenCloudWindow();
    const auto career = [] { return std::pair(GameProgress::RawProgress(), GameProgress::Medal()); };
    const auto copied = career();
    TapInTurn({"Upload", "Yes"});
    session.PictureOnce("copied");
    TapInTurn({"Yes", "Close"});
    hand.PressBack();

    ActUntil([&] { return GameProgress::RawProgress() > copied.first; });
    OpenCloudWindow();
    TapInTurn({"Restore"});
    session.PictureOnce("restore");
    TapInTurn({"Yes"});
    const int startsBefore = session.Starts();
    TapInTurn({"Yes"});
    if (session.Starts() == startsBefore) throw rt::Error("the game must end after a restore");
    AwaitOtherCareer();
    if (career() != copied) throw rt::Error("the next start must have the copy's career");
    ReachPoster();
}

void Player::LoseAndRegain(int matches) {
    PlayCareer(matches);
    const int reached = GameProgress::RawProgress();
    if (const int first = PZ::ABTest::SaveUploadLevel(); reached < first)
        throw rt::Error(rt::Format("a career has its first copy after {0} wins", first - 1));
    session.SpoilSave();
    AwaitOtherCareer();
    if (GameProgress::RawProgress() != 1) throw rt::Error("without a save a new career must begin");
    ActUntil([] { return WindowName() == "AutoSaveFile"; });
    session.PictureOnce("welcome_back");
    TapInTurn({"Yes", "Yes"});
    const int startsBefore = session.Starts();
    TapInTurn({"Yes"});
    if (session.Starts() == startsBefore) throw rt::Error("the game must end after a restore");
    AwaitOtherCareer();
    if (GameProgress::RawProgress() != reached) throw rt::Error("the lost career must be back");
    ReachPoster();
}

}   // namespace robot
