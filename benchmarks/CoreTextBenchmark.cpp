// Our strings and containers against the libraries that do the same work.

#include "benchmarks/Allocations.h"
#include "benchmarks/Ratio.h"
#include "core/containers/HashedMap.h"
#include "core/text/StringEncoded.h"

#include <benchmark/benchmark.h>
#include <unicode/unistr.h>

#include <numeric>
#include <random>
#include <unordered_map>
#include <vector>

namespace morvik::bench {
namespace {

using benchmark::DoNotOptimize;

// Measures four things: widening UTF-8 against ICU, appending to a List against std::vector,
// looking up in a HashedMap against std::unordered_map, and the allocations that copying and
// cutting a String cost. Inputs are built outside the measured lambdas, and DoNotOptimize keeps
// the compiler from dropping results that nobody reads. Widening builds a new string from a
// hundred sentences in each call, on both sides.
void Widening(std::string_view what, std::string_view sentence) {
    std::string text;
    for (int count = 0; count < 100; ++count) {
        text += sentence;
    }
    CompareWithYardstick(
        what, 1.5, [&] { DoNotOptimize(String(text).Pointer()); },
        [&] { DoNotOptimize(icu::UnicodeString::fromUTF8(text).getBuffer()); });
}

// The text is formatted outside the lambda, as its own allocations would otherwise count.
void Sharing() {
    const String text = Format(u"photo_%d.jpg", 1);
    ReportAllocations("allocations in a copy of a string and a substring", [&] {
        DoNotOptimize(String(text).Pointer());
        DoNotOptimize(text.Sub(2, 5).Pointer());
    });
}

// Starts from an empty array each time, so the cost of growing is included. The sum, 49,995,000,
// fits an int.
template <class Array>
void AppendAndWalk() {
    Array array;
    for (int value = 0; value < 10000; ++value) {
        array.push_back(value);
    }
    DoNotOptimize(std::accumulate(array.begin(), array.end(), 0));
}

// Both maps hold all keys that are looked up, so the results are dereferenced unchecked. A key
// that occurs twice is one entry but is still looked up twice.
template <class StandardKey, class Key, class Convert>
void LookUp(std::string_view what, const std::vector<StandardKey>& standardKeys, Convert convert) {
    std::unordered_map<StandardKey, int> standard;
    HashedMap<Key, int> ours(0.75f);
    std::vector<Key> keys;
    for (const StandardKey& key : standardKeys) {
        standard[key] = 1;
        ours[convert(key)] = 1;
        keys.push_back(convert(key));  // made anew, so that no look-up is settled by shared storage
    }
    const auto lookUpOurs = [&] {
        for (const Key& key : keys) {
            DoNotOptimize(*ours.Find(key));
        }
    };
    const auto lookUpStandard = [&] {
        for (const StandardKey& key : standardKeys) {
            DoNotOptimize(standard.find(key)->second);
        }
    };
    CompareWithYardstick(what, 1.5, lookUpOurs, lookUpStandard);
}

void LookUps() {
    std::vector<uint32_t> hashes;
    std::vector<std::u16string> names;
    // The default seed gives the same keys in each run, which keeps runs comparable.
    std::minstd_rand random;
    for (int count = 0; count < 1000; ++count) {
        hashes.push_back(random());
        names.emplace_back(Format(u"marker_%u", random() % 100000).View());
    }
    LookUp<uint32_t, uint32_t>("HashedMap by number / std::unordered_map", hashes, std::identity());
    LookUp<std::u16string, String>("HashedMap by name / std::unordered_map", names,
                                   [](const auto& name) { return String(name); });
}

}
}

int main() {
    using namespace morvik::bench;
    Widening("UTF-8 to UTF-16, plain / ICU", "A day at the sea with the whole family. ");
    // This mix has UTF-8 sequences of one to four bytes, and the last character becomes a
    // surrogate pair. The sentence before is plain ASCII.
    Widening("UTF-8 to UTF-16, mixed / ICU", "Été à la mer, день у моря, 海の一日 😀 ");
    Sharing();
    CompareWithYardstick("List append and walk / std::vector", 1.2, AppendAndWalk<morvik::List<int>>,
                         AppendAndWalk<std::vector<int>>);
    LookUps();
}
