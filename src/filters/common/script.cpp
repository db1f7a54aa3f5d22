#include "filters/common/script.h"

#include <utility>

namespace Project {

namespace {

const FilterScript* firstScript;

struct ReadContext {
    FilterGlobals& globals;
    std::span<const ScriptParameter> table;
    void* parameters;
};

struct WriteContext {
    FilterGlobals& globals;
    std::span<const ScriptParameter> table;
    const void* parameters;
};

ResultCode ReadKey(const ReadContext& context, FourCharCode key, const ScriptReader& reader)
{
    for (const ScriptParameter& parameter : context.table) {
        if (parameter.key == key)
            return parameter.read(parameter, reader, context.parameters);
    }
    return kNoError;
}

bool ReadKeys(void* untyped, DescriptorParameters* descriptor, DescriptorReader* reader, ResultCode* result)
{
    const auto& context = *static_cast<const ReadContext*>(untyped);
    context.globals.showDialog = descriptor->playInfo == kPlay_ShowDialog;

    const ScriptReader script = {context.globals.record->handleProcs, descriptor->read, *reader};
    FourCharCode key = 0;
    FourCharCode type = 0;
    int32_t flags = 0;
    while (!*result && script.procs->nextKey(script.reader, &key, &type, &flags))
        *result = ReadKey(context, key, script);
    return !*result;
}

bool WriteKeys(void* untyped, DescriptorParameters* descriptor, DescriptorWriter* writer, ResultCode* result)
{
    const auto& context = *static_cast<const WriteContext*>(untyped);
    descriptor->recordInfo = 0;

    const ScriptWriter script = {context.globals.record->handleProcs, descriptor->write, *writer};
    for (const ScriptParameter& parameter : context.table)
        *result = parameter.write(parameter, script, context.parameters);
    return !*result;
}

}  // namespace

FilterScript::FilterScript(const char* entryPoint, std::span<const ScriptParameter> parameters)
    : m_entryPoint(entryPoint)
    , m_parameters(parameters)
    , m_next(std::exchange(firstScript, this))
{
}

const FilterScript* FilterScript::First()
{
    return firstScript;
}

ResultCode FilterScript::Read(FilterGlobals& globals, void* parameters) const
{
    ReadContext context = {globals, m_parameters, parameters};
    ResultCode result = kNoError;
    ReadDescriptor(&context, globals.record->handleProcs, globals.record->descriptorParameters, ReadKeys,
                   result);
    return result;
}

ResultCode FilterScript::Write(FilterGlobals& globals, const void* parameters) const
{
    WriteContext context = {globals, m_parameters, parameters};
    ResultCode result = kNoError;
    WriteDescriptor(&context, globals.record->handleProcs, globals.record->descriptorParameters, WriteKeys,
                    result);
    return result;
}

}  // namespace Project
