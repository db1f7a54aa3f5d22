#include "cropphotos/quad_pieces.h"

#include <optional>

namespace CropPhotos {

static std::optional<CropQuad> Join(const CropQuad& quad, const CropQuad& piece, double resolution)
{
    constexpr double kGap = 0.05;  // inches; the search doesn't part photographs that lie so close together

    const auto meet = [&](const CropPoint& a, const CropPoint& b) {
        return Length2(Sub2(a, b)) <= kGap * resolution;
    };
    for (int32_t i = 0; i < 4; ++i) {
        for (int32_t j = 0; j < 4; ++j) {
            // Both go round the same way, so along the common side they run against each other.
            const int32_t next = (i + 1) % 4;
            if (!meet(quad.corners[i], piece.corners[(j + 1) % 4]) ||
                !meet(quad.corners[next], piece.corners[j]))
                continue;
            CropQuad whole = quad;
            whole.corners[i] = piece.corners[(j + 2) % 4];
            whole.corners[next] = piece.corners[(j + 3) % 4];
            return whole;
        }
    }
    return std::nullopt;
}

void JoinQuadPieces(CropQuadList& quads, double resolution)
{
    for (size_t i = 0; i < quads.size(); ++i) {
        for (size_t piece = i + 1; piece < quads.size(); ++piece) {
            const std::optional<CropQuad> whole = Join(quads[i], quads[piece], resolution);
            if (!whole)
                continue;
            quads[i] = *whole;
            quads.erase(quads.begin() + piece);
            piece = i;  // the next one may lie at any side of the whole
        }
    }
}

}  // namespace CropPhotos
