import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ChatSessionState } from './threads/sessionState.ts';

type Texts = Record<string, string>;
type Thread = Pick<ChatSessionState, 'key' | 'remoteSessionId' | 'projectId'>;

const stored = storedRecord(
  'vorlane.chat.drafts',
  (value) => (isRecord(value) ? value : {}) as Texts,
);

/** A thread that the service doesn't know has another key when the page is loaded again. */
const placeOf = ({ remoteSessionId, projectId = '' }: Thread): string =>
  remoteSessionId ?? `new ${projectId}`;

function withText(texts: Texts, name: string, text: string): Texts {
  const { [name]: _before, ...others } = texts;
  return text ? { ...others, [name]: text } : others;
}

/** Begins with what an earlier page has left on the device. */
export const createDraftStore = () =>
  createSessionStore(
    () => ({
      /** By the key of the thread. */
      texts: {} as Texts,
      /** What an earlier page has left, by its place on the device. */
      left: stored.read(),
    }),
    (set, get, signal) => {
      signal.addEventListener('abort', () => stored.remove());
      const places = new Map<string, string>();
      return {
        setDraft(thread: Thread, text: string): void {
          const place = placeOf(thread);
          const before = places.get(thread.key) ?? place;
          places.set(thread.key, place);
          stored.write(withText(withText(stored.read(), before, ''), place, text));
          set({
            texts: { ...get().texts, [thread.key]: text },
            left: withText(get().left, place, ''),
          });
        },
      };
    },
  );

/** What the user has written and not sent. It is still there when the page is loaded again. */
export const useDraftStore = createDraftStore();

export const draftIn = ({ texts, left }: { texts: Texts; left: Texts }, thread: Thread): string =>
  texts[thread.key] ?? left[placeOf(thread)] ?? '';

export const draftOf = (thread: Thread): string => draftIn(useDraftStore.getState(), thread);
