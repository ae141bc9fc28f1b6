/** For example "07" for 7. */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');
