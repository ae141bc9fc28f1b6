import { isRecord } from '#base/isRecord.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import type { ChatThread } from './threads/thread.ts';

type Texts = Record<string, string>;
type Thread = Pick<ChatThread, 'key' | 'remoteId' | 'projectId'>;

const textsIn = (value: unknown) => (isRecord(value) ? value : {}) as Texts;

/** The device has what was written last, in whichever tab; each tab its own words, which come first there. */
const copies = (userId: number) => [
  userRecord('unsentQuestions', textsIn, { userId, part: 'texts' }),
  userRecord('unsentQuestions', textsIn, { userId, inTab: true }),
];

/** What an earlier page has left of whoever is signed in, by its place. It is read once. */
function readLeft(): () => Texts {
  let left: Texts | undefined;
  return () => {
    const userId = currentUserId();
    if (userId === undefined) return {};
    return (left ??= Object.assign({}, ...copies(userId).map((copy) => copy.read())) as Texts);
  };
}

const newPlace = 'new ';

/** A thread that the service doesn't know has another key when the page is loaded again. */
const placeOf = ({ remoteId, projectId = '' }: Thread): string =>
  remoteId ?? `${newPlace}${projectId}`;

/** Where the device keeps what is attached to the next question of a thread. */
export const questionFiles = (thread: Thread): string => `question ${placeOf(thread)}`;

/** Different texts that have come to the same place, one below the other. */
export const joinedTexts = (texts: readonly string[]): string =>
  [...new Set(texts.map((text) => text.trim()))].filter(Boolean).join('\n\n');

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
      /** What the device keeps for the threads of this page. All that are new share a place. */
      const kept = new Map<string, { place: string; text: string }>();
      function keptAt(place: string): string {
        const here = [...kept.values()].filter((each) => each.place === place);
        return here.length === 1 ? here[0]!.text : joinedTexts(here.map(({ text }) => text));
      }

      function write(change: (texts: Texts) => Texts): void {
        const userId = currentUserId();
        if (userId === undefined) return;
        for (const copy of copies(userId)) {
          const texts = change(copy.read());
          if (Object.keys(texts).length > 0) copy.write(texts);
          else copy.remove();
        }
      }
      function keep(thread: Thread, text: string, isOutdated = (_kept?: string) => true): void {
        const place = placeOf(thread);
        const before = kept.get(thread.key)?.place ?? place;
        kept.set(thread.key, { place, text });
        write((texts) =>
          isOutdated(texts[before])
            ? withText(withText(texts, before, keptAt(before)), place, keptAt(place))
            : texts,
        );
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
          kept.set(thread.key, { place: placeOf(thread), text: draftIn(get(), thread) });
          show(thread, '');
        },
        /** The service has the question. What was written since is another one, in a thread that has its place now. */
        forgetSent(thread: Thread, question: string): void {
          const next = get().texts[thread.key];
          const before = keptAt(kept.get(thread.key)?.place ?? placeOf(thread));
          if (next) keep(thread, next);
          else keep(thread, '', (text = '') => [question, before].includes(text.trim()));
        },
        /** The projects for which this page, or an earlier one, has words in threads that the service doesn't know. */
        projectsWrittenFor(): string[] {
          const { left, taken } = get();
          const places = new Set(Object.keys(left()).filter((place) => !taken.includes(place)));
          for (const { place, text } of kept.values()) if (text) places.add(place);
          return [...places]
            .filter((place) => place.startsWith(newPlace) && place !== newPlace)
            .map((place) => place.slice(newPlace.length));
        },
        /** Gives what an earlier page has left in threads that are gone by now, and keeps it there no longer. */
        takeFromDeleted(isDeleted: (threadId: string) => boolean): string {
          const left = get().left();
          const places = Object.keys(left).filter(
            (place) =>
              !place.startsWith(newPlace) && !get().taken.includes(place) && isDeleted(place),
          );
          const words = joinedTexts(places.map((place) => left[place]!));
          for (const place of places) delete left[place];
          if (words)
            write((texts) => places.reduce((rest, place) => withText(rest, place, ''), texts));
          return words;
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
