/*
 * Shows a short prompt with a link to the download route. It keeps no state and takes no part in
 * the sign-in itself; the action is a router link, so following it changes the route without
 * loading the page again.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';

/** Tells users of the WeChat mini program that they can download the full application. */
export function MiniProgramAppHint() {
  const { t } = useTranslation();
  return (
    <aside className="flex items-center gap-3 border-t border-line pt-5">
      <div className="min-w-0 flex-1">
        <strong className="font-medium">{t('ui2.miniProgram.download.appPromptTitle')}</strong>
        <p className="text-xs text-muted">{t('ui2.miniProgram.download.appPromptDescription')}</p>
      </div>
      <Button variant="secondary" asChild>
        <Link to={appRoutes.download}>{t('ui2.miniProgram.download.appPromptAction')}</Link>
      </Button>
    </aside>
  );
}
