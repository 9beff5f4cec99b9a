#pragma once

#include "game/events/EventScreen.h"
#include "runtime/ui/ScrollView.h"

/// The chapters of the champion road. Its parameter, if any, is the `rt::Delegate<>` that runs after it.
///
/// One template has a single list, the other one a tab for today's offer beside it.
class Win_ChapterInfoInstance : public EventScreen {
public:
    static void Describe(rt::Fields<Win_ChapterInfoInstance>& saved);
    static std::string IdOfLayout();
    static void CloseBothLayouts();

    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;
    /// Builds the rows anew: a chapter may have been finished, and the next one opened.
    void Refresh();

private:
    /// None, and a log line, for a chapter that the tables cannot show.
    rt::Object* AddRow(const rt::Object& look, rt::UiBox& list, int season);
    void AddBegunRows(rt::UiBox& list, const std::vector<int>& today);
    void AddOfferRow(int place, int season);
    void ShowUnlocked(rt::Object& row, int season, bool unlocked) const;
    void AddMainRows();
    void ShowTab(bool rotation);
    void RefreshTime() const;
    void OpenChapter(int season);

    rt::Ref<rt::Button> infoBtn;
    rt::Ref<rt::Object> mainTemplate, templateRotation;
    rt::Ref<rt::ScrollView> scrollRect, scrollRectRotation;
    rt::Ref<rt::Button> tab, tabRotation;   // only with tabs
    rt::Ref<StringID> rotationTime;

    int layout = 0;
    float timer = 0;
};
