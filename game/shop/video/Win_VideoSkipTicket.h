#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// Offers a ticket for a video; two to a player who has none and has not watched one for long. Declined, it
/// comes back later; taken, sooner.
class Win_VideoSkipTicket : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_VideoSkipTicket>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    void Offer(rt::Button& button, int tickets);

    rt::Ref<rt::Button> closeBtn, cancelBtn, ticketBtn1, ticketBtn2;
    rt::Ref<rt::Object> title1, title2;
    rt::Ref<rt::UiImage> image;
    rt::Ref<rt::UiText> desc;
    bool succeed = false;
};
