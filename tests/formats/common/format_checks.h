#pragma once
// What every format promises the host, whatever its files hold. A format's test checks it with a few lines:
//
//     TEST(BMP, KeepsItsPromisesToTheHost)
//     {
//         CheckFormat("BMP", {{"BtDp", Enumeration{"BD24"}}}, MakeDocument(kMode_RGBColor, 3));
//         CheckDamagedFiles("BMP", Save("BMP", MakeDocument(kMode_RGBColor, 3)));
//     }

#include "standin/host/format.h"

// A picture in which no two neighbours are alike, 61 x 47 unless said otherwise. Indexed ones have a palette.
StandIn::Document MakeDocument(ImageMode mode, int32_t planes, int32_t depth = 8, int32_t width = 61,
                               int32_t height = 47);

// The file that the format writes, and the document that it reads. A failure is one of the test's.
std::string Save(const char* format, StandIn::Document document, const StandIn::Script& script = {});
StandIn::Document Open(const char* format, std::string_view file);
StandIn::Animation OpenAnimation(const char* format, std::string_view file);
// For files that must be refused.
ResultCode ResultOfOpening(const char* format, std::string_view file);

// Saves the document and pictures like it from one pixel on, and reads them again: nothing may be lost,
// nothing stay open. When the user stops the format or a call into the host fails, it must say so, or do as
// without the failure, and work the next time.
void CheckFormat(const char* format, const StandIn::Script& script, const StandIn::Document& document);

// Saves the document, opens the file, and saves another picture in its place without a question. Nothing of
// that one may be lost, whatever the file had no room for.
void CheckChangedDocument(const char* format, const StandIn::Script& script,
                          const StandIn::Document& document, StandIn::Document changed);

// A save without a question writes what the script has chosen for the same picture.
void CheckSecondSave(const char* format, const StandIn::Script& script, StandIn::Document document);

// Reads the file damaged in thousands of ways: bytes changed, cut off, lengths at their extremes. Whatever
// comes of it, the format touches no foreign memory, leaves nothing open, and takes no more memory than such
// a file can justify.
void CheckDamagedFiles(const char* format, const std::string& file, bool isAnimation = false);
