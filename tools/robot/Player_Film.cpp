// The video of a goal.

#include <filesystem>

#include "game/ui/dialogs/StandInSheet.h"
#include "runtime/assets/Files.h"
#include "runtime/video/Film.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"
#include "tools/robot/measures/FilmNotes.h"

namespace robot {

// Takes the offer to save a goal's video, waits until it is made, plays and shares it, and returns
// the newest entry of the video folder. FilmGoal calls ReachOfferOfVideo first, and draws
// everything from just before the recording until the video can be played.
void Player::ReachOfferOfVideo() {
    ActUntil([] { return WindowName() == "MatchRecorder"; });
    hand.Wait(1);
}

std::string Player::FilmGoal() {
    constexpr float longestReplay = 60;   // s
    const auto tellFilms = [] { return rt::Files::List(rt::Folders::Videos()); };
    const size_t before = tellFilms().size();
    ReachOfferOfVideo();
    session.PictureOnce("offer");
    session.drawsAll = true;   // else there is nothing to film
    TapOrFail("Save", 2);
    session.PictureOnce("recording");
    const double began = session.Seconds();
    FilmNotes notes;
    // He goes step by step here instead of using ActUntil, so that the notes can watch after each
    // step. A recording that takes over 60 seconds fails the run.
    while (!CanPress("Play")) {
        hand.Step();
        notes.Watch();
        if (session.Seconds() > began + longestReplay) throw rt::Error("the video of the goal never came");
    }
    session.drawsAll = false;
    notes.Print();
    hand.Wait(1);
    session.PictureOnce("preview");
    TapOrFail("Play", 3);
    session.PictureOnce("playing");
    TapOrFail("Share");
    session.PictureOnce("shared");
    // Close waits until the sheet for sharing is gone.
    ActUntil([] { return !StandInSheet::Shown(); });
    TapOrFail("Close");
    session.PictureOnce("closed");
    if (!TapIfThere("OtherView")) TapOrFail("SwitchReplay");   // the replay goes on behind the result

    const auto films = tellFilms();
    // Must hold before the last entry is taken for the new video.
    Demand(films.size() == before + 1, "one goal, one video");
    const rt::Image first = rt::Films::Read(films.back())->Next().image;
    Demand(first.width < first.height, "a video is upright in any window");
    return films.back();
}

}   // namespace robot
