#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Sends a text to a web application that writes into a spreadsheet, for tests.
class TestGoogleDoc : public Component {
public:
    static void Describe(TypeBuilder<TestGoogleDoc>& type);

    std::string url;
    std::string addTest = "test";

    void SendDataToGoogleSheet() {}                ///< does nothing (despite its name)
    Routine PostToGoogleSheets(std::string text);  ///< sends the text and logs the result
};

}  // namespace Game
