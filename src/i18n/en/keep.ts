/** Casting and keeping charts. */
export const keep = {
  设备时区: 'Device time zone',
}
