import { cn } from '#ui/base/cn.ts';

/** A longer text is cut until the user wants all of it. */
const shownLines = 12;

export const isLongText = (text: string): boolean => text.split('\n').length > shownLines;

const tones = {
  plain: 'border-line bg-surface',
  added: 'border-success/35 bg-success/8',
  removed: 'border-danger/35 bg-danger/8',
};

interface TextBlockProps {
  label: string;
  text: string;
  tone: keyof typeof tones;
  inFull: boolean;
}

/** A part of a file, as it was or as it would be. */
export function TextBlock({ label, text, tone, inFull }: TextBlockProps) {
  const shown =
    inFull || !isLongText(text) ? text : `${text.split('\n').slice(0, shownLines).join('\n')}\n…`;
  return (
    <figure className={cn('overflow-hidden rounded-md border', tones[tone])}>
      <figcaption className="px-3 pt-2 text-xs text-muted">{label}</figcaption>
      <pre className="max-h-80 overflow-auto px-3 pt-1 pb-2.5 font-mono text-xs leading-5 whitespace-pre-wrap wrap-anywhere">
        {shown || ' '}
      </pre>
    </figure>
  );
}
