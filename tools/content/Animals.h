#pragma once
#include <string>

namespace Content {

/// Makes the files of farm animals for the content host: sheets, colours, actions and clothes.
void MakeAnimals(const std::string& assets, const std::string& host);

}  // namespace Content
