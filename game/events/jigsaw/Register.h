/*
 * Declares the call that registers the jigsaw's components and map hooks.
 */
#pragma once

void RegisterJigsaw();
