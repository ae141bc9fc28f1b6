import type { AnnotatedTexts } from '#models/summary/records.ts';
import { AnnotatedInlineText } from './AnnotatedInlineText.tsx';

type TextField<Item> = {
  [Field in keyof Item]-?: Item[Field] extends string | undefined ? Field : never;
}[keyof Item] &
  string;

interface SpokenTextProps<Item> {
  of: Item;
  field: TextField<Item>;
}

/** Shows a text of a record, and highlights the speakers mentioned in it. */
export const AnnotatedField = <Item extends AnnotatedTexts>({
  of,
  field,
}: SpokenTextProps<Item>) => (
  <AnnotatedInlineText
    text={(of[field] as string | undefined) ?? ''}
    annotation={of.speaker_text?.[field]}
  />
);
