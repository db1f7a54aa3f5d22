/*
 * Writes the chunks that precede the image data, from the record, the options and run.pixels.
 * PNGWriteChunks calls the writers in a fixed order and stops at the first error. Each one builds
 * its chunk in a PNGChunkWriter and then writes it to the file. Writers whose data are missing or
 * don't apply write nothing and report no error.
 */
#include "formats/png/globals.h"
#include "formats/png/metadata.h"

namespace Project {

namespace {

ResultCode PNGWriteHeader(PNGGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    PNGChunkWriter chunk("IHDR"_4cc);
    chunk.PNGWriteUInt32(ImageWidth(record));
    chunk.PNGWriteUInt32(ImageHeight(record));
    chunk.PNGWriteByte(globals.run.pixels.bitDepth);
    chunk.PNGWriteByte(globals.run.pixels.colorType);
    chunk.PNGWriteByte(0);  // the methods of compression and filtering
    chunk.PNGWriteByte(0);
    chunk.PNGWriteByte(OptionsOf(globals).isInterlaced);
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWriteResolution(PNGGlobals& globals)
{
    constexpr uint8_t kMetre = 1;
    PNGChunkWriter chunk("pHYs"_4cc);
    // Adding 0.5 rounds to the nearest: 72 per inch are 2834.6 per metre and become 2835, which
    // ReadResolution turns back into 72.
    for (const Fixed resolution : {globals.record->hRes, globals.record->vRes})
        chunk.PNGWriteUInt32(static_cast<uint32_t>(resolution * kPNGInchesPerMetre / kFixedOne + 0.5));
    chunk.PNGWriteByte(kMetre);
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWriteProfile(PNGGlobals& globals)
{
    constexpr char kName[] = "Lumeno ICC profile";
    const FormatRecord& record = *globals.record;
    if (!record.colorProfile || record.colorProfileSize <= 0)
        return kNoError;
    const PNGDeflateStream stream = PNGStartDeflating(Z_BEST_COMPRESSION);
    if (!stream)
        return kOutOfMemory;
    // deflateBound gives room for the worst case, so that a single call with Z_FINISH can pack
    // everything. Any result but Z_STREAM_END therefore counts as a failure.
    std::string packed(deflateBound(stream.get(), record.colorProfileSize), '\0');
    stream->next_in = reinterpret_cast<Bytef*>(*record.colorProfile);
    stream->avail_in = record.colorProfileSize;
    stream->next_out = reinterpret_cast<Bytef*>(packed.data());
    stream->avail_out = static_cast<uInt>(packed.size());
    if (deflate(stream.get(), Z_FINISH) != Z_STREAM_END)
        return kFormatCannotRead;
    PNGChunkWriter chunk("iCCP"_4cc);
    // The size includes the zero that has to end the name.
    chunk.Write({kName, sizeof(kName)});
    chunk.PNGWriteByte(0);  // the method of compression
    // Only the bytes that deflate produced; the string is usually longer.
    chunk.Write({packed.data(), stream->total_out});
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWriteXMP(PNGGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    const PropertyProcs* properties = record.propertyProcs;
    Handle packet = nullptr;
    // A document without a packet is saved without the chunk.
    if (!properties || !properties->get || properties->get(kHostSignature, "xmpd"_4cc, 0, nullptr, &packet) ||
        !packet)
        return kNoError;
    PNGChunkWriter chunk("iTXt"_4cc);
    chunk.Write({kPNGXMPKeyword, sizeof(kPNGXMPKeyword)});
    // Two of the zeros are the flag and method of compression, the others end the empty language
    // and translated keyword. PNGReadXMP accepts only these values.
    chunk.PNGWriteUInt32(0);  // not compressed, in no language
    chunk.Write({*packet, static_cast<size_t>(HostGetHandleSize(record.handleProcs, packet))});
    // The handle that the host gave out is this function's to dispose of.
    HostDisposeHandle(record.handleProcs, packet);
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWriteChromaticities(PNGGlobals& globals)
{
    PNGChunkWriter chunk("cHRM"_4cc);
    for (const Fixed coordinate : globals.record->displayPrimaries)
        chunk.PNGWriteUInt32(static_cast<uint32_t>(int64_t{coordinate} * 100000 / kFixedOne));
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWritePalette(PNGGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    if (globals.run.pixels.colorType != kPNG_Indexed)
        return kNoError;
    PNGChunkWriter chunk("PLTE"_4cc);
    // Writes the whole table of 256 colours, 768 bytes, however many the image uses.
    for (int32_t i = 0; i < 256; ++i) {
        chunk.PNGWriteByte(record.redTable[i]);
        chunk.PNGWriteByte(record.greenTable[i]);
        chunk.PNGWriteByte(record.blueTable[i]);
    }
    return chunk.WriteTo(globals.run.file);
}

ResultCode PNGWriteTransparency(PNGGlobals& globals)
{
    const int32_t transparentIndex = globals.record->transparentIndex;
    if (globals.run.pixels.colorType != kPNG_Indexed || transparentIndex < 0 || transparentIndex > 255)
        return kNoError;
    PNGChunkWriter chunk("tRNS"_4cc);
    // Ends at the transparent colour, as those without an entry are opaque. Index 3 gives 255,
    // 255, 255, 0.
    for (int32_t i = 0; i <= transparentIndex; ++i)
        chunk.PNGWriteByte(i == transparentIndex ? 0 : 255);
    return chunk.WriteTo(globals.run.file);
}

}  // namespace

ResultCode PNGWriteChunks(PNGGlobals& globals)
{
    // PNG sets this order: the header is first, profile and chromaticities come before the
    // palette, and transparency follows it.
    for (const auto write : {PNGWriteHeader, PNGWriteResolution, PNGWriteProfile, PNGWriteXMP,
                             PNGWriteChromaticities, PNGWritePalette, PNGWriteTransparency}) {
        if (const ResultCode error = write(globals))
            return error;
    }
    return kNoError;
}

}  // namespace Project
