import { isRecord } from '#base/isRecord.ts';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { ownParts, userRecord } from '#transport/session/userStorage.ts';
import { type Draft, emptyDraft } from './draft.ts';

// Windows of older versions may still be open, so don't change the format of these records.

type ByPlace<Value> = Partial<Record<string, Value>>;

/**
 * The moments, document and skill of a stored draft. Open windows of older versions change only its text, so `words`
 * repeats the text. If the two differ, the references belong to an older draft.
 */
type StoredReferences = Pick<Draft, 'moments' | 'document' | 'skill'> & { words: string };

const byPlaceIn = <Value>(value: unknown) => (isRecord(value) ? value : {}) as ByPlace<Value>;

/** Returns the records that all tabs share, and those of this tab, which take precedence. */
const recordsOf = (userId: number) =>
  [false, true].map((inTab) => ({
    texts: userRecord('unsentQuestions', byPlaceIn<string>, {
      userId,
      part: inTab ? undefined : 'texts',
      inTab,
    }),
    references: userRecord('unsentQuestions', byPlaceIn<StoredReferences>, {
      userId,
      part: 'references',
      inTab,
    }),
  }));

const filesPrefix = 'question ';

const placesWithFiles = (userId: number): string[] =>
  ownParts('draftFiles', userId)
    .filter((part) => part.startsWith(filesPrefix))
    .map((part) => part.slice(filesPrefix.length));

/** Returns all stored drafts by their place, without their files. A draft that has only files is empty. */
export function readDrafts(userId: number): Map<string, Draft> {
  const records = recordsOf(userId);
  const texts: ByPlace<string> = Object.assign({}, ...records.map((each) => each.texts.read()));
  const references: ByPlace<StoredReferences> = Object.assign(
    {},
    ...records.map((each) => each.references.read()),
  );
  const places = new Set([...Object.keys(texts), ...placesWithFiles(userId)]);
  return new Map(
    [...places].map((place) => {
      const text = texts[place] ?? '';
      const { words, ...attached } = references[place] ?? {};
      return [place, { ...emptyDraft, ...(words === text && attached), text }];
    }),
  );
}

function put<Value>(
  record: ReturnType<typeof userRecord<ByPlace<Value>>>,
  place: string,
  value: Value | undefined,
): void {
  const { [place]: stored, ...others } = record.read();
  if (value === undefined && stored === undefined) return;
  const all = value === undefined ? others : { ...others, [place]: value };
  if (Object.keys(all).length > 0) record.write(all);
  else record.remove();
}

/**
 * Stores a draft without its files. A draft without text is removed, but only if its stored text is still `textBefore`,
 * because other windows use the same places.
 */
export function writeDraft(
  userId: number,
  place: string,
  { text, moments, document, skill }: Draft,
  textBefore: string,
): void {
  const hasReferences = moments.length > 0 || document || skill;
  for (const { texts, references } of recordsOf(userId)) {
    if (text) {
      put(texts, place, text);
      put(references, place, hasReferences ? { words: text, moments, document, skill } : undefined);
    } else if (texts.read()[place]?.trim() === textBefore.trim()) {
      put(texts, place, undefined);
      put(references, place, undefined);
    }
  }
}

/**
 * Removes the text that only this tab stores. The tab that has sent the text removes it from the records that all tabs
 * share. If both tabs changed these records at once, one of the changes would be lost.
 */
export function removeFromTab(userId: number, place: string): void {
  const [, ofTab] = recordsOf(userId);
  put(ofTab!.texts, place, undefined);
}

// If the device can't store or read the files, the user can still send or attach them.

export const readFiles = (place: string): Promise<File[]> =>
  readDraftFiles(filesPrefix + place).catch(() => []);

export const writeFiles = (place: string, files: readonly File[]): void =>
  void keepDraftFiles(filesPrefix + place, files).catch(() => {});
