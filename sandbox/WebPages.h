#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Sandbox {

/// Returns a page that the game shows in its own browser: news, help, an invitation or the login of the older service.
/// None if there is no such page.
std::optional<std::string> WebPage(std::string_view path);

}  // namespace Sandbox
