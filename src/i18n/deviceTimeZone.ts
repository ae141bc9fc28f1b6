/** Returns the time zone of the device, for example "Europe/Paris". */
export const deviceTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;
