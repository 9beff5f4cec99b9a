#pragma once

#include <functional>
#include <memory>

#include "game/foundation/WindowBase.h"
#include "game/ui/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

// Small windows that any feature opens. Titles and contents are ids of the string table unless said
// otherwise.

/// A message with one button. Always in front.
class Win_AlertBox : public Common::WindowBase {
public:
    struct AlertBoxParameter {
        std::string Title;   // empty: none
        std::string Content;
        std::string ContentParam;         // fills {0}
        std::function<void()> Callback;   // none: the button closes; else closing is its business
    };
    static void Describe(rt::Fields<Win_AlertBox>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void Update() override;
    void HideTitle();

    rt::Ref<StringID> titleText, content;
    rt::Ref<rt::Button> confirmBtn;
};

/// A question. Add a listener to `OnCloseEvent` of the window that `OpenWindow` returns: true = confirmed.
class Win_MessageBox : public Common::WindowBase {
public:
    struct Parameter {
        std::string Title;
        std::string Content;
        std::string ConfirmText = "ok";
        std::string CancelText = "cancel";
    };
    static void Describe(rt::Fields<Win_MessageBox>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnCurrentWindowUpdate(float deltaTime) override;

    rt::Callbacks<bool> OnCloseEvent;

private:
    void OnConfirm();
    void OnCancel();

    rt::Ref<StringID> titleText, contentText;
    rt::Ref<rt::Button> confirmBtn, cancelBtn;
};

/// A notice that rises, fades and closes itself.
class Win_NoConnection : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NoConnection>& saved);

    /// At most one a second, and only while none is open.
    static void Show(std::string_view stringId, bool alwaysMatchWidth = false);
    /// A text is the id to show; a number tells where the network was missed: 0 = there is no ad.
    void OnOpen(const std::any& parameter) override;

private:
    void Update() override;
    void FadeOut();

    rt::Ref<StringID> text;
    rt::Ref<rt::UiGraphic> bg, icon;
};

/// A text that fades away.
class Win_Hint : public Common::WindowBase {
public:
    struct Parameter {
        std::string text;   // shown as it is
        float duration = 0;
        rt::Color color;
    };
    static void Describe(rt::Fields<Win_Hint>& saved) { saved("text", &Win_Hint::text); }
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;
    void TextToCenter();
    void TextToBottom();

private:
    rt::Ref<rt::UiText> text;
    float duration = 0;
    float nowTime = 0;
    rt::Color textColor;
};

/// A cover that fades away. Its parameter is the time in seconds, a float.
class Win_Fade : public Common::WindowBase {
public:
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

private:
    rt::Ref<rt::UiGraphic> image;
    float duration = 0;
    float nowTime = 0;
};

/// Progress of a change of scene, 0 to 1.
class LoadingSceneProgress {
public:
    virtual ~LoadingSceneProgress() = default;
    virtual float GetProgress() const = 0;
};

/// The screen between two scenes. Who opens it sets `loadingProgress`.
class Win_Loading : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Loading>& saved);
    void OnOpen(const std::any& parameter) override;

    std::shared_ptr<LoadingSceneProgress> loadingProgress;

private:
    void Update() override;

    rt::Ref<rt::Object> player, logo;
    rt::Ref<rt::Slider> slider;
};

/// Takes all touches while something must finish.
class Win_BlockLoading : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BlockLoading>& saved);
    void OnUpdate(float deltaTime) override;

private:
    rt::Ref<rt::UiGraphic> circleImage;
    float rotateSpeed = 360;   // degrees a second
};

/// Reminds once of the content packs.
class Win_Subpackege : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_Subpackege>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    bool Closed = false;

private:
    rt::Ref<rt::Button> closeBtn, confirmBtn;
};

class Win_SubpackegeTip : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_SubpackegeTip>& saved) {
        saved("closeBtn", &Win_SubpackegeTip::closeBtn);
    }
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn;
};

/// Asks before the game ends. `WindowCloseSelf` beside it answers the back key.
class Win_ExitGame : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ExitGame>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void OnStay();

    rt::Ref<rt::Button> closeBtn, confirmBtn;
};

/// Lets a window close from its background and by the back key. Sits on the window's object, beside a button
/// that covers the background; touches on the first child do not count.
class WindowCloseSelf : public rt::Component {
public:
    static constexpr float DT =
        0.2f;   // seconds after its start in which a tap still belongs to what was below
    static void Describe(rt::Fields<WindowCloseSelf>& saved) {
        saved("closeBtn", &WindowCloseSelf::closeBtn);
    }

private:
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void OnClick();

    rt::Ref<Common::WindowBase> window;
    rt::Ref<rt::Button> closeBtn;   // none: the window closes at once
    float dt = 0;
};
