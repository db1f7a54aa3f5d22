#pragma once
// Scans as chance makes them: as many of every kind as one likes.

#include "cropphotos/scan.h"

#include <random>
#include <span>

// Equal seeds give equal scans on every machine.
class Dice {
public:
    explicit Dice(uint32_t seed)
        : m_random(seed)
    {
        m_random.discard(10);  // neighbouring seeds begin alike
    }

    double Between(double low, double high)
    {
        return low + (high - low) * (static_cast<double>(m_random()) / std::minstd_rand::max());
    }
    // Both ends are included.
    int32_t Whole(int32_t low, int32_t high)
    {
        return low + static_cast<int32_t>(m_random() / 16 % (high - low + 1));
    }

private:
    std::minstd_rand m_random;
};

struct ScanKind {
    const char* name;
    // What makes it differ from some prints on a white lid.
    void (*change)(Dice& dice, ScanRecipe& scan);
};

std::span<const ScanKind> ScanKinds();

ScanRecipe RollScan(const ScanKind& kind, uint32_t seed);
