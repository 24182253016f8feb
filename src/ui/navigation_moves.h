#pragma once
#include <vector>

#include "ui/scene_navigator.h"

// What the navigator does with the entries of its stack and with the pages and popups that they show. Nobody
// else needs it.
namespace velmora::SceneNavigator::moves {

using Entries = std::vector<NavigationEntry>;

bool isPopup(const NavigationEntry& entry);
bool isScene(const NavigationEntry& entry);
Node& nodeOf(const NavigationEntry& entry);
NavigationEntry take(size_t index);  // out of the stack

// What an entry showed is no longer needed, unless it has been opened again meanwhile.
void dismiss(const NavigationEntry& entry);

// What is on its way out still covers what lies below, but its controls have done their work: a second tap
// must neither repeat the first nor reach through. And nothing new may grow on it.
void leaves(Node& node);
void stays(Node& node);
bool isLeaving(Node* node);
Node* parentThatStays(Node* parent);

// Those of the highest page that says something. They move with the pages: to the left with -1, to the right
// with 1, at once with 0.
void showBars(int direction);

// The top entry comes in the place of `from`; what was dropped goes with that.
void showTop(const NavigationEntry& from, Entries dropped, bool slide);

}  // namespace velmora::SceneNavigator::moves
