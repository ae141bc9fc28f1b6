type EnumType = Record<string, string | number>;

/** The client's words for a wire enum: "in_progress" for IN_PROGRESS. */
export type WordOf<Type extends EnumType> = Lowercase<Exclude<keyof Type & string, 'UNSPECIFIED'>>;

/** Nothing for an unspecified value, or for one that this client does not know. */
export function enumWord<Type extends EnumType>(
  type: Type,
  value: number | undefined,
): WordOf<Type> | undefined {
  const name = value ? type[value] : undefined;
  return name === undefined ? undefined : (String(name).toLowerCase() as WordOf<Type>);
}

/** The same, where "unspecified" is a word like the others. Nothing for a value that this client does not know. */
export const enumWordOrUnspecified = <Type extends EnumType>(
  type: Type,
  value: number,
): WordOf<Type> | 'unspecified' | undefined =>
  value === 0 ? 'unspecified' : enumWord(type, value);

/** The value of a word. Unspecified without one. */
export const enumValue = <Type extends EnumType>(
  type: Type,
  word: WordOf<Type> | 'unspecified' | undefined,
): Type[keyof Type] => type[(word ?? 'unspecified').toUpperCase()] as Type[keyof Type];

/** The value as JSON holds it: "MOMENT_TYPE_NOTE" for the note among the values of "MOMENT_TYPE". */
export const enumName = (type: string, word: string): string => `${type}_${word.toUpperCase()}`;
