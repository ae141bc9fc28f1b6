/** Returns the text for a person without a picture: the number at the end of the name, or else the first letter. */
export function avatarGlyphText(name?: string | null): string {
  const trimmed = name?.trim() ?? '';
  const number = /(?:^|\D)(\d{1,3})$/.exec(trimmed)?.[1];
  return number ?? ([...trimmed][0] ?? '').toLocaleUpperCase();
}
