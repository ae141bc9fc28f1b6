import type { ComponentProps } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { HouseIcon } from '#ui/icons/icons.ts';

/** The button that leads from an error page to the first page. */
export function HomeLink(options: Omit<ComponentProps<typeof Link>, 'to'>) {
  const { t } = useTranslation();
  return (
    <Button asChild>
      <Link {...options} to={appRoutes.home}>
        <HouseIcon size={16} />
        {t('common.backHome')}
      </Link>
    </Button>
  );
}
