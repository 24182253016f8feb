#pragma once
#include <string>

// Which first steps the player has seen: "Tutorials.json" in the data folder, with the ids "0" to "21".
namespace velmora::TutorialProgressFile {

bool Passed(const std::string& id);  // false for an unknown one, and without a readable file
void Set(const std::string& id, bool passed);
void SetAll(bool passed);

}  // namespace velmora::TutorialProgressFile
