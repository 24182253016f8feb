#pragma once
#include <optional>

namespace velmora {

// The two faces of the upper bar.
enum class UpperBar { None, Main, Shop };

// The game's main areas. Also the order of their buttons in the tab bar's list.
enum class MainTab : int { Home, Clan, Party, Shop, Record };

// The bars that a page has above and below. Say it where the page is opened, in its PageOptions; the
// navigator then keeps them in step with what is on top.
struct Bars {
  UpperBar upper = UpperBar::None;
  std::optional<MainTab> tab;  // the one that is raised; without it there is no lower bar

  bool operator==(const Bars&) const = default;
};
inline constexpr Bars NoBars{};
inline constexpr Bars ShopBars{UpperBar::Shop, MainTab::Shop};

}  // namespace velmora
