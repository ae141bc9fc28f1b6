import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { type Draft, emptyDraft } from './drafts/draft.ts';

type ByPlace<Value> = Partial<Record<string, Value>>;

/**
 * The moments, document and skill of a stored question. Open windows of earlier versions change only its text, so
 * `words` repeats the text. If the two differ, the references belong to an older question.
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

/** Returns all stored questions by their place, without their files. */
export function readQuestions(userId: number): Map<string, Draft> {
  const records = recordsOf(userId);
  const texts: ByPlace<string> = Object.assign({}, ...records.map((each) => each.texts.read()));
  const references: ByPlace<StoredReferences> = Object.assign(
    {},
    ...records.map((each) => each.references.read()),
  );
  return new Map(
    Object.entries(texts).map(([place, text = '']) => {
      const { words, ...about } = references[place] ?? {};
      return [place, { ...emptyDraft, ...(words === text && about), text }];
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
 * Stores the text and the references of a question. A question without text is removed, but only if its stored text is
 * still `textBefore`, because other windows use the same places.
 */
export function writeQuestion(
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
