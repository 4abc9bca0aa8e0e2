// What a filter keeps in the host between runs, whatever the document: a file in the user's data
// folder.
#pragma once

#include <string>

namespace KeptData {

std::string Read(const std::string& filter);  // empty when there is none
void Write(const std::string& filter, const std::string& data);

}  // namespace KeptData
