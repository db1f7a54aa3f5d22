#include "host/callbacks/script_table.h"

#include <utility>

namespace Project {

namespace {

const ScriptTable* s_firstTable;

struct ReadContext {
    const HandleProcs* handles;
    std::span<const ScriptParameter> table;
    void* parameters;
    bool& showDialog;
};

struct WriteContext {
    const HandleProcs* handles;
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
    context.showDialog = descriptor->playInfo == kPlay_ShowDialog;

    const ScriptReader script = {context.handles, descriptor->read, *reader};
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

    const ScriptWriter script = {context.handles, descriptor->write, *writer};
    for (const ScriptParameter& parameter : context.table) {
        *result = parameter.write(parameter, script, context.parameters);
        if (*result)
            return false;
    }
    return true;
}

}  // namespace

ScriptTable::ScriptTable(const char* entryPoint, std::span<const ScriptParameter> parameters)
    : m_entryPoint(entryPoint)
    , m_parameters(parameters)
    , m_next(std::exchange(s_firstTable, this))
{
}

ScriptTable::ScriptTable(std::span<const ScriptParameter> parameters)
    : m_parameters(parameters)
{
}

const ScriptTable* ScriptTable::First()
{
    return s_firstTable;
}

ResultCode ScriptTable::Read(const HandleProcs* handles, DescriptorParameters* descriptor, void* parameters,
                             bool& showDialog) const
{
    ReadContext context = {handles, m_parameters, parameters, showDialog};
    ResultCode result = kNoError;
    ReadDescriptor(&context, handles, descriptor, ReadKeys, result);
    return result;
}

ResultCode ScriptTable::Write(const HandleProcs* handles, DescriptorParameters* descriptor,
                              const void* parameters) const
{
    WriteContext context = {handles, m_parameters, parameters};
    ResultCode result = kNoError;
    WriteDescriptor(&context, handles, descriptor, WriteKeys, result);
    return result;
}

void ScriptTable::Pin(void* parameters) const
{
    for (const ScriptParameter& parameter : m_parameters) {
        if (parameter.pin)
            parameter.pin(parameter, parameters);
    }
}

}  // namespace Project
