#pragma once
// Copies resources out of a module: layout texts, string tables, pictures. Types and names are as the system
// takes them, without regard to case. Pictures come from the icon packs when these have them. Each answers
// false, and empties the block, when there is no such resource.

#include "foundation/start/resources.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Velmar {

CResourceRef GetResourceModule();  // the module itself

bool LoadResourceById(const CResourceRef& resources, CBlock& data, const char* type, uint16_t id);
bool LoadResourceByName(const CResourceRef& resources, CBlock& data, const char* type, const char* name);

// The types that the module has resources of, in the system's order. Numbers are given as "#" and the number,
// which the operations above take, too.
std::vector<std::string> GetResourceTypes(const CResourceRef& resources);

}  // namespace Velmar
