/**
 * Passes a string through unchanged; other values, such as 5 or null, give ''.
 */
export const asText = (value: unknown): string => (typeof value === 'string' ? value : '');
