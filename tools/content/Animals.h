#pragma once
#include <string>

namespace Content {

/// Makes what the content host serves of farm animals: their sheets, colours and actions, and what they wear.
void MakeAnimals(const std::string& assets, const std::string& host);

}  // namespace Content
