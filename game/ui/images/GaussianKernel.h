#pragma once

#include <cmath>
#include <numbers>
#include <vector>

struct GaussianKernel {
    /// Weights of a blur around the middle one. They are not brought to a sum of 1.
    static std::vector<float> Calculate(double sigma, int size) {
        std::vector<float> weights;
        for (int place = 0; place < size; ++place) {
            const int away = place - size / 2;
            weights.push_back(static_cast<float>(std::exp(-away * away / (2 * sigma * sigma)) /
                                                 (sigma * std::sqrt(2 * std::numbers::pi))));
        }
        return weights;
    }
};
