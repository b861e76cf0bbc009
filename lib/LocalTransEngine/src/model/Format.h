#pragma once

#include <bit>
#include <cstdint>

// What the readers and the writers of a pack's binary files agree on. README.md describes the layouts.
namespace trans {

static_assert(std::endian::native == std::endian::little, "The files are little-endian and are read in place.");

/// A word's position in a vocabulary.
using LabelId = std::uint32_t;
constexpr LabelId invalidLabelId = 0xFFFFFFFF;

using FileOffset = std::int64_t;
/// In the index: the word has no tree. In a node: the key has no record.
constexpr FileOffset noOffset = -1;
/// In a node: the key has no child.
constexpr FileOffset noChild = 0;

/// The first byte of a record file.
constexpr std::uint8_t recordMagic = 0xFF;

constexpr char phraseTableSuffix[] = ".bintrc";
constexpr char languageModelSuffix[] = ".binlm";
constexpr char indexSuffix[] = ".idx";
constexpr char treeSuffix[] = ".srctree";
constexpr char recordSuffix[] = ".tgtdata";
constexpr char sourceVocabularySuffix[] = ".srcvoc";
constexpr char targetVocabularySuffix[] = ".tgtvoc";

/// A record of the language model. Both are logarithms to base 10.
struct NgramRecord {
    float probability = 0;
    float backOff = 0;
};

} // namespace trans
