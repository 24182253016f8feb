#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/label.h"

namespace velmora {

// What a machine can see of a screen.
class ScreenCheck {
 public:
  ScreenCheck();

  // Fails the test for each text that is cut, too small to be read, over the edge of its place or of the
  // screen, or a key.
  void look(const std::string& screen);
  std::string neverSeen() const;  // templates

 private:
  void lookAt(const Label& label, const std::string& screen);
  void findTemplates(const Node& node);

  std::vector<std::pair<std::string, std::unique_ptr<Node>>> unseen_;  // templates
  std::set<std::string> told_;
};

}  // namespace velmora
