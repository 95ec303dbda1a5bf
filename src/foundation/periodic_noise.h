// Value noise that repeats, for textures that tile. Every corner of the lattice is hashed once.
#pragma once

#include <cstddef>
#include <vector>

#include "foundation/shaping.h"

constexpr int wrapIndex(int i, int period) { return (i % period + period) % period; }

// A position between two lattice lines: the line below, wrapped into the period, and the eased way
// to the next.
struct LatticeStep {
    std::size_t line;
    double weight;

    LatticeStep(double position, int period) {
        int below = static_cast<int>(position);
        below -= below > position;
        weight = smoothstep01(position - below);
        while (below < 0) below += period;
        while (below >= period) below -= period;
        line = static_cast<std::size_t>(below);
    }
};

// Repeats with period 1 in both directions, with `period` cells in between.
class PeriodicNoise2D {
  public:
    // hash(i, k): the value at lattice column i and row k, both 0 to period - 1.
    template <typename Hash>
    PeriodicNoise2D(int period, Hash hash)
        : period_(period), pitch_(static_cast<std::size_t>(period) + 1), corners_(pitch_ * pitch_) {
        for (int k = 0; k <= period; ++k)
            for (int i = 0; i <= period; ++i)
                corners_[static_cast<std::size_t>(k) * pitch_ + static_cast<std::size_t>(i)] =
                    hash(i % period, k % period);
    }

    double operator()(double u, double v) const {
        const LatticeStep x(period_ * u, period_), y(period_ * v, period_);
        const double* corner = &corners_[y.line * pitch_ + x.line];
        return blend(blend(corner[0], corner[1], x.weight),
                     blend(corner[pitch_], corner[pitch_ + 1], x.weight), y.weight);
    }

  private:
    int period_;
    std::size_t pitch_;  // one more than the period: the last line repeats the first
    std::vector<double> corners_;
};
