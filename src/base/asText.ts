/** For what comes from outside: the text, or the empty one in place of anything else. */
export const asText = (value: unknown): string => (typeof value === 'string' ? value : '');
