#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/drawing/color.h"
#include "engine/event.h"
#include "engine/node.h"

namespace velmora {

// A fault in a scene file: an unknown name, a missing reference, a value that can't be read.
struct SceneError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What a field's text refers to, looked up by the scene file that holds it.
class Names {
 public:
  virtual ~Names() = default;
  virtual Node& node(std::string_view id) const = 0;  // throws SceneError when there is none
};

// Where copied references lead: what lies inside the copied tree to its copy, everything else to itself.
class Copies {
 public:
  virtual ~Copies() = default;
  virtual Node* of(Node* original) const = 0;
  virtual Component* of(Component* original) const = 0;
};

using Argument = std::variant<std::monostate, int, std::string, Ref<Node>>;

// How a value is read from a scene file's text. Specialise `read` for further types (see Picture, TextKey).
template <class T>
struct Reader;

// The names of an enumeration's values, as scene files write them:
//   template <> inline constexpr std::string_view enumNames<Side>[] = {"left", "right"};
template <class E>
inline constexpr std::string_view enumNames[] = {""};

float readNumber(std::string_view text);
std::vector<std::string_view> words(std::string_view text);

// Lists what a scene file may say about a component and what a copy takes over.
class Describe {
 public:
  struct Field {
    std::string name;
    std::function<void(Component&, std::string_view, const Names&)> read;
    void (*copy)(const Component&, Component&, const Copies&);
    bool (*missing)(const Component&);  // a reference that must be set and isn't
  };
  struct Handler {
    std::string name;
    void (*call)(Component&, const Argument&);
    int kind;  // index of the argument's type in Argument
  };
  struct Binding {  // an event that scene files bind to a handler
    std::string name;
    void (*bind)(Component& on, Component& target, const Handler& handler, Argument argument);
  };

  // All but `attribute` take the names from the members themselves.

  // Plain members. References must be set.
  template <auto... Members>
  Describe& members() {
    return (add<Members>(true), ...);
  }
  // References that may stay unset.
  template <auto... Members>
  Describe& optional() {
    return (add<Members>(false), ...);
  }
  // A value behind functions: `const T& get() const` or `T get() const`, and `void set(T)`.
  template <auto Get, auto Set>
  Describe& property();
  // Something that scene files can write and that copies get in another way: `set(component, value)`.
  template <class Value, class Set>
  Describe& attribute(const char* name, Set set);
  // A value that copies take over, but that no scene file can write.
  template <auto Get, auto Set>
  Describe& copiedOnly();
  // Methods without argument, or with an int, a text or a Ref<Node>.
  template <auto... Methods>
  Describe& handlers() {
    return (addHandler<Methods>(), ...);
  }
  // Members of type Event<>.
  template <auto... Members>
  Describe& events() {
    return (addEvent<Members>(), ...);
  }

  const Field* findField(std::string_view name) const;
  const Handler* findHandler(std::string_view name) const;
  const Binding* findBinding(std::string_view name) const;

  std::vector<Field> fields;

 private:
  template <auto Member>
  Describe& add(bool required);
  template <auto Method>
  Describe& addHandler();
  template <auto Member>
  Describe& addEvent();

  std::vector<Handler> handlers_;
  std::vector<Binding> bindings_;
};

const TypeInfo* findType(std::string_view name);

// What was bound by a scene file, so that a copy can be bound alike.
struct Bound {
  Ref<Component> on;
  const Describe::Binding* binding;
  Ref<Component> target;
  const Describe::Handler* handler;
  Argument argument;
};

namespace detail {

// A member's name as the compiler spells it, without the underscore of a private one.
template <auto Member>
consteval std::string_view nameOf() {
  std::string_view name = __PRETTY_FUNCTION__;  // … Member = &velmora::Page::title; …]
  name.remove_prefix(name.find("Member = &"));
  name = name.substr(0, name.find_first_of(";]"));
  name.remove_prefix(name.rfind(':') + 1);
  if (name.ends_with('_')) name.remove_suffix(1);
  return name;
}

template <class>
struct MemberOf;
template <class C, class V>
struct MemberOf<V C::*> {
  using Class = C;
  using Value = V;
};

template <class>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
  using Target = T;
};
template <class>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::true_type {
  using Item = T;
};
template <class T, size_t N>
struct IsList<std::array<T, N>> : std::true_type {
  using Item = T;
};

template <class T>
Ref<T> target(Node& node, std::string_view id) {
  if constexpr (std::is_same_v<T, Node>) {
    return &node;
  } else {
    if (auto* found = node.get<T>()) return found;
    throw SceneError("'" + std::string(id) + "' has no component of the wanted type");
  }
}

template <class T>
T readValue(std::string_view text, const Names& names) {
  if constexpr (IsRef<T>::value) {
    return text.empty() ? T() : target<typename IsRef<T>::Target>(names.node(text), text);
  } else if constexpr (IsList<T>::value) {
    T list{};
    auto all = words(text);
    if constexpr (requires { list.push_back({}); }) {
      for (auto word : all) list.push_back(readValue<typename IsList<T>::Item>(word, names));
    } else {
      if (all.size() > list.size()) throw SceneError("too many values");
      for (size_t i = 0; i < all.size(); ++i) list[i] = readValue<typename IsList<T>::Item>(all[i], names);
    }
    return list;
  } else if constexpr (std::is_same_v<T, bool>) {
    if (text != "true" && text != "false") throw SceneError("neither true nor false: " + std::string(text));
    return text == "true";
  } else if constexpr (std::is_enum_v<T>) {
    for (size_t i = 0; i < std::size(enumNames<T>); ++i)
      if (enumNames<T>[i] == text) return static_cast<T>(i);
    throw SceneError("unknown value '" + std::string(text) + "'");
  } else if constexpr (std::is_integral_v<T>) {
    const float number = readNumber(text);
    if (static_cast<float>(static_cast<T>(number)) != number)
      throw SceneError("no whole number: " + std::string(text));
    return static_cast<T>(number);
  } else if constexpr (std::is_floating_point_v<T>) {
    return readNumber(text);
  } else if constexpr (std::is_same_v<T, std::string>) {
    return std::string(text);
  } else if constexpr (std::is_same_v<T, Vec2>) {
    auto parts = words(text);
    if (parts.size() != 2) throw SceneError("two numbers wanted: " + std::string(text));
    return {readNumber(parts[0]), readNumber(parts[1])};
  } else if constexpr (std::is_same_v<T, Color>) {
    auto color = Color::read(text);
    if (!color) throw SceneError("no colour: " + std::string(text));
    return *color;
  } else {
    return Reader<T>::read(text);
  }
}

template <class T>
T copied(const T& value, const Copies& copies) {
  if constexpr (IsRef<T>::value) {
    using Target = typename IsRef<T>::Target;
    if (!value.get()) return value;
    if constexpr (std::is_same_v<Target, Node>)
      return copies.of(value.get());
    else
      return dynamic_cast<Target*>(copies.of(static_cast<Component*>(value.get())));
  } else if constexpr (IsList<T>::value) {
    T list = value;
    for (auto& item : list) item = copied(item, copies);
    return list;
  } else {
    return value;
  }
}

}  // namespace detail

template <auto Member>
Describe& Describe::add(bool required) {
  using Class = typename detail::MemberOf<decltype(Member)>::Class;
  using Value = typename detail::MemberOf<decltype(Member)>::Value;
  Field made{std::string(detail::nameOf<Member>()),
             [](Component& c, std::string_view text, const Names& names) {
               static_cast<Class&>(c).*Member = detail::readValue<Value>(text, names);
             },
             [](const Component& from, Component& to, const Copies& copies) {
               static_cast<Class&>(to).*Member =
                   detail::copied(static_cast<const Class&>(from).*Member, copies);
             },
             nullptr};
  if constexpr (detail::IsRef<Value>::value)
    if (required) made.missing = [](const Component& c) { return !(static_cast<const Class&>(c).*Member); };
  fields.push_back(std::move(made));
  return *this;
}

template <auto Get, auto Set>
Describe& Describe::property() {
  auto make = []<class C, class R, class A>(R (C::*)() const, void (C::*)(A)) {
    using Value = std::remove_cvref_t<R>;
    return Field{
        std::string(detail::nameOf<Get>()),
        [](Component& c, std::string_view text, const Names& names) {
          (static_cast<C&>(c).*Set)(detail::readValue<Value>(text, names));
        },
        [](const Component& from, Component& to, const Copies& copies) {
          (static_cast<C&>(to).*Set)(detail::copied<Value>((static_cast<const C&>(from).*Get)(), copies));
        },
        nullptr};
  };
  fields.push_back(make(Get, Set));
  return *this;
}

template <class Value, class Set>
Describe& Describe::attribute(const char* name, Set set) {
  auto make = [&]<class C>(void (Set::*)(C&, Value) const) {
    return [set](Component& c, std::string_view text, const Names& names) {
      set(static_cast<C&>(c), detail::readValue<Value>(text, names));
    };
  };
  fields.push_back(
      {name, make(&Set::operator()), [](const Component&, Component&, const Copies&) {}, nullptr});
  return *this;
}

template <auto Get, auto Set>
Describe& Describe::copiedOnly() {
  auto make = []<class C, class R, class A>(R (C::*)() const, void (C::*)(A)) {
    return [](const Component& from, Component& to, const Copies&) {
      (static_cast<C&>(to).*Set)((static_cast<const C&>(from).*Get)());
    };
  };
  fields.push_back({"", nullptr, make(Get, Set), nullptr});
  return *this;
}

template <auto Method>
Describe& Describe::addHandler() {
  auto make = []<class C, class R, class... A>(R (C::*)(A...)) {
    static_assert(sizeof...(A) <= 1);
    Handler made;
    if constexpr (sizeof...(A) == 0) {
      made.kind = 0;
      made.call = [](Component& c, const Argument&) { (static_cast<C&>(c).*Method)(); };
    } else {
      using First = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<A...>>>;
      using Kept = std::conditional_t<std::is_convertible_v<std::string, First>, std::string, First>;
      made.kind = std::is_same_v<Kept, int> ? 1 : std::is_same_v<Kept, std::string> ? 2 : 3;
      made.call = [](Component& c, const Argument& a) { (static_cast<C&>(c).*Method)(std::get<Kept>(a)); };
    }
    return made;
  };
  handlers_.push_back(make(Method));
  handlers_.back().name = detail::nameOf<Method>();
  return *this;
}

template <auto Member>
Describe& Describe::addEvent() {
  using Class = typename detail::MemberOf<decltype(Member)>::Class;
  bindings_.push_back({std::string(detail::nameOf<Member>()),
                       [](Component& on, Component& target, const Handler& handler, Argument argument) {
                         auto call = handler.call;
                         (static_cast<Class&>(on).*Member).bind({&target, [call, argument](Component& c) {
                                                                   call(c, argument);
                                                                 }});
                       }});
  return *this;
}

}  // namespace velmora
