/** Returns the value if it is a string, or else an empty string. */
export const asText = (value: unknown): string => (typeof value === 'string' ? value : '');
