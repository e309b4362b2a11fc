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
//               { "name": "Play", "template": "UI/Parts/Key",
//                 "components": [ { "Game.Label": { "text": "Go" } } ],
//                 "children": [ { "name": "Icon", "scale": [2, 2, 2] } ] } ] }
//     ] }
//
// A template file holds one such object, without the "objects" around it. An object with a "template" is a
// copy of it, and its other values replace those of the template. A component changes the template's
// component of the same type, if there is one, and is added otherwise. In the same way, a child changes the
// template's child of the same name, unless it has a "template" itself; the name "Tab/Icon" leads to an
// object further down.
//
// A field is given by its name, its alias or a former name. The values of fields:
//
//     numbers, booleans, texts, null   as they are; a single character as a text
//     enumerations                     the name of the value
//     vectors, rectangles              [x, y], [x, y, z] …; [x, y, width, height]
//     colours                          [red, green, blue] or [red, green, blue, alpha], from 0 to 1
//     rotations                        [x, y, z] in degrees
//     records                          { "field": value }; behind a pointer, "$type" chooses a derived class
//     lists and maps                   [ … ] and { "key": value }
//     resources                        their path
//     references                       the path of an object: "/Menu/Play" from the top of the file,
//                                      "Handle/Knob" below the component's own object, "." for that object. A
//                                      field for a component gets the object's component of that type.
//     calls                            see AuthoredCalls
//     values of any type               a number, a text, true or false
//
// Anything else throws a FormatError with the file, the position and the reason. The objects that were
// already created are destroyed.

/// Adds the objects of a scene file to a scene. They are inactive until the caller activates them.
void ReadScene(World& world, Scene& scene, const std::string& name, std::string_view text);
/// Adds the object of a template file to a scene and returns it. The object is inactive.
SceneObject* ReadTemplate(World& world, Scene& scene, const std::string& name, std::string_view text);

}  // namespace platform
