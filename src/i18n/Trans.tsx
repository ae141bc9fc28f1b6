import { cloneElement, type ReactElement } from 'react';
import type { TextKey } from './keys.ts';
import { fillIn, rawText, type TextValues, useTranslation } from './texts.ts';

interface TransProps {
  i18nKey: TextKey;
  values?: TextValues;
  /** The element for each tag in the text. */
  components: Record<string, ReactElement>;
}

/** Renders a text whose tags stand for elements, such as a link to the terms. */
export function Trans({ i18nKey, values = {}, components }: TransProps) {
  useTranslation();
  // Split the text before the values are filled in, so that tags in a value stay text.
  const parts = rawText(i18nKey).split(/<(\w+)>(.*?)<\/\1>/s);
  return parts.map((part, index) => {
    if (index % 3 === 0) return fillIn(part, values);
    if (index % 3 === 1) return null;
    return cloneElement(components[parts[index - 1]!]!, { key: index }, fillIn(part, values));
  });
}
