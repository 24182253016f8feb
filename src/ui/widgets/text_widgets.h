#pragma once
#include <string>

#include "engine/controls/input_field.h"
#include "engine/image.h"

namespace velmora {

// How much of a field's limit is used: 12/140. It counts from the first change on.
class TextCharacterCounter : public Component {
 public:
  Ref<InputField> inputField;
  Ref<Label> countText;

  void started() override;
  static void describe(Describe& t);

 private:
  void ShowCount();
};

// Writes the text of a key on its own node's label, with something around it. In a language that is read from
// left to right only `textToAppendBefore` is shown, and it stands behind.
class TextLocaliserUI : public Component {
 public:
  std::string localisedString;  // the key
  std::string textToAppendBefore, textToAppendAfter;

  void started() override;
  static void describe(Describe& t);
};

// A line below the text, as long as the text is.
class UnderlineText : public Component {
 public:
  void started() override;
  void lateUpdate() override;

 private:
  Ref<Label> text_;
  Ref<Node> underline_;
};

}  // namespace velmora
