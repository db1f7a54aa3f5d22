#pragma once
// Resampling through the host: every destination pixel takes the colour at a source position of its own.
//
// The positions form a map of 16.16 numbers in pixels of the source, one entry for each destination pixel,
// row by row. A map of points holds pairs (row, column), a map of columns single numbers; the latter keep
// each pixel in its row. Positions beyond the source are first pinned to its edge, in the map itself.

#include "host/records.h"

struct SampleRequest {
    char* source;
    char* destination;
    int32_t rows;  // of the destination
    int32_t columns;
    int32_t planes;
    int32_t sourceRowBytes;
    int32_t sourceColumnBytes;
    int32_t destinationRowBytes;
    int32_t destinationColumnBytes;
    int32_t top;  // of the source; the maps of columns don't look at top and bottom
    int32_t bottom;
    int32_t left;
    int32_t right;
    int16_t method;
};

// 8-bit samples: one plane, or all.
ResultCode SampleFixedOneAxisA(const FilterRecord* record, int32_t* columns, const SampleRequest& request);
ResultCode SampleFixedOneAxisC(const FilterRecord* record, int32_t* columns, const SampleRequest& request);
ResultCode SampleFixedTwoAxes(const FilterRecord* record, int32_t* points, const SampleRequest& request);
ResultCode SampleFixedPoints8(const FilterRecord* record, int32_t* points, const SampleRequest& request);

// Samples of the record's depth, all planes.
ResultCode SampleFixedOneAxisB(const FilterRecord* record, int64_t* columns, const SampleRequest& request);
ResultCode SampleFixedPoints16(const FilterRecord* record, int64_t* points, const SampleRequest& request);

// The method that the user has chosen in the host. The record must have property routines; -1 when they fail.
int16_t GetInterpolationMethod(const FilterRecord* record);
