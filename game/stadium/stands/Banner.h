#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Material;
class MeshRenderer;
class Texture;
}   // namespace rt
namespace PZ::GameData {
struct Club;
}

/// Paints the banners of a ground, its children, whenever it is shown: the clubs' colours and slogans, the
/// nations' flags, at home the hero's name. The match's dressing says which hang and whose they are; a
/// banner's tag says what kind it is.
class Banner : public rt::Component {
public:
    using Picture = std::shared_ptr<const rt::Texture>;
    struct Slogan {
        Picture picture;
        rt::Vec2 size;   // as it is shown: at most 512 x 180
    };

    Slogan RenderText(const std::string& text);
    /// Of a slogan's picture: as large as fits into 512 x 180.
    static rt::Vec2 DisplaySize(int width, int height);
    /// All but `bg` may be none.
    std::shared_ptr<rt::Material> MakeMaterial(Picture bg, Picture flag, Picture slogan,
                                               Picture normal) const;

private:
    struct Design {
        std::shared_ptr<rt::Material> material;
        rt::Vec2 sloganSize;   // zero without words
    };
    using Pool = std::vector<Design>;
    /// What the fans of one side have brought.
    struct Fans {
        rt::Color color1, color2;
        Pool plain, striped, slogan, smallSlogan;
    };

    void Enabled() override;
    void Update() override;

    std::vector<Slogan> SlogansOf(const PZ::GameData::Club& club);
    Fans Prepare(const PZ::GameData::Club* club, int kit, const Picture& nationFlag);
    void Paint(rt::MeshRenderer& cloth, const Fans& fans) const;
    void PaintHero(rt::MeshRenderer& cloth) const;

    std::vector<rt::Ref<rt::MeshRenderer>> banners, opponentsBanners;   // the second are among the first
    std::map<std::string, Picture> sloganCache;
    std::shared_ptr<rt::Material> templateMaterial;   // the first child's, before it was painted
};
