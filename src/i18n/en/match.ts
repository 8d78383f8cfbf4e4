/**
 * Exports an empty table, so it supplies no English texts.
 */
export const match = {}
