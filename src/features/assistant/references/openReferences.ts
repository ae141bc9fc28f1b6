import { t } from '#i18n/texts.ts';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { openBesidePage } from '../reviewPane.ts';

/** Shows beside the page what an answer cites. Answers whether there is a place for it. */
export function openReferences({ id, references = [] }: ChatMessageView, index: number): boolean {
  const title = t('chat.references', { n: references.length });
  return openBesidePage({ kind: 'sources', key: id, title, references, index });
}
