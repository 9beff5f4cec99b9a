#pragma once

#include <string>
#include <vector>

/// `assets/situations/levels.csv` as its authors write it. Only the word `harder` is ever changed.
class LevelRows {
public:
    LevelRows();

    const std::string& Situation(int id) const { return Of(id).situation; }
    /// In tenths, as all that it is set to.
    int Harder(int id) const;
    /// Returns what it has got: a tenth less when the career already has that very level.
    int SetHarder(int id, int harder);

    void Write() const;

private:
    struct Row {
        int id = 0;
        std::string match, situation, variant;
    };
    const Row& Of(int id) const;

    std::string head;
    std::vector<Row> rows;
};
