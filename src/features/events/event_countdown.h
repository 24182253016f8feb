#pragma once
#include <string>

#include "engine/controls/button.h"
#include "engine/label.h"

namespace velmora {

// Something on the main screen that begins and ends by the server's clock, and takes place on a web page. It
// counts down to its start and then to its end, at which it hides itself. A tap opens the page, or says how
// long to wait for it.
class EventCountdown : public Component {
 public:
  Ref<Button> eventButton;
  Ref<Label> eventTitle, eventSubTitle;

  void OnClick();

  void enabled() override { start(countDown()); }

 protected:
  // For events of the player's data, which are gone once they have ended.
  template <class Event>
  void Show(const Event& event) {
    show(event.title, event.webUrl, event.startingTime, event.endingTime);
  }
  virtual void OnEnded() = 0;
  virtual void OnPageClosed() {}
  virtual void LogClick(bool pageOpened) const = 0;

  std::string title_;

 private:
  void show(const std::string& title, const std::string& webUrl, int64_t start, int64_t end);
  Routine countDown();
  bool UpdateCountdown();  // false once it has ended
  void OpenEventPage();
  void ShowWaitPopup() const;

  std::string webUrl_;
  int64_t startingTime_ = 0, endingTime_ = 0;
};

}  // namespace velmora
