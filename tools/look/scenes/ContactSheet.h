/*
 * Gathers pictures in rows and pastes them into one RGB image with a gap after each. Finish
 * measures the rows first and copies afterwards, without changing them.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "runtime/draw/RenderTarget.h"

/// Pictures in rows, from the top left; those of a row are equally high.
class ContactSheet {
public:
    void Add(const rt::RenderTarget& picture) { rows.back().push_back(*picture.Read()); }
    void NextRow() { rows.emplace_back(); }

    rt::Image Finish() const {
        int width = 0, height = 0;
        for (const auto& row : rows) {
            if (row.empty()) continue;
            // The first picture stands for its whole row, so a row needs pictures of one size.
            width = std::max(width, static_cast<int>(row.size()) * (row[0].width + Gap));
            height += row[0].height + Gap;
        }
        rt::Image sheet(width, height, rt::PixelFormat::Rgb);
        for (const auto& row : rows) {
            int left = 0;
            for (const rt::Image& picture : row) {
                // y counts upwards: rows 100 and 50 high make a sheet of 158, with the first row
                // at 58 to 157 and the second at 4 to 53.
                for (int y = 0; y < picture.height; ++y)
                    for (int x = 0; x < picture.width; ++x)
                        sheet.SetPixel(left + x, height - picture.height + y, picture.Pixel(x, y));
                left += picture.width + Gap;
            }
            if (!row.empty()) height -= row[0].height + Gap;
        }
        return sheet;
    }

private:
    static constexpr int Gap = 4;
    // Starts with one empty row, as Add needs a last row; Finish skips rows left empty.
    std::vector<std::vector<rt::Image>> rows{1};
};
