#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <string>

struct Example {
    std::string input;
    std::string expected;
};

template <class Step>
void expectExamples(Step step, std::initializer_list<Example> examples)
{
    for (const auto& [input, expected] : examples)
        EXPECT_EQ(step(input), expected) << "for: " << input;
}

/// A temporary folder with the given files, each a name and its content.
class ListFolder {
public:
    ListFolder(std::initializer_list<std::pair<std::string, std::string>> files)
    {
        std::string name = std::filesystem::temp_directory_path() / "word-lists-XXXXXX";
        if (!mkdtemp(name.data()))
            throw std::runtime_error("no temporary folder");
        path = name;
        for (const auto& [file, content] : files)
            std::ofstream(path / file) << content;
    }
    ListFolder(const ListFolder&) = delete;
    ~ListFolder() { std::filesystem::remove_all(path); }

    std::filesystem::path path;
};
