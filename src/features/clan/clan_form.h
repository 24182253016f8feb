#pragma once
#include <string>

#include "engine/controls/input_field.h"
#include "model/clan/clan_model.h"
#include "ui/widgets/toggle_switch.h"

namespace velmora {

// What the founder of a clan decides, and may change later.
class ClanForm : public Component {
 public:
  Ref<InputField> clanName, clanDesc, clanMinLevel;
  Ref<ToggleSwitch> clanTypeSwitch;           // the left side is private
  Ref<Label> clanNameLength, clanDescLength;  // how much of their limits is used

  void Show(const ClanModel& clan);
  bool IsComplete() const;
  ClanEditData ReadForm() const;  // without a level: the lowest that a clan may ask for

  void created() override;
  static void describe(Describe& t);

 private:
  void ShowLengths();
};

namespace ClanFormValidator {

// All that is wrong with it, a line each; empty when nothing is.
std::string Validate(const ClanEditData& form);

}  // namespace ClanFormValidator
}  // namespace velmora
