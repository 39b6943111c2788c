#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace morvik {

// What is kept of a series of samples. Not synchronised.
template <class Value, class Real = double>
struct Aggregate {
    int64_t count = 0;
    Value sum = 0;
    Real sumOfSquares = 0;
    Value maximum = 0;
    Value minimum = 0;

    void Add(Value sample) {
        Merge({1, sample, static_cast<Real>(sample) * static_cast<Real>(sample), sample, sample});
    }

    // The zeros of an empty `other` count as its extremes.
    void Merge(const Aggregate& other) {
        maximum = count == 0 ? other.maximum : std::max(maximum, other.maximum);
        minimum = count == 0 ? other.minimum : std::min(minimum, other.minimum);
        count += other.count;
        sum += other.sum;
        sumOfSquares += other.sumOfSquares;
    }

    Real GetMean() const { return count < 1 ? 0 : static_cast<Real>(sum) / static_cast<Real>(count); }

    Real GetStandardDeviation() const {
        // Rounding can take the difference below 0 when all samples are equal.
        const Real spread = std::max<Real>(sumOfSquares - static_cast<Real>(sum) * GetMean(), 0);
        return count < 2 ? 0 : std::sqrt(spread / static_cast<Real>(count - 1));
    }
};

}
