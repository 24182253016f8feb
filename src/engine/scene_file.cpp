/*
 * Builds node trees from XML files. Builder first creates the nodes and components of the file and
 * of the templates that it places, noting ids in one Scope for each placed file. Then it reads
 * component fields and binds events, which may refer to nodes further down, and at last it checks
 * that required fields are set. Parsed files are cached, and so is one built tree for each shared
 * template, which instantiate() clones. Faults travel as SceneError, and guarded() adds file and
 * line on the way out.
 */
#include "engine/scene_file.h"

#include <algorithm>
#include <functional>
#include <map>
#include <pugixml.hpp>

#include "engine/describe.h"
#include "engine/resources.h"

namespace velmora {
namespace {

// The text is kept beside the parsed document because fail() counts its line breaks to turn an
// offset into a line number.
struct File {
  std::string path;
  std::string text;
  pugi::xml_document document;

  [[noreturn]] void fail(const pugi::xml_node& at, const std::string& what) const {
    const auto offset =
        std::min<size_t>(static_cast<size_t>(std::max<ptrdiff_t>(at.offset_debug(), 0)), text.size());
    const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(offset), '\n');
    throw SceneError(path + ":" + std::to_string(line) + ": " + what);
  }
};

// Each file is parsed once for its kind and name. The returned reference stays good for the rest
// of the program, so work put off by Builder may point to it.
const File& open(Resources::Kind kind, const std::string& name) {
  static std::map<std::pair<Resources::Kind, std::string>, std::unique_ptr<File>> files;
  auto& file = files[{kind, name}];
  if (file) return *file;
  std::string path = name;
  std::replace(path.begin(), path.end(), ' ', '_');
  auto text = Resources::read(kind, path);
  if (!text) throw SceneError("there is no scene file '" + path + "'");
  auto read = std::make_unique<File>();
  read->path = path + ".xml";
  read->text = std::move(*text);
  auto result = read->document.load_buffer(read->text.data(), read->text.size());
  if (!result) {
    const auto line = 1 + std::count(read->text.begin(), read->text.begin() + result.offset, '\n');
    throw SceneError(read->path + ":" + std::to_string(line) + ": " + result.description());
  }
  // The slot is filled only after parsing succeeded. After a failure it stays empty, and the next
  // call reads the file again.
  file = std::move(read);
  return *file;
}

// The names of one file's instance, with those of the files that it places.
struct Scope : Names {
  std::map<std::string, Node*, std::less<>> nodes;
  std::map<std::string, std::shared_ptr<Scope>, std::less<>> inner;

  // The whole id is tried first, then the part before the first dot as the id of a placed file.
  // "ok.text" leads to the scope "ok" and the node "text" in it; with more dots the search goes on
  // the same way further in.
  Node& node(std::string_view id) const override {
    if (id.starts_with("template:")) return SceneFile::shared(std::string(id.substr(9)));
    if (id.starts_with('#')) id.remove_prefix(1);
    if (auto found = nodes.find(id); found != nodes.end()) return *found->second;
    if (auto dot = id.find('.'); dot != id.npos)
      if (auto found = inner.find(id.substr(0, dot)); found != inner.end())
        return found->second->node(id.substr(dot + 1));
    throw SceneError("there is no '" + std::string(id) + "'");
  }
};

struct Anchor {
  std::string_view name;
  Vec2 min, max;
};
// Anchors are fractions of the parent, with x growing to the right and y upwards, so the top is y
// = 1.
constexpr Anchor kAnchors[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},       {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},        {"top-left", {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}},          {"bottom-left", {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}},       {"stretch", {0, 0}, {1, 1}},
    {"top-stretch", {0, 1}, {1, 1}},        {"bottom-stretch", {0, 0}, {1, 0}},
    {"left-stretch", {0, 0}, {0, 1}},       {"right-stretch", {1, 0}, {1, 1}},
    {"across", {0, 0.5f}, {1, 0.5f}},       {"down", {0.5f, 0}, {0.5f, 1}},
};

// Too few and too many numbers both throw, so callers may index up to count without a check.
std::vector<float> numbers(std::string_view text, size_t count) {
  std::vector<float> all;
  for (auto word : words(text)) all.push_back(readNumber(word));
  if (all.size() != count) throw SceneError(std::to_string(count) + " numbers wanted: " + std::string(text));
  return all;
}
Vec2 pair(std::string_view text) {
  auto n = numbers(text, 2);
  return {n[0], n[1]};
}

// A text that is no known name is read as four numbers: left, bottom, right, top. The pivot goes
// to the middle of the anchors: "left-stretch" spans (0, 0) to (0, 1) and gets the pivot (0, 0.5).
void setAnchor(Node& node, std::string_view text) {
  Vec2 min, max;
  auto known =
      std::find_if(std::begin(kAnchors), std::end(kAnchors), [&](auto& a) { return a.name == text; });
  if (known != std::end(kAnchors)) {
    min = known->min, max = known->max;
  } else {
    auto n = numbers(text, 4);
    min = {n[0], n[1]}, max = {n[2], n[3]};
  }
  node.setAnchors(min, max);
  node.setPivot({(min.x + max.x) / 2, (min.y + max.y) / 2});
}

// Good for one build: depth, scopes and postponed work belong to a single tree and are not reset.
class Builder {
 public:
  std::unique_ptr<Node> build(Resources::Kind kind, const std::string& name) {
    const File& file = open(kind, name);
    auto root = std::make_unique<Node>();
    auto scope = std::make_shared<Scope>();
    instance(file, *root, *scope);
    // Runs in the order of reading, so a field set inside 'at' is read after the template's own
    // value and replaces it. The scopes must still live here, as the postponed work holds
    // references to them.
    for (auto& work : later_) work();
    // Checked last, so that a field which a template leaves open may be filled by the 'at' of the
    // file that places it.
    for (auto& check : checks_) check();
    return root;
  }

 private:
  void instance(const File& file, Node& root, Scope& scope) {
    // Stops a template that places itself, directly or through others, from recursing without end.
    // The first file counts too: twenty nested files pass, the twenty-first throws.
    if (++depth_ > 20) throw SceneError(file.path + ": places itself");
    node(file, file.document.document_element(), root, scope);
    --depth_;
  }

  // Sets the node up as the element says: attributes, components, children.
  void node(const File& file, const pugi::xml_node& element, Node& node, Scope& scope) {
    if (std::string_view(element.name()) == "use") return use(file, element, node, scope);
    if (std::string_view(element.name()) != "node")
      file.fail(element, std::string("unknown element ") + element.name());
    if (auto id = element.attribute("id")) name(file, element, id.value(), node, scope);
    attributes(file, element, node, {});
    content(file, element, node, scope);
  }

  // The id also becomes the node's name, unless the element has a name attribute or the node was
  // named before. For 'use' the template's topmost node is set up by then, so a name from inside
  // the template stays.
  void name(const File& file, const pugi::xml_node& element, const char* id, Node& node, Scope& scope) {
    if (!scope.nodes.emplace(id, &node).second) file.fail(element, std::string("a second '") + id + "'");
    if (!element.attribute("name") && node.name == "Node") node.name = id;
  }

  void content(const File& file, const pugi::xml_node& element, Node& node, Scope& scope) {
    for (auto& child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      const std::string_view kind = child.name();
      if (kind == "node" || kind == "use")
        this->node(file, child, node.add(std::make_unique<Node>()), scope);
      else if (kind == "at")
        file.fail(child, "'at' stands inside 'use' only");
      else
        component(file, child, node, scope);
    }
  }

  // The template is built into the node itself, with no extra node around it. Only then come the
  // attributes of 'use' and the 'at' elements, so they override what the template set.
  void use(const File& file, const pugi::xml_node& element, Node& node, Scope& scope) {
    auto inner = std::make_shared<Scope>();
    owned_.push_back(inner);
    guarded(file, element, [&] {
      instance(open(Resources::Kind::Template, element.attribute("template").value()), node, *inner);
    });
    if (auto id = element.attribute("id")) {
      name(file, element, id.value(), node, scope);
      scope.inner[id.value()] = inner;
    }
    attributes(file, element, node, {"template"});
    for (auto& child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      if (std::string_view(child.name()) != "at") file.fail(child, "only 'at' stands inside 'use'");
      guarded(file, child, [&] {
        auto id = child.attribute("id");
        // Without an id, 'at' means the template's topmost node. The id is looked up among the
        // template's names, while the content below goes into the outer scope: ids and references
        // written inside 'at' belong to the placing file.
        Node& target = id ? inner->node(id.value()) : node;
        attributes(file, child, target, {"id"});
        content(file, child, target, scope);
      });
    }
  }

  void attributes(const File& file, const pugi::xml_node& element, Node& node,
                  std::initializer_list<std::string_view> skip) {
    guarded(file, element, [&] {
      // The anchor goes first wherever it is written, because it also sets the pivot and would
      // overwrite an explicit one. The other attributes apply in written order, and inset works
      // with the pivot that is set by then.
      if (auto anchor = element.attribute("anchor")) setAnchor(node, anchor.value());
      for (auto& attribute : element.attributes()) {
        const std::string_view name = attribute.name(), value = attribute.value();
        if (name == "anchor" || name == "id" || std::find(skip.begin(), skip.end(), name) != skip.end())
          continue;
        if (name == "name")
          node.name = value;
        else if (name == "active")
          node.setActive(detail::readValue<bool>(value, Scope()));
        else if (name == "pivot")
          node.setPivot(pair(value));
        else if (name == "pos")
          node.setPosition(pair(value));
        else if (name == "size")
          node.setSizeDelta(pair(value));
        else if (name == "scale")
          node.setScale(pair(value));
        else if (name == "turn")
          node.setTurn(readNumber(value));
        else if (name == "inset")
          inset(node, value);
        else
          throw SceneError("a node has no '" + std::string(name) + "'");
      }
    });
  }

  // With "10 20 30 40", stretched anchors and the pivot in the middle, the size becomes (-40, -60)
  // and the position (-10, 10). An axis whose two anchors coincide isn't stretched: it keeps its
  // size and position, and its two numbers have no effect.
  static void inset(Node& node, std::string_view text) {
    const auto n = numbers(text, 4);  // left top right bottom
    const Vec2 pivot = node.pivot();
    Vec2 position = node.position(), size = node.sizeDelta();
    if (node.anchorMin().x != node.anchorMax().x) {
      size.x = -n[0] - n[2];
      position.x = n[0] * (1 - pivot.x) - n[2] * pivot.x;
    }
    if (node.anchorMin().y != node.anchorMax().y) {
      size.y = -n[1] - n[3];
      position.y = n[3] * (1 - pivot.y) - n[1] * pivot.y;
    }
    node.setSizeDelta(size);
    node.setPosition(position);
  }

  void component(const File& file, const pugi::xml_node& element, Node& node, Scope& scope) {
    const TypeInfo* type = findType(element.name());
    if (!type) file.fail(element, std::string("there is no component ") + element.name());
    // Inside 'at' the element changes the component that is there.
    Component* component = nullptr;
    for (auto* there : node.components())
      if (&there->type() == type) component = there;
    // Outside 'at' a second element of the same type adds a second component. Inside 'at' a new
    // one is added only when the node has none of that type.
    if (!component || std::string_view(element.parent().name()) != "at") component = &node.add(*type);

    // References lead anywhere in the file, so fields are read when all nodes stand.
    const File* from = &file;
    for (auto& attribute : element.attributes()) {
      const std::string name = attribute.name(), value = attribute.value();
      if (name == "on") {
        guarded(file, element, [&] { component->setOn(detail::readValue<bool>(value, scope)); });
      } else if (auto* field = type->fields->findField(name); field && field->read) {
        // Captures the file by pointer, since a File can't be copied, and the scope by reference;
        // the element and the value are copies that outlive this loop.
        later_.push_back(
            [=, this, &scope] { guarded(*from, element, [&] { field->read(*component, value, scope); }); });
      } else if (auto* binding = type->fields->findBinding(name)) {
        later_.push_back([=, this, &scope, &node] {
          guarded(*from, element, [&] { bind(*component, *binding, value, node, scope); });
        });
      } else {
        file.fail(element, type->name + " has no '" + name + "'");
      }
    }
    checks_.push_back([=] {
      for (const auto& field : type->fields->fields)
        if (field.missing && field.missing(*component))
          from->fail(element, type->name + " needs '" + field.name + "'");
    });
  }

  static void bind(Component& on, const Describe::Binding& binding, std::string_view text, Node& node,
                   const Scope& scope) {
    std::string_view argument;
    bool given = false;
    // The argument is cut off before the dot is looked for, so a dot inside it doesn't count as a
    // path. "ok.Pick(2)" gives the argument "2", the node "ok" and the handler "Pick"; "Pick()"
    // counts as having no argument.
    if (auto open = text.find('('); open != text.npos && text.ends_with(')')) {
      argument = text.substr(open + 1, text.size() - open - 2);
      text = text.substr(0, open);
      given = !argument.empty();
    }
    Node* from = &node;
    if (auto dot = text.rfind('.'); dot != text.npos) {
      from = &scope.node(text.substr(0, dot));
      text = text.substr(dot + 1);
    }
    // The nearest node wins, and on one node the first component that has the handler. The walk
    // crosses file borders: a button in a template can reach a handler on a node of the file that
    // places it.
    for (Node* at = from; at; at = at->parent())
      for (auto* target : at->components())
        if (auto* handler = target->type().fields->findHandler(text)) {
          Bound bound{&on, &binding, target, handler, readArgument(handler->kind, argument, given, scope)};
          binding.bind(on, *target, *handler, bound.argument);
          node.remember(std::make_shared<Bound>(std::move(bound)));
          return;
        }
    throw SceneError("nothing here or above handles '" + std::string(text) + "'");
  }

  // Kind 0 takes no argument, 1 an integer, 2 the text as it stands and 3 a node. An argument that
  // is missing or not wanted throws.
  static Argument readArgument(int kind, std::string_view text, bool given, const Scope& scope) {
    if ((kind != 0) != given)
      throw SceneError(kind ? "the handler wants an argument" : "the handler takes no argument");
    if (kind == 1) return detail::readValue<int>(text, scope);
    if (kind == 2) return std::string(text);
    if (kind == 3) return Ref<Node>(scope.node(text));
    return {};
  }

  // Gives an error the place of the element at hand, unless it has one already. Calls nest, so a
  // fault inside a template is reported at its own line there and not at the 'use' that placed it.
  template <class Work>
  static void guarded(const File& file, const pugi::xml_node& at, const Work& work) {
    try {
      work();
    } catch (const SceneError& error) {
      const std::string_view what = error.what();
      if (what.find(".xml:") != what.npos) throw;
      file.fail(at, error.what());
    } catch (const std::exception& error) {
      file.fail(at, error.what());
    }
  }

  int depth_ = 0;
  // Keeps the scope of every placed file alive until the build ends. A 'use' without an id is
  // entered in no outer scope, yet postponed work still refers to its names.
  std::vector<std::shared_ptr<Scope>> owned_;
  std::vector<std::function<void()>> later_, checks_;
};

std::map<std::string, std::unique_ptr<Node>>& sharedTrees() {
  static std::map<std::string, std::unique_ptr<Node>> trees;
  return trees;
}

}  // namespace

std::unique_ptr<Node> SceneFile::scene(const std::string& name) {
  return Builder().build(Resources::Kind::Scene, name);
}

std::unique_ptr<Node> SceneFile::make(const std::string& name) {
  return Builder().build(Resources::Kind::Template, name);
}

// The tree is stored only when it is complete, so a template with a fault is tried again on the
// next call.
Node& SceneFile::shared(const std::string& name) {
  if (auto found = sharedTrees().find(name); found != sharedTrees().end()) return *found->second;
  auto built = make(name);
  return *(sharedTrees()[name] = std::move(built));
}

// Destroys the trees, so references that shared() gave out before must not be used afterwards.
void SceneFile::forgetShared() { sharedTrees().clear(); }

Node& instantiate(const std::string& templateName, Node& parent) {
  return parent.add(SceneFile::shared(templateName).clone());
}

}  // namespace velmora
