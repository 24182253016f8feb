#pragma once
#include "engine/controls/recycling_list.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/clan/clan_view.h"

namespace velmora {

// The games that the player's clan has finished. A tap shows one with its rounds.
class ClanGameHistory : public ClanView {
 public:
  Ref<RecyclingList> list;
  Ref<Node> noGame;  // in its place

  void FetchClanGame(const AbstractClanGame& game);
  static void describe(Describe& t);

 private:
  void ShowClan(ClanModel& clan) override;
};

class ClanGameHistoryCell : public Component, public ListCell {
 public:
  Ref<Label> myClan, opponentClan, myResult, opponentResult;
  Ref<Image> resultBackground;
  Ref<Label> resultText, timeText;

  void ScrollCellIndex(int index) override;
  void OnClick();
  static void describe(Describe& t);

 private:
  void SetResult(ClanGameResult result);

  std::shared_ptr<AbstractClanGame> model_;
};

}  // namespace velmora
