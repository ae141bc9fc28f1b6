type EnumType = Record<string, string | number>;

/** The names of an enum's values as the client writes them, such as "in_progress" for IN_PROGRESS. */
export type WordOf<Type extends EnumType> = Lowercase<Exclude<keyof Type & string, 'UNSPECIFIED'>>;

/** Returns the word for an enum value. Undefined if the value is unspecified or unknown to this client. */
export function enumWord<Type extends EnumType>(
  type: Type,
  value: number | undefined,
): WordOf<Type> | undefined {
  const name = value ? type[value] : undefined;
  return name === undefined ? undefined : (String(name).toLowerCase() as WordOf<Type>);
}

/** Returns the word for an enum value, which may be "unspecified". Undefined if the value is unknown to this client. */
export const enumWordOrUnspecified = <Type extends EnumType>(
  type: Type,
  value: number,
): WordOf<Type> | 'unspecified' | undefined =>
  value === 0 ? 'unspecified' : enumWord(type, value);

/** Returns the enum value for a word. Without a word, returns the unspecified value. */
export const enumValue = <Type extends EnumType>(
  type: Type,
  word: WordOf<Type> | 'unspecified' | undefined,
): Type[keyof Type] => type[(word ?? 'unspecified').toUpperCase()] as Type[keyof Type];

/** Returns the name of an enum value in JSON, such as "MOMENT_TYPE_NOTE" for "MOMENT_TYPE" and "note". */
export const enumName = (type: string, word: string): string => `${type}_${word.toUpperCase()}`;
