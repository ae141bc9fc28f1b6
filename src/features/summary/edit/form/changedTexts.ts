/*
 * Collects the texts of a form that are new or altered, matched by field key; emptied ones are
 * left out.
 */
import type { TemplateFormField } from './templateFields.ts';

/**
 * A field of another kind contributes only the texts among its children.
 */
const textsIn = (fields: readonly TemplateFormField[]): [key: string, text: string][] =>
  fields.flatMap(({ kind, key, value, children = [] }) =>
    kind === 'text' ? [[key, value]] : textsIn(children),
  );

/** What was written into a form, for a reader. */
export function changedTexts(
  before: readonly TemplateFormField[],
  after: readonly TemplateFormField[],
): string {
  const known = new Map(textsIn(before));
  return textsIn(after)
    .filter(([key, text]) => text && known.get(key) !== text)
    .map(([, text]) => text)
    .join('\n\n');
}
