#pragma once
#include <memory>
#include <string>

#include "engine/node.h"

namespace velmora {

// Scenes and templates are XML files below assets/. Lower-case elements are nodes, the others components:
//
//   <node name="Popup" size="900 600">
//     <PopupView popupTitle="title"/>                         references by id
//     <node id="title" name="Title" anchor="top" pos="0 -40" size="800 80"><Label key="Cancel"/></node>
//     <use template="button" id="ok" pos="0 60" anchor="bottom">     places another file
//       <at id="text"><Label key="OK"/></at>                   changes something inside it
//       <at><Button click="ButtonCallback(0)"/></at>           or its topmost node
//     </use>
//   </node>
//
// Ids are local to their file; inner ones are reached as "ok.text". A node's attributes: id, name,
// active, anchor (center, top, bottom, left, right, top-left ..., stretch, top-stretch, bottom-stretch,
// left-stretch, right-stretch, across, down, or four numbers: left bottom right top), pivot (by default it
// follows the anchor), pos, size (beyond stretched anchors), inset (left top right bottom, for stretched
// ones), scale, turn.
//
// A reference is an id, or "template:name" for a template of its own file. An event names a handler, with an
// optional argument: click="Open", click="Pick(2)", click="Buy(coins)", click="Press(#id)". The component
// that has it is looked for on the node and its parents; "id.Open" names it.
//
// Whatever doesn't fit is a SceneError that names file and line.
class SceneFile {
 public:
  // A new tree from the file. Blanks in names ("Main Scene") are underscores in file names.
  static std::unique_ptr<Node> scene(const std::string& name);
  static std::unique_ptr<Node> make(const std::string& templateName);
  // The one shared tree of a template, never in a scene: for cloning.
  static Node& shared(const std::string& name);
  static void forgetShared();
};

// A new copy of the template of that name, last below the parent.
Node& instantiate(const std::string& templateName, Node& parent);

}  // namespace velmora
