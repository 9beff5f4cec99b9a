#pragma once

#include <string_view>

namespace rt {
class Object;
}

/// Puts this match's trophy, medals, flags and ball into a cutscene that has loaded. What a scene lacks is
/// left out.
namespace PZ::CutsceneProps {

/// The last part of its path.
std::string_view SceneNameOf(std::string_view path);
rt::Object* FindRoot(std::string_view scene, std::string_view root);

/// Shows the competition's trophy, a child of that root.
void SetupChampionCup(std::string_view scene, std::string_view root);
void HideCup(std::string_view scene);
/// For everybody in the playing cutscene; rank 1 is gold.
void SetupMedal(int rank);
void RemoveMedals();
void ShowNationTifo();
void ShowNationFlags(std::string_view scene);

/// The match's ball goes where the cutscene moves it, until it is taken back.
void HandBallTo(rt::Object* anchor);
void TakeBallBack();

}   // namespace PZ::CutsceneProps
