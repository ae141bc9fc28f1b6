/*
 * Renders a button that shows or hides a region of completed items, while the parent holds the
 * expanded state and changes it in `onToggle`.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { CircleCheckIcon } from '#ui/icons/icons.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';

interface CompletedItemsDisclosureProps {
  /**
   * With 0 nothing is rendered, even if `hasMore` is set. With 20 and `hasMore` the button shows
   * "(20+)".
   */
  count: number;
  /** Whether there are more items than `count`. */
  hasMore?: boolean;
  expanded: boolean;
  onToggle: () => void;
  /**
   * Mounted only while expanded, so any state inside is lost on collapse.
   */
  children: ReactNode;
}

/** Hides the completed items until the user expands them. */
export function CompletedItemsDisclosure({
  count,
  hasMore = false,
  expanded,
  onToggle,
  children,
}: CompletedItemsDisclosureProps) {
  const { t } = useTranslation();
  const regionId = useId();
  // This return has to stay below the hooks, because React needs the same hooks in every render.
  if (count === 0) return null;
  return (
    <div>
      <button
        type="button"
        className="flex w-full items-center gap-2 rounded-md py-2 text-start text-sm text-muted hover:text-ink"
        aria-expanded={expanded}
        aria-controls={regionId}
        onClick={onToggle}
      >
        <CircleCheckIcon size={16} aria-hidden />
        {t('profile.completedItems')} ({count}
        {hasMore && '+'})
        <span className="ml-auto text-xs">
          {t(expanded ? 'common.collapse' : 'common.expandItems')}
        </span>
        <DisclosureIcon open={expanded} />
      </button>
      <div id={regionId} hidden={!expanded}>
        {expanded && children}
      </div>
    </div>
  );
}
