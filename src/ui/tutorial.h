#pragma once
#include <string>

#include "engine/component.h"
#include "engine/describe.h"

namespace velmora {

// Where on the bubble its arrow stands: the side first, then the place on it.
enum class ArrowDirection {
  UpRight,
  UpMiddle,
  UpLeft,
  RightUp,
  RightMiddle,
  RightDown,
  DownRight,
  DownMiddle,
  DownLeft,
  LeftUp,
  LeftMiddle,
  LeftDown
};
template <>
inline constexpr std::string_view enumNames<ArrowDirection>[] = {
    "upRight",   "upMiddle",   "upLeft",   "rightUp", "rightMiddle", "rightDown",
    "downRight", "downMiddle", "downLeft", "leftUp",  "leftMiddle",  "leftDown"};

// On which side of the control the bubble stands.
enum class GuideDirection { Up, Right, Down, Left };
template <>
inline constexpr std::string_view enumNames<GuideDirection>[] = {"up", "right", "down", "left"};

// One first step that a screen explains. Steps stand beside their screen's TutorialManager, in their order:
//
//   <TutorialManager sceneTutorialObjects="play chat"/>
//   <Tutorial id="2" tutorialObjectName="Play" titleKey="Tutorial2_Title" descriptionKey="Tutorial2_Text"
//             guideDirection="up" arrowDirection="downMiddle" isForce="true" analyticEventName="..."/>
class Tutorial : public Component {
 public:
  std::string id;                    // "0" to "21"
  std::string dependentToId = "-1";  // must be done first; a negative one never blocks
  std::string tutorialObjectName;    // what it points at
  bool hasTrigger = true;            // a tap on that completes it
  bool isShining = false;
  bool hasGuide = true;  // the bubble
  std::string titleKey, descriptionKey;
  ArrowDirection arrowDirection = ArrowDirection::DownMiddle;
  GuideDirection guideDirection = GuideDirection::Up;
  bool isForce = false;  // nothing else works until it is done; otherwise a tap anywhere completes it
  std::string analyticEventName;
  static void describe(Describe& t);
};

}  // namespace velmora
