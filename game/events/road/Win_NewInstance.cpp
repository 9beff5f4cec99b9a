/*
 * Announces that the champion road has begun or, with the parameter false, that it has ended. The
 * button leads on to the chapter list in the first case and just closes the window in the second.
 */
#include "game/events/road/Win_NewInstance.h"

#include "game/events/road/Win_ChapterInfoInstance.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"

void Win_NewInstance::Describe(rt::Fields<Win_NewInstance>& saved) {
    saved.Inherit<EventScreen>();
    saved("playBtn", &Win_NewInstance::playBtn);
    saved("title", &Win_NewInstance::title);
    saved("desc", &Win_NewInstance::desc);
}

void Win_NewInstance::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    // Opened without a bool, the window announces the start.
    const bool start = TryParameterAs<bool>(parameter).value_or(true);
    playBtn->Clicked.Add(this, [this, start] {
        start ? GiveWayTo(Win_ChapterInfoInstance::IdOfLayout()) : closeBtn->Click();
    });
    if (!start) playBtn->Owner().GetBelow<StringID>(true)->SetString("ok");
    title->SetString(start ? "champion_road" : "event_title_end");
    desc->SetString(start ? "champion_road_chapter_desc" : "championroad_event_end");
    // Runs for both announcements, and stores the progress at the time of opening.
    EasySave::SetInt(saveKey::championRoadUnlockedLevel, GameProgress::Progress());
}
