/** "7" as clocks and calendars write it: "07". */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');
