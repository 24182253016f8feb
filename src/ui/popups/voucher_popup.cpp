/*
 * Shows one reward with its text and picture, plays a sound at its start and turns the rays at a
 * steady rate.
 */
#include "ui/popups/voucher_popup.h"

#include "core/clock.h"
#include "engine/describe.h"
#include "ui/sound_manager.h"

namespace velmora {

static const Registered<VoucherPopupScript> voucherType("VoucherPopupScript");

void VoucherPopupScript::Setup(const std::string& text, const std::string& picture, Action onOk) {
  // Nothing in this class closes the popup, so what follows a press is up to onOk.
  _okButton->click.add(std::move(onOk));
  _voucherText->setText(text);
  if (!picture.empty()) _voucherImage->setPicture(picture);
}

void VoucherPopupScript::started() { SoundManager::Instance().PlayAudioOnce(SoundManager::LEVEL_UP_SOUND); }

void VoucherPopupScript::update() {
  // 30 a second, whatever the frame rate.
  _shine->setTurn(_shine->turn() + 30 * static_cast<float>(Clock::frame()));
}

void VoucherPopupScript::describe(Describe& t) {
  using V = VoucherPopupScript;
  t.members<&V::_shine, &V::_voucherText, &V::_voucherImage, &V::_okButton>();
}

}  // namespace velmora
