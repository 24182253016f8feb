#pragma once
#include <string>
#include <vector>

#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// A picture, and what is said beside it.
struct RecordInfoSection {
  std::string imagePath;
  std::vector<std::string> texts;
};

struct RecordInfoContent {
  std::string title;
  std::vector<RecordInfoSection> sections;
};

RecordInfoSection aboutHearts();  // the same for all kinds of record games

class RecordInfoCell : public Component {
 public:
  Ref<Image> image;
  Ref<Label> content;

  void Setup(const RecordInfoSection& section);
  static void describe(Describe& t);
};

// Explains how something works, with pictures.
class RecordInfoPopup : public Component {
 public:
  Ref<Label> title;
  Ref<Node> cell, cellParent;

  static void Open(const RecordInfoContent& content);
  void Setup(const RecordInfoContent& content);
  void Close();
  static void describe(Describe& t);
};

}  // namespace velmora
