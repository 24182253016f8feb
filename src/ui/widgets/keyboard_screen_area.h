#pragma once
#include <vector>

#include "engine/controls/input_field.h"
#include "engine/controls/scroll_view.h"

namespace velmora {

// Keeps the field that is typed into above the on-screen keyboard: its content glides up while a field has
// the focus and back afterwards. As a scroll type it moves a scroll view's content to the place set for each
// field; the fields tell it when their edit begins and ends.
class KeyboardScreenArea : public Component {
 public:
  // Of the keyboard now on the screen, in units. A desktop has none: its top is the screen's lower edge.
  static inline float keyboardHeight = 0;

  bool isScrollrectType = false;
  bool isBasedOnPosition = false;  // the raised place is positionRatio itself, whatever the keyboard
  float movementVelocity = 2;      // the share of the way left that is covered in a second
  float positionRatio = 50;        // otherwise: how far above the keyboard the content's origin goes
  Ref<Node> content;
  Ref<ScrollView> scrollRect;
  std::vector<Ref<InputField>> inputFields;
  std::vector<float> targetYPos;  // by the number given to Onclick

  void Onclick(int index);
  void OnEditEnd();

  void started() override;
  void lateUpdate() override;
  static void describe(Describe& t);

 private:
  void Move();
  void FollowSelectedField();
  void glide(float y);
  float keyboardTop() const;

  Vec2 restPosition_;
  bool isEditing_ = false;
  int selectedFieldIndex_ = 0;
};

}  // namespace velmora
