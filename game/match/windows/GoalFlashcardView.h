#pragma once

#include <utility>

#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// The card in the goal board: the hero in a pose, his name and his number, on the two colours of his shirt.
class GoalFlashcardView : public rt::Component {
public:
    /// Takes the portrait of the next card. Called behind a curtain: it costs three frames.
    static void Prepare();
    /// The same for the card that was shown last, which is at hand as a rule: a film ends on it.
    static void PrepareAgain();
    /// Each of four comes once in a round, and none twice in a row.
    static int NextPose();
    static int CurrentPose();
    /// Top and bottom: neither glares nor drowns, and they differ.
    static std::pair<rt::Color, rt::Color> ComputeCardColors(rt::Color coat1, rt::Color coat2);

    /// Whether it shows now: not when its template lacks a part.
    bool SetShown(bool show);

private:
    template <class T>
    T* FindComponent(std::string_view path) const {
        const rt::Object* node = Owner().Find(path);
        return node ? node->Get<T>() : nullptr;
    }
    static void RefreshPortrait(rt::UiRawImage& portrait, int kit);
};
