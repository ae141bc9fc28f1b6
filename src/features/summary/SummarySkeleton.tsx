import { Skeleton } from '#ui/status/Skeleton.tsx';
import './summarySkeleton.css';

interface SummarySkeletonProps {
  variant?: 'summary' | 'transcript';
}

const TextLines = () => (
  <>
    <Skeleton className="h-3 w-full" />
    <Skeleton className="h-3 w-[97%]" />
    <Skeleton className="h-3 w-[86%]" />
  </>
);

/**
 * The three strings are CSS classes that set the size and shape of the bars, not texts to show.
 * Without `time`, the row ends after the title.
 */
const Head = ({ icon, title, time }: { icon: string; title: string; time?: string }) => (
  <div className="mb-1 flex items-center gap-3">
    <Skeleton className={icon} />
    <Skeleton className={title} />
    {time && <Skeleton className={time} />}
  </div>
);

const TranscriptLines = () =>
  [0, 1, 2].map((row) => (
    <div key={row} className="grid gap-2">
      <Head icon="size-7 rounded-full" title="h-3.5 w-24" time="h-3 w-10" />
      <TextLines />
    </div>
  ));

const SummaryLines = () => (
  <>
    <div className="grid gap-2">
      <Head icon="size-6 rounded-md" title="h-4 w-40" />
      <TextLines />
    </div>
    <div className="grid gap-3">
      <Head icon="size-6 rounded-md" title="h-4 w-28" />
      {['w-[72%]', 'w-[58%]'].map((width) => (
        <div key={width} className="flex items-center gap-3">
          <span className="size-4 rounded-full border-2 border-line" />
          <Skeleton className={`h-3 ${width}`} />
        </div>
      ))}
    </div>
  </>
);

/** Shows a placeholder while a summary or transcript loads. */
export function SummarySkeleton({ variant = 'summary' }: SummarySkeletonProps) {
  // One element serves both places below, so the highlighted copy has the same lines as the plain
  // one.
  const lines = variant === 'summary' ? <SummaryLines /> : <TranscriptLines />;
  return (
    <div className="vl-summary-skeleton" aria-hidden>
      <div className="grid gap-8">{lines}</div>
      <div className="vl-summary-skeleton__highlight">
        <div className="grid gap-8">{lines}</div>
      </div>
    </div>
  );
}
