#pragma once
// Picture files: PNG for people (grey or colour, with or without transparency, or a palette), PAM for exact
// samples of any number of planes, PFM for 32-bit ones. Problems are FileErrors.

#include "standin/host/files.h"
#include "standin/host/picture.h"

namespace StandIn {

// The content tells which kind of file it is, not the name.
Picture ReadPicture(const std::filesystem::path& path);

// The name's extension chooses the kind: .png, .pam or .pfm. Samples are converted where the kind can't hold
// them: a PNG's have at most 16 bits, a PFM's are floats.
void WritePicture(const std::filesystem::path& path, const Picture& picture);

// Whether the name chooses a kind, to be asked before a long run.
bool IsPictureName(const std::filesystem::path& path);

}  // namespace StandIn
