/*
 * Holds the load paths of the game's scenes as compile-time text, so that callers can share one
 * spelling. Stadiums is a prefix and not a path of its own: with "s2" behind it, it gives the same
 * text as the constant s2. The constants are plain character pointers, and == on two of them
 * compares addresses; a path that was put together at run time has to be compared by its text.
 */
#pragma once

/// The areas of the game by the paths that load them. `SceneHelper` moves between them.
struct ScenePath {
    static constexpr const char* Boot = "Scenes/UI/Boot";
    static constexpr const char* Start = "Scenes/UI/Start";
    static constexpr const char* MainMenu = "Scenes/UI/MainMenu";
    static constexpr const char* MainMenuSimple = "Scenes/UI/MainMenuSimple";
    // This path lies outside "Scenes/", so code that tests for that prefix would miss it.
    static constexpr const char* TimelineMainMenuB =
        "TimeLineResources/Timeline/main_menu/main_menu_b/TimeLine_main_menu_b2";
    static constexpr const char* LevelTour = "Scenes/UI/LevelTour";   // the career map
    static constexpr const char* InGame = "Scenes/UI/InGame";         // a match, beside its stadium
    static constexpr const char* SelectRole = "Scenes/UI/SelectRole_B";
    static constexpr const char* ChooseLegendaryMatchClub = "Scenes/UI/ChooseLegendaryMatchClub";

    static constexpr const char* Stadiums = "Scenes/stadiums/";   // and its name
    static constexpr const char* s2 = "Scenes/stadiums/s2";
    static constexpr const char* s3 = "Scenes/stadiums/s3";
    static constexpr const char* s3_rain = "Scenes/stadiums/s3_rain";
    // The constant and the file differ in name: appending "stadium_training" to Stadiums would not
    // give this path.
    static constexpr const char* stadium_training = "Scenes/stadiums/city_training";

    static constexpr const char* CollectionRoom = "Scenes/collection_room/collection_room";
    static constexpr const char* LockRomm = "Scenes/locker_room/locker_room_new2";   // sic
    static constexpr const char* GloryRoom = "Scenes/UI/GloryRoom";
    static constexpr const char* GloryRoomNew = "Scenes/UI/GloryRoomNew";
    static constexpr const char* GloryJourney = "Scenes/UI/GloryJourney";
    static constexpr const char* Prize = "Scenes/UI/UI_Prize";
    static constexpr const char* Treasure_Bag = "Scenes/UI/Treasure_bag";
    static constexpr const char* OpenTourChest = "Scenes/UI/OpenTourChest";
    static constexpr const char* OpenGoldCoinChest = "Scenes/UI/OpenGoldCoinChest";
    static constexpr const char* CardCollectionOpen = "Scenes/UI/CardCollectionOpen";

    static constexpr const char* TrainMode = "Scenes/TrainMode/TrainMode";
    static constexpr const char* PvP = "Scenes/UI/PvP";
    static constexpr const char* Instance = "Scenes/UI/Instance";
    static constexpr const char* InstanceImageHelper = "Scenes/UI/InstanceImageHelper";
    static constexpr const char* GenProfilePic = "Scenes/UI/GenProfilePic";
};
