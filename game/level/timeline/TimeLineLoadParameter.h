#pragma once

#include "runtime/motion/Director.h"

/// How one cutscene is loaded and played. The loader keeps the caller's own object while it is current.
struct TimeLineLoadParameter {
    bool enableLod = true;
    bool enablePlaneShadow = true;
    bool canSKip = true;   // sic
    float skipTime = 1;    // game seconds before a tap may end it
    bool AutoUnLoad = true;
    rt::Director::Wrap DirectorWrapMode = rt::Director::Wrap::Hold;
    bool AutoUnLoadPrevious = true;   // stopped cutscenes go just before this one starts
    bool EnableHeroHeight = false;    // else he is as tall as everybody

    // -1: as in the next match
    int MyTeamAvatarId = -1;
    int OppTeamAvatarId = -1;
    int CoatNumber = -1;   // the hero's

    bool useMatchCompression = false;
    bool zFlip = false;          // on the other side of the pitch, or its second half; the stop sets it back
    rt::Vec3 anchorS, anchorE;   // where a flipped celebration starts and ends

    bool ForceTeamAvatarBind = false;   // dresses its own figures instead of taking those of the match
    // In a duel: which side's figure is our hero
    bool Team1LocalHero = true;
    bool Team2LocalHero = false;
};
