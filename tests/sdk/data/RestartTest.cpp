#include <cstdio>
#include <gtest/gtest.h>

#include "tests/support/TestFolder.h"

namespace {

/// Runs the program stored_values, which lies beside this one, and returns what it prints.
std::string RunProgram(const std::string& arguments) {
    auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "stored_values";
    auto output = popen((program.string() + ' ' + arguments + " 2>&1").c_str(), "r");
    std::string text;
    for (int c; (c = fgetc(output)) != EOF;) text += static_cast<char>(c);
    auto status = pclose(output);
    return status == 0 ? text : text + "It ended with status " + std::to_string(status);
}

TEST(RestartTest, ValuesOfEveryTypeComeBackInANewProcess) {
    for (std::string form : {"Binary", "Json", "DictionaryBinary", "DictionaryJson"}) {
        for (std::string kind : {"typed", "values"}) {
            TestFolder folder;
            auto arguments = folder.Path().string() + ' ' + form + ' ' + kind;
            EXPECT_EQ(RunProgram("write " + arguments), "") << form << ' ' << kind;
            EXPECT_EQ(RunProgram("read " + arguments), "") << form << ' ' << kind;
        }
    }
}

TEST(RestartTest, ValuesComeBackAfterTheirContainerHasChangedItsForm) {
    for (std::string kind : {"typed", "values"}) {
        TestFolder folder;
        EXPECT_EQ(RunProgram("write " + folder.Path().string() + " Json " + kind), "");
        for (int start = 0; start < 3; ++start)
            EXPECT_EQ(RunProgram("read " + folder.Path().string() + " JsonThenBinary " + kind), "") << kind;
    }
}

}  // namespace
