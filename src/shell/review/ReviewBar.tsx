/*
 * Renders the fixed-height strip above the review content. Tabs passed as children take the place
 * of the heading, which appears when a caller passes none, as in the empty and loading states. The
 * close button calls the same store action as the other ways to leave the pane, and its tooltip
 * names the toggle command's shortcut.
 */
import type { ReactNode } from 'react';
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PanelRightCloseIcon } from '#ui/icons/icons.ts';
import { toggleReview } from '../commands/commands.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

/** Shows the top of the review pane: the tabs, or a title if there are none, and a close button. */
export function ReviewBar({ children }: { children?: ReactNode }) {
  const { t } = useTranslation();
  const setReviewOpen = useShellLayoutStore((layout) => layout.setReviewOpen);
  return (
    <div className="flex h-12 shrink-0 items-center gap-2 border-b border-line pr-2 pl-3">
      {children ?? <h2 className="flex-1 pl-1 font-semibold">{t('ui2.shell.review.title')}</h2>}
      <Button
        variant="ghost"
        size="icon-sm"
        tooltip
        data-tooltip-keys={formatShortcut(toggleReview.keys!)}
        aria-label={t('ui2.shell.review.close')}
        onClick={() => setReviewOpen(false)}
      >
        <PanelRightCloseIcon size={16} />
      </Button>
    </div>
  );
}
