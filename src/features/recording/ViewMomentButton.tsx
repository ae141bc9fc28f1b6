import { useTranslation } from '#i18n/texts.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';

export function ViewMomentButton({ momentId }: { momentId: number }) {
  const { t } = useTranslation();
  return (
    <Button
      // A filled button would touch the tools above it and the edge of the card.
      variant="link"
      size="sm"
      className="min-h-10 px-2"
      onClick={() => void openAppPath(appRoutes.moment(momentId))}
    >
      {t('common.view')}
    </Button>
  );
}
