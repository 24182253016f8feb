/*
 * Owns the tree of living nodes and drives it frame by frame. joined() queues components for their
 * start and for updates; frame() then starts them, runs updates, routines, tweens and late
 * updates, moves pending scene loads on and settles the layout. Destroyed nodes wait in a list
 * until endFrame() frees them. Calls into components go through Wall::around, and lists that such
 * calls may change are copied first or walked by index.
 */
#include "engine/stage.h"

#include <algorithm>

#include "core/clock.h"
#include "core/localization.h"
#include "core/main_thread.h"
#include "engine/layout.h"
#include "engine/resources.h"
#include "engine/routines.h"
#include "engine/scene_file.h"
#include "engine/tween.h"
#include "engine/wall.h"

namespace velmora {

Stage& Stage::get() {
  static Stage* stage = new Stage;  // outlives every static that still refers to nodes
  return *stage;
}

Stage::Stage() : root_(std::make_unique<Node>("Stage")) {
  // The screen itself. World positions are counted from its bottom left, local ones of scenes and pages from
  // its middle.
  root_->anchorMin_ = root_->anchorMax_ = {0, 0};
  root_->sizeDelta_ = kScreen;
  root_->position_ = {kScreen.x / 2, -kScreen.y / 2};
  root_->shown_ = true;
  Localization::textResource = [](std::string_view name) {
    return Resources::read(Resources::Kind::Text, name);
  };
}

// May be called again for the same component: one that has started isn't queued for a start, and
// listed_ keeps it from being updated twice in a frame.
void Stage::joined(Component& component) {
  if (!component.started_) starting_.push_back(&component);
  if ((component.type_->updates || component.type_->updatesLate) && !component.listed_) {
    component.listed_ = true;
    updating_.push_back(&component);
  }
}

void Stage::use(std::unique_ptr<Node> scene, const std::string& name) {
  for (Node* child : root_->children())
    if (std::none_of(kept_.begin(), kept_.end(), [&](auto& kept) { return kept == child; })) child->destroy();
  scene_ = name;
  Node& added = *scene;
  scene->active_ = false;  // it comes to life in its place, below what was kept
  root_->add(std::move(scene));
  added.setIndex(0);
  added.setActive(true);
  if (sceneLoaded) Wall::around("scene loaded", [&] { sceneLoaded(name); });
}

// The new tree is built before use() destroys anything, so a faulty file throws while the current
// scene still stands.
void Stage::load(const std::string& scene) { use(SceneFile::scene(scene), scene); }

// Only queues the load. One frame() builds the tree and a later one puts it in place, once
// allowed: built in frame 5, it appears in frame 6 at the earliest.
std::shared_ptr<SceneLoad> Stage::loadLater(const std::string& scene) {
  auto load = std::make_shared<SceneLoad>();
  load->scene_ = scene;
  loads_.push_back(load);
  return load;
}

void Stage::keep(Node& node) {
  if (node.parent() != root_.get()) node.setParent(*root_);
  std::erase_if(kept_, [](auto& kept) { return !kept; });
  kept_.push_back(node);
}

void Stage::destroyEverything() {
  root_->destroyChildren();
  loads_.clear();
}

Node* Stage::find(std::string_view name) const {
  Node* found = nullptr;
  root_->visit([&](const Node& at) { return at.name == name && (found = const_cast<Node*>(&at)); }, false);
  return found;
}

void Stage::frame(float seconds) {
  if (paused_) return;
  ++frameNumber_;
  Clock::beginFrame(seconds);
  const double began = Clock::sinceStart();
  realFrame_ = began - std::exchange(frameBegan_, began);
  gameTime_ += seconds;
  MainThread::drain();
  startNew();

  // A copy, because updates may add components; those get their first update in the next frame.
  // The references are tested before each call, since one update may destroy another component.
  auto now = updating_;
  auto run = [&](bool TypeInfo::*wants, void (Component::*call)()) {
    for (auto& c : now)
      if (c && c->enabled_ && c->type_->*wants) Wall::around("update", c.get(), [&] { (c.get()->*call)(); });
  };
  run(&TypeInfo::updates, &Component::update);
  Routines::all().frame();
  Tweens::frame(seconds);
  run(&TypeInfo::updatesLate, &Component::lateUpdate);
  // Clearing listed_ lets joined() list a disabled component again when it comes back.
  std::erase_if(updating_, [](auto& c) {
    if (c && c->enabled_) return false;
    if (c) c->listed_ = false;
    return true;
  });

  auto loads = loads_;
  for (auto& load : loads) {
    if (load->canceled_) {
      std::erase(loads_, load);
    } else if (!load->ready_) {
      load->failed_ =
          !Wall::around("scene " + load->scene_, [&] { load->root_ = SceneFile::scene(load->scene_); });
      if (load->failed_) std::erase(loads_, load);
      load->ready_ = load->root_ != nullptr;
    } else if (load->allowed_) {
      std::erase(loads_, load);
      // Set before use(), so that a sceneLoaded callback already sees the load as done.
      load->done_ = true;
      use(std::move(load->root_), load->scene_);
    }
  }
  Layout::settle();
  if (starting_.empty()) return;
  startNew();  // what this frame brought to life, so that nobody sees it unprepared
  Layout::settle();
}

// Both the index and the copied reference matter: a start may append to the list and move its
// storage. started_ is set before the call, so a component queued twice starts once.
void Stage::startNew() {
  for (size_t i = 0; i < starting_.size(); ++i) {  // starting one may bring others to life
    auto component = starting_[i];
    if (!component || !component->enabled_ || std::exchange(component->started_, true)) continue;
    Wall::around("start", component.get(), [&] { component->started(); });
  }
  starting_.clear();
}

void Stage::endFrame() {
  Routines::all().endOfFrame();
  Layout::settle();
  freeTheDead();
}

bool Stage::takeChange() { return std::exchange(changed_, false); }

void Stage::bury(std::unique_ptr<Node> dead) { dead_.push_back(std::move(dead)); }

// Nodes with something pinned inside stay for a later frame. The others are destroyed when the
// local list goes out of scope, after dead_ has been tidied, so a destructor that buries more
// nodes finds it in order.
void Stage::freeTheDead() {
  std::vector<std::unique_ptr<Node>> free;
  for (auto& dead : dead_)
    if (!dead->pinnedInside()) free.push_back(std::move(dead));
  std::erase(dead_, nullptr);
}

template <class Call>
void Stage::tellAll(const char* what, const Call& call) {
  std::vector<Ref<Component>> all;
  for (auto* component : root_->allInChildren<Component>(false)) all.push_back(component);
  for (auto& component : all)
    if (component && component->enabled_) Wall::around(what, component.get(), [&] { call(*component); });
}

void Stage::pause(bool paused) {
  if (paused_ == paused) return;
  paused_ = paused;
  tellAll("paused", [&](Component& c) { c.appPaused(paused); });
}

void Stage::focus(bool focused) {
  tellAll("focus", [&](Component& c) { c.appFocused(focused); });
}

// When the stage is paused already, pause() returns at once and components get no second
// appPaused().
void Stage::quit() {
  focus(false);
  pause(true);
  tellAll("quit", [](Component& c) { c.appQuits(); });
}

}  // namespace velmora
