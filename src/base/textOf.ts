/** For what comes from outside: the text, or the empty one in place of anything else. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
