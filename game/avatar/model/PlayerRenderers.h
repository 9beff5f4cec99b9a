#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/draw/Renderer.h"
#include "runtime/scene/Template.h"

/// The renderers of a player model, sorted by their names into parts of the body, and what sits on his head:
/// hair, a beard that is a mesh, glasses. `PlayerAppearanceTool` drives it.
class PlayerRenderers : public rt::Component {
public:
    using List = std::vector<rt::Ref<rt::Renderer>>;
    static void Describe(rt::Fields<PlayerRenderers>& saved);

    bool female = false;     // set before dressing
    bool hideBody = false;   // shows all skins and no uniform

    List skins, heads, shoes, bandages, uniforms, gloves, hands, vests, christmasParts;
    List AllRenders;
    rt::Ref<rt::Renderer> hairs;        // the plain hair
    rt::Ref<rt::Renderer> hairs_lod1;   // the **fine** hair, for close-ups
    rt::Ref<rt::Renderer> beards, Glasses, captainFlag, refereeFlag, refereeFlagClosed;

    /// Dressing switches renderers of every level of detail; whoever chooses the level applies it again.
    rt::Callbacks<> Dressed;

    /// Sorts the renderers. Runs by itself when the component is created.
    bool Init();

    /// Ships with the game; that of other cuts lies in a pack that is fetched.
    bool HasFineHair(const std::string& name) const;
    /// Puts on the hair of that name; true when a new one was made. `split`: also from the fetched pack.
    bool checkHair(const std::string& name, bool split);
    /// Until the next `checkHair`.
    void HideHair();
    /// One of the two, where he has both.
    void ShowFineHair(bool fine);
    void DestroyHair();
    /// True when it has put that beard on.
    bool CheckBeard(const std::string& name);
    /// The glasses that wear this texture, hidden. Its name begins with that of their form.
    rt::Renderer* CheckGlasses(const std::string& textureName);

    // The plain hair moves into an atlas and back.
    void RememberHairMaterial(const rt::Renderer& hair);
    void RestoreHairMaterial(rt::Renderer& hair);
    void UpdateHairUV(rt::Renderer& hair, rt::Vec2 scale, rt::Vec2 offset);

    static std::optional<float> HairConfig(std::string_view name);   // "_AlphaCutoff"
    static std::optional<float> HairAlphaOffsetConfig(std::string_view name);
    static bool HasMeshBeards(std::string_view name);

private:
    void Created() override;
    void Sort(rt::Renderer& renderer);
    rt::Renderer* PutOnHead(const rt::Object& piece);
    void PutOnHair(const rt::Template& collection, const std::string& name);
    void TakeOff(rt::Ref<rt::Renderer>& piece);
    void ApplyHeadBoneDelta(rt::Transform& piece) const;

    std::shared_ptr<rt::Template> hairProto, beardProto, glassesProto;   // one child for each item
    rt::Vec3 hairBoneDeltaPos, hairBoneDeltaRot;                         // of all that is put on the head

    rt::Ref<rt::Object> _boneHead;
    std::shared_ptr<rt::Mesh> originalHairMesh, originalHairMeshLod1;   // before their uv moved
    std::shared_ptr<rt::Material> _originalHairMaterial;
    bool _hairUsesAtlas = false;
    bool hairIsHidden = false;
    std::map<std::string, rt::Ref<rt::Renderer>> m_BeardCache;
};
