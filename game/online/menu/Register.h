/*
 * Gives access to the one call that registers the main menu's components.
 */
#pragma once

void RegisterMainMenu();
