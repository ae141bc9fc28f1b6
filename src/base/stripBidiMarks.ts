const directions = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** A file name without the signs that turn it around: with one of them, "photo.exe" can read "phoexe.to". */
export const stripBidiMarks = (name: string): string => name.replaceAll(directions, '');
