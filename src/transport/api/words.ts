/** The client's word for a value of the wire; nothing for a value that it has no word for. */
export const wordOf = <Word extends string>(
  values: Readonly<Record<Word, unknown>>,
  value: unknown,
): Word | undefined => (Object.keys(values) as Word[]).find((word) => values[word] === value);
