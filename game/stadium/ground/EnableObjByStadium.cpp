/*
 * Compares the current ground's name with the chosen one once, at start, and switches its object
 * off if they differ.
 */
#include "game/stadium/ground/EnableObjByStadium.h"

#include "game/level/SceneSetting.h"

void EnableObjByStadium::Describe(rt::Fields<EnableObjByStadium>& saved) {
    saved("stadium", &EnableObjByStadium::stadium);
}

void EnableObjByStadium::Start() {
    if (SceneSetting::currentStadiumName() != (stadium == Stadium::s2 ? "s2" : "s3"))
        Owner().SetActive(false);
}
