const directions = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/**
 * Removes the characters that reverse the direction of text. With them, a file called "photo.exe" could be shown as
 * "phoexe.to".
 */
export const stripBidiMarks = (name: string): string => name.replaceAll(directions, '');
