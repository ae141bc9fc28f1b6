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

/** Why a text cannot be stored. */
export function refusalOf({
  text,
  limit,
  optional,
}: Pick<TextEdit, 'text' | 'limit' | 'optional'>): 'empty' | 'tooLong' | undefined {
  const trimmed = text.trim();
  if (!trimmed && !optional) return 'empty';
  return [...trimmed].length > limit ? 'tooLong' : undefined;
}

/** The text to store. */
export function checkedText(edit: TextEdit, refusal: string): string {
  if (refusalOf(edit)) throw new Error(refusal);
  return edit.text.trim();
}
