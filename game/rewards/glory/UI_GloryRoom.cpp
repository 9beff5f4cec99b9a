/*
 * Fills the glory room's three tabs with copies of templates: shelves of trophies, shelves of
 * challenge badges and rows of achievements. `Start` wires the buttons, initialises the tabs,
 * fills them once and, a frame later, lets them scroll to what is new. Honours are registered with
 * their tab through `AddMarker`, whose key must match the one stored when the honour was granted.
 * A click on a badge or an unlocked medal leads to `ShowDetail`, which enlarges a copy of the
 * picture. `canvasGroup->isInteractable` keeps the back key from acting again while the room is
 * being left.
 */
#include "game/rewards/glory/UI_GloryRoom.h"

#include <ranges>

#include "game/avatar/catalogue/AvatarSave.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/career/entries/MapFeatures.h"
#include "game/foundation/Colors.h"
#include "game/foundation/Const.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/glory/HonourTab.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Renderer.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiImage.h"

namespace {

constexpr size_t trophiesInALine = 5, badgesInALine = 3;
constexpr float shelfWidth = 1098;

// The path is relative to the copied row and must exist in its template, with a `T` on it. The
// assertion catches a missing child, so whoever renames one in a template must change its path
// here.
template <class T>
T& PartOf(const rt::Object& row, std::string_view path) {
    rt::Object* part = row.Find(path);
    RT_ASSERT(part);
    if constexpr (std::is_same_v<T, rt::Object>)
        return *part;
    else
        return *part->Get<T>();
}

// Null when the atlas or the sprite is missing; callers use that to pick a fallback picture or to
// disable the image.
std::shared_ptr<rt::Sprite> HonourSprite(const char* atlas, const std::string& name) {
    const auto sprites = Common::ResourcesManager::Instance().GetSpriteAtlas(atlas, false);
    return sprites ? sprites->Find(name) : nullptr;
}

/// What one of several on a long shelf takes of it.
void AskForWidth(const rt::Object& shelf, float width) {
    shelf.Get<rt::LayoutItem>()->preferred.x = width;
}

/// One more board below those of a shelf; things stand in what it returns.
rt::Object& AddBoard(rt::Object& shelf) {
    // `Origin` stays in the shelf as the pattern for further boards, so things belong in the
    // returned `Line` and not in `Origin`.
    rt::Object& board = PartOf<rt::Object>(shelf, "Origin").Copy(shelf);
    board.SetActive(true);
    return PartOf<rt::Object>(board, "Line");
}

void ShowWritten(const rt::Object& row, std::string_view path, const std::string& text) {
    ui::SetWritten(PartOf<rt::UiText>(row, path), text);
}

}   // namespace

void UI_GloryRoom::Describe(rt::Fields<UI_GloryRoom>& saved) {
    saved("canvasGroup", &UI_GloryRoom::canvasGroup);
    saved("closeBtn", &UI_GloryRoom::closeBtn);
    saved("confirmBtn", &UI_GloryRoom::confirmBtn);
    saved("toggleSeason", &UI_GloryRoom::toggleSeason);
    saved("toggleSpecial", &UI_GloryRoom::toggleSpecial);
    saved("toggleAchievement", &UI_GloryRoom::toggleAchievement);
    saved("trophyGloryGo", &UI_GloryRoom::trophyGloryGo);
    saved("trophy", &UI_GloryRoom::trophy);
    saved("specialGloryGo", &UI_GloryRoom::specialGloryGo);
    saved("badge", &UI_GloryRoom::badge);
    saved("achievementGloryGo", &UI_GloryRoom::achievementGloryGo);
    saved("noTrophies", &UI_GloryRoom::noTrophies);
    saved("detail", &UI_GloryRoom::detail);
    saved("detailImage", &UI_GloryRoom::detailImage);
}

void UI_GloryRoom::Start() {
    closeBtn->Clicked.Add(this, &UI_GloryRoom::OnExit);
    confirmBtn->Clicked.Add(this, &UI_GloryRoom::HideDetail);
    (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());   // the room opens all the same
    for (HonourTab* tab : {toggleSeason.Get(), toggleSpecial.Get(), toggleAchievement.Get()}) tab->Init();
    InitTrophies();
    InitBadges();
    InitAchievement();

    const auto logChoice = [this](HonourTab& tab, std::function<void()> log) {
        // `Changed` also fires when a tab is turned off, so only `isOn` is logged. `log` is
        // captured by value because the listener outlives this call.
        tab.Toggle().Changed.Add({this, [log](bool isOn) { isOn ? log() : void(); }});
    };
    logChoice(*toggleSeason, [] { EventLog::LogEvent("toggle_season_clicked"); });
    logChoice(*toggleSpecial, [] { EventLog::LogEvent("toggle_special_clicked"); });
    logChoice(*toggleAchievement,
              [] { EventLog::LogEvent("toggle_achievement_clicked", "progress", GameProgress::Progress()); });
    StartCoroutine(DelayLocateNotification());
}

rt::Routine UI_GloryRoom::DelayLocateNotification() {
    // The new rows have no final places until the layout has run, and `LocateNotification`
    // measures where the dots are.
    co_await rt::NextFrame();
    for (HonourTab* tab : {toggleSeason.Get(), toggleSpecial.Get(), toggleAchievement.Get()})
        tab->LocateNotification();
    // Trophy dots go after the delay whether or not they were scrolled into view; the other two
    // tabs wait until theirs are seen.
    toggleSeason->ClearRedDots();
}

void UI_GloryRoom::Update() {
    // The test of `isInteractable` comes first, so the back key is not taken once `OnExit` has
    // run. An open detail closes before the room does.
    if (canvasGroup->isInteractable && rt::Input::TakeBack()) detail->IsActive() ? HideDetail() : OnExit();
}

void UI_GloryRoom::OnExit() {
    canvasGroup->isInteractable = false;
    SoundEffect::Instance().Play(SoundID::cancel);
    SceneHelper::SwitchToMainMenu();
    // The profile, from which the player came
    if (Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow())
        window->Owner().SetActive(true);
}

// --- Trophies

void UI_GloryRoom::InitTrophies() {
    const std::vector<TrophyShelves::Shelf> shelves = TrophyShelves::Collect();
    noTrophies->SetActive(shelves.empty());
    for (const TrophyShelves::Shelf& trophies : shelves) {
        const TrophyType& kind = trophies.front().kind;
        rt::Object& shelf = toggleSeason->AddRow(*trophyGloryGo);
        shelf.SetName(rt::ToText(kind.Priority));
        if (trophies.front().IsPrize())
            PartOf<StringID>(shelf, "Image/title").SetString(kind.Title);
        else
            ShowWritten(shelf, "Image/title", PZ::GameData::GetString(kind.Title));
        PartOf<rt::UiText>(shelf, "Image/count").SetText(rt::Format("×{0}", trophies.size()));

        // A trophy gets a third of the shelf's width while there are up to 3, and at least a fifth
        // beyond that: 2 trophies get 366 each and ask for 732, 4 get 274.5, and 7 get 219.6 on
        // two boards. The width asked for covers at most one full line.
        const float width = shelfWidth / std::clamp<size_t>(trophies.size(), 3, trophiesInALine);
        AskForWidth(shelf, width * std::min(trophies.size(), trophiesInALine));
        rt::Object* line = nullptr;
        for (size_t place = 0; place < trophies.size(); ++place) {
            if (place % trophiesInALine == 0) line = &AddBoard(shelf);
            RefreshTrophy(trophies[place], *line, width);
        }
    }
}

void UI_GloryRoom::RefreshTrophy(const TrophyShelves::Trophy& won, rt::Object& line, float width) {
    rt::Object& stand = trophy->Copy(line);
    stand.SetActive(true);
    rt::UiBox::Of(stand).SetWidth(width);
    const char* atlas = PZ::Const::SpriteAtlasLevelTour;
    // The `_lt` sprite decides for the pair: if the competition has none, icon and shadow both
    // fall back to the plain picture and so match.
    const std::string picture = HonourSprite(atlas, won.picture + "_lt") ? won.picture : won.plainPicture;
    auto& icon = PartOf<rt::UiImage>(stand, "drop_anchor/icon");
    icon.SetSprite(HonourSprite(atlas, picture + "_lt"));
    icon.isGrey = won.isSecondPlace;
    PartOf<rt::UiImage>(stand, "drop_anchor/shadow").SetSprite(HonourSprite(atlas, picture + "_shadow"));

    PartOf<rt::Object>(stand, "time/team").SetActive(!won.team.empty());
    if (!won.team.empty()) ShowWritten(stand, "time/team", PZ::GameData::GetString(won.team));
    PartOf<StringID>(stand, "time/season").SetString("season_n", {won.season});
    // The key is the season followed by the match type, so season 3 and type 12 give 312. It must
    // equal what was stored at granting, or the dot does not show.
    toggleSeason->AddMarker(rt::Format("{0}{1}", won.season, won.matchType),
                            PartOf<rt::Object>(stand, "drop_anchor/icon/notification"));
}

void UI_GloryRoom::RefreshSuit(rt::Object& suitIns, int avatarId, int number) {
    auto& shirt = PartOf<rt::Renderer>(suitIns, "drop_anchor/icon/suit/suit");
    auto& base = PartOf<rt::Renderer>(suitIns, "drop_anchor/icon/suit/base");
    // Zero means that no number was given, and the player's saved coat number stands in.
    if (number == 0) number = AvatarSave::GetAvatarID(Srv::coat_number, false);
    TeamAvatarHelper::ApplyClubUniform(shirt, avatarId, number, "", false);
    const bool isBright =
        Common::Util::IsBrightColor(TeamAvatarHelper::GetTeamCoatShortColor(avatarId).first);
    base.block.SetColor("_Color", rt::Color::Hex(isBright ? 0x464547 : 0xE6E6E6));
    base.Owner().SetActive(false);
    PartOf<rt::Object>(suitIns, "shadow").SetActive(false);
    shirt.Owner().Place().SetLocalScale({1, 1, 1});
}

// --- Badges

void UI_GloryRoom::InitBadges() {
    const std::vector<Badge> badges = GetBadges();
    // The tab needs both a badge and the loaded `gloryroom` assets; failing either, it is hidden
    // and no shelf is built.
    const bool hasTab = !badges.empty() && RemoteAssetLoaderCommon::IsAssetsLoaded("gloryroom");
    ui::Show(toggleSpecial, hasTab);
    if (!hasTab) return;
    for (const ChallengeEvent& challenge : InitChallengeEvent() | std::views::reverse) {
        std::vector<Badge> own = badges;
        std::erase_if(own, [&](const Badge& one) { return one.ChallengeId != challenge.Id; });
        // A challenge without badges is left out, unless it is the current one while the daily
        // entry is open: then an empty shelf stands for it.
        if (!own.empty() || (challenge.Id == GetCurrentChallenge().Id && MapFeatures::Now().daily.isOpen()))
            InitBadge(challenge, own);
    }
}

void UI_GloryRoom::InitBadge(const ChallengeEvent& challenge, const std::vector<Badge>& badges) {
    rt::Object& shelf = toggleSpecial->AddRow(*specialGloryGo);
    PartOf<StringID>(shelf, "Image/title").SetString(challenge.NameString);
    PartOf<rt::UiText>(shelf, "Image/count").SetText(rt::Format("×{0}", badges.size()));
    AskForWidth(shelf, shelfWidth / badgesInALine * std::min(badges.size(), badgesInALine));
    rt::Object* line = &AddBoard(shelf);
    for (const Badge& won : badges) {
        // A new board comes only when another badge finds the last one full, so 6 badges fill 2
        // boards and no empty third follows. This counts on `Line` having no children of its own.
        if (line->Children().size() == badgesInALine) line = &AddBoard(shelf);
        // `ParseDate` gets hyphens in place of dots; a date it cannot read is shown as it was
        // saved.
        const auto day = PZ::Utils::ParseDate(rt::Replace(won.Date, ".", "-"));
        const std::string date = day ? DateText(*day) : won.Date;
        rt::Object& stand = badge->Copy(*line);
        stand.SetActive(true);
        auto& picture = PartOf<rt::UiImage>(stand, "Image");
        picture.SetSprite(HonourSprite(PZ::Const::GloryRoom, "badge" + rt::ToText(won.Id)));
        picture.SetEnabled(picture.Sprite() != nullptr);
        ShowWritten(stand, "time/Text", date);
        toggleSpecial->AddMarker(rt::ToText(won.Id), PartOf<rt::Object>(stand, "Image/notification"));
        // The texts are captured by copy, since `date` ends with this pass of the loop. `picture`
        // can be a reference because the listener sits on its own object.
        picture.Get<rt::Button>()->Clicked.Add(
            {this, [=, this, &picture] { ShowDetail(challenge.NameString, date, picture.Owner()); }});
    }
}

// --- Achievements

void UI_GloryRoom::InitAchievement() {
    ui::Show(toggleAchievement, PZ::ABTest::Achivement());
    if (!PZ::ABTest::Achivement()) return;
    const TourChestManager::AchievementTimes times = TourChestManager::GetAchievementTime();
    for (const AchievementItem& item : TourChestManager::Instance().AchievementItems) {
        const auto [step, fraction, isComplete, count, target] = TourChestManager::CheckAchievement(item);
        if (isComplete && step < 0) continue;   // he can't have it any more
        const std::string id = rt::ToText(item.Id);
        const bool isSingle = item.Progress.size() == 1;
        // `day` points into `times`, so `times` must outlive the loop; the click listener below
        // keeps the finished text instead.
        const std::chrono::sys_days* day = step >= 0 ? times.Find(item.Id) : nullptr;   // none: locked

        rt::Object& row = toggleAchievement->AddRow(*achievementGloryGo);
        PartOf<StringID>(row, "title").SetString("achievement_title" + id);
        PartOf<StringID>(row, "desc")
            .SetString((target > 1 ? "achievement_desc_plural" : "achievement_desc") + id, {target});
        // As the words beside it count: from zero, not from the last step.
        PartOf<rt::Slider>(row, "Slider").SetValue(static_cast<float>(count) / static_cast<float>(target));
        PartOf<rt::UiText>(row, "Slider/Text").SetText(rt::Format("{0}/{1}", count, target));
        PartOf<rt::Object>(row, "Slider").SetActive(!isComplete);
        PartOf<rt::Object>(row, "check").SetActive(isComplete);

        // Every five steps the medal changes its metal.
        auto& medal = PartOf<rt::UiImage>(row, "Image");
        // Steps 0 to 4 give look 0, step 7 gives 1, and step 20 or more gives 4. An achievement
        // with a single step takes 4 at once.
        const int look = isSingle ? 4 : std::min(std::max(step, 0) / 5, 4);
        medal.SetSprite(
            HonourSprite("Rewards", day ? "achievement_bg" + rt::ToText(look) : "achievement_open"));
        auto& icon = PartOf<rt::UiImage>(row, "Image/icon");
        icon.SetSprite(HonourSprite("Rewards", "achievement" + id));
        icon.SetColor(day ? inks::Night.color : inks::Paper.shade);
        PartOf<rt::Object>(row, "Image/num").SetActive(!isSingle && step >= 0);
        PartOf<rt::UiText>(row, "Image/num/Text").SetText(rt::ToText(step + 1));
        PartOf<rt::Object>(row, "Image/locked").SetActive(!day);
        toggleAchievement->AddMarker(id, PartOf<rt::Object>(row, "Image/notification"));

        auto& button = *medal.Get<rt::Button>();
        button.SetInteractable(day);
        if (!day) continue;
        const std::string date = DateText(*day);
        button.Clicked.Add(
            {this, [=, this, &medal] { ShowDetail("achievement_title" + id, date, medal.Owner()); }});
    }
}

// --- One of them, large

void UI_GloryRoom::ShowDetail(const std::string& titleId, const std::string& date,
                              const rt::Object& picture) {
    detail->SetActive(true);
    PartOf<StringID>(*detail, "title").SetString(titleId);
    ShowWritten(*detail, "time", date);

    while (detailImage->ChildCount() > 0) detailImage->Child(0).DestroyNow();
    // The loop above has cleared the last picture. `DestroyNow` matters there, for the loop ends
    // only if `ChildCount` drops at once.
    rt::Object& copy = picture.Copy(*detailImage);
    copy.Get<rt::UiImage>()->takesRays = false;
    PartOf<rt::Object>(copy, "notification").SetActive(false);
    rt::UiBox& box = rt::UiBox::Of(copy);
    box.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    box.SetPivot({0.5f, 0.5f});
    box.SetAnchoredPosition({});
    // Fits by height alone: a picture 200 high in a frame of 600 is scaled by 3, in width as well.
    const float fit = rt::UiBox::Of(*detailImage).Size().y / box.Size().y;
    copy.Place().SetLocalScale({fit, fit, 1});

    // A tween left from the last opening would go on writing the scale, so it is stopped before
    // the new one starts from 0.5.
    rt::Tweens::KillOf(*detailImage);
    detailImage->Place().SetLocalScale({0.5f, 0.5f, 0.5f});
    rt::ScaleTo(*detailImage, 1.5f, 0.4f).SetEase(rt::Ease::OutBack);
    SoundEffect::Instance().Play(SoundID::NumberWin);
}

void UI_GloryRoom::HideDetail() {
    // The copied picture stays in `detailImage` until the next `ShowDetail` removes it.
    detail->SetActive(false);
}
