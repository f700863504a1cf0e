// The faults of the data tables, over whatever the window shows, until somebody has read them.
#pragma once

namespace IES {
class ReportLog;
}

// For the rest of the program; the log must live as long.
void ShowTableFaults(const IES::ReportLog& log);
