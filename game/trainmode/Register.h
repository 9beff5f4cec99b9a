#pragma once

/// The shooting practice.
void RegisterTrainMode();
