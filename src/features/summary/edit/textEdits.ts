import type { EditDescriptor } from '../card/contexts.ts';

/** A text of a section that the user has edited. */
export type TextEdit = Pick<EditDescriptor, 'path' | 'limit' | 'optional' | 'mirrorTitle' | 'text'>;

/** Edited texts, stored by the key of their path. */
export type TextEdits = Readonly<Record<string, TextEdit>>;

export const textEditKey = (path: EditDescriptor['path']): string => JSON.stringify(path);

/** Returns the edits with a new text. If the text is the same as the stored text, its edit is removed. */
export function withTextEdit(
  edits: TextEdits,
  { path, limit, optional, mirrorTitle, text: stored }: EditDescriptor,
  text: string,
): TextEdits {
  const key = textEditKey(path);
  const { [key]: _, ...others } = edits;
  return text === stored
    ? others
    : { ...others, [key]: { path, limit, optional, mirrorTitle, text } };
}

/** Converts the edits to JSON. They are sorted, so that equal edits give equal JSON. */
export const writeTextEdits = (edits: TextEdits): string =>
  JSON.stringify(
    Object.keys(edits)
      .toSorted()
      .map((key) => edits[key]),
  );

/** Returns all edited texts in one string, so that the user can copy the texts if saving fails. */
export const writtenTexts = (edits: TextEdits): string =>
  Object.values(edits)
    .map(({ text }) => text)
    .join('\n\n');

export const readTextEdits = (value: string): TextEdit[] => JSON.parse(value) as TextEdit[];

/** Returns why a text can't be stored, or undefined if it can. */
export function refusalOf({
  text,
  limit,
  optional,
}: Pick<TextEdit, 'text' | 'limit' | 'optional'>): 'empty' | 'tooLong' | undefined {
  const trimmed = text.trim();
  if (!trimmed && !optional) return 'empty';
  return [...trimmed].length > limit ? 'tooLong' : undefined;
}

/** Returns the text to store. If it can't be stored, throws an error with `refusal` as its message. */
export function checkedText(edit: TextEdit, refusal: string): string {
  if (refusalOf(edit)) throw new Error(refusal);
  return edit.text.trim();
}
