/*
 * Checks how work on images is cut into pieces and steps. The walks visit a rectangle tile by
 * tile, a walker keeps several images in step and hands their common pieces to a kernel, and
 * CRectWalk shows any rectangle as one buffer, even across edges. The grid tests check cells with
 * their states and regions, and DarkPixels runs a process over such cells with a tail at the end.
 * Where virtual images are walked, setting the heap's limit to 0 shows whether a tile is still
 * locked.
 */
#include "imaging/walk/pix_process.h"
#include "imaging/walk/pixmap_walker.h"
#include "imaging/walk/rect_walk.h"

#include "foundation/error/exception.h"
#include "imaging/kernels/copy.h"
#include "imaging/random_images.h"

using namespace Velmar;

namespace {

class Walks : public RandomImages {};

}  // namespace

TEST_F(Walks, GoFromTileToTile)
{
    // Tile edges at 128 and 256 cut the rectangle into three columns and two rows, visited row by
    // row.
    CVirtualPixmap image(3, 400, 300, 1, kTilePreset + 1, false, false);  // tiles of 128 by 128
    CPixmapWalk walk(image, {10, 10, 310, 210});
    std::vector<CRectI> pieces;
    while (walk.NextTile())
        pieces.push_back(walk.GetPiece());
    EXPECT_EQ(pieces, (std::vector<CRectI>{{10, 10, 128, 128},
                                           {128, 10, 256, 128},
                                           {256, 10, 310, 128},
                                           {10, 128, 128, 210},
                                           {128, 128, 256, 210},
                                           {256, 128, 310, 210}}));
    // The right edge is exclusive, so a rectangle that starts at 400 has no tile in the image.
    EXPECT_FALSE(CPixmapWalk(image, {400, 0, 500, 100}).NextTile());

    // GoToTile counts tiles within the walk and works in any order, here column by column from the
    // right.
    for (int32_t column = walk.GetColumnCount() - 1; column >= 0; --column) {
        for (int32_t row = 0; row < walk.GetRowCount(); ++row) {
            ASSERT_TRUE(walk.GoToTile(column, row));
            EXPECT_EQ(walk.GetPiece(), pieces[row * 3 + column]);
        }
    }
    // NextTile goes on from wherever GoToTile went: after the last tile of the first row comes the
    // first of the second, which is piece 3.
    ASSERT_TRUE(walk.GoToTile(2, 0));
    ASSERT_TRUE(walk.NextTile());
    EXPECT_EQ(walk.GetPiece(), pieces[3]);
    for (const CPointI& outside : {CPointI{-1, 0}, {3, 0}, {0, -1}, {0, 2}})
        EXPECT_FALSE(walk.GoToTile(outside.x, outside.y));
    // A failed GoToTile leaves no piece behind from the tile before.
    EXPECT_TRUE(IsEmptyRect(walk.GetPiece()));
}

TEST_F(Walks, KeepStepThroughThreeTilings)
{
    std::vector<std::unique_ptr<CPixmap>> images;
    CPixmapWalker walker;
    // Three different tile sizes, so their edges fall in different places and a piece has to end
    // at the nearest one.
    for (const uint8_t tileSize : {2, 0, 1})
        images.push_back(std::make_unique<CVirtualPixmap>(3, 150, 90, 1, tileSize, false, false));
    for (const auto& image : images)
        ASSERT_TRUE(walker.AddSource(*image, {3, 4, 140, 80}));
    // One column narrower than the others, so it cannot be walked in step with them.
    EXPECT_FALSE(walker.AddSource(*images[0], {3, 4, 139, 80}));
    int area = 0;
    walker.Run([&](const CPixmapWalker& pieces) {
        const CRectI piece = pieces.GetBuffer(0).GetBounds();
        EXPECT_EQ(pieces.GetBuffer(1).GetBounds(), piece);
        EXPECT_EQ(pieces.GetBuffer(2).GetBounds(), piece);
        area += RectWidth(piece) * RectHeight(piece);
        return true;
    });
    // The pieces add up to the full 137 by 76 samples.
    EXPECT_EQ(area, 137 * 76);
}

TEST_F(Walks, StopWhenTheKernelHasSeenEnough)
{
    CVirtualPixmap image(3, 400, 300, 1, kTilePreset + 1, false, false);
    image.Clear();
    const uint8_t mark = 7;
    PixFillRect(image, {300, 20, 301, 21}, &mark);

    CPixmapWalker walker;
    ASSERT_TRUE(walker.AddDestination(image, image.GetBounds()));
    CPointI found{};
    // Clears the first mark it meets and returns false, which ends the walk. Run then returns
    // false as well.
    const auto findAndClear = [&](const CPixmapWalker& pieces) {
        const CPixelBuffer& piece = pieces.GetBuffer(0);
        for (int32_t y = 0; y < piece.height; ++y) {
            uint8_t* row = piece.GetRow(0, y);
            uint8_t* at = std::find(row, row + piece.width, mark);
            if (at == row + piece.width)
                continue;
            *at = 0;
            // Turns the place in the piece into image coordinates. In a piece that starts at
            // column 256 the mark is 44 samples into its row.
            found = {piece.left + static_cast<int32_t>(at - row), piece.top + y};
            return false;
        }
        return true;
    };
    EXPECT_FALSE(walker.Run(findAndClear));
    EXPECT_EQ(found, (CPointI{300, 20}));
    // With no room left, whatever is not locked has to leave the heap.
    CVirtualHeap::Instance()->SetLimit(0);
    EXPECT_EQ(CVirtualHeap::Instance()->GetBytesInUse(), 0u);  // nothing is locked
    // The second run reaches the end, so the cleared sample survived the tile's removal from the
    // heap.
    EXPECT_TRUE(walker.Run(findAndClear));
}

TEST_F(Walks, LeaveNothingLockedAfterAFailure)
{
    auto image = CVirtualPixmap(3, 64, 64, 1, 0, false, true);
    {
        CPixmapWalker walker;
        walker.AddDestination(image, image.GetBounds());
        // The lambda only throws, so its return type must be written out.
        EXPECT_THROW(walker.Run([](const CPixmapWalker&) -> bool { throw CAbort(true, false); }), CAbort);
    }
    // Checked after the block, when the walker left by the exception is gone and must have given
    // up its locks.
    CVirtualHeap::Instance()->SetLimit(0);
    EXPECT_EQ(CVirtualHeap::Instance()->GetBytesInUse(), 0u);
}

TEST_F(Walks, PresentRectanglesAcrossTilesAndEdges)
{
    for (int round = 0; round < 200; ++round) {
        // The remainder is taken before the shift, so the depths are 8, 16 and 32 in turn.
        const auto image = MakeImage(8 << round % 3);
        const CRectI rect = PickRect(*image);
        const auto mode = static_cast<CRectWalk::BorderMode>(Pick(1, 3));
        const int size = image->GetBytesPerSample();
        Samples before(*image);
        Samples expected = before;
        CRectWalk walk(*image, rect, {}, mode);
        const CPixelBuffer& buffer = walk.GetBuffer();
        // An empty rectangle gives a buffer without planes, so there are no rows to look at.
        if (IsEmptyRect(rect)) {
            ASSERT_TRUE(buffer.planePtrs.empty());
            continue;
        }
        const CRectI bounds = image->GetBounds();
        const bool isOutside = IsEmptyRect(IntersectRects(rect, bounds));
        for (int plane = 0; plane < image->GetPlaneCount(); ++plane) {
            for (int y = rect.top; y < rect.bottom; ++y) {
                for (int x = rect.left; x < rect.right; ++x) {
                    // The nearest sample of the image stands in for one beyond its edge. A point
                    // is inside exactly when this changes neither coordinate.
                    const int nearestX = std::clamp<int>(x, bounds.left, bounds.right - 1);
                    const int nearestY = std::clamp<int>(y, bounds.top, bounds.bottom - 1);
                    const bool isInside = x == nearestX && y == nearestY;
                    uint32_t sample = 0;
                    uint8_t* at = buffer.GetRow(plane, y - rect.top) + (x - rect.left) * size;
                    std::memcpy(&sample, at, size);
                    // Beyond the edges kBorder_Values gives zeros and the other modes repeat the
                    // nearest sample. A rectangle that misses the image altogether is zero in each
                    // mode.
                    const bool isZero = isOutside || (mode == CRectWalk::kBorder_Values && !isInside);
                    ASSERT_EQ(sample, isZero ? 0 : before.At(plane, nearestX, nearestY));
                    // Flips the lowest bit of each sample in the buffer, but expects a change only
                    // inside the image. What is written beyond the edges must be dropped.
                    if (isInside)
                        expected.At(plane, x, y) ^= 1;
                    *at ^= 1;
                }
            }
        }
        // A buffer that reaches beyond the image cannot be the image's own memory, so changes have
        // to be marked and written back before the image is read again.
        walk.MarkWritten();
        walk.Close();
        ASSERT_EQ(Samples(*image), expected);
    }
}

TEST(PixGrid, CutsCellsAtTheLattice)
{
    CPixState grid(true);
    // The second rectangle sets a lattice of lines, 4 apart across and 10 down. Lines at 8 and 12
    // cut 5 to 16 into columns of 3, 4 and 4.
    grid.SetGrid({5, 0, 16, 3}, {0, 0, 4, 10});
    EXPECT_EQ(grid.GetColumnCount(), 3);
    EXPECT_EQ(grid.GetCellRect(0, 0), (CRectI{5, 0, 8, 3}));
    EXPECT_EQ(grid.GetCellRect(1, 0), (CRectI{8, 0, 12, 3}));
    EXPECT_EQ(grid.GetCellRect(2, 0), (CRectI{12, 0, 16, 3}));
    int32_t column = 0, row = 0;
    EXPECT_TRUE(grid.GetCellAt(8, 2, column, row));
    EXPECT_EQ(column, 1);
    // Column 16 is the exclusive right edge. A miss also resets the column, which still held 1.
    EXPECT_FALSE(grid.GetCellAt(16, 2, column, row));
    EXPECT_EQ(column, -1);
    // The rectangle is clipped to the grid and touches columns 0 and 1. A range holds the first
    // column and row, then their counts.
    EXPECT_EQ(grid.GetCellRange({7, -5, 9, 100}), (CellRange{0, 0, 2, 1}));
    EXPECT_EQ(grid.GetCellAlignedRect({7, -5, 9, 100}), (CRectI{5, 0, 12, 3}));
    EXPECT_TRUE(grid.GetCellRange({16, 0, 20, 3}).IsEmpty());

    CPixGrid moved;
    moved.SetGrid({105, 7, 116, 10}, {120, 7, 124, 10});  // lattice lines to the right
    EXPECT_TRUE(grid.IsSameTiling(moved));
    // 1000 at 250 each makes four columns, and a cell height of 0 makes a single row.
    moved.SetFitted({0, 0, 100, 50}, {0, 0, 1000, 10}, 250, 0);
    EXPECT_EQ(moved.GetAllCells(), (CellRange{0, 0, 4, 1}));

    // The states become 2, 5 and 7. Their complements to 5 are 3, 0 and 0, as 5 - 7 stops at 0
    // instead of wrapping.
    for (int i = 0; i < 3; ++i)
        grid.SetState({i, 0, 1, 1}, 2 + 3 * i - i / 2);
    grid.ComplementState(grid.GetAllCells(), 5);
    EXPECT_EQ(grid.GetState(0, 0), 3u);
    EXPECT_EQ(grid.GetState(1, 0), 0u);
    EXPECT_EQ(grid.GetState(2, 0), 0u);

    // Each cell keeps the bounding box of the parts that fall into it. Cell 0 gets {7, 1, 8, 2}
    // and then {5, 2, 6, 3}, which together make {5, 1, 8, 3}.
    grid.AddRegion(grid.GetAllCells(), {7, 1, 9, 2});
    grid.AddRegion(grid.GetAllCells(), {5, 2, 6, 3});
    EXPECT_EQ(grid.GetRegion(0, 0), (CRectI{5, 1, 8, 3}));
    EXPECT_EQ(grid.GetRegion(1, 0), (CRectI{8, 1, 9, 2}));
    EXPECT_EQ(grid.GetRegion(2, 0), CRectI{});
    // Without tracking the old regions are gone and FillRegion adds none.
    grid.SetRegionTracking(false);
    grid.FillRegion(grid.GetAllCells());
    EXPECT_EQ(grid.GetRegion(0, 0), CRectI{});
}

namespace {

// Counts the dark pixels of an image, row by row, and then adds the cells' counts up.
class DarkPixels : public CPixProcess {
public:
    explicit DarkPixels(const CMemoryPixmap& image)
        : m_image(image)
    {
        // The grid must be set first, because GetCellCount depends on it.
        SetCellSize(image.GetBounds(), 4, 4);
        m_counts.resize(GetCellCount());
    }

    uint32_t GetCellStepCount(int32_t column, int32_t row) const override
    {
        return RectHeight(GetCellRect(column, row));
    }
    // One tail step for each cell's count.
    uint32_t GetTailSteps() const override { return static_cast<uint32_t>(m_counts.size()); }

    int total = 0;

private:
    // Counts one row of one cell and adds only to that cell's entry. The total is left to the
    // tail, when the counts are complete.
    void DoStep(int32_t column, int32_t row, uint32_t step) override
    {
        const CRectI cell = GetCellRect(column, row);
        for (int32_t x = cell.left; x < cell.right; ++x)
            m_counts[row * GetColumnCount() + column] +=
                *m_image.GetPixelBuffer(x, cell.top + static_cast<int32_t>(step)).GetRow(0, 0) < 128;
    }
    void DoTailStep(uint32_t step) override { total += m_counts[step]; }

    // Only a reference, so the image must outlive the process.
    const CMemoryPixmap& m_image;
    std::vector<int> m_counts;
};

}  // namespace

TEST(PixProcess, WorksOnUnequalCellsAndThenOnTheWhole)
{
    CMemoryPixmap image(8, 6, 5, 1);  // cells of four rows, and below them of one
    image.Clear();
    *image.GetPixelBuffer(5, 4).GetRow(0, 0) = 255;
    DarkPixels process(image);
    // Columns of 4 and 2 and rows of 4 and 1 make four cells with 4, 4, 1 and 1 steps, and the
    // tail adds 4, which is 14 in all.
    EXPECT_EQ(process.GetTotalSteps(), 4u + 4 + 1 + 1 + 4);

    uint32_t reported = 0;
    // The limit counts from the start of the test, since reported goes on growing over the calls.
    const auto stopAfter = [&](uint32_t last) {
        return process.RunAll([&, last](uint32_t steps) { return (reported += steps) < last; });
    };
    // Stops one step before the cells are done, and then at 12, two steps into the tail. StepNext
    // takes the 13th and the last run the 14th.
    EXPECT_FALSE(stopAfter(9));
    EXPECT_EQ(process.GetDoneSteps(), 9u);
    EXPECT_FALSE(stopAfter(12));
    EXPECT_TRUE(process.StepNext());
    EXPECT_EQ(process.GetRemainingSteps(), 1u);
    EXPECT_TRUE(stopAfter(100));
    // All 30 pixels are dark but the one set to 255.
    EXPECT_EQ(process.total, 29);
    EXPECT_FALSE(process.StepNext());

    // Only the steps start again. The counts and the total keep their sums.
    process.SetCellSize(image.GetBounds(), 4, 4);
    EXPECT_EQ(process.GetDoneSteps(), 0u) << "a new grid begins anew";
}

TEST(PixGrid, HasNoCellsWithoutMemoryForTheirStates)
{
    CPixState grid;
    // Cells of 1 by 1 would make 2 to the power of 50 states. After the failed allocation the grid
    // must not claim cells that have no state.
    EXPECT_ANY_THROW(grid.SetGrid({0, 0, 1 << 30, 1 << 20}, {0, 0, 1, 1}));
    EXPECT_TRUE(grid.IsEmpty());
}
