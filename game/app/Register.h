/*
 * Called by RegisterGame, before the first scene is loaded.
 */
#pragma once

void RegisterApp();
