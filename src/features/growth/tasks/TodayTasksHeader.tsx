/*
 * Turns the sums from `todayXp` into a heading with a text and a progress bar. Both depend on a
 * cap above 0, so a day without possible points shows just the heading.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Trans } from '#i18n/Trans.tsx';
import { GrowthBar } from '../GrowthBar.tsx';
import type { GrowthHome } from '../home.ts';
import { percentOf } from '../percentOf.ts';
import { todayXp } from './openTasks.ts';

/** Shows how many points the user has earned today, and how many are possible. */
export function TodayTasksHeader({ home }: { home: GrowthHome }) {
  const { t } = useTranslation();
  // Both numbers are sums over tasks: 20 earned of a cap of 70 fills about 29 percent of the bar.
  const { earned, cap } = todayXp(home);
  return (
    <div className="grid gap-2">
      <div className="flex items-center justify-between gap-3">
        <h3 className="text-base font-semibold">{t('growthCenter.todayTasks')}</h3>
        {cap > 0 && (
          <span className="text-sm text-muted tabular-nums">
            <Trans
              i18nKey="growthCenter.todayXp"
              values={{ xp: earned, cap }}
              components={{ b: <b className="font-semibold text-ink" /> }}
            />
          </span>
        )}
      </div>
      {cap > 0 && <GrowthBar percent={percentOf(earned, cap)} />}
    </div>
  );
}
