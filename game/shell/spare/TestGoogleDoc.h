#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Posts a text to a web application behind a spreadsheet, for tests.
class TestGoogleDoc : public Component {
public:
    static void Describe(TypeBuilder<TestGoogleDoc>& type);

    std::string url;
    std::string addTest = "test";

    void SendDataToGoogleSheet() {}                ///< sends nothing
    Routine PostToGoogleSheets(std::string text);  ///< logs the answer
};

}  // namespace Game
