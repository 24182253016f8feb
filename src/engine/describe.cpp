/*
 * Reads numbers and words from scene text, finds by name what a type has described, and copies
 * whole node trees. A copy takes two passes: copyTree first makes the nodes and components and
 * notes which original each stands for, then fields are copied and events bound with the help of
 * those notes. References can therefore lead to nodes that come later in the tree. What lies
 * outside the tree is shared with the original.
 */
#include "engine/describe.h"

#include <charconv>
#include <unordered_map>

namespace velmora {

float readNumber(std::string_view text) {
  float value = 0;
  // The whole text has to be a number: "1.5" passes, while "", " 1" and "1.5x" throw. from_chars
  // ignores the locale, so the decimal sign is a point everywhere.
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size())
    throw SceneError("no number: " + std::string(text));
  return value;
}

std::vector<std::string_view> words(std::string_view text) {
  std::vector<std::string_view> all;
  while (true) {
    auto start = text.find_first_not_of(" \n\t");
    if (start == std::string_view::npos) return all;
    // The last word may have no blank after it, so npos is cut down to the text's length. The
    // words are views into the caller's text and must not outlive it.
    auto end = std::min(text.find_first_of(" \n\t", start), text.size());
    all.push_back(text.substr(start, end - start));
    text.remove_prefix(end);
  }
}

namespace {
template <class List>
auto* named(List& list, std::string_view name) {
  // The last one, so that a type can describe anew what its base described.
  for (auto at = list.rbegin(); at != list.rend(); ++at)
    if (at->name == name) return &*at;
  return static_cast<decltype(&list.front())>(nullptr);
}
}  // namespace

const Describe::Field* Describe::findField(std::string_view name) const { return named(fields, name); }
const Describe::Handler* Describe::findHandler(std::string_view name) const { return named(handlers_, name); }
const Describe::Binding* Describe::findBinding(std::string_view name) const { return named(bindings_, name); }

// ---- Copies

class Cloner : public Copies {
 public:
  std::unique_ptr<Node> copy(const Node& original) {
    auto made = copyTree(original);
    for (auto& [from, to] : components_) {
      for (const auto& field : from->type_->fields->fields) field.copy(*from, *to, *this);
      to->on_ = from->on_;
    }
    for (auto& [from, to] : nodes_)
      for (const auto& bound : from->bound_) rebind(*bound, *to);
    return made;
  }

  Node* of(Node* original) const override {
    // Null isn't in the map either, so an unset reference stays unset.
    auto found = nodeCopies_.find(original);
    return found == nodeCopies_.end() ? original : found->second;
  }
  Component* of(Component* original) const override {
    auto found = componentCopies_.find(original);
    return found == componentCopies_.end() ? original : found->second;
  }

 private:
  std::unique_ptr<Node> copyTree(const Node& from) {
    auto to = std::make_unique<Node>(from.name);
    to->active_ = from.active_;
    to->anchorMin_ = from.anchorMin_, to->anchorMax_ = from.anchorMax_, to->pivot_ = from.pivot_;
    to->position_ = from.position_, to->sizeDelta_ = from.sizeDelta_, to->scale_ = from.scale_,
    to->turn_ = from.turn_;
    nodes_.emplace_back(&from, to.get());
    nodeCopies_[&from] = to.get();
    for (const auto& component : from.components_) {
      Component& made = to->add(*component->type_);
      components_.emplace_back(component.get(), &made);
      componentCopies_[component.get()] = &made;
    }
    for (const auto& child : from.children_) {
      auto copied = copyTree(*child);
      copied->parent_ = to.get();
      to->children_.push_back(std::move(copied));
    }
    return to;
  }

  void rebind(const Bound& bound, Node& to) {
    Bound copy = bound;
    copy.on = of(bound.on.kept());
    copy.target = of(bound.target.kept());
    // A node handed to the handler is swapped for its copy as well; numbers and texts stay as they
    // are.
    if (auto* node = std::get_if<Ref<Node>>(&copy.argument)) *node = of(node->kept());
    if (!copy.on.kept() || !copy.target.kept()) return;
    copy.binding->bind(*copy.on, *copy.target, *copy.handler, copy.argument);
    // Kept so that the copy can itself be cloned with its bindings. The move comes after bind,
    // which still needs the argument.
    to.bound_.push_back(std::make_shared<Bound>(std::move(copy)));
  }

  std::vector<std::pair<const Node*, Node*>> nodes_;
  std::vector<std::pair<const Component*, Component*>> components_;
  std::unordered_map<const Node*, Node*> nodeCopies_;
  std::unordered_map<const Component*, Component*> componentCopies_;
};

std::unique_ptr<Node> Node::clone() const { return Cloner().copy(*this); }

}  // namespace velmora
