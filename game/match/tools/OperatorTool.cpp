/*
 * Shows a gate's operation as a sign, tests whether the ball came through and reports the new
 * score. InitText must run once the gate is in place, because it stores the world position for the
 * area test. TryOperate then fires OnScoreChanged and hides the gate, and TakeBack opens it again.
 * The gate does not keep the score: the caller passes it in, and listeners receive the result.
 */
#include "game/match/tools/OperatorTool.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/effects/Effects.h"
#include "game/match/scene/Match.h"
#include "game/protocol/level_generated.h"
#include "game/ui/Inks.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

namespace {

using PZLevel::OperatorType;

struct Operation {
    const char* sign;
    Ink ink;   // warm ones raise the score
};
// Indexed by the number of the OperatorType, so the order here has to follow that enum.
constexpr Operation operations[] = {
    {"+", inks::Sun}, {"-", inks::Sky}, {"×", inks::Orange}, {"÷", inks::Mint}};

}   // namespace

void OperatorTool::Describe(rt::Fields<OperatorTool>& saved) {
    saved("text", &OperatorTool::textMesh);
    saved("sprite", &OperatorTool::spriteRenderer);
}

void OperatorTool::InitText(int id, float param, OperatorType type, int value, rt::Vec3 angles) {
    Id = id;
    operatorType = type;
    operatorValue = value;
    area = {.place = Place().Position(), .angles = angles, .size = param, .isRound = id == -1};

    const auto index = static_cast<size_t>(type);
    // A type beyond the table gets no text and a neutral colour; a negative one becomes a huge
    // index and ends here too.
    const Operation operation =
        index < std::size(operations) ? operations[index] : Operation{nullptr, inks::Stone};
    auto& label = *textMesh->GetBelow<rt::UiText>(true);
    label.SetText(operation.sign ? operation.sign + std::to_string(value) : "");
    rt::UiBox::Of(*textMesh).SetWidth(label.PreferredWidth() + 50);
    textMesh->Get<rt::UiGraphic>()->SetColor(operation.ink.color);
    if (!spriteRenderer) return;

    constexpr float centimetres = 100;
    spriteRenderer->SetSprite(Common::ResourcesManager::Instance().GetSprite(
        "MatchHud", area.isRound ? "operator_circle" : "operator_rectangle"));
    spriteRenderer->SetColor(operation.ink.color);
    // Half size to full size, then metres to centimetres: a half side of 1.5 gives 300.
    spriteRenderer->Box().SetSize(area.HalfSize() * (2 * centimetres));
    rt::Transform& canvas = spriteRenderer->Owner().Parent()->Place();
    canvas.SetLocalRotation(area.IsFlat()
                                ? rt::Quat::Euler({90, -angles.y, 0})
                                : rt::Quat::Euler({0, 90, 0}) * rt::Quat::Euler({0, 0, 90 + angles.x}));
    if (!area.IsFlat())
        rt::UiBox::Of(*textMesh->Parent()).SetAnchoredPosition({-0.05f, 0});   // in its middle
}

bool OperatorTool::CheckInArea() {
    const rt::Vec3 ball = PZ::Match::GetMatch()->GetBallPos();
    // Tests the way since the last check, so a fast ball cannot skip the gate between two checks.
    // The first check has no earlier place and uses a way of no length.
    return area.IsCrossed(std::exchange(lastCheckBallPos, ball).value_or(ball), ball);
}

bool OperatorTool::RaisesScore() const {
    return operatorType == OperatorType::Addition || operatorType == OperatorType::Multiplication;
}

bool OperatorTool::TryOperate(int score, bool withSound) {
    // A carried gate has no area to cross; its caller decides when it was touched.
    if (Id < 0 && !CheckInArea()) return false;
    if (withSound)
        SoundEffect::Instance().Play(RaisesScore() ? SoundID::GetStar_1 : SoundID::ui_pvp_point_lose);
    if (RaisesScore()) Effects::Instance().Play(EffectID::VFX_little_star, textMesh->Place().Position());
    // Copied while the sign is still shown, since Show(false) below hides the original. Operated
    // is set before the event, so listeners already find the gate used.
    rt::Object& ownSign = textMesh->Copy(textMesh->Parent());
    Operated = true;
    Show(false);
    OnScoreChanged.Raise(ScoreAfter(score), &ownSign);
    return true;
}

void OperatorTool::TakeBack() {
    Operated = false;
    // Otherwise the next check would draw a line from the ball's old place to its new one and
    // might cross the gate.
    lastCheckBallPos.reset();
    Show(true);
}

void OperatorTool::Show(bool shown) {
    textMesh->SetActive(shown);
    if (spriteRenderer) spriteRenderer->Owner().SetActive(shown);
}

void OperatorTool::LateUpdate() {
    const rt::Camera* camera = rt::Camera::Main();
    // Turns the parent, so the copies that TryOperate puts beside the sign turn with it.
    if (camera) textMesh->Parent()->Place().SetRotation(camera->Place().Rotation());
}
