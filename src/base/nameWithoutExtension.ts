/**
 * Cuts from the last dot on: "a.tar.gz" becomes "a.tar", and ".env" becomes empty.
 */
export const nameWithoutExtension = (fileName: string): string => fileName.replace(/\.[^.]*$/, '');
