import { useEffect } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { usePageNameStore } from '#ui/page/usePageTitle.ts';

/**
 * Names the window, and with it the entry in the browser's history, after the page. It is a component of its own, so
 * that a new name draws nothing else anew.
 */
export function WindowTitle(): null {
  const { t } = useTranslation();
  const { name: ownName, activity } = usePageNameStore();
  const titleKey = useCurrentPage()?.title;
  const title = ownName || (titleKey ? t(titleKey) : 'Vorlane');
  useEffect(() => {
    // The mini program shows it above the page, beside its own name.
    const isWhole = title.includes('Vorlane') || isMiniProgram();
    const whole = isWhole ? title : `${title} - Vorlane`;
    document.title = activity ? `${activity} - ${whole}` : whole;
  }, [title, activity]);
  return null;
}
