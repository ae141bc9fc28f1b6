import { useEffect } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';
import { Announcement } from '#ui/status/Announcement.tsx';

/**
 * Sets the title of the window, which also names the page in the browser's history. Screen readers read each new title.
 * This is a separate component, so that a new title doesn't render anything else again.
 */
export function WindowTitle() {
  const { t } = useTranslation();
  const { name: ownName, activity } = usePageNameStore();
  const titleKey = useCurrentPage()?.title;
  const title = ownName || (titleKey ? t(titleKey) : 'Vorlane');
  useEffect(() => {
    // The mini program shows the title above the page, next to its own name.
    const isWhole = title.includes('Vorlane') || isMiniProgram();
    const whole = isWhole ? title : `${title} - Vorlane`;
    document.title = activity ? `${activity} - ${whole}` : whole;
  }, [title, activity]);
  return <Announcement text={title} />;
}
