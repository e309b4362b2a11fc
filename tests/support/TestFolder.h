#pragma once

#include <cstdlib>
#include <filesystem>
#include <set>
#include <stdexcept>
#include <string>

/// An empty temporary folder, deleted by the destructor.
class TestFolder {
public:
    TestFolder() {
        auto pattern = (std::filesystem::temp_directory_path() / "veltrane-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("No folder for the test: " + pattern);
        path = pattern;
    }
    ~TestFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }
    std::filesystem::path operator/(const std::string& name) const { return path / name; }
    std::set<std::string> Names() const {
        std::set<std::string> names;
        for (auto& entry : std::filesystem::directory_iterator(path)) names.insert(entry.path().filename());
        return names;
    }

private:
    std::filesystem::path path;
};
