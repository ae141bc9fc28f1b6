import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ChatThread } from '../threads/thread.ts';
import { joinTexts } from './draft.ts';

/**
 * Returns the place of a thread: the name under which its unsent text is stored. All new threads of a project share one
 * place, because the `key` of a new thread changes when the page is reloaded.
 */
export const placeOf = ({
  threadId,
  projectId = '',
}: Pick<ChatThread, 'threadId' | 'projectId'>): string => threadId ?? `new ${projectId}`;

/** The unsent texts by place. */
const storedTexts = () =>
  userRecord(
    'unsentQuestions',
    (stored) => (isRecord(stored) ? stored : {}) as Partial<Record<string, string>>,
  );

export const readTexts = () => storedTexts().read();

/** Stores the unsent texts of all threads at a place. A question counts as unsent until the service has received it. */
export function storeTexts(place: string, threads: readonly ChatThread[]): void {
  const atPlace = threads.filter((thread) => placeOf(thread) === place);
  const text = joinTexts([
    ...atPlace.map(({ unreceivedText = '' }) => unreceivedText),
    ...atPlace.map(({ draft }) => draft.text),
  ]);
  const { [place]: _, ...others } = readTexts();
  const texts = text ? { ...others, [place]: text } : others;
  if (Object.keys(texts).length > 0) storedTexts().write(texts);
  else storedTexts().remove();
}
