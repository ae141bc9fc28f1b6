import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { cn } from '#ui/base/cn.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { MarkdownDocumentProps } from './MarkdownDocument.tsx';
import './markdown.css';

const StandIn = ({ failure, onRetry }: StandInProps) =>
  failure ? (
    <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />
  ) : (
    <Skeleton className="h-24" />
  );

const MarkdownDocument = lazyPart(
  'markdown',
  async () => (await import('./MarkdownDocument.tsx')).MarkdownDocument,
  StandIn,
);

interface MarkdownViewProps extends MarkdownDocumentProps {
  /** Names the document for a screen reader. */
  label: string;
  className?: string;
}

/** A Markdown text to read. It looks like the same text in the editor. */
export function MarkdownView({ label, className, ...document }: MarkdownViewProps) {
  return (
    <div className={cn('vl-u2-md vl-u2-md--static', className)}>
      <div className="vl-u2-md__doc" role="document" aria-label={label}>
        <MarkdownDocument {...document} />
      </div>
    </div>
  );
}
