#pragma once
#include <memory>
#include <vector>

#include "engine/controls/input_field.h"
#include "engine/controls/recycling_list.h"
#include "engine/graphic.h"
#include "features/profile/player_popup.h"
#include "model/clan/clan_model.h"
#include "ui/bars/tab_bar.h"

namespace velmora {

// What the members of the player's clan write, and what happens to them, the latest below. All of it is in
// the clan, which real-time events change whatever is on the screen: this only shows it.
class ClanChatController : public Component {
 public:
  Ref<RecyclingList> chatScrollView;
  Ref<Node> noMessages;  // in place of the first one
  Ref<UserPopup> userPopup;

  // The button that brings the bar to write in, and that bar, at the screen's lower edge.
  Ref<FadeGroup> enableChatButton, inputBar;
  Ref<InputField> chatInputField;

  // Shows this clan, or what has changed about it. The tab bar makes way for the bar to write in.
  void Setup(std::shared_ptr<ClanModel> clan, Ref<TabBar> tabBar);
  void Refresh();
  void ShowLatest();  // for whoever opens the chat; who has only looked at a profile reads on
  void ShowInputField();
  void SendMessage();
  void ShowPlayer(const AbstractPlayer& player);  // as they are today

  const ClanModel& clan() const { return *clanModel_; }
  const ClanFeed::Entry& entry(int index) const { return shown_.at(static_cast<size_t>(index)); }

  void created() override;
  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  Routine HideInputField();
  void CloseInputField();
  void ScrollToBottom();

  std::shared_ptr<ClanModel> clanModel_;
  Ref<TabBar> tabBar_;
  std::vector<ClanFeed::Entry> shown_;
  bool isInputFieldShown_ = false;
};

}  // namespace velmora
