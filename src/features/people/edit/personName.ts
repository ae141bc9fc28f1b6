/** Equal for two spellings of one name: case, width and blanks make no difference. */
export const personNameKey = (name: string): string =>
  name.normalize('NFKC').toLocaleLowerCase().replaceAll(/\s/g, '');
