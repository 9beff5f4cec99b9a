#pragma once

#include "game/events/camp/CampSides.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

class ProfilePic;
namespace rt {
class ScrollView;
}

/// The camp matches of this challenge: who has won each past day, then today's pair and tomorrow's.
class Win_PKMatchResult : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PKMatchResult>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Object& InitResult(int day, const CampSides& sides);
    void AddPastDay(int day, bool hasBWon, int total);

    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::UiBox> rowTemplate;   // the first row; its height is that of all
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::Object> loading;
    rt::Ref<ProfilePic> hero;
    float listHeight = 0;
};
