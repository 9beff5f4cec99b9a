#pragma once

#include <functional>
#include <span>
#include <string_view>

namespace Common {

/// What the start of the game does, as named steps. The lists below are the order; it binds, because later
/// steps read what earlier ones have built. Each package provides its own steps from its `Register` function.
class StartSteps {
public:
    /// Throws `rt::Error` for a name that no list holds.
    static void Provide(std::string_view step, std::function<void()> work);

    /// One after another. A step that throws, or that nobody provides, ends the start.
    static void Run(std::span<const char* const> steps);

    static constexpr const char* Engine = "Common::VurireMatchAI::StartEngine";
    /// Before anything shows. The engine starts by itself when its data is there.
    static constexpr const char* Boot[] = {"PvpLocalResume::CheckOnLaunch", Engine};
    /// Once the resources are there.
    static constexpr const char* Screen[] = {
        "Common::ResourcesManager::SetRemoteAssetBundleLoader",
        "SoundEffect::Init",
        "Common::ViewManager::Init",
        "Common::Connection::AddListener",   // engine messages reach the windows
        "PZ::Pitchcraft::Init",              // runs the list below
        "StringLoader::Init",
        "Common::FastDepthOfFieldManager::Init",
        "IAPItem::LoadAll",
        "IAPManager::Init",
    };
    static constexpr const char* Features[] = {
        "Common::MatchData::Load",
        "LoadLevelData::InitFlatBuffCache",
        "PZ::GameData::Init",
        "TeamAvatarHelper::Initialize",
        "SkillManager",
        "BuffManager::Init",
        "ItemManager::Init",
        "HeroStarManager::Init",
        "RatingStarManager::Init",
        "LevelChestManager::Init",
        "AvatarManager::Init",
        "ThemeManager::Init",
        "JigsawThemeManager::Init",
    };
    /// Only in the other style of the game.
    static constexpr const char* OtherStyle[] = {
        "CarnivalManager::Init",       "LegendaryMatchManager::Init", "StarTournamentManager::Init",
        "TeamTournamentManager::Init", "PlayerCenter::Init",          "GuildManger::Init",   // sic
    };
    /// Before the first scene opens.
    static constexpr const char* FirstScene[] = {
        "CardCollectionManager::Activate",
        "PZ::GameDataEffective::SetupForSeason",
    };
    /// When the game ends; every object still exists.
    static constexpr const char* Quit[] = {"Common::VurireMatchAI::ShutDownEngine"};
};

}   // namespace Common
