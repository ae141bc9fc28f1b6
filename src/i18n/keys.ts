import type { TextTables } from './generated/textTables.ts';

type KeysOf<Texts> = {
  [Key in keyof Texts & string]: Texts[Key] extends string ? Key : `${Key}.${KeysOf<Texts[Key]>}`;
}[keyof Texts & string];

/** The key of a text, for example "common.retry". */
export type TextKey = KeysOf<TextTables>;

/** A word by which something is found, in English and as the tables translate it. */
export type SearchWord = keyof TextTables['searchWords'];

/** The group of texts that a key names, as it stands in the tables. */
export type TextsAt<Key extends string, Texts = TextTables> = Key extends keyof Texts
  ? Texts[Key]
  : Key extends `${infer Name extends keyof Texts & string}.${infer Below}`
    ? TextsAt<Below, Texts[Name]>
    : never;
