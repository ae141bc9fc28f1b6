import { commonLines } from '#base/commonLines.ts';

const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' });

const wordsOf = (text: string) =>
  Array.from(segmenter.segment(text)).filter(({ isWordLike }) => isWordLike);

/** Replaces only what begins and ends with whole words. */
function replaceWords(text: string, old: string, now: string): string {
  if (!old || !text.includes(old)) return text;
  const edges = new Set(Array.from(segmenter.segment(text), ({ index }) => index)).add(text.length);
  return text.replaceAll(old, (found: string, at: number) =>
    edges.has(at) && edges.has(at + found.length) ? now : found,
  );
}

const says = (text: string, words: string) => replaceWords(text, words, '') !== text;

/** Words are looked for line by line: with each one, the segmenter copies the whole text that it was given. */
const linesOf = (texts: string[]) => texts.flatMap((text) => text.split('\n'));

/** A short word before a full stop may be an abbreviation, and a number the day of a month. */
const sentencesOf = (text: string) => text.split(/(?<=\n|\p{L}{5}[.!?]\s+|[。！？])/u);

/** Where entries stood between those that are still there, and where others stand there now. */
function changesBetween(before: string[], now: string[]) {
  const kept = [...commonLines(before, now), [before.length, now.length] as const];
  return kept
    .map(([oldEnd, end], index) => {
      const [last, next] = kept[index - 1] ?? [-1, -1];
      return { oldStart: last + 1, oldEnd, start: next + 1, end };
    })
    .filter(({ oldStart, oldEnd, start, end }) => oldStart < oldEnd || start < end);
}

interface Correction {
  old: string;
  /** What to replace, and by what: with and without the words beside it, the surest first. */
  ways: { old: string; now: string }[];
}

/** What was corrected in a sentence: some of its words, or all of it. */
function correctionsOf(before: string, now: string): Correction[] {
  const [old, next] = [wordsOf(before), wordsOf(now)];
  const changes = changesBetween(
    old.map(({ segment }) => segment),
    next.map(({ segment }) => segment),
  );
  const changed = changes.reduce((sum, { oldStart, oldEnd }) => sum + oldEnd - oldStart, 0);
  if (old.length > 3 && changed * 2 > old.length) return [{ old: before, ways: [] }];

  const cut = (text: string, words: typeof old, start: number, end: number) => {
    const [first, last] = [words[start], words[end - 1]];
    if (!first || !last || start >= end) return '';
    return text.slice(first.index, last.index + last.segment.length);
  };
  return changes.map(({ oldStart, oldEnd, start, end }) => {
    const within = (left: number, right: number) => ({
      old: cut(before, old, oldStart - left, oldEnd + right),
      now: cut(now, next, start - left, end + right),
    });
    const alone = within(0, 0);
    if (!alone.old) return { old: '', ways: [within(1, 1)] };
    // Without what it counts, a figure may be any other one.
    const isClear = alone.now && (changed === old.length || !/\d/.test(alone.old));
    const beside = [within(1, 1), within(0, 1), within(1, 0)];
    return { old: alone.old, ways: isClear ? [...beside, alone] : beside };
  });
}

/** The names, the figures, and the words that tell more than how others belong together. */
const tellingWords = (text: string) =>
  wordsOf(text).flatMap(({ segment }) =>
    /\d|\p{Lu}|\p{Lo}|\p{L}{4}/u.test(segment) ? segment.toLowerCase() : [],
  );

/** What became of the sentences that are not there any more; nothing of those that were deleted. */
function successorsOf(before: string[], now: string[]): Map<string, string> {
  const [old, next] = [before.flatMap(sentencesOf), now.flatMap(sentencesOf)];
  const told = new Set(next.map((sentence) => sentence.trim()));
  const successors = changesBetween(old, next).flatMap(({ oldStart, oldEnd, start, end }) =>
    old.slice(oldStart, oldEnd).map((sentence, index): [string, string] => {
      const isInItsPlace = oldEnd - oldStart === end - start;
      return [sentence.trim(), isInItsPlace ? next[start + index]!.trim() : ''];
    }),
  );
  return new Map(successors.filter(([sentence]) => !told.has(sentence)));
}

/**
 * The introduction of a summary whose sections were corrected: the same words give way to the same words. It loses the
 * sentences with words that no section says any more, where nobody can tell what became of them. Words other than figures
 * may also stand in what was said.
 */
export function correctedIntroduction(
  introduction: string,
  before: string[],
  now: string[],
  said: string[] = [],
) {
  const successors = successorsOf(before, now);
  const told = linesOf(now);
  let corrected = sentencesOf(introduction)
    .map((sentence) => {
      const words = sentence.trim();
      return sentence.replace(words, () => successors.get(words) ?? words);
    })
    .join('');
  const lost: string[] = [];
  for (const { old, ways } of [...successors].flatMap((change) => correctionsOf(...change))) {
    const isSaid = told.some((line) => says(line, old));
    const way = ways.find((each) => says(introduction, each.old) && !(isSaid && each.old === old));
    if (way) corrected = replaceWords(corrected, way.old, way.now);
    else lost.push(old);
  }
  const gone = new Set(lost.flatMap(tellingWords));
  const spoken = linesOf(said);
  const isKnown = (word: string) =>
    [...told, ...(/\d/.test(word) ? [] : spoken)].some((line) => says(line.toLowerCase(), word));
  const isSound = (sentence: string) =>
    !tellingWords(sentence).some((word) => gone.has(word) && !isKnown(word));
  return sentencesOf(corrected).filter(isSound).join('').trim();
}
