#pragma once
#include "host/memory/work_buffer.h"
