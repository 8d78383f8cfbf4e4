export const daily = {}
