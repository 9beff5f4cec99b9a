/*
 * Declares the one call that sets up the match's reports.
 */
#pragma once

void RegisterMatchReports();
