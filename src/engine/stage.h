#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"

namespace velmora {

constexpr Vec2 kScreen{1080, 1920};

// A scene that loads in the background. It takes the place of the current one only when allowed.
class SceneLoad {
 public:
  bool ready() const { return ready_; }  // built, and waiting to be allowed
  bool done() const { return done_; }
  bool failed() const { return failed_; }  // its file has a fault, which is logged
  float progress() const { return done_ ? 1.0f : ready_ ? 0.9f : 0.0f; }
  void allow() { allowed_ = true; }    // may be repeated
  void cancel() { canceled_ = true; }  // nobody will want it any more

 private:
  friend class Stage;
  std::string scene_;
  std::unique_ptr<Node> root_;
  bool ready_ = false, allowed_ = false, canceled_ = false, done_ = false, failed_ = false;
};

// The tree of everything that lives, and the frame that moves it. Main thread only.
class Stage {
 public:
  static Stage& get();

  Node& root() { return *root_; }
  const std::string& sceneName() const { return scene_; }

  // Replaces the current scene, except what was kept. Throws when the scene's file has a fault.
  void load(const std::string& scene);
  std::shared_ptr<SceneLoad> loadLater(const std::string& scene);
  void keep(Node& node);     // it survives scene loads, and stays above the scene
  void destroyEverything();  // kept nodes too

  // Living nodes, in tree order. Inactive ones count for the search by type only when asked for.
  Node* find(std::string_view name) const;
  template <class T>
  T* find(bool hidden = false) const {
    return root_->inChildren<T>(hidden);
  }
  // The component of that type that lives anywhere, or a new one on a kept node of that name.
  template <class T>
  T& single(const char* name) {
    if (auto* found = find<T>(true)) return *found;
    Node& node = root_->add(name);
    keep(node);
    return node.add<T>();
  }

  // One frame: starts, updates, routines, tweens, layout, and starts again, so that nothing is drawn before
  // it has started; then endFrame() after drawing, when there was any.
  void frame(float seconds);
  void endFrame();
  // Something visible changed since the last call.
  bool takeChange();
  static void changed() { changed_ = true; }

  void pause(bool paused);  // between the two no frame runs
  bool paused() const { return paused_; }
  void focus(bool focused);
  void quit();  // focus lost and paused first

  double gameTime() const { return gameTime_; }    // stands still while paused
  double realFrame() const { return realFrame_; }  // how long the frame lasted, for what a finger does in it
  long frameNumber() const { return frameNumber_; }

  std::function<void(const std::string&)> sceneLoaded;

 private:
  friend class Node;
  Stage();
  void startNew();

  void use(std::unique_ptr<Node> scene, const std::string& name);
  void joined(Component& component);  // it has just become live
  void bury(std::unique_ptr<Node> dead);
  void freeTheDead();
  template <class Call>
  void tellAll(const char* what, const Call& call);

  std::unique_ptr<Node> root_;
  std::string scene_;
  std::vector<Ref<Node>> kept_;
  std::vector<std::unique_ptr<Node>> dead_;
  std::vector<std::shared_ptr<SceneLoad>> loads_;
  std::vector<Ref<Component>> starting_;
  std::vector<Ref<Component>> updating_;
  bool paused_ = false;
  double gameTime_ = 0, realFrame_ = 0, frameBegan_ = 0;
  long frameNumber_ = 0;
  static inline bool changed_ = true;
};

}  // namespace velmora
