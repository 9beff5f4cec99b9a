/*
 * Shows developers the mode in force, the failure count and the storage of one uniform and the
 * hair textures, and gives them a button to choose another mode. Attach builds the panel and hands
 * the component its label and the hair callback; Update then rewrites the text at intervals. The
 * button stores a choice through the settings and RefreshSelector writes it beside the current
 * mode. Whether the save is a developer's is asked again on updates and clicks, not just at
 * creation.
 */
#include "game/avatar/compression/MatchAvatarCompressionControls.h"

#include "game/avatar/compression/MatchAvatarCompressionSettings.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/AppState.h"
#include "game/level/RunningMatch.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace RuntimeTextureCompression {

using ModeSettings = MatchAvatarCompressionSettings;

// Gives the first texture found on an enabled uniform's first material, passing over uniforms
// without one. Null when the match, the man or his model is not there.
static std::shared_ptr<const rt::Texture> UniformWornBy(std::string_view player) {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Object* man = match ? match->Root().Find(player) : nullptr;
    const PlayerRenderers* model = man ? man->GetBelow<PlayerRenderers>(true) : nullptr;
    if (!model) return nullptr;
    for (const auto& uniform : model->uniforms)
        if (uniform && uniform->IsActiveAndEnabled() && !uniform->materials.empty() && uniform->materials[0])
            if (auto texture = uniform->materials[0]->values.GetTexture("_MainTex")) return texture;
    return nullptr;
}

// `describeHairTextures` must hold a function, because Update calls it without a check.
void MatchAvatarCompressionControls::Attach(rt::Object& debugUi,
                                            std::function<std::string()> describeHairTextures) {
    if (!ModeSettings::IsDeveloper()) return;
    rt::Object& panel = rt::Object::Create("Texture Info", debugUi);
    auto& box = panel.Add<rt::UiBox>();
    // Anchor and pivot name the same corner, so the position below is the distance between that
    // corner of the panel and of its parent.
    box.SetAnchors({0, 1}, {0, 1});
    box.SetPivot({0, 1});
    box.SetAnchoredPosition({16, -140});
    box.SetSizeDelta({1000, 740});
    auto& label = panel.Add<rt::UiText>();
    label.SetStyle({.size = 28});
    // The panel covers a large area and would otherwise catch touches meant for what lies beneath.
    label.takesRays = false;
    label.outline = 2;
    auto& overlay = panel.Add<MatchAvatarCompressionControls>();
    overlay.info = label;
    overlay.describeHairTextures = std::move(describeHairTextures);
}

void MatchAvatarCompressionControls::Update() {
    constexpr double refreshSeconds = 0.5;
    if (!info) return;
    // Runs on each update, ahead of the time check, so the text hides at once and does not wait
    // for the next refresh.
    info->SetEnabled(ModeSettings::IsDeveloper() && PZ::AppState::Instance().ShowDebugInfo &&
                     !PlayerSetting::hideUI() && !PlayerSetting::hideDebug());
    if (!info->IsEnabled() || rt::Clock::UnscaledTime() < nextRefresh) return;
    // Counted from now and not from the last due time, so a long frame is not followed by a burst
    // of refreshes. Unscaled time goes on while the game is paused.
    nextRefresh = rt::Clock::UnscaledTime() + refreshSeconds;
    info->SetText(rt::Format("Atlas: {0}\n{1}\nCompression failures: {2}\n\n{3}",
                             ModeSettings::Label(MatchAvatarCompression::CurrentMode()),
                             DescribeTexture("Uniform home 1", UniformWornBy("home 1").get()),
                             MatchAvatarCompression::FallbackImages(), describeHairTextures()));
}

rt::Button& MatchAvatarCompressionControls::CreateSelector(const rt::Button& model) {
    rt::Object& copy = model.Owner().Copy(model.Owner().Parent());
    copy.SetName("Texture Compression");
    rt::UiBox::Of(copy).SetAnchoredPosition({650, -360});
    rt::UiBox::Of(copy).SetSizeDelta({360, 120});
    if (auto* label = copy.GetBelow<rt::UiText>(true)) {
        rt::TextStyle style = label->Style();
        style.size = 20;
        style.smallestSize = 0;
        label->SetStyle(style);
    }
    rt::Button& button = *copy.Get<rt::Button>();
    // The copy must not also do what its template does.
    button.Clicked.Clear();
    button.Clicked.Add({&button, [&button] {
                            // The save may have changed since the button was made.
                            if (!ModeSettings::IsDeveloper()) return;
                            ModeSettings::Cycle();
                            RefreshSelector(button);
                        }});
    RefreshSelector(button);
    return button;
}

void MatchAvatarCompressionControls::RefreshSelector(rt::Button& button) {
    button.Owner().SetActive(ModeSettings::IsDeveloper());
    // Within a batch this is the mode after any stepping down: with ASTC saved on a driver that
    // fails it, the first line can say etc2 and the second astc.
    const auto mode = MatchAvatarCompression::IsBatchActive() ? MatchAvatarCompression::CurrentMode()
                                                              : ModeSettings::RequestedMode();
    if (auto* label = button.Owner().GetBelow<rt::UiText>(true))
        label->SetText(rt::Format("Atlas: {0}\nSaved: {1}{2}", ModeSettings::Label(mode),
                                  ModeSettings::Label(ModeSettings::SelectedMode()),
                                  ModeSettings::RestartRequired() ? " (restart required)" : ""));
}

std::string MatchAvatarCompressionControls::DescribeTexture(std::string_view label,
                                                            const rt::Texture* texture) {
    if (!texture) return rt::Format("{0}: unavailable", label);
    const auto& storage = rt::StorageFacts::Of(texture->StoredAs());
    // Driver bytes of 0 are shown as "n/a", not as a size.
    return rt::Format("{0}: {1}\n{2} ({3})  {4}x{5}  mips: {6}\nData (all mips): {7}  Runtime: {8}", label,
                      texture->Name(), storage.name, storage.driverName, texture->Width(), texture->Height(),
                      texture->Levels(), FormatSize(texture->Bytes()),
                      texture->DriverBytes() ? FormatSize(texture->DriverBytes()) : "n/a");
}

// 1536 bytes give "1.50 KiB". From 1024 KiB on it changes unit, so 1572864 bytes give "1.500 MiB".
std::string MatchAvatarCompressionControls::FormatSize(size_t bytes) {
    const double kibibytes = static_cast<double>(bytes) / 1024;
    return kibibytes < 1024 ? rt::Format("{0:F2} KiB", kibibytes)
                            : rt::Format("{0:F3} MiB", kibibytes / 1024);
}

}   // namespace RuntimeTextureCompression
