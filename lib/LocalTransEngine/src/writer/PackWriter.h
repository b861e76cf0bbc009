#pragma once

#include <filesystem>
#include <string_view>

// Makes the files of a pair from text. Everything here throws PackError at malformed input or a failed write.
namespace trans {

/// Writes basePath.bintrc.* and basePath.binlm.*, which share their target vocabulary.
///
/// `phrases` has lines "source ||| target ||| translation scores", with " ||| reordering scores" if there are any.
/// `ngrams` is a language model in the ARPA text format.
void writeModels(std::string_view phrases, std::string_view ngrams, const std::filesystem::path& basePath);

/// Writes the pair's configuration: the given sections, and [files] with the size and the checksum of every other file
/// in the pair's folder. So it is the last file to be written.
void writeConfig(std::string_view sections, std::string_view pair, const std::filesystem::path& dataDir);

} // namespace trans
