import type { EditDescriptor } from '../card/contexts.ts';

/** A text of a section as the user left it. */
export type TextEdit = Pick<EditDescriptor, 'path' | 'limit' | 'optional' | 'mirrorTitle' | 'text'>;

/** By the key of their path. */
export type TextEdits = Readonly<Record<string, TextEdit>>;

export const textEditKey = (path: EditDescriptor['path']): string => JSON.stringify(path);

/** The edits with a text as it is now. One that is as it was stored is no edit. */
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

/** The same edits are always written alike. */
export const writeTextEdits = (edits: TextEdits): string =>
  JSON.stringify(
    Object.keys(edits)
      .toSorted()
      .map((key) => edits[key]),
  );

/** All that was written, for a reader. */
export const writtenTexts = (edits: TextEdits): string =>
  Object.values(edits)
    .map(({ text }) => text)
    .join('\n\n');

export const readTextEdits = (value: string): TextEdit[] => JSON.parse(value) as TextEdit[];

/** The text to store. A missing or too long one cannot be. */
export function checkedText({ text, limit, optional }: TextEdit, refusal: string): string {
  const trimmed = text.trim();
  if ((!trimmed && !optional) || [...trimmed].length > limit) throw new Error(refusal);
  return trimmed;
}
