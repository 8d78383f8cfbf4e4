export const famous = {}
