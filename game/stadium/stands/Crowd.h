#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "runtime/scene/Component.h"

namespace DynamicCrowd {
struct CrowdSection;
}
namespace PZLevel {
struct Crowd;
struct Stadium;
}   // namespace PZLevel
namespace rt {
class Material;
class Texture;
}   // namespace rt

/// Fills the stands. Each child is one section; when the ground is shown it gets a mesh with a card for every
/// seat of the ground's crowd file, in the inks of the side that sits there. The shader moves the cards: this
/// class only tells each seat which clip to play, and counts the ticks.
class Crowd : public rt::Component {
public:
    enum class AnimName { Sit, Sit2Stand, Stand, SitImmediately, Wait2Stand };
    enum CrowdSide { Away = -1, Neutral, Home };

    /// On every section that was filled.
    struct CrowdInfo : rt::Component {
        int Side = Neutral;
    };

    static void Describe(rt::Fields<Crowd>& saved);

    /// Of the ground that is shown.
    static Crowd* Instance();
    /// Set before a ground is shown: everybody wears the player's colours. Ends with that showing.
    static bool& AllMine();

    /// The player's fans jump up in a wave, or everybody sits down in one; `immediately` seats his fans at
    /// once.
    void ActiveCelebration(bool standup, bool immediately);
    void SetAllSit(rt::Object* child = nullptr);

    /// The fans of one side jump up in that wave, whoever they are for.
    void Cheer(CrowdSide side);
    /// On the ground, below the section in the midst of its fans; nothing where it has none.
    rt::Vec3 MiddleOf(CrowdSide side) const;
    /// Whose fans one sees from a place on the pitch, looking that way. Those across the pitch don't count.
    CrowdSide SideBehind(rt::Vec3 eye, rt::Vec3 way) const;

    static const PZLevel::Crowd* GetCrowdData(const PZLevel::Stadium* stadium, std::string_view name);

private:
    static constexpr int MAX_ANIM_OFFSET = 8;   // groups of seats in a wave, one a tick
    static constexpr int WAIT_TICK = 8;
    static constexpr float ANIMATION_TICK_PER_SECOND = 20;

    void Enabled() override;
    void Disabled() override;
    void Update() override;

    void FillSections();
    void InitializeCrowdSection(rt::Object& object, int side, const DynamicCrowd::CrowdSection& section,
                                float density, rt::Color homeColor, rt::Color awayColor);
    std::shared_ptr<rt::Texture> GenCrowdTexture(bool isNeutral, rt::Color teamColor,
                                                 bool secondChairs) const;

    void StartWave(AnimName anim);
    void UpdateAnimTick();
    void AdvanceWave();
    static void ActiveCrowdAnimation(rt::Object& object, AnimName anim, int group, int delay);
    void SetTick(int tick);

    std::shared_ptr<rt::Material> _CrowdMaterial;
    std::shared_ptr<rt::Texture> _CrowdTex, _ColorMask, _ChairTex;

    /// Away, neutral, home; then the same for sections whose name ends in "_r". Made when first needed.
    std::array<std::shared_ptr<rt::Material>, 6> materials;

    float _lastTick = 0;
    AnimName _targetAnim = AnimName::Sit;
    int cheering = Home;         // the side that stands up
    int _transmissionTick = 0;   // left in this wave
    int _updateTick = 0;         // the shader's clock, 96 to 191
};
