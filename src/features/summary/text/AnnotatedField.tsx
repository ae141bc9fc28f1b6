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

/** One text of a record, in which the people who are mentioned stand out. */
export const AnnotatedField = <Item extends AnnotatedTexts>({
  of,
  field,
}: SpokenTextProps<Item>) => (
  <AnnotatedInlineText
    text={(of[field] as string | undefined) ?? ''}
    annotation={of.speaker_text?.[field]}
  />
);
