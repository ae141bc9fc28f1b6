/*
 * Draws grey blocks in place of a heading, a wide panel and three rows. The surrounding output
 * element is a live region, and its label gives assistive technology a text for blocks that have
 * none.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';

/** Shows a placeholder while a conference page is loading. */
export function ConferenceSkeleton() {
  const { t } = useTranslation();
  return (
    <output aria-busy aria-label={t('common.loading')} className="grid gap-8">
      <span className="grid gap-3">
        <Skeleton className="h-3 w-24" />
        <Skeleton className="h-7 w-3/5" />
        <Skeleton className="h-3 w-2/5" />
      </span>
      <Skeleton className="h-[72px]" />
      <span className="grid gap-3">
        <Skeleton className="h-3 w-32" />
        <Skeleton className="h-14" />
        <Skeleton className="h-14" />
        <Skeleton className="h-14" />
      </span>
    </output>
  );
}
