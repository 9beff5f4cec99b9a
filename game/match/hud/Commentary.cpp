#include "game/match/hud/Commentary.h"

#include <algorithm>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/match/hud/FloatingComment.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace PZ {
namespace {

constexpr float widestBanner = 1160;

/// The plate grows with its words; beyond its limit the words shrink.
void FitBanner(rt::Object& plate, rt::UiText& label, const std::string& text) {
    constexpr float margins = 110;
    label.SetText(text);
    rt::UiBox::Of(plate).SetWidth(std::min(label.PreferredWidth() + margins, widestBanner));
}

/// Every letter in an ink of its own.
std::string InRainbowInks(const std::string& text) {
    constexpr const char* inks[] = {"EE3F24", "F47B20", "F2DB8C", "8FD3A8", "5FB8D6", "F08FA6"};
    std::string colored;
    size_t letter = 0;
    for (const char byte : text) {
        if ((byte & 0xC0) != 0x80) {
            if (letter > 0) colored += "</color>";
            colored += std::string("<color=#") + inks[letter++ % std::size(inks)] + ">";
        }
        colored += byte;
    }
    return letter > 0 ? colored + "</color>" : colored;
}

}   // namespace

void Commentary::Describe(rt::Fields<Commentary>& saved) {
    saved("plot", &Commentary::plot);
    saved("lastDitch", &Commentary::lastDitch);
    saved("commentary", &Commentary::commentary);
    saved("commentaryText", &Commentary::commentaryText);
    saved("commentaryNew", &Commentary::commentaryNew);
    saved("commentaryNewText", &Commentary::commentaryNewText);
    saved("commentaryNewGoal", &Commentary::commentaryNewGoal);
    saved("commentaryNewGoalTexts", &Commentary::commentaryNewGoalTexts);
    saved("goalRainbow", &Commentary::goalRainbow);
    saved("goalRainbowText", &Commentary::goalRainbowText);
}

void Commentary::Created() {
    for (const auto& banner : {commentary, commentaryNew, commentaryNewGoal, goalRainbow})
        if (banner) {
            const rt::UiBox& box = rt::UiBox::Of(*banner);
            banners.push_back({banner, box.AnchoredPosition().y, box.Size().y});
        }
    Hide();
}

/// A wide window is lower. The banner of a goal stands on the picture's foot, below all that the camera
/// shows; at a penalty to save our keeper lies there, and it stands in the sky. The others stay above the
/// goal, as high as the written line at most. On a scorer they would lie across his face, so they go below
/// his feet.
void Commentary::FitToScreen() {
    constexpr float wholeHeight = 2208;     // of a screen of 9:16
    constexpr float belowLostBall = -352;   // under the bar that tells the time to win it back
    constexpr float belowFeet = -0.78f;     // share of the height
    constexpr float inTheSky = 1350;        // from the foot
    const bool isKeeperBelow = MatchLevels::SavePenaltyLevel();
    const float whole = rt::UiBox::Of(Owner()).Size().y, share = std::min(whole / wholeHeight, 1.f);
    const Match* match = Match::GetMatch();
    const bool isOnScorer = match && match->picture.ShowsScorer();
    const float highest = lastDitch->IsActive() ? belowLostBall : rt::UiBox::Of(*plot).AnchoredPosition().y;
    for (const auto& [banner, y, height] : banners) {
        rt::UiBox& box = rt::UiBox::Of(*banner);
        if (banner == commentaryNewGoal || banner == goalRainbow) {
            box.SetAnchoredPosition({box.AnchoredPosition().x, (isKeeperBelow ? inTheSky : y) * share});
            box.SetHeight(height * share);
            for (rt::Object* label : banner->Children()) label->Place().SetLocalScale({share, share, 1});
            continue;
        }
        box.SetAnchoredPosition(
            {box.AnchoredPosition().x, isOnScorer ? belowFeet * whole : std::min(y * share, highest)});
    }
}

/// A ball may be lost, and a scorer seen, while a banner is on show.
void Commentary::LateUpdate() {
    if (IsSpeaking()) FitToScreen();
}

void Commentary::Show(const std::string& text, Kind kind, rt::Object* player, bool lingers) {
    const int plan = ABTest::MatchFeedbackTextsPlan();
    if (plan == 1) return ShowFloating(text, kind, player);
    if (plot->IsActive() && kind == Kind::Good) return;   // no praise is worth a line that he is reading
    plot->SetActive(false);
    Hide();
    FitToScreen();
    this->kind = kind;
    if (plan != 2)
        ShowClassic(text, kind);
    else if (kind == Kind::Goal)
        ShowGoalBanner(text);
    else
        ShowBanner(text, kind, lingers);
}

void Commentary::ShowFloating(const std::string& text, Kind kind, rt::Object* player) {
    const char* look = kind == Kind::Goal ? "Goal" : kind == Kind::Bad ? "Bad" : "Good";
    const auto model = Common::ResourcesManager::Instance().LoadPrefab(
        rt::Format("Assets/GameData/Effects/Commentary{0}", look));
    if (!model) return;
    const FloatingComment* earlier = player ? player->GetBelow<FloatingComment>() : nullptr;
    if (earlier) earlier->Owner().Destroy();
    if (!player && commentaryBall) commentaryBall->Destroy();

    Match& match = *Match::GetMatch();
    rt::Object& made = model->Copy(player ? *player : match.Owner());
    if (!player) {
        made.Place().SetPosition(match.GetBallPos());
        commentaryBall = made;
    }
    made.Get<FloatingComment>()->Play(text, player != nullptr);
}

void Commentary::ShowGoalBanner(const std::string& text) {
    const bool isRainbow = ABTest::GoalFeedbackColorMode() == 1 && goalRainbow && goalRainbowText;
    if (isRainbow)
        goalRainbowText->SetText(InRainbowInks(text));
    else
        for (const auto& label : commentaryNewGoalTexts) label->SetText(text);
    rt::Object& banner = isRainbow ? *goalRainbow : *commentaryNewGoal;
    Stamp(banner, banner, 1.3f);
}

void Commentary::ShowBanner(const std::string& text, Kind kind, bool lingers) {
    const bool isBad = kind == Kind::Bad;
    commentaryNew->SetActive(true);
    commentaryNew->Get<rt::UiGraphic>()->SetColor(isBad ? inks::Night.color : inks::Chalk.color);
    commentaryNewText->SetColor(isBad ? inks::Sky.color : inks::Night.color);
    FitBanner(*commentaryNew, *commentaryNewText, text);
    Stamp(*commentaryNew, *commentaryNew, !isBad && lingers ? 1.8f : 0.9f);
}

void Commentary::ShowClassic(const std::string& text, Kind kind) {
    constexpr rt::Color colorCommentaryBad{0.5137255f, 0.9254902f, 1, 1};
    commentary->SetActive(true);
    commentary->Get<rt::UiGraphic>()->SetColor(kind == Kind::Bad ? inks::Royal.shade : inks::Night.color);
    commentaryText->SetColor(kind == Kind::Bad ? colorCommentaryBad : rt::Color{});
    FitBanner(*commentary, *commentaryText, text);
    Stamp(*commentary, commentaryText->Owner(), kind == Kind::Goal ? 1.6f : 1.1f);
}

/// Comes down from 140 %, stays, and folds away.
void Commentary::Stamp(rt::Object& banner, rt::Object& stamped, float stays) {
    banner.SetActive(true);
    banner.Place().SetLocalScale({1, 1, 1});
    stamped.Place().SetLocalScale({1.4f, 1.4f, 1});
    rt::Sequence stamp;
    stamp.Append(rt::ScaleTo(stamped, 1, 0.12f))
        .AppendPause(stays)
        .Append(rt::ScaleTo(banner, {1, 0, 1}, 0.12f).SetEase(rt::Ease::InQuad));
    motion = stamp.SetTarget(*this).OnComplete([this] { Hide(); });
}

void Commentary::OnAsked() {
    if (kind == Kind::Bad) Hide();
}

void Commentary::Keep() {
    motion.Kill();
    for (rt::Object* stamped : {commentary.Get(), &commentaryText->Owner(), commentaryNew.Get()})
        stamped->Place().SetLocalScale({1, 1, 1});
}

void Commentary::Hide() {
    motion.Kill();
    for (const Banner& banner : banners) banner.plate->SetActive(false);
}

bool Commentary::IsSpeaking() const {
    return std::ranges::any_of(banners, [](const Banner& banner) { return banner.plate->IsActive(); });
}

}   // namespace PZ
