/*
 * Tells where a caught error happened. Each Running links to the one around it, so the chain from
 * inner to outer gives the path; leaves gathers the owners an error passes on its way out, and
 * failed puts both into one log line. All of this state is kept per thread.
 */
#include "engine/wall.h"

#include <exception>

#include "core/log.h"
#include "engine/node.h"

namespace velmora::Wall {
namespace {

thread_local const Running* running = nullptr;
thread_local std::exception_ptr leaving;  // the error whose owners these are
thread_local Owners owners;

std::string message() {
  try {
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace

void leaves(const Ref<Object>& owner) {
  if (!owner.kept()) return;
  // Another error than the last one: the owners gathered for that don't belong to it.
  if (auto error = std::current_exception(); leaving != error) {
    leaving = error;
    owners.clear();
  }
  owners.push_back(owner);
}

Running::Running(std::string_view what, const Object* whose) : what_(what), whose_(whose), within_(running) {
  running = this;
}

Running::~Running() { running = within_; }

// "touch of Button 'play' > event > GamePage 'page': no such member"
Owners Running::failed() const {
  Owners left;
  if (leaving == std::current_exception()) left = std::move(owners);
  leaving = nullptr;

  std::string where;
  for (const Running* at = this; at; at = at->within_) {
    std::string step(at->what_);
    if (at->whose_) step += " of " + nameOf(*at->whose_);
    where = where.empty() ? step : step + " > " + where;
  }
  const Object* last = whose_;
  // Gathered from the inside out, so read backwards; an owner twice in a row is named once.
  for (auto owner = left.rbegin(); owner != left.rend(); ++owner) {
    const Object* now = owner->kept();
    if (now && now != last) where += " > " + nameOf(*now);
    last = now;
  }
  Log::write(LogKind::Exception, where + ": " + message());
  return left;
}

}  // namespace velmora::Wall
