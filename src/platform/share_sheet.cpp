/*
 * Opens a window that offers a text, and a picture if there is one, for copying, mailing or
 * opening in another program. share settles whether the file exists, and show then fills the
 * window and keeps both for the buttons.
 */
#include "platform/share_sheet.h"

#include <SDL.h>

#include "core/files.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"
#include "platform/links.h"
#include "platform/system_window.h"

namespace velmora {

class ShareWindow : public SystemWindow {
 public:
  Ref<Label> message, copyLabel;
  Ref<Image> picture;
  Ref<Node> pictureButton;

  void show(const std::string& text, const std::string& file) {
    text_ = text;
    file_ = file;
    message->setText(text);
    // Stays null without a file or when loading yields no texture, and the picture's button is
    // then hidden.
    const auto shown = file.empty() ? nullptr : Textures::load(file);
    picture->setTexture(shown);
    pictureButton->setActive(shown != nullptr);
  }

  void Copy() {
    // SDL returns 0 on success, so the label says "Copied" only when it is true.
    if (SDL_SetClipboardText(text_.c_str()) == 0) copyLabel->setKey("Copied");
  }
  void Mail() {
    // Encoded, since a space or an & in the text would break the link. If the link doesn't open,
    // the text goes to the clipboard instead.
    if (!Links::open("mailto:?body=" + percentEncoded(text_))) Copy();
  }
  // In the program for pictures, from which it can be sent on. It is the game's own file, so no rule for
  // links applies.
  void OpenPicture() { Links::leaveFor(file_); }

  static void describe(Describe& t) {
    t.members<&ShareWindow::message, &ShareWindow::copyLabel, &ShareWindow::picture,
              &ShareWindow::pictureButton>()
        .handlers<&ShareWindow::Copy, &ShareWindow::Mail, &ShareWindow::OpenPicture, &ShareWindow::Close>();
  }

 private:
  std::string text_, file_;
};

static const Registered<ShareWindow> type("ShareWindow");

void ShareSheet::share(const std::string& text, const std::string& file) {
  SystemWindow::open<ShareWindow>("share_sheet").show(text, Files::exists(file) ? file : "");
}

}  // namespace velmora
