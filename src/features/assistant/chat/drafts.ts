import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ChatSessionState } from './threads/sessionState.ts';

type Texts = Record<string, string>;
type Thread = Pick<ChatSessionState, 'key' | 'remoteSessionId' | 'projectId'>;

const stored = (userId: number) =>
  storedRecord(
    `vorlane.chatDrafts.${userId}.texts`,
    (value) => (isRecord(value) ? value : {}) as Texts,
  );

/** What an earlier page has left of whoever is signed in, by its place. It is read once. */
function readLeft(): () => Texts {
  let left: Texts | undefined;
  return () => {
    const userId = accessTokenUserId();
    return userId === undefined ? {} : (left ??= stored(userId).read());
  };
}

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
      /** The places where the user has written since. */
      taken: [] as string[],
      left: readLeft(),
    }),
    (set, get) => {
      const places = new Map<string, string>();

      function keep(thread: Thread, text: string): void {
        const userId = accessTokenUserId();
        const place = placeOf(thread);
        const before = places.get(thread.key) ?? place;
        places.set(thread.key, place);
        if (userId === undefined) return;
        const onDevice = stored(userId);
        const kept = withText(withText(onDevice.read(), before, ''), place, text);
        if (Object.keys(kept).length > 0) onDevice.write(kept);
        else onDevice.remove();
      }
      function show(thread: Thread, text: string): void {
        const { texts, taken } = get();
        const place = placeOf(thread);
        set({
          texts: { ...texts, [thread.key]: text },
          taken: taken.includes(place) ? taken : [...taken, place],
        });
      }
      return {
        setDraft(thread: Thread, text: string): void {
          get().left();
          keep(thread, text);
          show(thread, text);
        },
        /** Empties the field. The device keeps the text until `forgetSent`: its question may never arrive. */
        sendDraft(thread: Thread): void {
          places.set(thread.key, placeOf(thread));
          show(thread, '');
        },
        /** The service has the question. What was written since is another one. */
        forgetSent(thread: Thread, question: string): void {
          const userId = accessTokenUserId();
          const place = places.get(thread.key) ?? placeOf(thread);
          if (userId === undefined || stored(userId).read()[place]?.trim() !== question) return;
          if (!get().texts[thread.key]) keep(thread, '');
        },
      };
    },
  );

/** What the user has written and not sent. It is still there when the page is loaded again. */
export const useDraftStore = createDraftStore();

type Drafts = Pick<ReturnType<typeof useDraftStore.getState>, 'texts' | 'taken' | 'left'>;

export function draftIn({ texts, taken, left }: Drafts, thread: Thread): string {
  const place = placeOf(thread);
  return texts[thread.key] ?? (taken.includes(place) ? '' : (left()[place] ?? ''));
}

export const draftOf = (thread: Thread): string => draftIn(useDraftStore.getState(), thread);
