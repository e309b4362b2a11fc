#pragma once

#include "platform/core/Text.h"

namespace Game {

inline std::string WindowText(const std::string& type, const std::string& key) {
    return R"({ "name": ")" + key +
           R"(", "components": [{ "Platform.Rectangle": {} }, { "Platform.ElementGroup": {} },
                { "Game.)" +
           type + R"(": { "key": ")" + key + R"(" } }] },)";
}

inline std::string MissionText(int id) {
    auto number = NumberText(id);
    return R"({ "name": "Mission )" + number + R"(", "active": false,
                "components": [{ "Game.Mission": { "missionDetails": { "id": )" +
           number + R"( }, "saveOnActivate": true, "saveNameObject": "/Points/Corner" } }],
                "children": [{ "name": "Target", "components": [{ "Game.MissionTarget": { "completedDelay": 1 } }] }] },)";
}

inline std::string EndlessMissionText(int id, const std::string& more = "") {
    auto number = NumberText(id);
    return R"({ "name": "Endless )" + number + R"(", "active": false,
                "components": [{ "Game.MissionGenericBase": { "missionDetails": { "id": )" +
           number + more +
           R"( }, "saveNameObject": ["/Points/Home", "/Triggers/Corner", "/Points/Corner"] } }] },)";
}

/// The text of a scene with all windows, `authored` missions and `endless` ones.
inline std::string MissionScene(int authored, int endless) {
    std::string text = R"({ "objects": [
        { "name": "Player", "components": [{ "Game.Player": { "isPlayer": true } }] },
        { "name": "Points", "children": [{ "name": "Home", "active": false, "position": [5, 0, 0] },
                                         { "name": "Corner", "active": false, "position": [6, 0, 0] }] },
        { "name": "Triggers", "children": [{ "name": "Corner", "position": [7, 0, 0], "rotation": [0, 90, 0] }] },
        { "name": "Managers", "components": [{ "Game.GameManager": {} }, { "Game.ZQPluginsBinding": {} },
            { "Game.MissionController": {
                "missions": ["/Mission 0", "/Mission 1", "/Mission 2", "/Mission 3", "/Mission 4"],
                "genericMissions": ["/Endless 100", "/Endless 101"], "bonusMissions": ["/Endless 999999"],
                "missionsPointSavesParent": "/Points", "missionsTriggerSavesParent": "/Triggers" } }] },)";
    for (int id = 0; id < authored; ++id) text += MissionText(id);
    text += EndlessMissionText(endless) + EndlessMissionText(endless + 1) +
            EndlessMissionText(MissionDetails::FirstBonusId, R"(, "isBonusMission": true)");
    text +=
        R"({ "name": "Windows", "components": [{ "Veltrane.UI.Internal.WindowGroup": {} }], "children": [)";
    text +=
        R"({ "name": "Missions", "components": [{ "Platform.Rectangle": {} }, { "Platform.ElementGroup": {} },
        { "Game.MissionsWindow": { "key": "Missions", "uIMissionTemplate": "/Windows/Missions/Entry",
            "firstuIMissionTemplate": "/Windows/Missions/Entry", "uIMissionParent": "/Windows/Missions" } }],
        "children": [{ "name": "Entry", "active": false, "components": [{ "Game.UIMission": {} }] }] },)";
    for (auto type : {"MainMenuWindow", "GameplayWindow", "EmptyWindow", "MissionWindow", "PhoneHUD",
                      "ResultsWindow", "SettingsWindow", "StoreWindow"}) {
        text += WindowText(type, type);
    }
    text += WindowText("RateMeWindow", "Rate Me Window") + WindowText("LoadingWindow", "Loading Window");
    text.pop_back();  // the last comma
    return text + "] }] }";
}

}  // namespace Game
