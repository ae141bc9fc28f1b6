import { useTranslation } from '#i18n/texts.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';

export function ViewMomentButton({ momentId }: { momentId: number }) {
  const { t } = useTranslation();
  return (
    <Button
      variant="secondary"
      size="sm"
      className="ml-1.5 shrink-0"
      onClick={() => void openAppPath(appRoutes.moment(momentId))}
    >
      {t('common.view')}
    </Button>
  );
}
