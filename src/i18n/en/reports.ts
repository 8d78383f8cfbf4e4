/**
 * Exports an empty table, so no English comes from here.
 */
export const reports = {}
