#pragma once
#include "support/line_program.h"
#include "temporary_folder.h"

namespace velmora {

// The whole game once more: a new guest before the main screen of another phone, who plays like `Player`. A
// test fails when any callback of that game has failed.
class SecondPhone {
 public:
  explicit SecondPhone(const std::string& settingsFile)
      : program_({"second_phone", settingsFile, home_.path()}, home_ / "log") {
    const Json who = tell("who");
    id = who["id"].toInt64();
    name = who["name"].toText();
  }

  void see(const std::string& what) { tell("see", what); }  // waits for it
  bool sees(const std::string& what) { return tell("sees", what)["sees"].toBool(); }
  void press(const std::string& what) { tell("press", what); }  // as soon as it is there
  void type(const std::string& field, const std::string& text) { tell("type", field, text); }
  void back() { tell("back"); }
  void restart() { tell("restart"); }
  void close() { tell("close"); }  // until it is opened again
  void open() { tell("open"); }
  void playRound(int correct) { tell("play", std::to_string(correct)); }
  void playTournament(int correct) { tell("play tournament", std::to_string(correct)); }
  // Of the game between clans whose page is on the screen: its number, from 1, and so many of ten answers.
  void playClanRound(int number, int correct) {
    tell("play clan round", std::to_string(number), std::to_string(correct));
  }
  void picture(const std::string& png) { tell("picture", png); }

  int64_t id = 0;
  std::string name;

 private:
  Json tell(const char* what, const std::string& first = "", const std::string& second = "") {
    return program_.command(Json::array({what, first, second}));
  }

  TemporaryFolder home_;
  LineProgram program_;
};

}  // namespace velmora
