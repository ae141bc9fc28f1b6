import { lazy, Suspense } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import './markdown.css';

const MarkdownDocument = lazy(() => import('./MarkdownDocument.tsx'));

interface MarkdownViewProps {
  markdown: string;
  /** Names the document for a screen reader. */
  label: string;
  className?: string;
}

/** A Markdown text to read. It looks like the same text in the editor. */
export function MarkdownView({ markdown, label, className }: MarkdownViewProps) {
  return (
    <div className={cn('vl-u2-md vl-u2-md--static', className)}>
      <div className="vl-u2-md__doc" role="document" aria-label={label}>
        <Suspense fallback={<Skeleton className="h-24" />}>
          <MarkdownDocument markdown={markdown} />
        </Suspense>
      </div>
    </div>
  );
}
