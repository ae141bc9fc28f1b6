import { isRecord } from '#base/isRecord.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { ownRecord } from '#transport/session/ownRecords.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ChatThread } from './threads/thread.ts';

type Texts = Record<string, string>;
type Thread = Pick<ChatThread, 'key' | 'remoteId' | 'projectId'>;

const textsIn = (value: unknown) => (isRecord(value) ? value : {}) as Texts;

/** The device has what was written last, in whichever tab; each tab its own words, which come first there. */
const copies = (userId: number) => [
  ownRecord('unsentQuestions', textsIn, { userId, part: 'texts' }),
  ownRecord('unsentQuestions', textsIn, { userId, inTab: true }),
];

/** What an earlier page has left of whoever is signed in, by its place. It is read once. */
function readLeft(): () => Texts {
  let left: Texts | undefined;
  return () => {
    const userId = accessTokenUserId();
    if (userId === undefined) return {};
    return (left ??= Object.assign({}, ...copies(userId).map((copy) => copy.read())) as Texts);
  };
}

/** A thread that the service doesn't know has another key when the page is loaded again. */
const placeOf = ({ remoteId, projectId = '' }: Thread): string => remoteId ?? `new ${projectId}`;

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

      function keep(thread: Thread, text: string, isOutdated = (_kept?: string) => true): void {
        const userId = accessTokenUserId();
        const place = placeOf(thread);
        const before = places.get(thread.key) ?? place;
        places.set(thread.key, place);
        if (userId === undefined) return;
        for (const copy of copies(userId)) {
          const texts = copy.read();
          if (!isOutdated(texts[before])) continue;
          const kept = withText(withText(texts, before, ''), place, text);
          if (Object.keys(kept).length > 0) copy.write(kept);
          else copy.remove();
        }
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
        /** The service has the question. What was written since is another one, in a thread that has its place now. */
        forgetSent(thread: Thread, question: string): void {
          const next = get().texts[thread.key];
          if (next) keep(thread, next);
          else keep(thread, '', (kept) => kept?.trim() === question);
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
