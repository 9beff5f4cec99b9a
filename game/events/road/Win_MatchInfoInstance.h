#pragma once

#include "game/events/EventScreen.h"
#include "game/events/ladder/UI_BadgePopup.h"
#include "game/events/road/UI_ChapterPicture.h"
#include "runtime/ui/ScrollView.h"

/// One chapter of the champion road, its parameter: the matches, the reward, and the way into the next match.
/// As it opens it hands out every reward of its kind that is still due.
class Win_MatchInfoInstance : public EventScreen {
public:
    static void Describe(rt::Fields<Win_MatchInfoInstance>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;
    void OnClose() override;

private:
    void AddRows();
    void RefreshInfos();
    void PlaceRoad();
    void RefreshRemain();
    void ShowReward();
    void StartMatch();
    rt::Routine StartMatchWhenIdle();
    void Restart();
    void CollectBonus();
    void CollectBadge(int id);

    rt::Ref<rt::Button> infoBtn, playBtn, videoPlayBtn, restartBtn;
    rt::Ref<StringID> subTitle, rule, timeText;
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::UiBox> sliderContent, rowTemplate;
    rt::Ref<rt::Slider> slider;   // the line from the first match to the last
    rt::Ref<rt::Object> bag;
    rt::Ref<rt::UiImage> reward;
    rt::Ref<UI_BadgePopup> badge;
    rt::Ref<UI_ChapterPicture> picture;

    std::vector<rt::Ref<rt::Object>> infos;   // a row for each match
    int seasonId = 0;
    float timer = 0;
    bool leadsToMatch = false;
    bool isStarting = false;
};
