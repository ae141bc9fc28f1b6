import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { useHasSession } from '../useHasSession.ts';

/** Links to the record page, or to the sign-in page if the visitor isn't signed in. */
export function StartButton(look: Pick<ButtonProps, 'variant' | 'size' | 'className'>) {
  const { t } = useTranslation();
  const hasSession = useHasSession();
  return (
    <Button {...look} asChild>
      <PublicLink to={hasSession ? appRoutes.record : appRoutes.login}>
        {t(hasSession ? 'info.ctaOpen' : 'info.ctaStart')}
      </PublicLink>
    </Button>
  );
}
