/*
 * Checks how a grid pane places subviews in numbered cells, and what it answers for a cell below
 * its last row and for no columns.
 */
#include "controls/grid/grid_pane.h"

#include "controls/control_window.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"

using namespace Velmar;

using GridPanes = Controls;

TEST_F(GridPanes, PutSubviewsIntoTheirCells)
{
    const auto* grid =
        BuildLayoutIntoView("CGridPane(cell_count: 3, cell_size: 20, cell_spacing: 4, frame_size: 2) {"
                            "    CPane(frame_interior: 4, view_id: 'Test/Cell');"
                            "}",
                            window);
    ASSERT_NE(grid, nullptr);
    // 72 is 2 + 3 * 20 + 2 * 4 + 2. Cells count from 0 by rows, so 7 is column 1, row 2: 2 + 24 =
    // 26 and 2 + 48 = 50.
    EXPECT_EQ(grid->GetBounds(), (CRectD{0, 0, 72, 72}));
    EXPECT_EQ(grid->FindViewById(RegisterItemId("Test/Cell"))->GetFrame(), (CRectD{26, 26, 46, 46}));
    EXPECT_EQ(grid->GetInteriorRect(7), (CRectD{26, 50, 46, 70}));
    EXPECT_EQ(grid->GetInteriorRect(9), (CRectD{2, 74, 22, 94}));

    const auto& empty =
        MakePane<CGridPane>(window, At({0, 0, 50, 50}, 5), PaneGrid{.frameSize = {3, 4, 0, 0}, .columns = 0});
    EXPECT_EQ(empty.GetInteriorRect(1), (CRectD{3, 4, 3, 4}));
}
