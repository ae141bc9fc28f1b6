import { isJapanese } from '#i18n/hanFonts.ts';
import { cn } from '#ui/base/cn.ts';
import { MarkdownDocument, type MarkdownDocumentProps } from './MarkdownDocument.tsx';
import './markdown.css';

interface MarkdownViewProps extends MarkdownDocumentProps {
  /** Accessible name of the document. */
  label: string;
  className?: string;
}

/** Shows a Markdown text, with the same styles as in `MarkdownEditor`. */
export function MarkdownView({ label, className, ...document }: MarkdownViewProps) {
  return (
    <div
      className={cn(
        'vl-u2-md vl-u2-md--static',
        isJapanese(document.markdown) && 'vl-japanese',
        className,
      )}
    >
      <div className="vl-u2-md__doc" role="document" aria-label={label}>
        <MarkdownDocument {...document} />
      </div>
    </div>
  );
}
