/*
 * Declares the one call that registers star components and start steps.
 */
#pragma once

void RegisterStars();
