#pragma once

#include <bit>
#include <cstdint>

// What the readers and the writers of a pack's binary files agree on. README.md describes the layouts.
namespace trans {

static_assert(std::endian::native == std::endian::little, "The files are little-endian and are read in place.");

/// A word's position in a vocabulary.
using LabelId = std::uint32_t;
constexpr LabelId kInvalidLabelId = 0xFFFFFFFF;

using FileOffset = std::int64_t;
/// In the index: the word has no tree. In a node: the key has no record.
constexpr FileOffset kNoOffset = -1;
/// In a node: the key has no child.
constexpr FileOffset kNoChild = 0;

/// The first byte of a record file.
constexpr std::uint8_t kRecordMagic = 0xFF;

constexpr char kPhraseTableSuffix[] = ".bintrc";
constexpr char kLanguageModelSuffix[] = ".binlm";
constexpr char kIndexSuffix[] = ".idx";
constexpr char kTreeSuffix[] = ".srctree";
constexpr char kRecordSuffix[] = ".tgtdata";
constexpr char kSourceVocabularySuffix[] = ".srcvoc";
constexpr char kTargetVocabularySuffix[] = ".tgtvoc";

/// A record of the language model. Both are logarithms to base 10.
struct NgramRecord {
    float probability = 0;
    float backOff = 0;
};

} // namespace trans
