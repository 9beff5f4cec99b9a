#pragma once

#include <optional>
#include <string>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// A window that shows the save beside a copy of it, each on a card. A template may have only the first card.
class RecordsWindow : public Common::WindowBase {
public:
    static void Describe(rt::Fields<RecordsWindow>& saved);

protected:
    enum class Source { Save, CloudCopy, AutomaticCopy };

    /// A nation without a flag is mended on the way: in the save itself, or in the copy in memory.
    void FillCurrent(Source source);
    void FillBackup(Source source);
    void HideFlagsWithoutTheirPack();

    /// From here on the player reads that the game must close: the copy becomes the save with
    /// `AdoptConfirmed`, or when he closes the game himself. Who closes this window has thought better of it.
    void Confirm(Source copy) { confirmed = copy; }
    /// Ends the game too; or the player is told that it could not be done, and this window closes.
    void AdoptConfirmed();

    rt::Ref<rt::Button> closeBtn, confirmBtn;
    rt::Ref<StringID> desc, currentTitle, backupTitle;
    rt::Ref<ProfilePic> currentPic, backupPic;   // each stands directly on its card

private:
    struct Card;
    static void Fill(const Card& card, Source source);
    void Quitting() override {
        if (IsOpen()) AdoptConfirmed();
    }

    rt::Ref<rt::UiImage> currentNation, backupNation;
    rt::Ref<rt::UiText> currentName, currentLevel, currentStar, currentDate;
    rt::Ref<rt::UiText> backupName, backupLevel, backupStar, backupDate;
    std::optional<Source> confirmed;
};
