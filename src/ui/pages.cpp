/*
 * Keeps a table from each page to its template and setup, filled by registrations in the pages'
 * own source files; opening copies the template and then runs that setup.
 */
#include "ui/pages.h"

#include <map>

#include "engine/scene_file.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

std::map<Page, Pages::Entry>& entries() {
  // Made on first use, since registrations run at program start in no fixed order between source
  // files.
  static std::map<Page, Pages::Entry> all;
  return all;
}

Component& partOf(const Pages::Entry& entry, const Node& node) {
  if (auto* part = entry.part(node)) return *part;
  throw SceneError("template '" + entry.templateName + "' lacks its page's component");
}

}  // namespace

void Pages::add(Page page, Entry entry) { entries()[page] = std::move(entry); }

Component& Pages::Original(Page page) {
  const Entry& entry = entries().at(page);
  return partOf(entry, SceneFile::shared(entry.templateName));
}

Component& Pages::InScene(Page page, Node& parent) {
  const Entry& entry = entries().at(page);
  for (Node* child : parent.children())
    if (auto* there = entry.part(*child)) return *there;
  auto made = SceneFile::make(entry.templateName);
  // Hidden before it joins the parent, so that it doesn't show until somebody asks for it.
  made->setActive(false);
  return partOf(entry, parent.add(std::move(made)));
}

void Pages::SetUp(Page page, Component& opened) { entries().at(page).setUp(opened); }

Component* Pages::Open(Page page, Ref<Node> parent, const Bars& bars) {
  auto* opened = SceneNavigator::OpenClonedState(Original(page), parent, {.bars = bars});
  // A refused opening gives null, and the setup is left out.
  if (opened) SetUp(page, *opened);
  return opened;
}

}  // namespace velmora
