#pragma once
// Twirl turns the picture around its centre, most at the centre and not at all beyond the ellipse that
// touches the edges. The user chooses the angle.

#include "filters/common/distortion.h"
#include "filters/common/main.h"
#include "host/callbacks/numbers.h"

namespace Project {

// Kept by the host between runs and with recorded actions.
struct TwirlParameters {
    int16_t angle = 50;  // degrees, -999 .. 999
    int64_t unused[2] = {};
};
static_assert(sizeof(TwirlParameters) == 24);

struct Rotation {
    Fraction sine;
    Fraction cosine;
};

// The turning field over an area. Distances are in quarter pixels and in a space in which the ellipse is a
// circle: the shorter side is stretched to the longer one.
struct TwirlField {
    int32_t halfWidth = 0;
    int32_t halfHeight = 0;
    Fixed stretchWidth = kFixedOne;
    Fixed stretchHeight = kFixedOne;
    Fixed shrinkWidth = kFixedOne;
    Fixed shrinkHeight = kFixedOne;
    int32_t maximumRadius = 0;
    WorkBuffer<Rotation> rotations;  // by the distance from the centre
};

constexpr int32_t kTwirlGridRings = 64;

struct TwirlGlobals : FilterGlobals {
    TwirlGlobals() { LoadHypotTable(hypotTable); }

    int16_t angle = 0;  // what the dialog edits and the field is built from
    uint16_t hypotTable[kHypotEntries];
    Rotation grid[64];  // for the dialog's figure, by 64ths of the radius

    struct Run {
        Distortion distortion;
        TwirlField field;
    } run;
};

extern TwirlGlobals* twirlGlobals;  // of the current call

int32_t TwirlMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result);

// What the dialog calls while it edits the angle.
ResultCode TwirlBuildTables(TwirlGlobals& globals);
void TwirlBuildGridTable(TwirlGlobals& globals);
ResultCode TwirlProcessTile(TwirlGlobals& globals);
void TwirlStoreParameters(bool reset);  // the edited angle, or the default

// Shows the dialog. kUserCancelled when the user closes it otherwise than with OK.
ResultCode RunTwirlDialog();

// The largest distance from the centre to a pixel of an image whose longer side is this.
int32_t TwirlMaximumRadius(const uint16_t* hypotTable, int32_t longerSide);

ResultCode BuildTwirlField(TwirlField& field, const uint16_t* hypotTable, int32_t width, int32_t height,
                           int16_t angle);
void TwirlWorker(const TwirlField& field, const uint16_t* hypotTable, const MapStrip& strip);

}  // namespace Project
