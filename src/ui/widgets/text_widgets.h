#pragma once
#include <string>

#include "engine/controls/input_field.h"
#include "engine/image.h"

namespace velmora {

// The key of a text, for fields that scenes fill.
struct LocalisedString {
  std::string key;
  std::string value() const;  // in the game's language; the key itself when there is no such text
};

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

// Fills its own text once, with something fixed around it: a colon after it in English stands before it in
// Arabic.
class TextLocaliserUI : public Component {
 public:
  LocalisedString localisedString;
  std::string textToAppendBefore;  // follows the text in a left-to-right language
  std::string textToAppendAfter;   // right-to-left languages only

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
