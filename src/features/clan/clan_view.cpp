/*
 * Keeps a screen in step with CurrentGameHolder::CurrentClan: update notices when another clan
 * object is held, and push events redraw the one that is shown.
 */
#include "features/clan/clan_view.h"

#include "core/push_event_type.h"
#include "model/games/current_game_holder.h"
#include "net/message_pipe.h"

namespace velmora {

void ClanView::enabled() {
  // Forgetting the clan makes the next update draw it anew, even if it is the same one as before.
  shown_ = nullptr;
  using enum PushEventType;
  for (auto event : {CLAN_USER_ACCEPTED, CLAN_KICK, CLAN_LEAVE, CLAN_USER_PROMOTE, CLAN_USER_DEMOTE,
                     CLAN_USER_DONATE, Clan_GAME_STARTED, CLAN_EDITED})
    MessagePipe::StartListening(event, {this, &ClanView::refresh});
}

// The clan itself has changed by then.
void ClanView::refresh() {
  if (!shown_) return;
  shown_->UpdateMe();
  ShowClan(*shown_);
}

void ClanView::disabled() { MessagePipe::StopListening(this); }

void ClanView::update() {
  const auto& held = CurrentGameHolder::CurrentClan;
  // Compares pointers, so changes within the same clan go unnoticed here and reach the view
  // through the events.
  if (shown_ == held) return;
  shown_ = held;
  refresh();
}

}  // namespace velmora
