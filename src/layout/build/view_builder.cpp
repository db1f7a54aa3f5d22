#include "layout/build/view_builder.h"

namespace Velmar {

namespace {

using Builders = std::map<std::string_view, CViewBuilderBase*>;

// Made by the first builder: they are global objects of many files.
Builders& GetBuilders()
{
    static Builders builders;
    return builders;
}

}  // namespace

CViewBuilderBase::CViewBuilderBase(const char* className)
{
    GetBuilders()[className] = this;
}

CViewBuilderBase* FindViewBuilder(const char* className)
{
    const auto found = GetBuilders().find(className);
    return found == GetBuilders().end() ? nullptr : found->second;
}

const std::map<std::string_view, CViewBuilderBase*>& GetViewBuilders()
{
    return GetBuilders();
}

}  // namespace Velmar
