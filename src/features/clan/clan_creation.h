#pragma once
#include "features/clan/clan_form.h"

namespace velmora {

// Where a player without a clan founds one. What has been typed stays until the clan is there.
class ClanCreationController : public Component {
 public:
  Ref<ClanForm> form;

  void ConfirmButtonOnClick();

  void started() override;
  static void describe(Describe& t);

 private:
  void RequestCreation();
  void OpenShop();
};

}  // namespace velmora
