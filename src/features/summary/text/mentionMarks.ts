import type { SpeakerMentionIdentity, SpeakerTextPiece } from '#models/speakers/speakerMentions.ts';

/** A node of the HTML tree into which Markdown is converted. */
interface ElementNode {
  type: string;
  value?: string;
  tagName?: string;
  properties?: Record<string, unknown>;
  children?: ElementNode[];
}

const markEnd = '\u{E101}';

/** Returns a placeholder for speaker mentions that doesn't occur in the text itself. */
export function mentionMark(text: string, annotation: SpeakerMentionIdentity): string {
  let mark = '\u{E100}speaker';
  while (text.includes(mark) || annotation.text.includes(mark)) mark += 'x';
  return mark;
}

export const markMentions = (runs: readonly SpeakerTextPiece[], mark: string): string => {
  let mention = -1;
  return runs
    .map((run) => (run.speakerId ? `${mark}${(mention += 1)}${markEnd}` : run.text))
    .join('');
};

/** Replaces each placeholder with an element for the speaker, or with the speaker's name in attributes. */
export const placeMentionsPlugin = (mark: string, mentions: readonly SpeakerTextPiece[]) => {
  const marks = new RegExp(`${mark}(\\d+)${markEnd}`, 'g');
  const withNames = (text: string) =>
    text.replaceAll(marks, (_, index: string) => mentions[Number(index)]?.text ?? '');

  const split = (text: string): ElementNode[] =>
    text
      .split(marks)
      .map((part, index): ElementNode =>
        index % 2 === 0
          ? { type: 'text', value: part }
          : {
              type: 'element',
              tagName: 'span',
              properties: { dataSpeakerMention: part },
              children: [],
            },
      )
      .filter(({ value }) => value !== '');

  function nameMentions(node: ElementNode): void {
    for (const [name, value] of Object.entries(node.properties ?? {}))
      if (typeof value === 'string') node.properties![name] = withNames(value);
    for (const child of node.children ?? []) nameMentions(child);
    node.children = node.children?.flatMap((child) =>
      child.type === 'text' ? split(child.value ?? '') : [child],
    );
  }
  return () => nameMentions;
};
