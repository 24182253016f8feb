/*
 * Fills list rows with a player's name, level and avatar, and compares names with typed text. Both
 * kinds of row keep their own copy of the player, which their taps use later, so Setup has to run
 * before any tap. A search row opens a popup, while a friend row reports to the callbacks that its
 * list gave it.
 */
#include "features/new_game/player_cell.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "core/localization.h"
#include "core/text/utf8.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<PlayerCellScript> playerType("PlayerCellScript");
const Registered<FriendCellScript> friendType("FriendCellScript");

// The same for small and capital letters, and for digits of any keyboard.
std::u32string plain(std::string_view text) {
  // One element for each code point, so that a comparison never matches half of a letter that
  // takes several bytes.
  std::u32string letters;
  for (size_t at = 0; at < text.size();) {
    const auto letter = static_cast<UChar32>(Utf8::next(text, at));
    // ICU gives -1 for what isn't a decimal digit. The Arabic-Indic three has the value 3 and
    // becomes '0' + 3, which is '3'.
    const int digit = u_charDigitValue(letter);
    letters += static_cast<char32_t>(digit < 0 ? u_toupper(letter) : '0' + digit);
  }
  return letters;
}

}  // namespace

// Neither order nor repetition counts: "lia" finds "Ali", and "bbb" finds "Bo". An empty text
// finds every name.
bool nameHasLetters(const std::string& name, const std::string& text) {
  const std::u32string letters = plain(name);
  return std::ranges::all_of(plain(text),
                             [&](char32_t letter) { return letters.find(letter) != letters.npos; });
}

void PlayerCellScript::Setup(const AbstractPlayer& player, Ref<Node> container) {
  player_ = player;
  container_ = container;
  username->setText(player.username);
  level->setText(std::to_string(player.level));
  avatar->CreateAvatar(*player.avatar);
}

void PlayerCellScript::HandleClick() {
  // The player's own row, told by its username, does nothing.
  if (player_.username == LocalPlayer::GetInstance().username) return;
  userPopup->ShowPopup(player_, container_ ? container_->parent() : node().root(), true, false);
}

void PlayerCellScript::describe(Describe& t) {
  using P = PlayerCellScript;
  t.members<&P::username, &P::level, &P::avatar>().optional<&P::userPopup>().handlers<&P::HandleClick>();
}

void FriendCellScript::Setup(const AbstractPlayer& player, Callback<const AbstractPlayer&> onClick,
                             Callback<int64_t, bool> onSelectionChanged, bool animateBackground) {
  player_ = player;
  onClick_ = std::move(onClick);
  onSelectionChanged_ = std::move(onSelectionChanged);
  animateBackground_ = animateBackground;
  // A row that is set up again starts without its tick. The list isn't told, as it is for a tap.
  isSelected_ = false;
  UpdateSelectedMark();
  username->setText(player.username);
  level->setText(Localization::GetText("Level") + " " + std::to_string(player.level));
  avatar->CreateAvatar(*player.avatar);
}

void FriendCellScript::ShowSelectButton() {
  selectButton->setActive(true);
  // The flag comes from Setup and is false until then, so the background stays still before it.
  if (animateBackground_) UiAnimations::SelectPlayerCell(*background);
}

void FriendCellScript::HideSelectButton() {
  // The tick goes without a call of onSelectionChanged_, so whoever collects the ticked ids must
  // clear them too.
  isSelected_ = false;
  UpdateSelectedMark();
  selectButton->setActive(false);
  if (animateBackground_) UiAnimations::UnselectPlayerCell(*background);
}

void FriendCellScript::Select() {
  // Turned before the call, so the list hears the new state: true for the first tap, false for the
  // second.
  isSelected_ = !isSelected_;
  UpdateSelectedMark();
  onSelectionChanged_(player_.id, isSelected_);
}

void FriendCellScript::describe(Describe& t) {
  using F = FriendCellScript;
  t.members<&F::background, &F::selectButton, &F::selectedState, &F::username, &F::level, &F::avatar>()
      .handlers<&F::Select, &F::OnClick>();
}

}  // namespace velmora
