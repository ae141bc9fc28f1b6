/*
 * Renders a link to the recently opened shares, with the look of a small button because `asChild`
 * passes the styling on.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';

export function MiniProgramRecentsLink() {
  const { t } = useTranslation();
  return (
    <Button variant="ghost" size="sm" asChild>
      <Link to={appRoutes.shareRecent}>{t('ui2.miniProgram.share.recents')}</Link>
    </Button>
  );
}
