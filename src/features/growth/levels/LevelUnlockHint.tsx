import { useTranslation } from '#i18n/texts.ts';
import type { GrowthHome } from '../home.ts';
import { unlockEstimate } from './unlockEstimate.ts';

/** Shows how many points are missing for a level, and how many days the user needs at their current pace. */
export function LevelUnlockHint({ home, required }: { home: GrowthHome; required: number }) {
  const { t } = useTranslation();
  const { gap, average, days } = unlockEstimate(home, required);
  return (
    <p className="text-xs text-muted">
      {t('growthCenter.unlockGap', { xp: gap })}
      {' · '}
      {days === undefined
        ? t('growthCenter.unlockEtaNone')
        : t('growthCenter.unlockEta', { avg: average, days })}
    </p>
  );
}
