/*
 * Draws placeholder blocks in the order of the loaded dialog: the recording switch, the address
 * and the tiles. The tiles use the same grid columns as the real ones, so a change to that grid
 * has to be made in both places.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';

interface ShareSkeletonProps {
  hasRecording: boolean;
  /**
   * Number of tiles to expect; 0 leaves the row empty.
   */
  tiles: number;
}

/** Shows a placeholder while a link is loaded or created. */
export function ShareSkeleton({ hasRecording, tiles }: ShareSkeletonProps) {
  const { t } = useTranslation();
  return (
    <output aria-busy aria-label={t('common.loading')} className="grid gap-6">
      {hasRecording && <Skeleton className="h-6 w-full rounded-md" />}
      <Skeleton className="h-10 w-full rounded-md" />
      <span className="grid grid-cols-[repeat(auto-fill,minmax(4.25rem,1fr))] justify-items-center gap-2 sm:grid-cols-4">
        {Array.from({ length: tiles }, (_, tile) => (
          <span key={tile} className="grid justify-items-center gap-2">
            <Skeleton className="size-12 rounded-full" />
            <Skeleton className="h-3 w-14" />
          </span>
        ))}
      </span>
    </output>
  );
}
