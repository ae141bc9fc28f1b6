import { Link } from 'react-router';
import { appRoutes } from '#app/paths.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';

/** Leads into the application: to the recording home, or to the sign-in first. */
export function StartButton(look: Pick<ButtonProps, 'variant' | 'size' | 'className'>) {
  const { t } = useTranslation();
  const authed = useAuthStore((session) => session.authed);
  return (
    <Button {...look} asChild>
      <Link to={authed ? appRoutes.record : appRoutes.login}>
        {t(authed ? 'info.ctaOpen' : 'info.ctaStart')}
      </Link>
    </Button>
  );
}
