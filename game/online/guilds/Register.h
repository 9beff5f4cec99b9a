/*
 * Declares the single call that registers the guild feature.
 */
#pragma once

void RegisterGuilds();
