/*
 * Declares the call that registers the match scene's component types.
 */
#pragma once

void RegisterMatchScene();
