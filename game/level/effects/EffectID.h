/*
 * Lists the effects once as a macro and builds the enum from it. Effects.cpp expands the same list
 * into the table of names, so a number and its name cannot drift apart. A new effect belongs at
 * the end of the list: in the middle it would shift the numbers of all that follow.
 */
#pragma once

// clang-format off
#define EFFECT_IDS(X)                                                                                          \
    X(None) X(Effect_Magicline) X(VFX_figure_none) X(VFX_figure_blue) X(VFX_figure_purple) X(VFX_figure_red)   \
    X(VFX_figure_tail) X(VFX_figure_tail2) X(VFX_figure_tail3) X(VFX_figure_tail_blue)                         \
    X(VFX_figure_tail_green) X(VFX_figure_tail_purple) X(VFX_grass_blade) X(VFX_tackle_mark2)                  \
    X(real_fire_ball) X(Effect_Win) X(VFX_little_star) X(VFX_goal_hit) X(kick_time) X(kick_time_23019)         \
    X(fx_curve_buff) X(fx_curve_buff2) X(fx_power_buff) X(fx_water_big) X(fx_water_small) X(fx_water_trail)    \
    X(fx_snow_big) X(fx_ui_cihua_white) X(fx_ui_cihua_yellow) X(fx_ui_yanhua_blue) X(fx_ui_yanhua_green)       \
    X(fx_ui_yanhua_purple) X(fx_ui_yanhua_red) X(fx_ui_yanhua_yellow) X(fx_sand_barb) X(fx_sand_big)           \
    X(fx_sand_diagonal) X(fx_sand_fall) X(fx_sand_small) X(fx_buff_slideRange) X(fx_buff_slideRange_state)     \
    X(fx_buff_capability) X(fx_buff_capability_state) X(fx_buff_capability_trail)
// clang-format on

/// Each names its template. Tables know them by number.
enum class EffectID {
#define EFFECT_ID(name) name,
    // `None` is 0 and `Effect_Magicline` 1, and so on. `EffectMax` comes after the last and so
    // equals the length of the list.
    EFFECT_IDS(EFFECT_ID)
#undef EFFECT_ID
        EffectMax
};
