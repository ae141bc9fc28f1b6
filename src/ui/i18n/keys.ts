import type common from '#locales/zh/common.json';

/** Every group of texts, one file a group. A new file in locales/ gets its line here. */
interface TextTables {
  common: typeof common;
}

type KeysOf<Group> = {
  [Key in keyof Group & string]: Group[Key] extends string ? Key : `${Key}.${KeysOf<Group[Key]>}`;
}[keyof Group & string];

/** The key of a text, for example "common.retry". */
export type TextKey = KeysOf<TextTables>;
