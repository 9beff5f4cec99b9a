// Fine hair. By this name MatchHairLod1Atlas knows that both of its pictures may lie in pages.
like Pz/Player/Player Lighting LOD 1
