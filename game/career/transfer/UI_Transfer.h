#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/career/transfer/Win_ChooseSeasonClub.h"
#include "runtime/scene/Component.h"

struct ChooseClubNumberParam;
namespace rt {
class Canvas;
}

/// Leads from one season into the next: club, shirt number, then a cutscene, or the name of a hero who has
/// none. It lies in the career map's scene; the map starts it and waits for `OnTransferOver`. In the other
/// style it has a scene of its own, starts by itself and ends in the main menu.
///
/// Each step is in the save when the next begins, and `LocalDataBase::NeedPickNumber` tells where to go on.
class UI_Transfer : public rt::Component {
public:
    /// How the player comes to the season's club. The numbers are those of `NeedPickNumber`.
    enum class Move : int { Nation = 1, NewClub, Stay, Return };

    static void Describe(rt::Fields<UI_Transfer>& saved);

    void ShowChooseSeasonClub();
    void OnChooseClub(const Win_ChooseSeasonClub::Choice& choice);
    /// After a restart.
    void ResumePickNumber(int pending);
    void ClubPickNumber(int sceneId, Move move);
    void NationPickNumber(int sceneId);

    /// `instance`: the hero of the champion road.
    void TimelineEnterName(bool instance);
    void InstanceEnterName() { TimelineEnterName(true); }

    /// Comes also when a window or a cutscene is missing.
    std::function<void()> OnTransferOver;

private:
    void Start() override;
    void Disabled() override;
    void OnElectedToNationTeam(const Win_ChooseSeasonClub::Choice& choice);
    void AskNumber(Move move, const ChooseClubNumberParam& param, rt::Delegate<int> chosen);
    void CloseNumberWindow();
    void Finish();

    // UI_Transfer_Cutscenes.cpp
    void TransferPlayerTimeLine(Move move, bool juggling);
    void TransferPlayerTimelineLoaded(const std::string& stadium);
    void OnChoooseNationalityLoaded(const std::string& stadium);   // sic
    void EnterName();
    void OnNameEntered();
    void EndCutscene();

    rt::Ref<rt::Canvas> map;   // would cover a cutscene
    bool standsAlone = false;
    rt::Ref<Common::WindowBase> numberWindow;
    bool Instance = false;
};
