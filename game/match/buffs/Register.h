/*
 * Declares the registration of the buff windows, view and start step.
 */
#pragma once

void RegisterBuffs();
