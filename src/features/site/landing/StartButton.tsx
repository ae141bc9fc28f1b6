import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';

/** Leads into the application: to the recording home, or first to an account. */
export function StartButton(look: Pick<ButtonProps, 'variant' | 'size' | 'className'>) {
  const { t } = useTranslation();
  const authed = useAuthStore((session) => session.authed);
  return (
    <Button {...look} asChild>
      <Link to={authed ? appRoutes.record : appRoutes.register}>
        {t(authed ? 'info.ctaOpen' : 'info.ctaStart')}
      </Link>
    </Button>
  );
}
