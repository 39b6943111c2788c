/*
 * Wraps the engine so that its state can be stored as text and read back to continue the same
 * sequence. The classic locale on both sides keeps digit grouping out of that text.
 */
#include "highlight/generator/RandomGenerator.h"

#include "core/diagnostics/Trace.h"

#include <cctype>
#include <locale>
#include <sstream>
#include <stdexcept>

namespace morvik::zarvo {

namespace {

// The engine's own reader would also take a negative word, and a position of 64 bits.
bool BeginsWithWords(std::istream& in, size_t count) {
    for (size_t index = 0; index < count; ++index) {
        uint32_t word = 0;
        if (!std::isdigit((in >> std::ws).peek()) || !(in >> word)) {
            return false;
        }
    }
    return true;
}

}

RandomGenerator::RandomGenerator(const std::string& state) {
    std::istringstream in(state);
    in.imbue(std::locale::classic());
    // Checks all 625 numbers first, then rewinds so that the engine reads them itself.
    if (!BeginsWithWords(in, Engine::state_size + 1) || !(in.seekg(0) >> m_engine)) {
        throw std::invalid_argument("Bad serialization state on random number generator.");
    }
}

uint32_t RandomGenerator::next(uint32_t lo, uint32_t hi) {
    // Drawn even for an empty range, so that each call costs one word. With 5 and 8, a word of 10
    // gives 6.
    const uint32_t word = next();
    return hi == lo ? lo : lo + word % (hi - lo);
}

void RandomGenerator::reseed() {
    reseed(std::random_device("/dev/urandom")());
}

void RandomGenerator::reseed(uint32_t seed) {
    Debug::Trace(TraceLevel::Debug, "RandomGenerator::reseed(%u)\n", seed);
    m_engine.seed(seed);
}

std::string RandomGenerator::serialize() const {
    std::ostringstream out;
    out.imbue(std::locale::classic());
    out << m_engine;
    return out.str();
}

}
