#pragma once

#include <string>
#include <string_view>

#include "platform/scene/World.h"

namespace platform {

// Scene files are JSON, with comments allowed:
//
//     { "objects": [
//         { "name": "Menu", "tag": "Start", "layer": "UI", "active": false,
//           "position": [0, 1.5, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//           "components": [
//               { "Game.Door": { "width": 2.5, "handle": "Handle", "opened": [ … ] } },
//               { "Platform.Light": {}, "enabled": false } ],
//           "children": [
//               { "name": "Handle" },
//               { "name": "Play", "template": "UI/Button",
//                 "components": [ { "Game.Label": { "text": "Go" } } ],
//                 "children": [ { "name": "Icon", "scale": [2, 2, 2] } ] } ] }
//     ] }
//
// A template file holds one such object, without the "objects" around it. What an object says beside
// "template" stands over what the template says; a component of a type that the template has already is that
// one. So is a child named like one of the template's, unless it has a template itself; "Tab/Icon" names one
// further down.
//
// Fields go by name, alias or former name. Their values:
//
//     numbers, booleans, texts, null   as they are; a single character as a text
//     enumerations                     the name of the value
//     vectors, rectangles              [x, y], [x, y, z] …; [x, y, width, height]
//     colours                          [red, green, blue] or [red, green, blue, alpha], from 0 to 1
//     rotations                        [x, y, z] in degrees
//     records                          { "field": value }; behind a pointer also "$type" for a derived class
//     lists and maps                   [ … ] and { "key": value }
//     resources                        their path
//     references                       "/Menu/Play" from the top of the file, "Handle/Knob" below the own
//                                      object, "." for that itself: to the object, or its component of the
//                                      field's type
//     calls                            see AuthoredCalls
//     values of any type               a number, a text, true or false
//
// Everything else is refused: a FormatError with the file, the place and the reason, and nothing is left
// behind.

/// The new objects come to the scene, not yet active.
void ReadScene(World& world, Scene& scene, const std::string& name, std::string_view text);
SceneObject* ReadTemplate(World& world, Scene& scene, const std::string& name, std::string_view text);

}  // namespace platform
