#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// Sells the subscription, and knows what it grants: no adverts, looks of its own, and tickets.
class Win_Subscription : public Common::WindowBase {
public:
    static constexpr const char* productId = "subscription_weekly";

    static void Describe(rt::Fields<Win_Subscription>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    /// Nothing for who has it already.
    static void OnSubscription(bool firstDay);
    static void CheckVIPItems();
    /// Three for each whole day since the last ones.
    static void GetDailyTickets(bool firstDay);

    bool Closed = false;

private:
    void FitLanguage();
    void Subscribe();

    rt::Ref<rt::Button> closeBtn, subBtn, privacyBtn, privacyBtn1;
    rt::Ref<rt::Object> loading;
    rt::Ref<StringID> price, description;
    rt::Ref<rt::UiText> terms;
    rt::Ref<rt::Object> list, list1;   // what it brings; the second with a free trial
    std::vector<rt::Ref<StringID>> item1;
};
