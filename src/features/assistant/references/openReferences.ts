import { t } from '#i18n/texts.ts';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { openBesidePage } from '../reviewPane.ts';

/** Shows the sources of an answer in the review pane. Returns false if there is no review pane. */
export function openReferences({ id, references = [] }: ChatMessageView, index: number): boolean {
  const title = t('chat.references', { n: references.length });
  return openBesidePage({ kind: 'sources', key: id, title, references, index });
}
