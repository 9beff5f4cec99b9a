/*
 * Shows a small sign for two seconds: a quarter to fade in, one and a half to stay, a quarter to
 * fade out.
 */
#include "game/match/hud/EventCoin.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiImage.h"

namespace PZ {

void EventCoin::Describe(rt::Fields<EventCoin>& saved) {
    saved("icon", &EventCoin::icon);
}

void EventCoin::Show(Of event) {
    if (event == Of::Building) {
        auto sprite = Common::ResourcesManager::Instance().GetSprite("OuterBuild", "outer_build_point_1");
        // Without its picture nothing appears, rather than a point under the wrong icon.
        if (!sprite) return;
        icon->SetSprite(std::move(sprite));
        icon->SetColor({});   // it has colours of its own
    }
    const auto fade = [this](float alpha) { Get<rt::UiGroup>()->alpha = alpha; };
    // An earlier showing must end here, or its completion would switch off the new one halfway.
    motion.Kill();
    Owner().SetActive(true);
    fade(0);
    motion = rt::Sequence()
                 .Append(rt::AnimateNumber(this, 0, 1, 0.25f, fade))
                 .AppendPause(1.5f)
                 .Append(rt::AnimateNumber(this, 1, 0, 0.25f, fade))
                 .SetTarget(*this)
                 .OnComplete([this] { Owner().SetActive(false); });
}

}   // namespace PZ
