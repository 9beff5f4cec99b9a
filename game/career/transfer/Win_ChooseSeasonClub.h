#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/career/transfer/ClubOffer.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"

class UI_ClubSlice;
class UI_Crest;
class UI_VideoOffer;

/// The player picks the club of the coming season, or follows the call of his nation. Open it with the
/// career's progress. There is no way out but a signature; what videos have bought outlasts a restart.
class Win_ChooseSeasonClub : public Common::WindowBase {
public:
    struct Choice {
        int clubIndex = 0;             // `EnumIndex`; 0 for the nation
        std::string localizedClubId;   // of a first club that was offered by the player's home
        bool isReturn = false, isStay = false;
    };

    static void Describe(rt::Fields<Win_ChooseSeasonClub>& saved);
    /// Reports a step of a new player's transfer.
    static void AddNewbieTransferLog(std::string_view step);

    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

    /// The club is stored as the season's by then.
    rt::Callbacks<Choice> OnClubConfirmed;

private:
    /// What videos buy, from season 2 on.
    enum class Plan { None, Legend, Refresh, LegendThenAdd, Add };

    void ShowNation();
    void ShowOffer();
    void InitClub(bool refresh, bool add);
    void ShowSlots();
    void OrderList();
    void ScrollToTop();
    void FitList();
    void ShowLocks();
    void Listen(UI_ClubSlice& item);
    void LetChoose();
    void SelectFirst();
    void RefreshButtons();
    UI_VideoOffer* OpenOffer() const;
    bool HasLegend() const { return plan == Plan::Legend || plan == Plan::LegendThenAdd; }
    std::vector<UI_ClubSlice*> LockedItems() const;

    void OnUnlocked(bool byTicket);
    void OnRefreshed(bool byTicket);
    void OnAdded(bool byTicket);

    // Win_ChooseSeasonClub_Confirm.cpp
    bool AwaitsShirtInSight() const;
    bool BringChosenIntoSight();
    void ConfirmClub();
    /// Gives the type for the report.
    int Sign();
    void ReportOffers() const;
    int ShowTypeOf(int slot) const;

    rt::Ref<StringID> Title, seasonText;
    rt::Ref<rt::Button> chooseBtn;
    rt::Ref<UI_VideoOffer> videoBtn, refreshBtn, addBtn;
    rt::Ref<rt::Object> hint;
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::ToggleGroup> content;
    rt::Ref<UI_ClubSlice> clubOrigin, returnClubToggle, stayClubToggle;
    rt::Ref<rt::UiGraphic> Nation;
    rt::Ref<rt::UiRawImage> nationUniform;
    rt::Ref<UI_Crest> nationFlag;
    rt::Ref<rt::UiText> nationName;
    int targetsLevel = 0;
    bool awaitsNationsShirt = false;

    const PZ::GameData::Season* season = nullptr;
    std::optional<ClubOffer> offer;   // none for the nation
    Plan plan = Plan::None;
    float cutOff = 0;                                // of the list's height
    rt::Tween wayBack;                               // to the chosen club
    std::vector<rt::Ref<UI_ClubSlice>> clubToggle;   // by slot; there may be more than slots
};
