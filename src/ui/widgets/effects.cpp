/*
 * Small effects that run by themselves once their node is in sight. Two of them poll in each
 * update, for a touch or for particles that have stopped; the other two act when they are enabled.
 * None of them needs to know of the others.
 */
#include "ui/widgets/effects.h"

#include <random>

#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/particles.h"
#include "ui/hierarchy_utils.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<CanvasCameraAsigner> cameraType("CanvasCameraAsigner");
static const Registered<FadeOnClickScript> fadeType("FadeOnClickScript");
static const Registered<LateTouch> lateType("LateTouch");
static const Registered<FireworksPaticle> fireworksType("FireworksPaticle");

void FadeOnClickScript::update() {
  if (Input::touchedNow())
    PopupAnimations::FadeCanvasGroup(*groupObject, {this, &FadeOnClickScript::FinishFade});
}

void FadeOnClickScript::FinishFade() {
  node().setActive(false);
  // Opaque again only after the node is hidden, so that the notice doesn't flash up and is ready
  // to be shown once more.
  groupObject->setAlpha(1);
  onFadeFinished();
}

void FadeOnClickScript::describe(Describe& t) {
  t.members<&FadeOnClickScript::groupObject>().events<&FadeOnClickScript::onFadeFinished>();
}

void LateTouch::Begin() {
  node().need<FadeGroup>().touchable = false;
  // An earlier wait would give touches back too soon for this beginning.
  stop(wait_);
  wait_ = start(takeTouches());
}

Routine LateTouch::takeTouches() {
  co_await seconds(0.4);
  node().need<FadeGroup>().touchable = true;
}

void CanvasCameraAsigner::enabled() {
  if (node().get<Canvas>()) HierarchyUtils::CoverScreen(node());
}

void FireworksPaticle::update() {
  auto& particles = node().need<Particles>();
  // The place changes only between two bursts, never under a running one.
  if (!particles.stopped()) return;
  static std::minstd_rand random{std::random_device{}()};
  auto between = [](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
  node().setWorldPosition({between(StartXPos, EndXPos), between(StartYPos, EndYPos)});
  particles.Play();
}

void FireworksPaticle::describe(Describe& t) {
  using F = FireworksPaticle;
  t.members<&F::StartXPos, &F::EndXPos, &F::StartYPos, &F::EndYPos>();
}

}  // namespace velmora
